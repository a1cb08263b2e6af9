import type { Area } from '../frame/area'
import { savedPurchaseEndpoints } from './savedPurchases'
import { seedPurchases } from './seed/purchases'

/** Purchase orders and purchase returns. */
export const purchasesArea: Area = {
  seed: seedPurchases,
  endpoints: [...savedPurchaseEndpoints],
}
