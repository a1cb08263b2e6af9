import { ref } from 'vue'
import { type Amounts, besidesOrders, reconcile, withSettledAmounts } from '../rules/shares'
import type { OpenOrder } from '../types'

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
  let besides = 0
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
      besides,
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
      besides = 0
    }
    keptShares = []
    follow()
  }

  function typeShare(order: OpenOrder, share?: number | null) {
    order.receiptAmount = share ?? undefined
    typedShares.add(order.ordersSn)
    follow()
  }

  function setOrders(chosen: readonly OpenOrder[]) {
    const isChosen = (ordersSn: string) => chosen.some((order) => order.ordersSn === ordersSn)
    for (const ordersSn of typedShares) if (!isChosen(ordersSn)) typedShares.delete(ordersSn)
    keptShares = keptShares.filter(isChosen)
    if (!entry.receiptAmount) isAmountGiven.value = false
    entry.receiptOrders = withSettledAmounts(chosen, entry.receiptOrders)
    follow()
  }

  /** Until an amount is typed, it is the whole debt less the orders that she takes off and what she lets off. */
  function settleAll(amount: number, orders: readonly OpenOrder[]) {
    const settled = withSettledAmounts(orders)
    besides = besidesOrders(amount, settled, entry)
    isAmountGiven.value = false
    entry.receiptOrders = settled
    follow()
  }

  return { isAmountGiven, typeAmount, typeShare, setOrders, settleAll }
}
