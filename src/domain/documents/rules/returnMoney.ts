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
import { amountPlaces, lineAmount, totalAmountOf } from '@/domain/lines/rules/lines'
import type { LinePolicy } from '@/domain/lines/rules/policy'
import type { OrderLine } from '@/domain/lines/rules/types'
import { orderTotals } from './totals'
import { type Rounding, type WipeZero, wipeZeroOf } from './wipeZero'

/** By goods number. */
export type GoodsAmounts = Readonly<Record<string, number>>

export const mapAmounts = (
  amounts: GoodsAmounts,
  change: (amount: number, goodsSn: string) => number,
): GoodsAmounts =>
  Object.fromEntries(Object.entries(amounts).map(([sn, amount]) => [sn, change(amount, sn)]))

export function goodsAmounts<Line extends { goodsSn: string }>(
  lines: readonly Line[],
  amountOf: (line: Line) => number,
): GoodsAmounts {
  const ofGoods = [...groupBy(lines, (line) => line.goodsSn)]
  return Object.fromEntries(ofGoods.map(([sn, own]) => [sn, toNumber(sumBy(own, amountOf))]))
}

/**
 * The money of the sale or purchase whose goods go back. A return has the same part in what was let off
 * and is not in the till as its goods have there, so several returns pay out what a single one would.
 */
export interface SourceMoney {
  /** Who bought or sold them. */
  partyId?: number
  partyName?: string
  /** What its goods came to. */
  goods: GoodsAmounts
  /** What coupon, points, wipe-zero and receipts took off that. Nobody has paid it. */
  letOff?: number
  /** What was paid for each and is not in the till: it came from a balance, or has gone back online. */
  notInTill?: GoodsAmounts
  /** What of them has come back with its refund. */
  refundedBack?: GoodsAmounts
  /** What is still owed for them. Whatever comes back lowers that first. */
  open?: number
  /** Where no more is known to have been paid, no more is paid out. */
  mostPaid?: number
}

export const without = (amounts: GoodsAmounts, taken: GoodsAmounts = {}): GoodsAmounts =>
  mapAmounts(amounts, (amount, sn) => less(amount, taken[sn] ?? 0))

/**
 * What of a rest that nobody has paid by name goes back to the other side's account, not out of the till: it is
 * still owed, or money in hand has covered it. A smaller credit comes from a payment that was rounded up.
 */
export function restOnAccount(rest: number, owed: number): number {
  return owed < 0 && -owed >= rest ? rest : Math.min(rest, Math.max(owed, 0))
}

/** The goods' part of what was let off, which is not due, and what of the amount due is not paid out. */
export function sharesOfReturn(
  { letOff = 0, open = 0, refundedBack = {}, ...sale }: SourceMoney,
  /** What is more than the source had is from elsewhere, and paid out. */
  comesBack: GoodsAmounts,
  { isForAnother = false, places }: { isForAnother?: boolean; places: number },
) {
  const goods = without(sale.goods, refundedBack)
  const notInTill = without(sale.notInTill ?? {}, refundedBack)
  const ofSale = Object.entries(goods).map(([sn, amount]) => {
    const all = comesBack[sn] ?? 0
    const back = Math.min(all, amount)
    const backAgain = Math.min(less(all, amount), refundedBack[sn] ?? 0)
    return { back, backAgain, keptBack: quotient(product(notInTill[sn], back), amount) }
  })
  const allBack = sumBy(ofSale, ({ back }) => back)
  const allKept = sumBy(ofSale, ({ keptBack }) => keptBack)
  const allAgain = sumBy(ofSale, ({ backAgain }) => backAgain)
  const shareOf = (amount: number) =>
    roundHalfUp(quotient(product(amount, allBack), sum(Object.values(goods))), places)
  const neverDue = shareOf(letOff)
  const keptBack = roundHalfUp(sum([allKept, allAgain]), places)
  const isDue = less(add(allBack, allAgain), sum([neverDue, keptBack]))
  if (isForAnother) {
    // Nothing can stay open between them, so what was not paid is not due.
    const neverPaid = Math.min(shareOf(open), isDue)
    return { letOff: add(neverDue, keptBack, neverPaid), notPaidOut: 0 }
  }
  const lowersDebt = Math.min(open, isDue)
  return { letOff: neverDue, notPaidOut: add(keptBack, lowersDebt) }
}

export interface Return {
  lines: readonly OrderLine[]
  policy: LinePolicy
  /** Missing where the goods are of no known sale or purchase. */
  source?: SourceMoney
  /** The return is not for the client of its source, who alone has a debt or a balance for it. */
  isForAnother?: boolean
  /** Points that pay for goods in exchange. */
  pointCash?: number
  header: { otherCost: number; wipeZero?: WipeZero }
  rounding: Rounding
}

/** What a return comes to. */
export interface ReturnMoney {
  /** Below 0 the goods in exchange cost more than those that go back, and it is due to the shop. */
  due: number
  wipeZero: number
  /** The goods' part of what was let off them. It takes the place of any rounding. */
  share: number
  /** What was let off beyond the amount due. This return cannot collect it. */
  givenAway: number
  /** What of the amount due is not paid out: it lowers her debt or stands to her credit. */
  staysOpen: number
  paidOut: number
}

/**
 * Only the difference between what goes back and what goes in exchange is due, to either side. Unless the
 * user has typed a wipe-zero, it is the goods' part of what was let off them: that comes off what is paid
 * back, and is added where the other side pays.
 */
export function returnMoney({
  lines,
  policy,
  header,
  source = { goods: {} },
  ...terms
}: Return): ReturnMoney {
  const goesBack = add(totalAmountOf(lines, policy), terms.pointCash)
  const isDueToShop = goesBack < 0
  const totals = orderTotals(Math.abs(goesBack), { otherCost: header.otherCost })
  const { beforeWipeZero } = totals
  const { letOff, notPaidOut } = sharesOfReturn(
    source,
    goodsAmounts(
      lines.filter((line) => policy.signOf(line) > 0),
      (line) => lineAmount(line, policy),
    ),
    { isForAnother: terms.isForAnother, places: amountPlaces(policy) },
  )
  const isTyped = header.wipeZero?.by === 'user'
  const share = isDueToShop ? -letOff : Math.min(letOff, beforeWipeZero)
  const wipeZero = (!isTyped && share) || wipeZeroOf(header.wipeZero, terms.rounding, totals)
  const due = less(beforeWipeZero, wipeZero)
  const givenAway = isTyped ? 0 : less(letOff, Math.abs(share))
  if (isDueToShop) return { due: -due, wipeZero, share, givenAway, staysOpen: 0, paidOut: 0 }
  const paidOut = Math.min(less(due, notPaidOut), source.mostPaid ?? Infinity)
  return { due, wipeZero, share, givenAway, staysOpen: less(due, paidOut), paidOut }
}
