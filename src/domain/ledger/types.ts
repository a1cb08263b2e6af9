export interface ClientDebtRow {
  id: number
  clientName: string
  clientItemName: string
  status: number
  /** Above 0 she owes. */
  balance: number
}

export interface ClientSituation {
  debtClientNumber: number
  debtBalance: number
  /** What clients have in hand, as an amount above 0. */
  prepaidBalance: number
}

/** A sale order or a return as a receipt sees it. A return's amounts are below 0. */
export interface OpenOrder {
  ordersSn: string
  businessTime: number
  finalAmount: number
  /** What is open on it, apart from the receipt at hand. */
  receiptRemain: number
  /** What the receipt at hand settles of it. */
  receiptAmount?: number
}

/** A receipt, refund or deposit as it is sent to be booked or corrected. */
export interface MoneyRequest {
  oppositeSideId: number
  accountId: number | null
  businessItem: number | null
  /** Below 0 for a refund. */
  realAmount: number
  /** Never below 0. */
  discountAmount: number
  /** 1 for a refund, which an amount of 0 could not tell. */
  payOrCharge: 0 | 1
  createTime: number
  remark: string
  receiptOrders: { ordersSn: string; receiptAmount: number }[]
  imgIds: number[]
}

export interface MoneyCorrection extends MoneyRequest {
  businessSn: string
  optimisticLockVersion: number
}

/** One line of a ledger: a document or a movement of money. */
export interface LedgerRecord {
  id: number
  businessSn: string
  /** The account item of a movement of money, or the type of a document. */
  businessItem: number
  /** "销售单", "收款", "充值" … */
  typeName: string
  oppositeSideId: number
  /** The business time. */
  createTime: number
  /** What it adds to the debt, and what was paid with it. A discount is due below 0. */
  needAmount: number
  realAmount: number
  discountAmount: number
  payType?: string | null
  accountName?: string | null
  handlerName: string
  remark: string
}

/** A stored receipt, refund or deposit. */
export interface MoneyRecord extends LedgerRecord {
  oppositeSideName: string
  accountId: number | null
  businessItemName: string
  payOrCharge: 0 | 1
  optimisticLockVersion: number
}

export interface ReceiptWithOrders {
  clientRecord: MoneyRecord
  receiptWholesales: OpenOrder[]
}

/** The values of a ledger's filter `orderItemType`. */
export const RECORD_KIND = { sale: 1, saleReturn: 2, receipt: 3, refund: 4, deposit: 5 } as const

/** The values of the filters `showDebtType` and `debtStatus`. */
export const DEBT_STATUS = { open: 1, settled: 2 } as const

export const RECEIPT_STATUS = { paidAtOnce: 1, settled: 2, partlySettled: 3, open: 4 } as const

/** An order with what has been received for it. A return's amounts are below 0. */
export interface OrderReceiptStatus {
  ordersSn: string
  businessTime: number
  receiptStatus: number
  finalAmount: number
  alreadyPaid: number
  receiptFinished: number
  receivableDebt: number
}

export interface ReceiptStatusTotals {
  totalFinalAmount: number
  totalAlreadyPaid: number
  totalReceiptFinished: number
  totalReceivableDebt: number
}

/** What one receipt settled of an order. */
export interface OrderReceipt {
  receiptSn: string
  createTime: number
  receiptAmount: number
  handlerName: string
}
