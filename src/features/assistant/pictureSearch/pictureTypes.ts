import type { Flag } from '@/domain/goods/types'

/** A SKU as the picture search and the list for its index show it. */
export interface PictureGoods {
  goodId?: number
  goodsSn: string
  unitId?: number
  spuName: string
  /** Its spec values and remarks. */
  specs: string
  imagine: string
  categoryIds: number[]
  batchEnable: Flag
  tradePrice?: number
  skuMinTradePrice?: number
  skuMaxTradePrice?: number
  /** Missing where the back end does not tell it. */
  searchImageStatus?: number
}

export interface SearchResult {
  goodsList: PictureGoods[]
  /** What the search itself says of its result. */
  content: string
}

/** Whether a photo can find the goods. */
export const IMAGE_STATUS = { none: 0, indexed: 1, uploading: 2, removing: 3 } as const

export interface ImageGoodsQuery {
  searchKey: string
  sidx: string
  sord: string
  /** Empty for all. */
  searchImageStatus: number | ''
  categoryId?: number
  specs: string
  remark: string
  bland?: { id: number } | null
  /** 1 is in use and 2 is stopped. */
  isOnSale: 1 | 2 | ''
}
