import type { Saler, ComStoreOption } from '@/domain/company/types'
import type { NamedGoods, FilterCategory } from '@/domain/goods/types/list'
import type { HalfDay } from '@/foundation/widgets'
import type { Named } from '../types'

export interface SaleFilters {
  state: number
  businessType: number
  orderType: number
  debtStatus?: number
  /** Number 0 stands for sales that name no client. */
  client?: { val: number; text: string }
  clientTag?: Named
  /** By number and name. */
  goods?: NamedGoods
  /** Number 0 stands for sales that nobody is credited with. */
  saler?: Saler
  handler?: Saler
  storehouse?: Named
  /** The warehouse's shop, and the salesperson's. */
  store?: ComStoreOption
  salerStore?: ComStoreOption
  category?: FilterCategory | null
  brand?: Named | null
  account?: Named
  payType?: string
  source?: number
  searchKey?: string
  specs?: string
  goodsRemark?: string
  ordersSn?: string
  orderRemark?: string
  orderGoodsRemark?: string
  pickUpFrom?: HalfDay
  pickUpUntil?: HalfDay
}
