/*
 * Gives the shape of the purchase report's filters, in which only `state` and `itemType` are
 * required, since the report's usual filters set both and leave the other choices out.
 */
import type { Saler, ComStoreOption } from '@/domain/company/types'
import type { FilterCategory } from '@/domain/goods/types/list'
import type { SupplierChoice } from '@/features/suppliers/types'
import type { Named } from '../types'

export interface PurchaseFilters {
  state: number
  itemType: number
  supplier?: SupplierChoice
  /** The purchaser. */
  handler?: Saler
  storehouse?: Named
  store?: ComStoreOption
  category?: FilterCategory | null
  brand?: Named | null
  account?: Named
  searchKey?: string
  ordersSn?: string
  specs?: string
  goodsRemark?: string
  remark?: string
  orderGoodsRemark?: string
}
