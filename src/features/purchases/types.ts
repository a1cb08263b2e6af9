import type { SavedLine } from '@/domain/lines/rules/savedLines'
import type { OrderLine } from '@/domain/lines/rules/types'
import type { OrderState } from '@/domain/documents/types'

/** How far the goods of a booked order have passed the warehouse's door. */
export const STORE_STATUS = { done: 0, waiting: 1, partly: 2 } as const
export type StoreStatus = (typeof STORE_STATUS)[keyof typeof STORE_STATUS]

/** The header of a saved purchase order or purchase return. A return's amounts are what comes back. */
export interface PurchaseOrder {
  id: number
  purchaseSn: string
  state: OrderState
  optimisticLockVersion?: number
  businessTime?: number
  updateTime?: number
  /** 0 when it names none. */
  supplierId: number
  supplierName: string
  depotId: number
  depotName: string
  handlerName: string
  remark: string
  /** The lines at their discounted prices. Like what was paid, missing where the user is not told. */
  trueTotalAmount?: number
  otherCost: number
  otherAccountItemId?: number
  wipeZero: number
  /** What was paid with the order itself, and from which account. */
  alreadyPaid?: number
  accountId?: number
  printCounts?: number
  storeStatus?: StoreStatus
  /** Of a return: the purchase that it was copied from. Empty where there is none. */
  sourceSn?: string
}

/** A saved line, with the present facts of its goods. */
export type PurchaseLine = SavedLine & Pick<OrderLine, 'isUnpriced'>

export interface PurchaseDetail {
  order: PurchaseOrder
  orderGood: PurchaseLine[]
}

/** A document that a new purchase order or purchase return is filled from. */
export interface CopyOrder {
  /** A sale gives its warehouse only. */
  order: Partial<PurchaseOrder>
  goodsGroup: PurchaseLine[]
}

/** The members of a list's row. `printCounts` comes only when the list was asked for them. */
export const LISTED_MEMBERS = [
  'purchaseSn',
  'state',
  'supplierName',
  'businessTime',
  'handlerName',
  'remark',
  'trueTotalAmount',
  'otherCost',
  'wipeZero',
  'storeStatus',
  'printCounts',
] as const

export type PurchaseRow = Pick<PurchaseOrder, (typeof LISTED_MEMBERS)[number]>
