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

/** By goods number. */
export type GoodsAmounts = ReadonlyMap<string, number>

export function goodsAmounts<Line extends { goodsSn: string }>(
  lines: readonly Line[],
  amountOf: (line: Line) => number,
): GoodsAmounts {
  const ofGoods = [...groupBy(lines, (line) => line.goodsSn)]
  return new Map(ofGoods.map(([goodsSn, own]) => [goodsSn, toNumber(sumBy(own, amountOf))]))
}

/**
 * The money of the sale or purchase whose goods go back. A return has the same part in what was let off
 * and is not in the till as its goods have there, so several returns pay out what a single one would.
 */
export interface SourceMoney {
  /** What its goods came to. */
  goods: GoodsAmounts
  /** What coupon, points, wipe-zero and receipts took off that. Nobody has paid it. */
  letOff: number
  /** What was paid for each and is not in the till: it came from a balance, or has gone back online. */
  notInTill: GoodsAmounts
  /** What of them has come back with its refund. */
  refundedBack?: GoodsAmounts
  /** What is still owed for them. Whatever comes back lowers that first. */
  open: number
}

export const without = (amounts: GoodsAmounts, taken: GoodsAmounts): GoodsAmounts =>
  new Map([...amounts].map(([sn, amount]) => [sn, less(amount, taken.get(sn) ?? 0)]))

export interface ReturnTerms {
  /** It names nobody, or another than its source. What she is not paid out has no balance to go to. */
  isAnonymous?: boolean
  places: number
}

/** What of the goods that come back is not due to her, and what of the amount due is not paid out. */
export function sharesOfReturn(
  { letOff, open, refundedBack = new Map(), ...sale }: SourceMoney,
  /** Goods that it did not have, or not as many of, are from elsewhere. */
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
