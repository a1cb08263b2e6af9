import type { CombinedPay } from '@/domain/documents/rules/payments'

/** A row of the sale list or the return list, as it arrives. */
export interface ListedOrderReply {
  ordersSn: string
  state: number
  /** A return's may be below 0. */
  trueTotalAmount?: number | null
  otherCost?: number | null
  wipeZero?: number | null
  saleCombinedPays?: Pick<CombinedPay, 'tradeStatus' | 'payType' | 'amount'>[] | null
  /** Only when the list was asked for them. */
  printCounts?: number | null
  clientName?: string | null
  salerId?: number | null
  businessTime?: number | null
  remark?: string | null
  /** What the client still owes on it; below 0, what she is owed. */
  receiptRemain?: number | null
}

type Known = { [Name in keyof ListedOrderReply]-?: NonNullable<ListedOrderReply[Name]> }

export interface OrderRow extends Omit<Known, 'salerId' | 'businessTime'> {
  salerName: string
  businessTime?: number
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
  optimisticLockVersion: number
}
