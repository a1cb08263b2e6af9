import { expect, it } from 'vitest'
import type { OpenOrder } from '../types'
import { closedUnnamed, settlementOf } from './shares'

const order = (ordersSn: string, receiptRemain: number): OpenOrder => ({ ordersSn, receiptRemain })

const sale = order('XS2', 19.2)
const older = order('XS1', 50)
const returned = order('XT1', -12)
const lowered = order('XS0', -5)

const sharesOf = (orders: OpenOrder[]) =>
  Object.fromEntries(orders.map(({ ordersSn, receiptAmount }) => [ordersSn, receiptAmount]))

// Her balance is what is open, less money that names no document, plus an opening debt.
it.each<[string, OpenOrder[], number, number, Record<string, number>]>([
  ['money that was paid in advance', [sale], 7.2, 7.2, {}],
  ['a return', [sale, returned], 7.2, 7.2, { XT1: -12 }],
  [
    'a sale that became smaller, and a return',
    [sale, returned, lowered],
    2.2,
    2.2,
    { XS0: -5, XT1: -12 },
  ],
  ['a part of a return', [sale, order('XT1', -30)], -10.8, 0, { XT1: -19.2 }],
  ['a return, as far as no advance does', [sale, returned], -0.8, 0, { XT1: -11.2 }],
  ['an advance, and leaves a return open', [sale, returned], -50, 0, {}],
  [
    'a return, as far as no older order needs it',
    [sale, older, order('XT1', -60)],
    9.2,
    9.2,
    { XT1: -10 },
  ],
  [
    'a return that an opening debt has used up too',
    [sale, order('XT1', -24)],
    0.2,
    0.2,
    { XT1: -24 },
  ],
])('pays for an order with %s', (_, open, balance, amount, credits) => {
  const settled = settlementOf([sale], open, balance)
  expect(settled.amount).toBe(amount)
  expect(settled.orders[0]).toBe(sale)
  expect(sharesOf(settled.orders.slice(1))).toEqual(credits)
})

it.each<[string, number | undefined, OpenOrder[], number, Record<string, number>]>([
  ['a whole debt', undefined, [sale, returned], 0, { XS2: 19.2, XT1: -12 }],
  ['a whole debt but for a discount', 1, [sale], 0, { XS2: 19.2 }],
  ['an opening debt but for a discount', 1, [returned], 0, {}],
  ['a part of her credit', undefined, [returned, lowered], -10, { XS0: -5, XT1: -2 }],
  ['an advance', undefined, [returned], -12, {}],
])('closes by itself what is open when %s is paid', (_, discountAmount, open, left, shares) => {
  expect(sharesOf(closedUnnamed(open, discountAmount, left))).toEqual(shares)
})
