/*
 * Joins the endpoints, settings, seed and prints of purchases into one area, and that area with
 * the one for scan imports. The frame gets both as a single value and need not know how purchases
 * are divided.
 */
import { type Area, joinAreas } from '../frame/area'
import { printCountEndpoint, purchasePrints } from './prints'
import { priceSyncEndpoints } from './priceSync'
import { savedPurchaseEndpoints } from './savedPurchases'
import { saveEndpoints } from './savePurchase'
import { supplierPricesEndpoint } from './supplierPrices'
import { scanImportArea } from './scanImport'
import { seedPurchases } from './seed/purchases'

/** Purchase orders and purchase returns. */
const orders: Area = {
  seed: seedPurchases,
  prints: purchasePrints,
  settings: { synGoodsPurchasePrice: 1, showDebtAfterSelectingSupplier: 1 },
  endpoints: [
    ...saveEndpoints,
    ...priceSyncEndpoints,
    supplierPricesEndpoint,
    printCountEndpoint,
    ...savedPurchaseEndpoints,
  ],
}

export const purchasesArea = joinAreas(orders, scanImportArea)
