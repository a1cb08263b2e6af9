import type { Sent } from '@/foundation/core/http/sent'

export const BUYING_VIEW = { goods: 0, detail: 1, order: 2 } as const
export type BuyingView = (typeof BUYING_VIEW)[keyof typeof BUYING_VIEW]

/** The sale reports number the kinds in a way of their own. */
export const REPORT_ORDER_TYPE = { all: -1, retail: 0, sale: 1, saleReturn: 2 } as const

export interface BuyingQuery {
  clientId: number
  /** Beijing time. The end is the start of the day after the last. */
  beginTime?: string
  endTime?: string
  orderStatus: number
  orderType: number
  /** Ids joined by commas. */
  categoryId?: string
  searchKey?: string
  storehouseStoreId?: number
  storeHouseId?: number
  salerId?: number
  handlerId?: number
  blandId?: number
  accountId?: number
  ordersSn?: string
}

/** In all three kinds of row, what she brought back counts below 0. */
interface Bought {
  /** Its place in the list. A row has no id, and two lines may be alike. */
  key: string
  quantity?: number
}

export interface BoughtGoods extends Bought {
  goodsId: number
  goodsSn: string
  goodsName: string
  imgUrl: string
  unitName: string
  trueAmount?: number
}

export interface BoughtLine extends BoughtGoods {
  ordersSn: string
  businessTime: number
  truePrice?: number
}

export interface BoughtOrder extends Bought {
  ordersSn: string
  businessTime: number
  salerName: string
  trueTotalAmount: number
}

export type BoughtRow = BoughtGoods | BoughtLine | BoughtOrder

type Members = Omit<BoughtLine & BoughtOrder, 'key'> & {
  unitQuantity: number
  lineUnitName: string
}

/** A row of any of the three reports as it arrives. */
export type BoughtReply = Sent<Members>
