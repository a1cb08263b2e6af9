export type TradeStatus = 'wait' | 'success' | 'close'

/** "refund" is a trade that is paid and not refunded. */
export type RefundStatus = 'refund' | 'refund_pending' | 'refund_success' | 'refund_error'

/** One attempt to collect money by scan or card. */
export interface Trade {
  tradeSn: string
  /** The number of the document that it pays. */
  businessSn?: string
  /** "alipayBarPay", "wxpayScanPay" or "pos". */
  payType?: string
  amount?: number
  tradeStatus?: TradeStatus
  /** Why it was closed. */
  errorMsg?: string | null
  thirdTradeSn?: string | null
  refundStatus?: RefundStatus | '' | null
  updateTime?: number
}

/** A trade as the payment records list it, for whatever kind of business. */
export interface SalePayTrade {
  tradeSn: string
  businessSn: string
  payType?: string
  amount?: number
  refundStatus?: RefundStatus | ''
  thirdTradeSn?: string
  updateTime?: number
  /** A key of `TRADE_ITEMS`: what was paid. */
  tradeItem?: string
  tradeStatus?: TradeStatus | 'refund'
  createTime?: number
  clientName?: string
}

/** What a terminal has made of a sale. The back end spells `thridTradeSn` so. */
export interface PosResult {
  tradeSn: string
  thridTradeSn: string
  /** 0 is paid, -1 is not. */
  resultCode: number
  resultMessage: string
  tradeEx: unknown
}

export interface PosRefundResult {
  tradeSn: string
  refundSn: string
  refundStatus: RefundStatus
  errorMessage: string
  thirdTradeSn: string
}
