/*
 * Checks how the amount and the orders' shares follow each other in `useAmountAndShares`. Each row
 * of the table names a starting entry, the steps that a user takes, and the amount and shares that
 * must result. The steps are small functions made by helpers such as `settleAll` and `keepOnly`,
 * and they run in order on one form and its entry, as later results depend on what was typed
 * before.
 */
import { expect, it } from 'vitest'
import type { Amounts } from '../rules/shares'
import type { OpenOrder } from '../types'
import { useAmountAndShares } from './useAmountAndShares'

/**
 * The share starts out as the full sum owed.
 */
const order = (ordersSn: string, owed: number): OpenOrder => ({
  ordersSn,
  receiptRemain: owed,
  receiptAmount: owed,
})
const small = order('XS1', 240)
const large = order('XS2', 360)
/**
 * A return counts below 0, so it lowers what the orders come to.
 */
const returned = order('XT1', -100)

type Step = (form: ReturnType<typeof useAmountAndShares>, entry: Amounts) => void

/**
 * Proposes the whole debt, as no `asked` orders are given. For a refund the sign is turned: a
 * balance of -100 becomes 100 to pay back, and 95 after a let-off of 5.
 */
const settleAll =
  (balance: number, ...orders: OpenOrder[]): Step =>
  (form, { payOrCharge }) =>
    form.propose(orders, undefined, payOrCharge ? -balance : balance)
const letOff =
  (discount: number): Step =>
  (form) =>
    form.typeAmount('discountAmount', discount)
/**
 * Goes through `setOrders`, which lets a missing or zero amount be worked out again.
 */
const keepOnly =
  (...orders: OpenOrder[]): Step =>
  (form) =>
    form.setOrders(orders)
/**
 * Goes through `renewOrders`, which keeps a given amount even at 0. That is why the order read
 * again still ends with 0.
 */
const readAgain =
  (...orders: OpenOrder[]): Step =>
  (form) =>
    form.renewOrders(orders)
/** What she typed into a correction comes back to one whose orders have been paid by others since. */
const resume =
  (amount: number, ...typed: (number | undefined)[]): Step =>
  (form, { receiptOrders }) =>
    form.resume({
      receiptAmount: amount,
      receiptOrders: receiptOrders.map((one, at) => ({
        ...one,
        receiptRemain: 1000,
        receiptAmount: typed[at],
      })),
    })
/**
 * Lowers the share of the last order; without orders it does nothing.
 */
const lowerLast =
  (share: number): Step =>
  (form, { receiptOrders }) =>
    receiptOrders.slice(-1).forEach((last) => form.typeShare(last, share))
const typeAmount =
  (amount: number): Step =>
  (form) =>
    form.typeAmount('receiptAmount', amount)

/**
 * Of the 800 owed, the orders make up 240 + 360 = 600, so 200 is paid besides them. Without the
 * large order the amount is 240 + 200 = 440, without either it is 200, and with the last share at
 * 100 it is 240 + 100 + 200 = 540.
 */
const whole = settleAll(800, small, large)
const blank: Amounts = { payOrCharge: 0, receiptOrders: [] }
const refund: Amounts = { ...blank, payOrCharge: 1 }
/**
 * Its amount is set from the start and therefore counts as given: taking an order off leaves it at
 * 800.
 */
const booked: Amounts = { ...blank, receiptAmount: 800, receiptOrders: [small, large] }

// The columns are name, starting entry, steps, expected amount and expected shares. Where less is
// owed than the orders come to, the difference was paid before: 400 owed against 600 gives -200,
// so the small order alone needs 240 - 200 = 40. With 100 owed the difference is -500, and the
// amount stops at 0 instead of going negative. A second let-off replaces the first, as in 440 -
// 0.88 = 439.12.
it.each<[string, Amounts, Step[], number | undefined, number[]]>([
  ['orders', blank, [settleAll(600, small, large), keepOnly(small)], 240, [240]],
  ['orders, all taken off', blank, [settleAll(600, small, large), keepOnly()], undefined, []],
  ['no orders, as a supplier', blank, [settleAll(200), letOff(5)], 195, []],
  ['an opening debt and orders', blank, [whole], 800, [240, 360]],
  ['both, an order taken off', blank, [whole, keepOnly(small)], 440, [240]],
  [
    'both, and the order put back',
    blank,
    [whole, keepOnly(small), keepOnly(small, large)],
    800,
    [240, 360],
  ],
  ['both, all orders taken off', blank, [whole, keepOnly()], 200, []],
  ['both, a share lowered', blank, [whole, lowerLast(100)], 540, [240, 100]],
  ['both, with a let-off before', blank, [letOff(0.88), whole, keepOnly(small)], 439.12, [240]],
  [
    'both, with a let-off after',
    blank,
    [whole, keepOnly(small), letOff(5), letOff(0.88)],
    439.12,
    [240],
  ],
  ['both, until an amount is typed', blank, [whole, typeAmount(300), keepOnly(small)], 300, [240]],
  [
    'a return as well',
    blank,
    [settleAll(700, small, large, returned), keepOnly(small, returned)],
    340,
    [240, -100],
  ],
  [
    'orders that are paid in part',
    blank,
    [settleAll(400, small, large), keepOnly(small)],
    40,
    [240],
  ],
  ['orders of which one is paid', blank, [settleAll(100, small, large), keepOnly(small)], 0, [240]],
  [
    'more than returns, with a let-off after',
    blank,
    [settleAll(440, small, order('XT2', -300)), letOff(5)],
    435,
    [240, -300],
  ],
  [
    'more than returns, with a let-off before',
    blank,
    [letOff(5), settleAll(440, small, order('XT2', -300))],
    435,
    [240, -300],
  ],
  ['money to pay back, with a let-off before', refund, [letOff(5), settleAll(-100)], 95, []],
  ['money to pay back, with a let-off after', refund, [settleAll(-100), letOff(5)], 95, []],
  [
    'orders by hand, with money that was paid before',
    blank,
    [keepOnly(small, large), typeAmount(449), typeAmount(450)],
    450,
    [240, 360],
  ],
  [
    'an order, all paid before, that is read again',
    blank,
    [keepOnly(small), typeAmount(0), lowerLast(240), readAgain(small)],
    0,
    [240],
  ],
  ['a correction, with a new amount', booked, [resume(500)], 500, [240, 260]],
  ['a correction, with a higher one', booked, [resume(900)], 900, [240, 360]],
  ['a correction, with a new share', booked, [resume(800, 100)], 800, [100, 360]],
  ['nothing anew, as a correction', booked, [keepOnly(small)], 800, [240]],
])('settles the whole of %s', (_, start, steps, amount, shares) => {
  // The form writes into the entry, and `blank` starts many rows, so each run gets a copy. It is
  // shallow: the order objects are still the shared ones.
  const entry = { ...start }
  // Amounts have 2 decimal places. The entry counts as all paid at exactly 450, where both orders
  // keep their full shares although these total 600; at 449 it does not.
  const form = useAmountAndShares(entry, 2, () => entry.receiptAmount === 450)
  for (const step of steps) step(form, entry)
  expect(entry.receiptAmount).toBe(amount)
  expect(entry.receiptOrders.map(({ receiptAmount }) => receiptAmount)).toEqual(shares)
})
