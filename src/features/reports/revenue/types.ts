/** What the requests of all three tabs send. */
export interface RevenueQuery {
  beginTime: number
  endTime: number
  /** None means everybody. */
  userIds: number[]
}

/** Sales, with one row for each of `REVENUE_ORDER_TYPE`. */
export interface RevenueSales {
  totalAlreadyPaid?: number
  totalSaleNumber?: number
  totalCount?: number
  totalRejectNumber?: number
  totalRefundAmount?: number
  details: RevenueSalesRow[]
}

export const REVENUE_ORDER_TYPE = { retail: 1, sale: 2, saleReturn: 3 } as const

export interface RevenueSalesRow {
  orderType?: number
  /** Orders, main units, what they come to and what of it has been paid. */
  count?: number
  quantity?: number
  amount?: number
  alreadyPaid?: number
}

/** What has come into and gone out of the accounts. */
export interface RevenueReceipts {
  totalInAmount?: number
  totalOutAmount?: number
  details: AccountReceipts[]
}

export interface AccountReceipts {
  accountId?: number
  accountName?: string
  inAmount?: number
  outAmount?: number
}

export interface RevenueDebts {
  totalDebtAmount?: number
  clientDebtNumber?: number
  totalRefundAmount?: number
  totalRemainDebtAmount?: number
}

export interface RevenueDebtRow {
  clientId?: number
  clientName?: string
  /** What is still open of the orders of that period. */
  debtAmount?: number
}
