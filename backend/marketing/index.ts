import { joinAreas } from '../frame/area'
import { discountsArea } from './discounts'

export const marketingArea = joinAreas(discountsArea)
