import { joinAreas } from '../frame/area'
import { assemblyArea } from './assembly'
import { countsArea } from './counts'
import { stockPrints } from './prints'
import { queriesArea } from './queries'
import { storeDocumentsArea, storePrintReaders } from './storeDocuments'
import { printableTransfer, transfersArea } from './transfers'

export const stockArea = joinAreas(
  countsArea,
  transfersArea,
  storeDocumentsArea,
  stockPrints({ transfer: printableTransfer, ...storePrintReaders }),
  assemblyArea,
  queriesArea,
)
