import { joinAreas } from '../frame/area'
import { stockPrints } from './prints'
import { printableTransfer, transfersArea } from './transfers'

export const stockArea = joinAreas(transfersArea, stockPrints({ transfer: printableTransfer }))
