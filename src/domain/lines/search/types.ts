import type { GoodsKey } from '../rules/policy'
import type { WithUnits } from '../stockTexts'

/** What narrows and orders a search for goods that are on sale. */
export interface GoodsQuery {
  searchKey?: string
  /** The fields that `searchKey` covers, joined by ",". */
  dimensions?: string
  /** Joined by ","; -1 stands for goods without a category. */
  categoryIdsStr?: string
  specs?: string
  remark?: string
  blandId?: number
  minSalesPrice?: number
  maxSalesPrice?: number
  /** Leaves out goods whose stock is exactly 0. */
  zeroNumber?: 0 | 1
  /** Leaves out goods whose stock is 0 or less. */
  existsNumber?: 0 | 1
  /** The stock figure that those two go by. */
  stockField?: 'number' | 'availableNumber'
  /** Only what was traded with the party, between these time stamps where they are given. */
  customerBought?: boolean
  createTimeBegin?: number
  createTimeEnd?: number
  /** Only the SKUs that count towards this coupon. */
  couponId?: number
  sidx?: string
  sord?: 'asc' | 'desc'
}

/** A goods item, taken over all its SKUs that are on sale. */
export interface SpuSummary extends WithUnits {
  /** It stands for several SKUs. */
  hasSpecs: boolean
  name: string
  specs: string
  imagine: string
  spuNumber?: number
  spuAvailableNumber?: number
  /** The lowest and highest of its SKUs. Purchase prices come only to those who may see them. */
  prices: Record<'sale' | 'purchase', { min: number; max: number } | undefined>
}

/** A SKU that was found, or a goods item with the first of its SKUs. */
export interface FoundGoods extends GoodsKey {
  spuId: number
  /** Missing where the request does not tell it. */
  storageLocationName?: string
  /** When it was last traded with the party. */
  businessTime?: number
  /** Only in a list of goods items. */
  spu?: SpuSummary
}

export interface GoodsPage {
  rows: FoundGoods[]
  /** The number of pages. */
  total: number
}

/** A coupon whose threshold the user wants to reach. */
export interface GatheredCoupon {
  couponId: number
  name: string
}
