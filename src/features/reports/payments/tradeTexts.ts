/*
 * Holds the display texts for the codes of payment trades and the functions that look them up. The
 * status and trade type tables also serve as filter options elsewhere.
 */
import type { SalePayTrade } from '@/domain/documents/online/types'

type Texts = Partial<Record<string, string>>

/**
 * Several codes share a text, as the channel matters here and not the way of paying.
 */
const MAIN_PAY_TYPES: Texts = {
  alipay: '支付宝',
  alipayJs: '支付宝',
  alipayBarPay: '支付宝',
  wxpay: '微信',
  wxpayScanPay: '微信',
  wxpayPub: '微信',
  pos: 'POS',
}

export const TRADE_STATUSES: Record<NonNullable<SalePayTrade['tradeStatus']>, string> = {
  success: '支付成功',
  wait: '待支付',
  close: '交易关闭',
  refund: '已退款',
}

/** The cloud spells `wholsale` so. */
export const TRADE_ITEMS = {
  wholsale: '销售单扫码收款',
  fastReceipt: '快速收款',
  shareReceipt: '客户对账单收款',
  qrcodeReceipt: '二维码收款',
  member: 'Brindle',
  memberCharge: '充值',
  electronicTicket: '电子小票在线支付',
  debtNotifyReceipt: '欠款通知收款',
} as const

const REFUND_STATUSES: Texts = {
  refund_pending: '退款中',
  refund_success: '已退款',
  refund_error: '退款失败',
}

/**
 * Builds a lookup for one table. A missing or unknown code gives an empty text, never undefined,
 * so results can go straight into a sentence.
 */
const textIn = (texts: Texts) => (code?: string) => texts[code ?? ''] ?? ''

export const getMainPayType = textIn(MAIN_PAY_TYPES)
export const getTradeStatus = textIn(TRADE_STATUSES)
export const getTradeItem = textIn(TRADE_ITEMS)
export const getRefundStatus = textIn(REFUND_STATUSES)
