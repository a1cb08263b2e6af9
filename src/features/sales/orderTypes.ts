import type { RowsPage } from '@/foundation/core/http/replies'
import type { CombinedPay, SaleOrder } from './types'

/** The values of a list's `state` beside the states themselves. */
export const LIST_STATE = { all: 0, notRevoked: 12 } as const

export const ORDER_SOURCE = { phone: 1, computer: 2, brdShop: 3 } as const

export type YesOrNo = 0 | 1

/** What a list of orders is asked for. A condition that is not chosen is left out. */
export interface OrderQuery {
  page?: number
  state?: number
  /** Beijing time. The end is the first moment that is left out. */
  createTimeBegin?: string
  createTimeEnd?: string
  clientId?: number
  clientIsNull?: boolean
  /** Any part of the number. */
  ordersSn?: string
  salerId?: number
  handlerId?: number
  depotId?: number
  storeId?: number
  /** Goods of the order have come back. */
  hasRefund?: YesOrNo
  orderSource?: number
  usedPromotion?: YesOrNo
  printStatus?: YesOrNo
  debtStatus?: YesOrNo
  remarkKey?: string
  isShowPrintCounts?: 1
}

export interface OrderRow extends SaleOrder {
  saleCombinedPays: CombinedPay[]
}

export interface OrderPage extends RowsPage<OrderRow> {
  /** The number of orders on all pages. */
  records: number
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

/** A note that a colleague left on an order. */
export interface Postil {
  id: number
  content: string
  handlerId: number
  handlerName: string
  createTime: number
}

export interface OperationRecord {
  id: number
  orderSn: string
  operateId: number
  /** What was done. */
  operateText: string
  /** Who did it. */
  operateName: string
  operateTime: number
}
