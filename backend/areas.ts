import { batchesArea } from './batches'
import { booksArea } from './books'
import { clientsArea } from './clients'
import { customFieldsArea } from './customFields'
import { dictionariesArea } from './dictionaries'
import { financeArea } from './finance'
import type { Area } from './frame/area'
import { filesArea } from './files'
import { saveKeysArea } from './frame/saveKeys'
import { catalogueArea } from './goods/catalogue'
import { goodsEditingArea } from './goods/editing'
import { pickerArea } from './picker'
import { goodsListArea } from './goods/list'
import { printArea } from './print'
import { saleArea } from './sale'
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
  financeArea,
  pickerArea,
  printArea,
  goodsEditingArea,
  goodsListArea,
  dictionariesArea,
]
