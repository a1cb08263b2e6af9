import { ref } from 'vue'
import { type Amounts, besidesOrders, reconcile, withSettledAmounts } from '../rules/shares'
import type { OpenOrder } from '../types'

/** What an amount that she has not typed is for. */
interface Proposal {
  /** Missing where it is the whole debt. */
  asked?: readonly OpenOrder[]
  /** All that it settles, and what she has taken off since. */
  named: readonly OpenOrder[]
  /** What it pays besides them; below 0 what was paid before. */
  besides: number
}

const CHOSEN_BY_HAND: Proposal = { asked: [], named: [], besides: 0 }

export const without = (orders: readonly OpenOrder[], others: readonly OpenOrder[]) =>
  orders.filter(({ ordersSn }) => !others.some((other) => other.ordersSn === ordersSn))

/**
 * The amount, the discount and the orders' shares: what the user has not typed follows the rest. Where
 * she settles the whole debt, the amount also pays what is owed besides the orders.
 */
export function useAmountAndShares(
  entry: Amounts,
  places: number,
  /** Whether the entry leaves nothing owed. */
  isAllPaid: () => boolean = () => false,
) {
  /** Typed, or booked. */
  const isAmountGiven = ref(entry.receiptAmount !== undefined)
  let proposal = CHOSEN_BY_HAND
  const typedShares = new Set<string>()
  const bookedShares = new Map(
    entry.receiptOrders.map(({ ordersSn, receiptAmount }) => [ordersSn, receiptAmount]),
  )
  /** They stay as they were booked until an amount is changed. */
  let keptShares = [...bookedShares.keys()]

  function follow() {
    const givenShares = new Set([...typedShares, ...keptShares])
    const given = {
      isAmountGiven: isAmountGiven.value,
      isAllPaid: isAllPaid(),
      besides: proposal.besides,
      givenShares,
      bookedShares,
      places,
    }
    Object.assign(entry, reconcile(entry, given))
  }

  function typeAmount(field: 'receiptAmount' | 'discountAmount', amount?: number | null) {
    entry[field] = amount ?? undefined
    if (field === 'receiptAmount') {
      isAmountGiven.value = true
      proposal = CHOSEN_BY_HAND
    }
    keptShares = []
    follow()
  }

  function typeShare(order: OpenOrder, share?: number | null) {
    order.receiptAmount = share ?? undefined
    typedShares.add(order.ordersSn)
    follow()
  }

  /** A given amount stays, also where it is 0 as the orders have been paid before. */
  function renewOrders(chosen: readonly OpenOrder[]) {
    const isChosen = (ordersSn: string) => chosen.some((order) => order.ordersSn === ordersSn)
    for (const ordersSn of typedShares) if (!isChosen(ordersSn)) typedShares.delete(ordersSn)
    keptShares = keptShares.filter(isChosen)
    entry.receiptOrders = withSettledAmounts(chosen, entry.receiptOrders)
    follow()
  }

  function setOrders(chosen: readonly OpenOrder[]) {
    if (!entry.receiptAmount) isAmountGiven.value = false
    renewOrders(chosen)
  }

  /** The orders, each with the share that she has typed, if any. */
  const typedOrders = () =>
    entry.receiptOrders.map((order) => ({
      ...order,
      receiptAmount: typedShares.has(order.ordersSn) ? order.receiptAmount : undefined,
    }))

  /** Takes over what she typed before the stored record was read again, with its `typedOrders`. */
  function resume(before: Omit<Amounts, 'payOrCharge'>) {
    const { receiptAmount, discountAmount, receiptOrders } = before
    const isAsBooked =
      receiptAmount === entry.receiptAmount && discountAmount === entry.discountAmount
    if (!isAsBooked) keptShares = []
    const typed = receiptOrders.filter((order) => order.receiptAmount !== undefined)
    for (const { ordersSn } of typed) typedShares.add(ordersSn)
    const read = new Map(entry.receiptOrders.map((order) => [order.ordersSn, order]))
    const orders = receiptOrders.map((order) => read.get(order.ordersSn) ?? order)
    Object.assign(entry, { receiptAmount, discountAmount, receiptOrders: typed })
    renewOrders(orders)
  }

  /**
   * Until an amount is typed, it pays these orders less those that she takes off and what she lets off; with
   * a debt, also what that holds besides them. The shares that she has typed stay.
   */
  function propose(named: readonly OpenOrder[], asked?: readonly OpenOrder[], debt?: number) {
    const typed = entry.receiptOrders.filter(({ ordersSn }) => typedShares.has(ordersSn))
    const besides = debt === undefined ? 0 : besidesOrders(debt, withSettledAmounts(named))
    proposal = { asked, named, besides }
    isAmountGiven.value = false
    entry.receiptOrders = withSettledAmounts(named, typed)
    follow()
  }

  /** For what an amount is to be proposed anew, and what stays off then. */
  function wishes() {
    const { asked, named } = proposal
    const takenOff = without(named, entry.receiptOrders)
    const added = without(entry.receiptOrders, named)
    return { asked: asked && [...without(asked, takenOff), ...added], takenOff }
  }

  return {
    isAmountGiven,
    typeAmount,
    typeShare,
    setOrders,
    renewOrders,
    typedOrders,
    resume,
    propose,
    wishes,
  }
}
