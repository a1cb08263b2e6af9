/*
 * Puts the sales part of the backend together: tables, default settings, seed data, prints and
 * endpoints of sale orders and returns are gathered into one area, which is then joined with that
 * of quotations. The modules beside this one supply the parts, and a new group of endpoints is
 * reachable only once it is spread into the list here.
 */
import { seedExpressOrders } from '../delivery/express/seed'
import { joinAreas, type Area } from '../frame/area'
import { afterSaleEndpoints } from './afterSale'
import { homeTextileEndpoints } from './homeTextile'
import { noteEndpoints, notesSchema } from './notes'
import { orderEndpoints } from './orderEndpoints'
import { payEndpoints } from './payEndpoints'
import { priceEndpoints } from './priceEndpoints'
import { printEndpoints, salePrints } from './prints'
import { quotationArea } from './quotations'
import { returnEndpoints } from './returnEndpoints'
import { seedFixedSales } from './seed/fixedSales'
import { seedLongLedger } from './seed/longLedger'
import { seedRandomSales } from './seed/randomSales'
import { seedSouthSales } from './seed/southSales'
import { shareOrderEndpoint, shareRequests } from './sharing/shareOrder'

/** Sale orders from their prices and promotions to their list, notes and revoke. */
const orderArea: Area = {
  schema: notesSchema,
  settings: {
    openGiftConfig: 1,
    discountCalcType: 1,
    salePriceZeroTip: 1,
    orderAllowAddCustomer: 1,
    notUsePointsWithCoupons: 0,
    saleAutoWipeZeroEnable: 0,
    saleAutoWipeZeroRule: 'downWipeZero',
    saleAutoWipeZeroAccuracy: 'jiao',
    salesLimitPricingMode: 1,
    salesLimitPricingType: 'lowestTradePrice',
    overReturnTipAvailable: 1,
    editOrderTimeEarlerLimit: 90,
  },
  // The number of orders goes to the random sales only; the other sales are fixed or have their
  // own rule. The long ledger is left out when ledgerEntries is zero or not given.
  seed(db, { orders, ledgerEntries }) {
    seedRandomSales(db, orders)
    seedFixedSales(db)
    seedSouthSales(db)
    seedExpressOrders(db)
    if (ledgerEntries) seedLongLedger(db, ledgerEntries)
  },
  prints: salePrints,
  endpoints: [
    ...printEndpoints,
    ...orderEndpoints,
    ...payEndpoints,
    ...returnEndpoints,
    ...priceEndpoints,
    ...afterSaleEndpoints,
    ...noteEndpoints,
    shareOrderEndpoint,
    ...shareRequests,
    ...homeTextileEndpoints,
  ],
}

export const saleArea = joinAreas(orderArea, quotationArea)
