import { groupBy } from '@/foundation/core/collections/collections'
import {
  add,
  less,
  product,
  quotient,
  roundHalfUp,
  sum,
  sumBy,
  toNumber,
} from '@/foundation/core/numbers/exact'
import { totalPaid } from '@/domain/documents/rules/payments'
import { isFromBalance } from '@/domain/documents/rules/payWays'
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
  /** What was paid for each and is not in the till: it came from her balance, or has gone back online. */
  notInTill: GoodsAmounts
  /** What of them has come back with its refund. */
  refundedBack?: GoodsAmounts
  /** What is still owed for them. Whatever comes back lowers that first. */
  open: number
}

interface Sale extends Pick<OrderDetail, 'saleCombinedPays'> {
  order: Pick<SaleOrder, 'wipeZero' | 'couponPromotionAmount' | 'promotionAmount' | 'receiptRemain'>
  orderGood: readonly Pick<OrderGood, 'goodsSn' | 'trueAmount'>[]
}

/** Money that was paid for a sale and is not in the till. */
export interface PaidElsewhere {
  amount: number
  /** What the goods came to that it has paid for. Without them it has paid for all alike. */
  goods?: GoodsAmounts
  /** These have come back with it, and it leaves the others alone. */
  isReturned?: boolean
}

export const without = (amounts: GoodsAmounts, taken: GoodsAmounts): GoodsAmounts =>
  new Map([...amounts].map(([sn, amount]) => [sn, less(amount, taken.get(sn) ?? 0)]))

/** Each goods item's part of an amount that has paid for them, and for no more than they came to. */
function partsOf(amount: number, goods: GoodsAmounts): GoodsAmounts {
  const total = sum(goods.values())
  const paid = Math.min(amount, toNumber(total))
  return new Map([...goods].map(([sn, own]) => [sn, toNumber(quotient(product(paid, own), total))]))
}

/** What is left of that in the till. */
function withoutElsewhere(inTill: GoodsAmounts, { amount, goods = inTill }: PaidElsewhere) {
  const left = [...inTill].map(([sn, own]) => [sn, Math.min(own, goods.get(sn) ?? 0)] as const)
  return without(inTill, partsOf(amount, new Map(left)))
}

export function settledSaleOf(
  { order, orderGood, saleCombinedPays }: Sale,
  /** What the ledger has open on it, what its receipts have let off, and what went back online. */
  {
    open = order.receiptRemain,
    discount = 0,
    refunds = [],
  }: { open?: number; discount?: number; refunds?: readonly PaidElsewhere[] },
): SettledSale {
  const { couponPromotionAmount, promotionAmount, wipeZero } = order
  const goods = goodsAmounts(orderGood, (line) => line.trueAmount)
  const letOff = add(couponPromotionAmount, promotionAmount, wipeZero, discount)
  // What came with the order may have paid its freight too, which does not come back.
  const cost = partsOf(less(toNumber(sum(goods.values())), letOff), goods)
  // Her balance comes last: it has not paid for goods that were refunded.
  const fromBalance = { amount: totalPaid(saleCombinedPays.filter(isFromBalance)) }
  const inTill = [...refunds, fromBalance].reduce(withoutElsewhere, cost)
  const stillOut = refunds.reduce(
    (left, refund) => (refund.isReturned && refund.goods ? without(left, refund.goods) : left),
    goods,
  )
  // Parts such as thirds may add up to a hair less than the whole, which would then be paid out.
  const mostOpen = roundHalfUp(sum(inTill.values()), 6)
  // What was paid beyond the sale is below 0 there. Its goods cost no more for that.
  const stillOpen = Math.min(Math.max(open, 0), mostOpen)
  const refundedBack = without(goods, stillOut)
  return { goods, letOff, notInTill: without(cost, inTill), refundedBack, open: stillOpen }
}

/** What is not due for the goods of a sale. */
export const neverDueFor = (
  { letOff, notInTill, open }: SettledSale,
  { isAnonymous = false } = {},
): number => (isAnonymous ? add(letOff, ...notInTill.values(), open) : letOff)

interface ReturnTerms {
  /** It names nobody, or another than its sale. What she is not paid out has no balance to go to. */
  isAnonymous?: boolean
  places: number
}

/** What of the goods that come back is not due to her, and what of the amount due is not paid out. */
export function sharesOfReturn(
  { letOff, open, refundedBack = new Map(), ...sale }: SettledSale,
  /** Goods that the sale did not have, or not as many of, are from elsewhere. */
  comesBack: GoodsAmounts,
  { isAnonymous, places }: ReturnTerms,
) {
  const goods = without(sale.goods, refundedBack)
  const notInTill = without(sale.notInTill, refundedBack)
  const ofSale = [...goods].map(([sn, amount]) => {
    const all = comesBack.get(sn) ?? 0
    const back = Math.min(all, amount)
    const backAgain = Math.min(less(all, amount), refundedBack.get(sn) ?? 0)
    return { back, backAgain, keptBack: quotient(product(notInTill.get(sn), back), amount) }
  })
  const allBack = sumBy(ofSale, ({ back }) => back)
  const allKept = sumBy(ofSale, ({ keptBack }) => keptBack)
  const allAgain = sumBy(ofSale, ({ backAgain }) => backAgain)
  const shareOf = (amount: number) =>
    roundHalfUp(quotient(product(amount, allBack), sum(goods.values())), places)
  const neverDue = shareOf(letOff)
  const keptBack = roundHalfUp(sum([allKept, allAgain]), places)
  const isDue = less(add(allBack, allAgain), sum([neverDue, keptBack]))
  if (isAnonymous) {
    // It comes off the amount due instead. No debt is lowered that a later return could ask for.
    const neverPaid = Math.min(shareOf(open), isDue)
    return { letOff: add(neverDue, keptBack, neverPaid), notPaidOut: 0 }
  }
  const lowersDebt = Math.min(open, isDue)
  return { letOff: neverDue, notPaidOut: add(keptBack, lowersDebt) }
}

/** The sale after earlier returns. What each has not paid out lowered the debt, or was not in the till. */
export function afterReturns(
  sold: SettledSale,
  returns: readonly { comesBack: GoodsAmounts; notPaidOut: number }[],
  /** Her whole debt: receipts that name no order leave the sale open. */
  { owed = sold.open, ...terms }: ReturnTerms & { owed?: number },
): SettledSale {
  // A buyer's return may have been revoked since.
  const cameBack = (sn: string) =>
    toNumber(sumBy(returns, ({ comesBack }) => comesBack.get(sn) ?? 0))
  const refundedBack = new Map(
    [...(sold.refundedBack ?? [])].map(([sn, amount]) => [sn, Math.min(amount, cameBack(sn))]),
  )
  const sale = { ...sold, refundedBack }
  const lowered = sumBy(returns, ({ comesBack, notPaidOut }) => {
    const kept = sharesOfReturn({ ...sale, open: 0 }, comesBack, terms).notPaidOut
    return less(notPaidOut, kept)
  })
  // Goods that had been refunded before they came back are not paid out either, and lower no debt.
  const byDebt = less(toNumber(lowered), sum(refundedBack.values()))
  return { ...sale, open: Math.min(less(sale.open, byDebt), Math.max(owed, 0)) }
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
  const left = draft.isDueToShop ? 0 : less(draft.due, paidOut)
  const isAllPaid = left === 0 && !draft.isLetOff
  return isAllPaid ? 0 : add(left, less(due, draft.due))
}
