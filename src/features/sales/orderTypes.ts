import type { YesOrNo } from '@/domain/documents/types'
import type { RowsPage } from '@/foundation/core/http/replies'
import type { CombinedPay, SaleOrder } from './types'

export const ORDER_SOURCE = { phone: 1, computer: 2, brdShop: 3 } as const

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
