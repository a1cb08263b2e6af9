import { groupBy } from '@/foundation/core/collections/collections'
import {
  product,
  quotient,
  roundHalfUp,
  sum,
  sumBy,
  toNumber,
} from '@/foundation/core/numbers/exact'
import { totalPaid } from '@/domain/documents/rules/payments'
import { isFromBalance } from '@/domain/documents/rules/payWays'
import { getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import { restToPay } from '@/domain/documents/rules/totals'
import type { OrderDetail, OrderGood, SaleOrder } from '../types'
import type { MoneyWays } from './exchange'

/** By goods number. */
type GoodsAmounts = ReadonlyMap<string, number>

export function goodsAmounts<Line extends { goodsSn: string }>(
  lines: readonly Line[],
  amountOf: (line: Line) => number,
): GoodsAmounts {
  const ofGoods = [...groupBy(lines, (line) => line.goodsSn)]
  return new Map(ofGoods.map(([goodsSn, own]) => [goodsSn, toNumber(sumBy(own, amountOf))]))
}

/** What the return of a sale has to know of its money. */
export interface SettledSale {
  /** What its goods came to. */
  goods: GoodsAmounts
  /** What coupon, points, wipe-zero and receipts took off that. Nobody has paid it. */
  letOff: number
  /** What is still open on it. */
  open: number
  /** The part of what was paid that came from her balance, as a fraction. */
  fromBalance: number
  /** What has gone back to her online. */
  refunded: number
}

interface Sale extends Pick<OrderDetail, 'saleCombinedPays'> {
  order: Pick<
    SaleOrder,
    | 'trueTotalAmount'
    | 'otherCost'
    | 'wipeZero'
    | 'couponPromotionAmount'
    | 'promotionAmount'
    | 'receiptRemain'
  >
  orderGood: readonly Pick<OrderGood, 'goodsSn' | 'trueAmount'>[]
}

export function settledSaleOf(
  { order, orderGood, saleCombinedPays }: Sale,
  /** What the ledger has open on it, what its receipts have let off, and what went back online. */
  { open = order.receiptRemain, discount = 0, refunded = 0 },
): SettledSale {
  const paid = sum([getTotalAmount(order), -open, -discount])
  const fromBalance = totalPaid(saleCombinedPays.filter(isFromBalance))
  const { couponPromotionAmount, promotionAmount, wipeZero } = order
  return {
    goods: goodsAmounts(orderGood, (line) => line.trueAmount),
    letOff: toNumber(sum([couponPromotionAmount, promotionAmount, wipeZero, discount])),
    // What was paid beyond the sale is below 0 there. Its goods cost no more for that.
    open: Math.max(open, 0),
    fromBalance: Math.min(toNumber(quotient(fromBalance, paid)), 1),
    refunded,
  }
}

/**
 * What a return does not pay out of the amount due. First it lowers what she owes for the sale. Of the
 * rest, her balance gets back its part, and what went back online is not paid again.
 */
export function neverPaidOf(
  { open, fromBalance, refunded }: SettledSale,
  /** `owed` is her whole debt: earlier returns and receipts that name no order leave the sale open. */
  { due, owed = open }: { due: number; owed?: number },
  places: number,
): number {
  const paid = restToPay(due, Math.min(open, Math.max(owed, 0)))
  const inMoney = roundHalfUp(product(paid, 1 - fromBalance), places)
  return toNumber(sum([due, -restToPay(inMoney, refunded)]))
}

/**
 * What a return was stored with as never paid for its goods. One that she pays for has none: what she
 * owes for other goods says nothing of those that come back.
 */
export const neverPaidInDraft = (
  { isDueToShop, isPaidToShop }: MoneyWays,
  due: number,
  paid: number,
): number => (isDueToShop ? 0 : restToPay(due, isPaidToShop ? 0 : paid))

/** The part of what was let off that falls to those of the sale's goods that come back. */
export function letOffShare(
  { goods, letOff }: Pick<SettledSale, 'goods' | 'letOff'>,
  comesBack: GoodsAmounts,
  places: number,
): number {
  const ofSale = [...goods].map(([goodsSn, amount]) =>
    Math.min(comesBack.get(goodsSn) ?? 0, amount),
  )
  return roundHalfUp(quotient(product(letOff, sum(ofSale)), sum(goods.values())), places)
}
