import { add, type Numeric, sum, toNumber } from '@/foundation/core/numbers/exact'

export const LIMITALREADYPAIDNEW = 9_999_999_999

/** What an order adds to its lines and takes off them. What is missing counts as 0. */
export interface Adjustments {
  couponPromotionAmount?: Numeric
  promotionAmount?: Numeric
  otherCost?: Numeric
  wipeZero?: Numeric
}

export interface OrderTotals {
  /** The lines less coupon and points, which never pay for more than the lines. */
  trueTotalAmount: number
  /** What the automatic wipe-zero rounds, and what a typed one may not pass. */
  beforeWipeZero: number
  /** The amount due. */
  totalInvoiceAmount: number
}

const minus = (amount: Numeric, ...parts: Numeric[]) => toNumber(sum([amount]).minus(sum(parts)))

export function orderTotals(totalAmount: number, adjustments: Adjustments): OrderTotals {
  const { couponPromotionAmount, promotionAmount, otherCost, wipeZero } = adjustments
  const trueTotalAmount = Math.max(minus(totalAmount, couponPromotionAmount, promotionAmount), 0)
  const beforeWipeZero = add(trueTotalAmount, otherCost)
  return { trueTotalAmount, beforeWipeZero, totalInvoiceAmount: minus(beforeWipeZero, wipeZero) }
}

interface Payer {
  /** 0 for the anonymous client and for one who is not saved yet. */
  clientId: number
  clientBanlance: number
  /** The user's setting that named clients start with nothing paid. */
  zeroPaid: boolean
}

/** What the first payment starts as: all that is due, less what the client has in hand. */
export function defaultAlreadyPaid(totalInvoiceAmount: number, payer: Payer): number {
  if (payer.clientId <= 0) return totalInvoiceAmount
  if (payer.zeroPaid) return 0
  if (payer.clientBanlance >= 0) return totalInvoiceAmount
  return Math.max(add(totalInvoiceAmount, payer.clientBanlance), 0)
}

/** Why a typed payment cannot be taken beside the order's other payment, if so. */
export function checkAlreadyPaid(entered: Numeric, otherPayment: Numeric): string | undefined {
  const amounts = [toNumber(entered), toNumber(otherPayment)]
  if (amounts.some((amount) => Math.abs(amount) > LIMITALREADYPAIDNEW)) return '输入金额超出限制'
  const isTooMuch = sum(amounts).gt(LIMITALREADYPAIDNEW)
  return isTooMuch ? `实收合计不可大于${LIMITALREADYPAIDNEW}` : undefined
}

/** A sold order that is changed may not end up paid more than it comes to. */
export function checkOrderEditAlreadyPaidLimit(
  entered: Numeric,
  otherPayment: Numeric,
  order: { totalInvoiceAmount: number; receiptFinished: number },
): string | undefined {
  const largest = minus(order.totalInvoiceAmount, otherPayment, order.receiptFinished)
  if (toNumber(entered) <= largest) return undefined
  return '改单后实收金额与原单实际收款(含核销收款及在线支付收款)之和不能大于改单后总应收金额'
}

export function checkOtherCost(otherCost: Numeric, accountItemId?: number): string | undefined {
  return toNumber(otherCost) !== 0 && !accountItemId ? '请选择账目类型' : undefined
}
