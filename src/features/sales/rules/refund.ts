import { product, quotient, roundHalfUp, sum, toNumber } from '@/foundation/core/numbers/exact'
import { type CombinedPay, totalPaid } from '@/domain/documents/rules/payments'
import { isFromBalance } from '@/domain/documents/rules/payWays'
import { restToPay } from '@/domain/documents/rules/totals'
import type { SaleOrder } from '../types'
import type { MoneyWays } from './exchange'

/** What the return of a sale has to know of its money. */
export interface SettledSale {
  /** What its goods came to. */
  goodsAmount: number
  /** What coupon, points and wipe-zero took off that. Nobody has paid it. */
  letOff: number
  /** What is still owed for it, or was paid from her balance. No money came in that could go back. */
  neverPaid: number
}

export const settledSaleOf = (
  order: Pick<SaleOrder, 'totalAmount' | 'couponPromotionAmount' | 'promotionAmount' | 'wipeZero'>,
  payments: readonly CombinedPay[],
  /** What the ledger still has open on it. */
  receiptRemain = 0,
): SettledSale => ({
  goodsAmount: order.totalAmount,
  letOff: toNumber(sum([order.couponPromotionAmount, order.promotionAmount, order.wipeZero])),
  // What was paid beyond the sale is below 0 there. Its goods cost no more for that.
  neverPaid: toNumber(sum([Math.max(receiptRemain, 0), totalPaid(payments.filter(isFromBalance))])),
})

/**
 * What a return was stored with as never paid for its goods. One that she pays for has none: what she
 * owes for other goods says nothing of those that come back.
 */
export const neverPaidInDraft = (
  { isDueToShop, isPaidToShop }: MoneyWays,
  due: number,
  paid: number,
): number => (isDueToShop ? 0 : restToPay(due, isPaidToShop ? 0 : paid))

/** The part of what was let off that falls to the goods that come back. */
export function letOffShare(
  { goodsAmount, letOff }: Pick<SettledSale, 'goodsAmount' | 'letOff'>,
  comesBack: number,
  places: number,
): number {
  if (comesBack >= goodsAmount) return letOff
  return roundHalfUp(quotient(product(letOff, comesBack), goodsAmount), places)
}
