/*
 * Checks how money is spread over orders, in both directions. `settledBy` starts from the orders
 * named and the balance that is left, and tells which open orders the money has settled.
 * `amountsOf` starts from what the user has said and gives the amount and the share of each order,
 * and `surplusOf` tells what no order takes up.
 */
import { expect, it } from 'vitest'
import type { OpenOrder } from '../types'
import { amountsOf, type Said, settledBy, surplusOf } from './shares'

const order = (ordersSn: string, receiptRemain: number, receiptAmount?: number): OpenOrder => ({
  ordersSn,
  receiptRemain,
  receiptAmount,
})

/**
 * Carries its full share, so it can stand among the named orders as well as the open ones.
 */
const sale = order('XS2', 19.2, 19.2)
const older = order('XS1', 50)
const returned = order('XT1', -12)
/**
 * Credit under a sale's number: it must be used like a return, by its sign.
 */
const lowered = order('XS0', -5)

// The balance is what stays open, less money that names no document, plus an opening debt.
it.each<[string, OpenOrder[], OpenOrder[], number, Record<string, number>]>([
  ['the whole debt', [], [sale, returned], 0, { XS2: 19.2, XT1: -12 }],
  ['more than the whole debt', [], [sale, older], -2.7, { XS1: 50, XS2: 19.2 }],
  ['an order, with an advance', [sale], [sale], 0, { XS2: 19.2 }],
  ['a part of the last order', [order('XS2', 19.2, 9.2)], [sale, older], 0, { XS1: 50, XS2: 19.2 }],
  ['an order, with credit', [sale], [returned, lowered], 0, { XS2: 19.2, XS0: -5, XT1: -12 }],
  [
    'an order, with a part of a return',
    [sale],
    [order('XT1', -30)],
    -10.8,
    { XS2: 19.2, XT1: -19.2 },
  ],
  ['an order, with an advance and no return', [sale], [returned], -50, { XS2: 19.2 }],
  ['a return that is named before another', [order('XT1', -12, -12)], [lowered], -5, { XT1: -12 }],
  ['a part of her credit', [], [returned, lowered], -10, { XS0: -5, XT1: -2 }],
  ['a return, which an order still needs not', [], [sale, returned], 19.2, { XT1: -12 }],
  ['an advance', [], [returned], -12, {}],
])('settles %s', (_, named, open, left, shares) => {
  // `left` is what may stay open. With -30 open on XT1 and -10.8 left, -19.2 of it is used, just
  // what the sale of 19.2 needs. At -50 left, the return of -12 stays open whole.
  const settled = settledBy(named, open, left)
  expect(
    Object.fromEntries(settled.map(({ ordersSn, receiptAmount }) => [ordersSn, receiptAmount])),
  ).toEqual(shares)
})

const small = order('XS1', 240)
const large = order('XS2', 360)

/**
 * An empty `settles` means no order, while undefined means every open order but those in
 * `takenOff`.
 */
const byHand: Said = { payOrCharge: 0, settles: [], takenOff: [], typed: {}, kept: false }
const both: Said = { ...byHand, settles: ['XS1', 'XS2'] }
const whole: Said = { ...byHand, settles: undefined }
const partly: Said = { ...whole, takenOff: ['XS2'] }
const noOrder: Said = { ...whole, takenOff: ['XS1', 'XS2'] }

// Without `settles`, debt beyond the orders is asked for too: of 800, 600 is orders and 200 is
// older debt, so taking off XS2 leaves 800 - 360 = 440. Orders picked by hand ask for their own
// 600, but for no more than the balance. A let-off lowers the amount and not the shares. A row
// without a list of orders gets the two above, whereas an empty list stays empty.
it.each<[string, Said, number, number | undefined, (number | undefined)[], OpenOrder[]?]>([
  ['nothing', byHand, 800, undefined, []],
  ['orders, one taken off', partly, 600, 240, [240]],
  ['orders, all taken off', noOrder, 600, undefined, []],
  ['no orders, as a supplier', { ...whole, discountAmount: 5 }, 200, 195, [], []],
  ['an opening debt and orders', whole, 800, 800, [240, 360]],
  ['both, an order taken off', partly, 800, 440, [240]],
  ['both, all orders taken off', noOrder, 800, 200, []],
  ['both, a share lowered', { ...whole, typed: { XS2: 100 } }, 800, 540, [240, 100]],
  ['both, with a let-off', { ...partly, discountAmount: 0.88 }, 800, 439.12, [240]],
  ['both, until an amount is typed', { ...partly, receiptAmount: 300 }, 800, 300, [240]],
  ['a return as well', partly, 700, 340, [240, -100], [small, large, order('XT1', -100)]],
  ['orders that are paid in part', partly, 400, 40, [240]],
  ['orders of which one is paid', partly, 100, 0, [240]],
  [
    'more than returns, with a let-off',
    { ...whole, discountAmount: 5 },
    440,
    435,
    [240, -300],
    [small, order('XT2', -300)],
  ],
  ['a refund, with a let-off', { ...whole, payOrCharge: 1, discountAmount: 5 }, -100, 95, []],
  ['orders by hand', both, 800, 600, [240, 360]],
  ['orders by hand, paid in part', both, 450, 450, [240, 360]],
  ['orders by hand, a share lowered', { ...both, typed: { XS2: 180 } }, 510, 420, [240, 180]],
  ['orders by hand, with the whole debt', { ...both, receiptAmount: 450 }, 450, 450, [240, 360]],
  ['an order with credit', { ...both, receiptAmount: 0, typed: { XS1: 240 } }, 560, 0, [240, 0]],
])('settles %s', (_, said, balance, amount, shares, open = [small, large]) => {
  const { receiptAmount, receiptOrders } = amountsOf(said, { balance, open }, 2)
  expect(receiptAmount).toBe(amount)
  expect(receiptOrders.map((one) => one.receiptAmount)).toEqual(shares)
})

/**
 * The sale of 300 is listed first but has the later business time, so the order of the list must
 * not decide which is paid first.
 */
const newer = { ...order('XS2', 300), businessTime: 9 }
const three = { open: [newer, order('XS1', 195), order('XT1', -40)] }

// The return counts in full and adds to the money: 60 + 40 = 100 goes to XS1, the older sale, and
// nothing reaches XS2. A typed share is kept even when the money falls short, which gives a
// surplus of 100 + 40 - 300 = -160.
it.each<[string, Partial<Said>, (number | undefined)[], number]>([
  ['less than the oldest', { receiptAmount: 60 }, [0, 100, -40], 0],
  ['with its discount', { receiptAmount: 200, discountAmount: 5.5 }, [50.5, 195, -40], 0],
  ['more than all', { receiptAmount: 500 }, [300, 195, -40], 45],
  ['around a typed share', { receiptAmount: 300, typed: { XS2: 300 } }, [300, 40, -40], 0],
  ['below a typed share', { receiptAmount: 100, typed: { XS2: 300 } }, [300, 0, -40], -160],
  ['paid back', { receiptAmount: -25, discountAmount: 5 }, [0, 10, -40], 0],
])('spreads a typed amount: %s', (_, said, shares, surplus) => {
  const entry = amountsOf({ ...both, settles: ['XS1', 'XS2', 'XT1'], ...said }, three, 2)
  expect(entry.receiptOrders.map(({ receiptAmount }) => receiptAmount)).toEqual(shares)
  expect(surplusOf(entry, 2)).toBe(surplus)
})

/**
 * The booked shares come to 267.1 + 49 = 316.1, though XS1 now has 312.6 open.
 */
const grown = { open: [order('XS1', 312.6, 267.1), order('XS2', 49, 49)] }
const asBooked = { open: [order('XS1', 240, 240), order('XS2', 360, 360)] }

it.each<[string, Partial<Said>, typeof grown, (number | undefined)[]]>([
  ['another remark', { receiptAmount: 300, discountAmount: 6.1, kept: true }, grown, [267.1, 49]],
  ['as much in all', { receiptAmount: 300, discountAmount: 16.1 }, grown, [267.1, 49]],
  ['more', { receiptAmount: 310, discountAmount: 16.1 }, grown, [277.1, 49]],
  ['less', { receiptAmount: 270, discountAmount: 6.1 }, grown, [267.1, 9]],
  ['a new amount', { receiptAmount: 500 }, asBooked, [240, 260]],
  ['a higher one', { receiptAmount: 900 }, asBooked, [240, 360]],
  ['a new share', { receiptAmount: 800, typed: { XS1: 100 } }, asBooked, [100, 360]],
  ['an order less', { receiptAmount: 300, settles: ['XS1'] }, grown, [300]],
])('a correction with %s keeps what was booked first', (_, said, told, shares) => {
  const { receiptAmount, receiptOrders } = amountsOf({ ...both, ...said }, told, 2)
  expect(receiptAmount).toBe(said.receiptAmount)
  expect(receiptOrders.map((one) => one.receiptAmount)).toEqual(shares)
})

// With no order left to settle, a receipt below 0 turns into a refund of the same size.
it('pays back as a refund what went back for a return that is taken off', () => {
  const said = { ...byHand, receiptAmount: -25 }
  expect(amountsOf(said, { open: [] }, 2)).toMatchObject({ payOrCharge: 1, receiptAmount: 25 })
})
