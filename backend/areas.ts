import { accountsArea } from './accounts'
import { homeArea } from './app/home'
import { aiImportArea } from './aiImport'
import { albumArea } from './album'
import { assistantArea } from './assistant'
import { booksArea } from './books'
import { clientsArea } from './clients'
import { companyArea } from './company'
import { deliveryArea } from './delivery'
import { documentsArea } from './documents'
import { filesArea } from './files'
import { financeArea } from './finance'
import { rooms } from './frame/area'
import { frameArea } from './frame'
import { goodsArea } from './goods'
import { pickerArea } from './lines'
import { marketingArea } from './marketing'
import { messagesArea } from './messages'
import { printArea } from './printing'
import { purchasesArea } from './purchases'
import { reportsArea } from './reports'
import { saleArea } from './sales'
import { sessionArea } from './session'
import { shopOrdersArea } from './shopOrders'
import { settingsArea } from './settings'
import { accountCentreArea } from './settings/account'
import { shopArea } from './shop'
import { stockArea } from './stock'
import { suppliersArea } from './suppliers'

// A new shop is furnished in this order.
rooms.push(
  frameArea,
  filesArea,
  sessionArea,
  booksArea,
  companyArea,
  accountsArea,
  goodsArea,
  pickerArea,
  documentsArea,
  clientsArea,
  suppliersArea,
  deliveryArea,
  stockArea,
  saleArea,
  purchasesArea,
  financeArea,
  reportsArea,
  albumArea,
  shopArea,
  shopOrdersArea,
  marketingArea,
  messagesArea,
  aiImportArea,
  assistantArea,
  settingsArea,
  homeArea,
)

/** Printing follows, as it serves the prints that the others bring. */
const served = [...rooms, printArea(rooms.flatMap((room) => room.prints ?? []))]

/** A system reset reaches into all of them. */
export const areas = [...served, accountCentreArea(served)]
