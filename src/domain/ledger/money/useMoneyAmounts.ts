import { computed, reactive, shallowRef } from 'vue'
import { add } from '@/foundation/core/numbers/exact'
import {
  type Amounts,
  amountsOf,
  balanceAfter,
  calcReceiptTotalAmount,
  reopened,
  type Said,
  settledAmountOf,
  surplusOf,
} from '../rules/shares'
import type { OpenOrder } from '../types'

const NOTHING: Amounts = { payOrCharge: 0, receiptOrders: [] }

const numbersOf = (orders: readonly OpenOrder[]) => orders.map(({ ordersSn }) => ordersSn)

export interface MoneyParty {
  partyId: () => number
  /** As read last. Above 0 it is owed. */
  balance: () => number | undefined
}

/**
 * The figures of a money entry. Only what the user has said and what the back end has told is kept, and whatever
 * either changes, the figures follow from both.
 */
export function useMoneyAmounts(
  initial: Amounts,
  { partyId, balance }: MoneyParty,
  places: number,
) {
  const { payOrCharge, receiptAmount, discountAmount, receiptOrders } = initial
  const said = reactive<Said>({
    payOrCharge,
    receiptAmount,
    discountAmount,
    settles: numbersOf(receiptOrders),
    takenOff: [],
    typed: {},
    kept: receiptOrders.length > 0,
  })
  const open = shallowRef<readonly OpenOrder[]>(receiptOrders)

  const bookedFor = partyId()
  /** In a correction: what is stored for this party. Her balance counts it already. */
  const booked = computed(() => (partyId() === bookedFor ? initial : NOTHING))
  const before = computed(() => {
    const now = balance()
    return now === undefined ? undefined : add(now, settledAmountOf(booked.value))
  })
  const amounts = computed(() =>
    amountsOf(said, { balance: before.value, open: open.value }, places),
  )
  const after = computed(() =>
    before.value === undefined ? undefined : balanceAfter(before.value, amounts.value),
  )
  const ordersTotal = computed(() => calcReceiptTotalAmount(amounts.value.receiptOrders))
  const surplus = computed(() => surplusOf(amounts.value, places))
  /** Unless money that was booked before pays for the rest of the orders, as with the whole debt. */
  const isShort = computed(() => {
    const left = after.value
    const isPaid = left !== undefined && (ordersTotal.value < 0 ? left >= 0 : left <= 0)
    return said.receiptAmount !== undefined && !said.kept && surplus.value < 0 && !isPaid
  })

  const say = (changes: Partial<Said>) => Object.assign(said, { kept: false }, changes)

  const typeAmount = (field: 'receiptAmount' | 'discountAmount', amount?: number | null) =>
    say({ [field]: amount ?? 0 })

  const typeShare = (ordersSn: string, share?: number | null) =>
    say({ typed: { ...said.typed, [ordersSn]: share ?? undefined } })

  const namedOrders = () => {
    const numbers = numbersOf(amounts.value.receiptOrders)
    return open.value.filter(({ ordersSn }) => numbers.includes(ordersSn))
  }

  /** An amount that was given stays, unless it is 0. */
  function setOrders(orders: readonly OpenOrder[]) {
    const numbers = numbersOf(orders)
    if (!amounts.value.receiptAmount) say({ payOrCharge: 0, receiptAmount: undefined })
    open.value = reopened(open.value, orders)
    const others = numbersOf(open.value).filter((ordersSn) => !numbers.includes(ordersSn))
    const typed = Object.entries(said.typed).filter(([ordersSn]) => numbers.includes(ordersSn))
    say({
      typed: Object.fromEntries(typed),
      ...(said.settles ? { settles: numbers } : { takenOff: others }),
    })
  }

  const removeOrder = (ordersSn: string) =>
    setOrders(namedOrders().filter((order) => order.ordersSn !== ordersSn))

  return {
    said,
    open,
    booked,
    amounts,
    after,
    hasOrders: computed(() => amounts.value.receiptOrders.length > 0),
    ordersTotal,
    surplus,
    isShort,
    say,
    typeAmount,
    typeShare,
    namedOrders,
    setOrders,
    removeOrder,
  }
}
