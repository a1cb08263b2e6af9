import type { Sent } from '@/foundation/core/http/sent'

export interface Named {
  id: number
  name: string
}

export interface DebtRow {
  id?: number
  name: string
  note?: string
  isDisabled?: boolean
  /** Above 0 it is owed. */
  balance?: number
}

/** Of all who were found. */
export interface DebtOverview {
  debtors?: number
  owed?: number
  /** What is owed the other way round, as an amount above 0. */
  prepaid?: number
}

export interface DebtsPage {
  rows: DebtRow[]
  /** Counts pages. */
  total: number
  totalBalance?: number
  figures?: DebtOverview
}

export interface OpeningDebt {
  initDebtAmount: number
  initDebtTime: number
  initDebtRemark: string
}

/** An order or a return as a payment sees it. A return's amounts are below 0. */
export interface OpenOrder {
  ordersSn: string
  businessTime?: number
  finalAmount?: number
  /** What is open on it, apart from the payment at hand. */
  receiptRemain: number
  /** What the payment at hand settles of it. */
  receiptAmount?: number
}

/** A payment, refund or deposit as it is sent to be booked or corrected. */
export interface MoneyRequest {
  oppositeSideId: number
  accountId: number | null
  businessItem: number | null
  /** Below 0 for a refund. */
  realAmount: number
  /** Never below 0. */
  discountAmount: number
  createTime?: number
  remark: string
  receiptOrders?: { ordersSn: string; receiptAmount: number }[]
  imgIds?: number[]
}

export interface MoneyCorrection extends MoneyRequest {
  businessSn: string
  optimisticLockVersion?: number
}

/** A document or a movement of money, as the back end tells of it. */
export interface WireRecord {
  id?: number
  businessSn: string
  /** The account item of a movement of money, or the type of a document. */
  businessItem?: number
  oppositeSideId?: number
  /** The business time. */
  createTime?: number
  /** What it adds to the debt, and what was paid with it. A discount is due below 0. */
  needAmount?: number
  realAmount?: number
  discountAmount?: number
  payType?: string
  accountId?: number
  handlerId?: number
  remark?: string
  optimisticLockVersion?: number
}

/** One line of a ledger. A name that could not be looked up is empty. */
export interface LedgerRecord extends WireRecord {
  needAmount: number
  realAmount: number
  discountAmount: number
  remark: string
  accountName: string
  handlerName: string
}

/** A stored payment, refund or deposit, with the orders that it settles. */
export interface StoredMoney<Record = Sent<WireRecord>> {
  record: Record
  orders: OpenOrder[]
}

/** The values of the filters `showDebtType` and `debtStatus`. */
export const DEBT_STATUS = { open: 1, settled: 2 } as const
