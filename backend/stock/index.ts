import { joinAreas } from '../frame/area'
import { countsArea } from './counts'
import { stockPrints } from './prints'
import { printableTransfer, transfersArea } from './transfers'

export const stockArea = joinAreas(
  countsArea,
  transfersArea,
  stockPrints({ transfer: printableTransfer }),
)
