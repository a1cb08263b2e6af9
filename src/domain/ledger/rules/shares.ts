import { add, cut, sum, sumBy, toBig, toNumber } from '@/foundation/core/numbers/exact'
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

/** Below 0 where the money goes back. */
export const realAmountOf = ({ payOrCharge, receiptAmount }: Amounts) =>
  toNumber(toBig(receiptAmount).times(payOrCharge ? -1 : 1))

/**
 * What the entry settles in all: a discount lessens what changes hands, whichever way that goes. Where it
 * leaves nothing of that, the orders tell the way.
 */
export function settledAmountOf(entry: Amounts): number {
  const amount = realAmountOf(entry)
  const way = amount || calcReceiptTotalAmount(entry.receiptOrders)
  return toNumber(toBig(amount).plus(toBig(entry.discountAmount).times(way < 0 ? -1 : 1)))
}

/** What is asked for, or below 0 paid back, once that much has been let off. */
export function amountDue(total: number, discount: number | undefined, places: number): number {
  return total < 0
    ? Math.min(cut(sum([total, discount]), places), 0)
    : Math.max(cut(toBig(total).minus(toBig(discount)), places), 0)
}

/** By how much more changes hands than the orders' shares ask for; below 0 when it is less. */
export function surplusOf(entry: Amounts, places: number): number {
  if (entry.receiptOrders.length === 0) return 0
  const difference = toBig(settledAmountOf(entry)).minus(
    calcReceiptTotalAmount(entry.receiptOrders),
  )
  return cut(difference.times(realAmountOf(entry) < 0 ? -1 : 1), places)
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

/**
 * What a debt holds besides these orders, such as an opening debt; below 0 where money that was paid before
 * covers a part of them.
 */
export const besidesOrders = (debt: number, orders: readonly OpenOrder[]) =>
  toNumber(toBig(debt).minus(calcReceiptTotalAmount(orders)))

/** What the user has given, and nothing may change. */
interface Given {
  isAmountGiven: boolean
  /** It leaves nothing owed, so the orders are settled in full: what it lacks is in hand already. */
  isAllPaid?: boolean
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

/**
 * What money settles that leaves this balance, besides what the user has named. Once nothing is owed, no order
 * stays open. Credits, such as returns, are used up after money that names no document, the oldest first. So
 * what stays open comes to the balance.
 */
export function settledBy(
  named: readonly OpenOrder[],
  open: readonly OpenOrder[],
  balanceAfter: number,
): OpenOrder[] {
  const others = open.filter(({ ordersSn }) => !named.some((order) => order.ordersSn === ordersSn))
  const unnamed = others.sort(byAge).map((order) => ({ ...order, receiptAmount: 0 }))
  const settled = [...named, ...unnamed].map((order) => {
    const isClosed = balanceAfter <= 0 && order.receiptRemain > 0
    return { ...order, receiptAmount: isClosed ? order.receiptRemain : (order.receiptAmount ?? 0) }
  })
  const staysOpen = sumBy(settled, (order) => order.receiptRemain).minus(
    calcReceiptTotalAmount(settled),
  )
  let used = add(balanceAfter, -staysOpen)
  for (const order of settled) {
    const credit = add(order.receiptAmount, -order.receiptRemain)
    const share = Math.max(0, Math.min(credit, used))
    order.receiptAmount = add(order.receiptAmount, -share)
    used = add(used, -share)
  }
  return settled.filter(({ receiptAmount }) => receiptAmount).slice(0, maxReceiptOrderNum)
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
  const { receiptOrders } = entry
  const kept = calcReceiptTotalAmount(receiptOrders.filter((order) => !follows(order)))
  let left = toBig(settledAmountOf(entry)).minus(kept)
  const oldestFirst = receiptOrders.filter(follows).sort(byAge)
  const shares = new Map<OpenOrder, number>()
  const pay = (order: OpenOrder, most: number) => {
    const before = shares.get(order) ?? 0
    const more = Math.max(0, Math.min(add(most, -before), toNumber(left)))
    shares.set(order, add(before, more))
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
      const due = besides > 0 && amountDue(besides, discountAmount, given.places)
      return { receiptAmount: due || undefined }
    }
    // What went back for a return is, without the return, a refund.
    return receiptAmount < 0 ? { receiptAmount: -receiptAmount, payOrCharge: 1 } : {}
  }
  const follows = ({ ordersSn, receiptRemain }: OpenOrder) =>
    receiptRemain > 0 && !given.givenShares.has(ordersSn)
  const inFull = receiptOrders.map((order) =>
    follows(order) ? { ...order, receiptAmount: order.receiptRemain } : order,
  )
  if (given.isAmountGiven) {
    const { isAllPaid, bookedShares } = given
    return { receiptOrders: isAllPaid ? inFull : spread(entry, follows, bookedShares) }
  }
  const total = calcReceiptTotalAmount(inFull)
  // Money that was paid before covers what is due, and is not paid out.
  const whole = Math.max(add(total, besides), Math.min(total, 0))
  const due = amountDue(whole, discountAmount, given.places)
  return { receiptOrders: inFull, receiptAmount: due, payOrCharge: 0 }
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
