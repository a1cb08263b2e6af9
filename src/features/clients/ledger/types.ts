/** The values of the ledger's filter `orderItemType`. */
export const RECORD_KIND = { sale: 1, saleReturn: 2, receipt: 3, refund: 4, deposit: 5 } as const

export const RECEIPT_STATUS = { paidAtOnce: 1, settled: 2, partlySettled: 3, open: 4 } as const

export interface ClientDebtRow {
  id: number
  clientName: string
  cellphone?: string | null
  status?: number | null
  /** Above 0 she owes. */
  balance?: number | null
}

export interface ClientSituation {
  receivableClientNumber?: number | null
  receivableBalance?: number | null
  /** What clients have in hand, as an amount above 0. */
  payableBalance?: number | null
}

/** An order with what has been received for it. A return's amounts are below 0. */
export interface OrderReceiptStatus {
  ordersSn: string
  receiptStatus?: number
  businessTime?: number
  finalAmount?: number
  alreadyPaid?: number
  receiptFinished?: number
  receivableDebt?: number
}

export interface ReceiptStatusTotals {
  totalFinalAmount?: number
  totalAlreadyPaid?: number
  totalReceiptFinished?: number
  totalReceivableDebt?: number
}

/** What one receipt settled of an order. */
export interface OrderReceipt {
  receiptSn: string
  createTime?: number
  receiptAmount?: number
}
