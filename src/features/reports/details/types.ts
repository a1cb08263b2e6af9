export interface DetailsQuery {
  beginTime: number
  endTime: number
  /** Null for all stores. Store 0 is a real one. */
  storeId: number | null
}

/** Sales or purchases, net of returns. */
export interface TradeDetails {
  amount: number
  rejectAmount: number
  orderCount: number
  quantity: number
}

/** What counts found too much or missing, and what went from one warehouse to another. */
export interface GoodsDetails {
  surplusNumber: number
  missingNumber: number
  transferNumber: number
}

export interface MoneyRow {
  id?: number
  name: string
  inAmount?: number
  outAmount?: number
}

/** By account item, or by settlement account. */
export interface MoneyDetails {
  inAmount?: number
  outAmount?: number
  rows: MoneyRow[]
}
