import type { Area } from '../frame/area'
import { printCountEndpoint, purchasePrints } from './prints'
import { savedPurchaseEndpoints } from './savedPurchases'
import { seedPurchases } from './seed/purchases'

/** Purchase orders and purchase returns. */
export const purchasesArea: Area = {
  seed: seedPurchases,
  prints: purchasePrints,
  endpoints: [printCountEndpoint, ...savedPurchaseEndpoints],
}
