import { groupBy } from '@/foundation/core/collections/collections'
import {
  add,
  leftOrZero,
  product,
  quotient,
  sum,
  sumBy,
  toNumber,
} from '@/foundation/core/numbers/exact'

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

export const without = (amounts: GoodsAmounts, taken: GoodsAmounts = {}): GoodsAmounts =>
  mapAmounts(amounts, (amount, sn) => leftOrZero(amount, taken[sn] ?? 0))

export const inAll = (amounts: GoodsAmounts): number => toNumber(sum(Object.values(amounts)))

/** Spreads an amount over goods by what each came to. They take no more than they came to in all. */
export function spreadOver(amount: number, goods: GoodsAmounts): GoodsAmounts {
  const total = inAll(goods)
  const taken = Math.min(amount, total)
  return mapAmounts(goods, (own) => toNumber(quotient(product(taken, own), total)))
}

/** What of such amounts is for some of the goods, where those came to `some` of `all`. */
export const partFor = (amounts: GoodsAmounts, some: GoodsAmounts, all: GoodsAmounts) =>
  mapAmounts(amounts, (amount, sn) => {
    const share = product(amount, Math.min(some[sn] ?? 0, all[sn] ?? 0))
    return toNumber(quotient(share, all[sn]))
  })

/** What the sale or purchase whose goods go back still holds of them. */
export interface SourceMoney {
  /** Who bought or sold them. */
  partyId?: number
  partyName?: string
  /** What those came to that have not gone back. */
  goods: GoodsAmounts
  /** What of that is to be given back: less what was let off, and more than they came to if it was rounded up. */
  due: GoodsAmounts
  /** What of `due` has gone back online, for these goods alone. */
  refunded?: GoodsAmounts
  /**
   * What never came in as money: it is still owed, or a balance has paid it. It may be more than `due`, as freight is
   * owed too.
   */
  neverPaid: number
  /**
   * A draft whose sale nobody tells stands for it: all that goes back counts as its goods, and no more is paid out
   * than by the draft.
   */
  paidByDraft?: number
}

/** What an earlier return has done to its sale or purchase. */
export interface EarlierReturn {
  /** The goods that went back, less the same goods that were taken in exchange. */
  goesBack: GoodsAmounts
  /** What was taken off that. */
  letOff: number
  /** What of it has lowered a debt, or stands to the other side's credit. */
  notPaidOut: number
}

/** Several returns give back what a single one would, and pay out no more than has come in. */
export function leftOfSource(sold: SourceMoney, returns: readonly EarlierReturn[]): SourceMoney {
  const { goods, due: cost, refunded = {}, neverPaid } = sold
  const allOf = (figure: (own: EarlierReturn) => number) => toNumber(sumBy(returns, figure))
  const wentBack = mapAmounts(goods, (_, sn) => allOf((own) => own.goesBack[sn] ?? 0))
  const stillOut = without(goods, wentBack)
  const givenBack = add(inAll(goods), -inAll(stillOut), -allOf((own) => own.letOff))
  const notPaidOut = allOf((own) => own.notPaidOut)
  const due = spreadOver(leftOrZero(inAll(cost), givenBack), partFor(cost, stillOut, goods))
  const refundedOut = partFor(refunded, stillOut, goods)
  const inTill = add(inAll(cost), -neverPaid, -inAll(refunded), -leftOrZero(givenBack, notPaidOut))
  const notRefunded = add(inAll(due), -inAll(refundedOut))
  return { goods: stillOut, due, refunded: refundedOut, neverPaid: leftOrZero(notRefunded, inTill) }
}
