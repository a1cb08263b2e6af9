import { accountsArea } from './accounts'
import { companyArea } from './company'
import { batchesArea } from './goods/batches'
import { booksArea } from './books'
import { clientsArea } from './clients'
import { customFieldsArea } from './session/customFields'
import { dictionariesArea } from './goods/dictionaries'
import { ledgerArea } from './ledger'
import type { Area } from './frame/area'
import { filesArea } from './files'
import { saveKeysArea } from './frame/saveKeys'
import { catalogueArea } from './books/catalogue'
import { goodsEditingArea } from './goods/editing'
import { pickerArea } from './lines'
import { goodsListArea } from './goods/list'
import { printArea } from './printing'
import { saleArea } from './sales'
import { sessionArea } from './session'

/** In the order in which a new shop is furnished. */
export const areas: Area[] = [
  saveKeysArea,
  sessionArea,
  filesArea,
  customFieldsArea,
  catalogueArea,
  booksArea,
  saleArea,
  batchesArea,
  clientsArea,
  companyArea,
  accountsArea,
  ledgerArea,
  pickerArea,
  printArea,
  goodsEditingArea,
  goodsListArea,
  dictionariesArea,
]
