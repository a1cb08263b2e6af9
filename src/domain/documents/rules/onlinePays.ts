import { sumBy, toNumber } from '@/foundation/core/numbers/exact'
import type { CombinedPay } from './payments'

export type Pay = Pick<CombinedPay, 'payType' | 'tradeStatus' | 'amount'>

type Trade = Pick<Pay, 'payType' | 'tradeStatus'>

const ONLINE_PAY_LABELS: Partial<Record<string, string>> = {
  alipayBarPay: '支付宝支付',
  wxpayScanPay: '微信支付',
  pos: 'POS支付',
}

/** What a paid trade is called. */
export const getPayType = ({ payType = '' }: Pick<Pay, 'payType'>) =>
  ONLINE_PAY_LABELS[payType] ?? '支付金额'

/** What a payment of an order is called. */
export const getCombinedPayType = (pay: Pick<Pay, 'payType'>) =>
  pay.payType === 'cash' ? '收款金额' : getPayType(pay)

export const isOnlinePayType = (payType = '') => ONLINE_PAY_LABELS[payType] !== undefined

/** Whether the payer has her money back, or it is on its way to her. */
export const isGivenBack = ({ refundStatus }: { refundStatus?: string | null }) =>
  refundStatus === 'refund_pending' || refundStatus === 'refund_success'

const collectedOnline = <Paid extends Trade>(pays: readonly Paid[]) =>
  pays.filter(({ payType, tradeStatus }) => tradeStatus === 'success' && isOnlinePayType(payType))

export const getAllPayAmount = (pays: readonly Pay[]) =>
  toNumber(sumBy(collectedOnline(pays), (pay) => pay.amount))

export const isCombinedPay = (pays: readonly Pay[]) => collectedOnline(pays).length === 2

/** A draft that was paid by scan or by card, but not both, waits for the rest of its money. */
export function isPartlyPaid(pays: readonly Trade[]): boolean {
  return new Set(collectedOnline(pays).map(({ payType }) => payType === 'pos')).size === 1
}
