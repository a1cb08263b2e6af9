import { joinAreas } from '../frame/area'
import { stockPrints } from './prints'

export const stockArea = joinAreas(stockPrints({}))
