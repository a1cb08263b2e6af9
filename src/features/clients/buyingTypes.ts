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
  storehouseId?: number
  salerId?: number
  handlerId?: number
  blandId?: number
  accountId?: number
  ordersSn?: string
}

/** In all three kinds of row, what she brought back counts below 0. */
export interface BoughtGoods {
  goodsId: number
  goodsSn: string
  goodsName: string
  imgUrl: string
  unitName: string
  quantity: number
  trueAmount: number
}

export interface BoughtLine extends BoughtGoods {
  id: number
  ordersSn: string
  businessTime: number
  truePrice: number
}

export interface BoughtOrder {
  id: number
  ordersSn: string
  businessTime: number
  salerName: string
  quantity: number
  trueTotalAmount: number
}

export type BoughtRow = BoughtGoods | BoughtLine | BoughtOrder

export interface BuyingPage {
  rows: BoughtRow[]
  page: number
  total: number
  /** The number of rows on all pages, and their amount. */
  records: number
  totalAmount: number
}
