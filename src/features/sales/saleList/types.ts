import type { CombinedPay } from '@/domain/documents/rules/payments'

/** A row of the sale list or the return list. */
export interface OrderRow {
  ordersSn: string
  state: number
  /** A return's may be below 0. */
  trueTotalAmount?: number
  otherCost?: number
  wipeZero?: number
  saleCombinedPays: Pick<CombinedPay, 'tradeStatus' | 'payType' | 'amount'>[]
  /** Only when the list was asked for them. */
  printCounts?: number
  clientName: string
  salerId?: number
  salerName: string
  businessTime?: number
  remark: string
  /** What the client still owes on it; below 0, what she is owed. */
  receiptRemain?: number
}

/** The numbers of the documents that were made from an order. */
export interface RelatedOrders {
  afterSalesSn?: string[]
  receiptSnList?: string[]
  outSnList?: string[]
}

export interface LinePlace {
  id: number
  /** Counts from 1. */
  showOrder: number
  optimisticLockVersion?: number
}
