import { cut, sum, sumBy, toBig, toNumber } from '@/foundation/core/numbers/exact'
import type { OpenOrder } from '../types'

export const maxReceiptOrderNum = 100

/** The figures of a money entry. */
export interface Amounts {
  /** 1 when the money goes back. The amount has no sign then either. */
  payOrCharge: 0 | 1
  /** Below 0 only where it settles returns. */
  receiptAmount?: number
  /** A discount, or a deposit's gift. */
  discountAmount?: number
  receiptOrders: OpenOrder[]
}

export const calcReceiptTotalAmount = (orders: readonly OpenOrder[]) =>
  toNumber(sumBy(orders, (order) => order.receiptAmount))

/** A discount lessens what changes hands, whichever way that goes. */
export function amountDue(total: number, discount: number | undefined, places: number): number {
  return cut(total < 0 ? sum([total, discount]) : toBig(total).minus(toBig(discount)), places)
}

/** By how much more changes hands than the orders' shares ask for; below 0 when it is less. */
export function surplusOf(entry: Amounts, places: number): number {
  if (entry.receiptOrders.length === 0) return 0
  const total = calcReceiptTotalAmount(entry.receiptOrders)
  const difference = toBig(entry.receiptAmount).minus(
    amountDue(total, entry.discountAmount, places),
  )
  return toNumber(difference.times(total < 0 ? -1 : 1))
}

/** Newly chosen orders are settled in full; those chosen before keep their shares. */
export function withSettledAmounts(
  chosen: readonly OpenOrder[],
  before: readonly OpenOrder[] = [],
): OpenOrder[] {
  const shares = new Map(before.map((order) => [order.ordersSn, order.receiptAmount]))
  return chosen.map((order) => ({
    ...order,
    receiptAmount: shares.get(order.ordersSn) ?? (order.receiptAmount || order.receiptRemain),
  }))
}

/** What is let off lessens the party's debt, so that more has to go back where money does. */
const reliefOf = ({ payOrCharge, discountAmount }: Amounts) =>
  toBig(discountAmount).times(payOrCharge ? -1 : 1)

/**
 * What the whole debt holds besides these orders, such as an opening debt; below 0 where money that was
 * paid before covers a part of them. `amount` settles the whole, after the entry's discount.
 */
export const besidesOrders = (amount: number, orders: readonly OpenOrder[], entry: Amounts) =>
  toNumber(reliefOf(entry).plus(amount).minus(calcReceiptTotalAmount(orders)))

/** What the user has given, and nothing may change. */
interface Given {
  isAmountGiven: boolean
  /** An amount that is not given pays this too. */
  besides?: number
  /** The numbers of those orders. */
  givenShares: ReadonlySet<string>
  /** What the stored payment settles, by the orders' numbers. */
  bookedShares?: ReadonlyMap<string, number | undefined>
  places: number
}

const byAge = (a: OpenOrder, b: OpenOrder) =>
  (a.businessTime ?? 0) - (b.businessTime ?? 0) || a.ordersSn.localeCompare(b.ordersSn)

/** As many as one payment may settle. */
export const oldestOf = (orders: readonly OpenOrder[]) =>
  [...orders].sort(byAge).slice(0, maxReceiptOrderNum)

/**
 * The credits, such as returns, that have been used up where only this balance is left. Money that names no
 * document is used first, and then they are, the oldest first. So what stays open comes to the balance.
 */
function usedCredits(open: readonly OpenOrder[], balance: number): OpenOrder[] {
  let used = toNumber(toBig(balance).minus(sumBy(open, (order) => order.receiptRemain)))
  const credits = open.filter((order) => order.receiptRemain < 0).sort(byAge)
  return credits.flatMap((credit) => {
    const share = Math.min(-credit.receiptRemain, used)
    if (share <= 0) return []
    used = toNumber(toBig(used).minus(share))
    return { ...credit, receiptAmount: -share }
  })
}

/**
 * What a receipt for these orders closes, and for how much, where they come to more than is owed in all. It
 * asks for no more than that: the rest is in hand already.
 */
export function settlementOf(
  orders: readonly OpenOrder[],
  open: readonly OpenOrder[],
  balance: number,
): { amount: number; orders: OpenOrder[] } {
  const others = open.filter((one) => !orders.some(({ ordersSn }) => ordersSn === one.ordersSn))
  const credits = usedCredits(others, Math.min(balance, 0))
  return { amount: Math.max(balance, 0), orders: [...orders, ...credits] }
}

/**
 * What money closes although the user has named no order: all that is open where it leaves nothing owed, and
 * else the credits that it was paid back for.
 */
export function closedUnnamed(
  open: readonly OpenOrder[],
  discountAmount: number | undefined,
  balanceAfter: number,
): OpenOrder[] {
  const closed = balanceAfter === 0 ? oldestOf(open) : usedCredits(open, balanceAfter)
  const settled = withSettledAmounts(closed)
  // What is let off credits lessens what goes back for them, and not the rest of the debt.
  return discountAmount && calcReceiptTotalAmount(settled) < 0 ? [] : settled
}

/**
 * The amount and the discount pay the oldest orders first, and before them what was booked: an order
 * that has grown since takes nothing from another. A return keeps its share.
 */
function spread(
  entry: Amounts,
  follows: (order: OpenOrder) => boolean,
  bookedShares?: Given['bookedShares'],
): OpenOrder[] {
  const { receiptAmount = 0, discountAmount, receiptOrders } = entry
  const kept = calcReceiptTotalAmount(receiptOrders.filter((order) => !follows(order)))
  const relief = toBig(discountAmount).times(receiptAmount < 0 ? -1 : 1)
  let left = relief.plus(receiptAmount).minus(kept)
  const oldestFirst = receiptOrders.filter(follows).sort(byAge)
  const shares = new Map<OpenOrder, number>()
  const pay = (order: OpenOrder, most: number) => {
    const before = shares.get(order) ?? 0
    const more = Math.max(0, Math.min(toNumber(toBig(most).minus(before)), toNumber(left)))
    shares.set(order, toNumber(toBig(before).plus(more)))
    left = left.minus(more)
  }
  for (const order of oldestFirst) {
    pay(order, Math.min(bookedShares?.get(order.ordersSn) ?? 0, order.receiptRemain))
  }
  for (const order of oldestFirst) pay(order, order.receiptRemain)
  return receiptOrders.map((order) => ({
    ...order,
    receiptAmount: shares.get(order) ?? order.receiptAmount,
  }))
}

/** A given amount decides the shares that are not given; otherwise the shares decide the amount. */
export function reconcile(entry: Amounts, given: Given): Partial<Amounts> {
  const { receiptAmount = 0, discountAmount, receiptOrders } = entry
  const { besides = 0 } = given
  if (receiptOrders.length === 0) {
    if (!given.isAmountGiven) {
      const due = toNumber(toBig(besides).minus(reliefOf(entry)))
      return { receiptAmount: besides > 0 && due > 0 ? due : undefined }
    }
    // What went back for a return is, without the return, a refund.
    return receiptAmount < 0 ? { receiptAmount: -receiptAmount, payOrCharge: 1 } : {}
  }
  const follows = ({ ordersSn, receiptRemain }: OpenOrder) =>
    receiptRemain > 0 && !given.givenShares.has(ordersSn)
  if (given.isAmountGiven) return { receiptOrders: spread(entry, follows, given.bookedShares) }
  const inFull = receiptOrders.map((order) =>
    follows(order) ? { ...order, receiptAmount: order.receiptRemain } : order,
  )
  const due = amountDue(calcReceiptTotalAmount(inFull), discountAmount, given.places)
  // Money that was paid before covers what is due, and is not paid out.
  const whole = Math.max(toNumber(toBig(due).plus(besides)), Math.min(due, 0))
  return { receiptOrders: inFull, receiptAmount: whole }
}

/**
 * A page of the open orders as a correction sees them: what the stored payment settles is open
 * again. The back end lists no order that is settled in full, so those lead the first page.
 */
export function reopened(listed: OpenOrder[], booked: readonly OpenOrder[], isFirstPage: boolean) {
  const bookedAs = new Map(booked.map((order) => [order.ordersSn, order]))
  const others = listed.filter(({ ordersSn }) => !bookedAs.has(ordersSn))
  return isFirstPage ? [...booked, ...others] : others
}
