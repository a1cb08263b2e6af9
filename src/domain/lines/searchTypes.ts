import type { OptionListPage } from '@/foundation/core/http/replies'
import type { GoodsUnitRow } from './rules/types'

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
  zeroNumber?: boolean
  /** Leaves out goods whose stock is 0 or less. */
  existsNumber?: boolean
  /** The stock figure that those two go by. */
  stockField?: 'number' | 'availableNumber'
  /** Only what the client has bought, between these time stamps where they are given. */
  customerBought?: boolean
  createTimeBegin?: number
  createTimeEnd?: number
  sidx?: string
  sord?: 'asc' | 'desc'
}

/** A goods item with specs, taken over all its SKUs that are on sale. */
export interface SpuSummary {
  name: string
  specs: string
  imagine: string
  mainUnitName: string
  skuCount: number
  spuNumber: number
  spuAvailableNumber: number
  skuMinTradePrice: number
  skuMaxTradePrice: number
}

/** A SKU that was found, or a goods item with the first of its SKUs. */
export interface FoundGoods {
  goodId: number
  goodsSn: string
  spuId: number
  /** When the client last bought it. */
  businessTime?: number
  /** Only where the row stands for several SKUs. */
  spu?: SpuSummary
}

/** `goodsExactList` has every unit of the SKUs that the page names. */
export interface GoodsPage<Row> extends OptionListPage<Row> {
  currentPage: number
  goodsExactList: GoodsUnitRow[]
}

export interface SerialNoRow extends GoodsUnitRow {
  /** The warehouse that holds the serial number. */
  snStorehouseId: number
}
