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

/** The money and what is let off, below 0 where it goes back. Without money the orders tell the way. */
export function settledAmountOf(entry: Amounts): number {
  const amount = realAmountOf(entry)
  const way = amount || calcReceiptTotalAmount(entry.receiptOrders)
  return toNumber(toBig(amount).plus(toBig(entry.discountAmount).times(way < 0 ? -1 : 1)))
}

export const balanceAfter = (balance: number, entry: Amounts) =>
  add(balance, -settledAmountOf(entry))

/** What changes hands for that total: a discount lessens it, whichever way it goes. */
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

/** What the user has said of the figures. All else follows from it and from what the back end tells. */
export interface Said {
  payOrCharge: 0 | 1
  /** Typed, or booked. Otherwise it follows the orders. */
  receiptAmount?: number
  discountAmount?: number
  /** The orders that it is for, by their numbers. Missing where it is for the whole debt. */
  settles?: string[]
  /** Of the whole debt. */
  takenOff: string[]
  /** The shares that she has typed, by the orders' numbers. */
  typed: Record<string, number | undefined>
  /** In a correction: she has said nothing of this anew, so all shares are as booked. */
  kept: boolean
}

/** What the back end last told, apart from the entry itself. */
export interface Told {
  /** Above 0 it is owed. */
  balance?: number
  /** The open orders, as far as they were asked for. One that was booked comes with its share. */
  open: readonly OpenOrder[]
}

const byAge = (a: OpenOrder, b: OpenOrder) =>
  (a.businessTime ?? 0) - (b.businessTime ?? 0) || a.ordersSn.localeCompare(b.ordersSn)

/**
 * What an entry settles that leaves this balance: the orders that it names, and all others once nothing is owed.
 * Then credits, such as returns, are closed, the oldest first, until what stays open comes to that balance.
 */
export function settledBy(
  named: readonly OpenOrder[],
  open: readonly OpenOrder[],
  left: number,
): OpenOrder[] {
  const others = open.filter(({ ordersSn }) => !named.some((order) => order.ordersSn === ordersSn))
  const unnamed = others.sort(byAge).map((order) => ({ ...order, receiptAmount: 0 }))
  const settled = [...named, ...unnamed].map((order) => {
    const isClosed = left <= 0 && order.receiptRemain > 0
    return { ...order, receiptAmount: isClosed ? order.receiptRemain : (order.receiptAmount ?? 0) }
  })
  const staysOpen = sumBy(settled, (order) => order.receiptRemain).minus(
    calcReceiptTotalAmount(settled),
  )
  let used = add(left, -staysOpen)
  for (const order of settled) {
    const credit = add(order.receiptAmount, -order.receiptRemain)
    const share = Math.max(0, Math.min(credit, used))
    order.receiptAmount = add(order.receiptAmount, -share)
    used = add(used, -share)
  }
  return settled.filter(({ receiptAmount }) => receiptAmount).slice(0, maxReceiptOrderNum)
}

/**
 * The money that the other shares leave pays these orders, the oldest first, and before all what was booked: an
 * order that has grown since takes nothing from another.
 */
function spread(entry: Amounts, orders: readonly OpenOrder[]): Amounts {
  const asked = sumBy(orders, (order) => order.receiptRemain)
  let left = add(settledAmountOf(entry), -calcReceiptTotalAmount(entry.receiptOrders), asked)
  const bookedPart = ({ receiptAmount = 0, receiptRemain }: OpenOrder) =>
    Math.min(receiptAmount, receiptRemain)
  const otherPart = (order: OpenOrder) => add(order.receiptRemain, -bookedPart(order))
  const shares = new Map<string, number>()
  for (const partOf of [bookedPart, otherPart]) {
    for (const order of [...orders].sort(byAge)) {
      const paid = Math.max(0, Math.min(partOf(order), left))
      shares.set(order.ordersSn, add(shares.get(order.ordersSn), paid))
      left = add(left, -paid)
    }
  }
  const receiptOrders = entry.receiptOrders.map((order) => ({
    ...order,
    receiptAmount: shares.get(order.ordersSn) ?? order.receiptAmount,
  }))
  return { ...entry, receiptOrders }
}

/** The orders that the entry is for, before she takes any off. */
function askedOrders({ payOrCharge, settles }: Said, { balance = 0, open }: Told) {
  if (settles) return open.filter(({ ordersSn }) => settles.includes(ordersSn))
  return payOrCharge ? [] : settledBy([], open, Math.min(balance, 0))
}

/**
 * What is due while she gives no amount: her orders, though no more than is owed in all; or the whole debt, which
 * may hold more than its orders, such as an opening debt. What she takes off or lowers stays owed.
 */
function dueFor(
  { payOrCharge, settles }: Said,
  { balance = Infinity }: Told,
  inFull: number,
  total: number,
) {
  const owed = Math.max(payOrCharge ? -balance : balance, 0)
  return settles ? Math.min(total, owed) : Math.max(add(owed, total, -inFull), Math.min(total, 0))
}

/**
 * The figures as they are shown and sent. Until she gives an amount, it is what the orders ask for. From then on
 * it is spread over them, or settles them in full where it leaves nothing owed: the rest was paid before.
 */
export function amountsOf(said: Said, told: Told, places: number): Amounts {
  const { payOrCharge, receiptAmount, discountAmount, takenOff, typed, kept } = said
  const follows = ({ ordersSn, receiptRemain }: OpenOrder) =>
    receiptRemain > 0 && !kept && !(ordersSn in typed)
  const fullShare = (order: OpenOrder) =>
    (!follows(order) && order.receiptAmount) || order.receiptRemain

  const asked = askedOrders(said, told)
  const named = asked.filter(({ ordersSn }) => !takenOff.includes(ordersSn))
  const receiptOrders = named.map((order) => ({
    ...order,
    receiptAmount: order.ordersSn in typed ? typed[order.ordersSn] : fullShare(order),
  }))
  const entry = { payOrCharge, receiptAmount, discountAmount, receiptOrders }

  if (receiptAmount === undefined) {
    const inFull = toNumber(sumBy(asked, fullShare))
    const whole = dueFor(said, told, inFull, calcReceiptTotalAmount(receiptOrders))
    const due = amountDue(whole, discountAmount, places)
    return { ...entry, receiptAmount: due || (named.length > 0 ? 0 : undefined) }
  }
  // What went back for a return is, without the return, a refund.
  if (named.length === 0 && receiptAmount < 0)
    return { ...entry, payOrCharge: 1, receiptAmount: -receiptAmount }
  const { balance = Infinity } = told
  return balance <= settledAmountOf(entry) ? entry : spread(entry, named.filter(follows))
}

/**
 * A page of the open orders as a correction sees them: what the stored payment settles is open
 * again. The back end lists no order that is settled in full, so those lead the first page.
 */
export function reopened(
  listed: readonly OpenOrder[],
  booked: readonly OpenOrder[],
  isFirstPage = true,
) {
  const bookedAs = new Map(booked.map((order) => [order.ordersSn, order]))
  const others = listed.filter(({ ordersSn }) => !bookedAs.has(ordersSn))
  return isFirstPage ? [...booked, ...others] : others
}
