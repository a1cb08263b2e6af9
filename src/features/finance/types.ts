import type { Trade, TradeStatus } from '@/domain/documents/online/types'
import type { PayWay } from '@/domain/documents/rules/payments'
import type { Named } from '@/domain/ledger/types'
import type { Sent } from '@/foundation/core/http/sent'
import type { AttachedPicture } from '@/foundation/services/attachments/types'

/** One movement of one account, as the back end lists it. A transfer has two. */
export interface WireFinanceRecord {
  id: number
  businessSn: string
  businessItem?: number | null
  accountId: number
  inAmount?: number | null
  outAmount?: number | null
  /** The business time. */
  createTime: number
  optimisticLockVersion?: number | null
  payType?: string | null
  clientId?: number | null
  supplierId?: number | null
  oppositeSideId?: number | null
  tradeOppsiteName?: string | null
  remark?: string | null
}

export type FinanceRecord = Sent<WireFinanceRecord> & {
  businessSn: string
  remark: string
  /** Missing where the name could not be looked up. */
  account?: Named
  accountItem?: Named
}

export interface FlowSums {
  inAmountSum: number
  outAmountSum: number
}

/** What went into and out of one account over a period. */
export interface AccountTurnover {
  accountId: number
  accountName: string
  inAmount: number
  outAmount: number
}

/** A charge's `type`, and the flow's `transactionType`. */
export const DIRECTION = { income: 1, expense: 2 } as const
export type Direction = (typeof DIRECTION)[keyof typeof DIRECTION]

interface Entry {
  amount?: number
  /** The business date. A stored record may lack it. */
  createTime?: number
  remark: string
}

/** An income or an expense as the user enters it. */
export interface ChargeEntry extends Entry {
  type: Direction
  account?: Named
  accountItem?: Named
}

export interface TransferEntry extends Entry {
  fromAccount?: Named
  toAccount?: Named
}

export interface ChargeRequest {
  accountId?: number
  businessItem?: number
  createTime?: number
  inAmount: number
  outAmount: number
  remark: string
}

export interface ChargeCorrection extends ChargeRequest {
  businessSn: string
  optimisticLockVersion?: number | null
}

/**
 * A picture of a charge or a transfer, with its address under either name. A charge's is deleted by
 * the `id` of its place on the charge.
 */
export interface ChargePicture extends AttachedPicture {
  id: number
  url: string
}

/** What the flow is opened on. Without days it shows today. */
export interface FlowParams {
  accountId?: number | null
  accountName?: string | null
  businessItem?: number
  businessItemName?: string
  createTimeBegin?: number
  createTimeEnd?: number
  /** The days as reports name them. */
  beginTime?: number
  endTime?: number
  client?: { val: number; text: string }
  handler?: { val: number; text: string }
  /** A payment by QR code that is to be linked to a client at once. */
  orderSn?: string
}

/** Money that was taken at the counter without an order. */
export interface FastReceipt {
  receiptSn: string
  createTime?: number
  amount?: number
  /** "cash", "pos", or the kind of the scanned code. */
  payType: string
  remark?: string
  tradeSn?: string
  thirdTradeSn?: string
  tradeStatus?: TradeStatus
  refundStatus?: Trade['refundStatus']
  clientName?: string
  accountName?: string
  accountItemName?: string
  handlerName?: string
}

export interface FastReceiptRequest {
  amount: number
  accountId: number
  accountItem?: number
  clientId?: number
  payType: PayWay
  remark: string
  /** The client's pay code. Empty for cash, and where a terminal reads it. */
  authCode: string
  /** An earlier trade that still waits, and must not be paid beside this one. */
  closeTradeSn?: string
}
