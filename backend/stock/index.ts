/*
 * Joins the stock areas into one and gives the print area its readers: transfers, pick lists, and
 * those that store documents bring along under their own names.
 */
import { joinAreas } from '../frame/area'
import { assemblyArea } from './assembly'
import { countsArea } from './counts'
import { pickingArea, printablePickList } from './picking'
import { stockPrints } from './prints'
import { queriesArea } from './queries'
import { storeDocumentsArea, storePrintReaders } from './storeDocuments'
import { printableTransfer, transfersArea } from './transfers'

export const stockArea = joinAreas(
  countsArea,
  transfersArea,
  storeDocumentsArea,
  assemblyArea,
  queriesArea,
  pickingArea,
  stockPrints({ transfer: printableTransfer, pickList: printablePickList, ...storePrintReaders }),
)
