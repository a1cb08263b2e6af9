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

/**
 * The money of a sale whose goods come back. A return has the same part in what was let off and is not
 * in the till as its goods have in the sale, so several returns pay out what a single one would.
 */
export interface SettledSale {
  /** What its goods came to. */
  goods: GoodsAmounts
  /** What coupon, points, wipe-zero and receipts took off that. Nobody has paid it. */
  letOff: number
  /** What was paid and is not in the till: it came from her balance, or has gone back online. */
  notInTill: number
  /** What is still owed for them. Whatever comes back lowers that first. */
  open: number
}

interface Sale extends Pick<OrderDetail, 'saleCombinedPays'> {
  order: Pick<SaleOrder, 'wipeZero' | 'couponPromotionAmount' | 'promotionAmount' | 'receiptRemain'>
  orderGood: readonly Pick<OrderGood, 'goodsSn' | 'trueAmount'>[]
}

export function settledSaleOf(
  { order, orderGood, saleCombinedPays }: Sale,
  /** What the ledger has open on it, what its receipts have let off, and what went back online. */
  { open = order.receiptRemain, discount = 0, refunded = 0 },
): SettledSale {
  const { couponPromotionAmount, promotionAmount, wipeZero } = order
  const goods = goodsAmounts(orderGood, (line) => line.trueAmount)
  const letOff = toNumber(sum([couponPromotionAmount, promotionAmount, wipeZero, discount]))
  // What came with the order may have paid its freight too, which does not come back.
  const cost = restToPay(toNumber(sum(goods.values())), letOff)
  const fromBalance = totalPaid(saleCombinedPays.filter(isFromBalance))
  const notInTill = Math.min(toNumber(sum([fromBalance, refunded])), cost)
  // What was paid beyond the sale is below 0 there. Its goods cost no more for that.
  return { goods, letOff, notInTill, open: Math.min(Math.max(open, 0), restToPay(cost, notInTill)) }
}

/** Who is no client has no balance. What she is not paid out comes off the amount due instead. */
export const settledWithoutClient = ({ goods, ...money }: SettledSale): SettledSale => ({
  goods,
  letOff: toNumber(sum(Object.values(money))),
  notInTill: 0,
  open: 0,
})

/** What of the goods that come back is not due to her, and what of the amount due is not paid out. */
export function sharesOfReturn(
  { goods, letOff, notInTill, open }: SettledSale,
  /** Goods that the sale did not have, or not as many of, are from elsewhere. */
  comesBack: GoodsAmounts,
  /** `owed` is her whole debt: receipts that name no order leave the sale open. */
  { owed = open, places }: { owed?: number; places: number },
) {
  const ofSale = sum([...goods].map(([sn, amount]) => Math.min(comesBack.get(sn) ?? 0, amount)))
  const shareOf = (amount: number) =>
    roundHalfUp(quotient(product(amount, ofSale), sum(goods.values())), places)
  const [neverDue, keptBack] = [shareOf(letOff), shareOf(notInTill)]
  const isDue = restToPay(toNumber(ofSale), sum([neverDue, keptBack]))
  const lowersDebt = Math.min(open, Math.max(owed, 0), isDue)
  return { letOff: neverDue, notPaidOut: toNumber(sum([keptBack, lowersDebt])) }
}

/**
 * What stays open of a draft whose sale is not known. Unless all of its goods had been paid for, what
 * it has grown by stays open too: that may be of the same sale. One that she pays for tells nothing of
 * the goods that come back.
 */
export function openInDraft(
  draft: MoneyWays & { due: number; paid: number; isLetOff: boolean },
  due: number,
): number {
  const paidOut = draft.isPaidToShop ? 0 : draft.paid
  const left = draft.isDueToShop ? 0 : restToPay(draft.due, paidOut)
  const isAllPaid = left === 0 && !draft.isLetOff
  return isAllPaid ? 0 : toNumber(sum([left, restToPay(due, draft.due)]))
}
