import type { Area } from '../frame/area'
import { printCountEndpoint, purchasePrints } from './prints'
import { priceSyncEndpoints } from './priceSync'
import { savedPurchaseEndpoints } from './savedPurchases'
import { saveEndpoints } from './savePurchase'
import { supplierPricesEndpoint } from './supplierPrices'
import { seedPurchases } from './seed/purchases'

/** Purchase orders and purchase returns. */
export const purchasesArea: Area = {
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
