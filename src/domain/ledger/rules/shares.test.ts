import { expect, it } from 'vitest'
import type { OpenOrder } from '../types'
import { settlementOf } from './shares'

const order = (ordersSn: string, receiptRemain: number): OpenOrder => ({ ordersSn, receiptRemain })

const sale = order('XS2', 19.2)
const older = order('XS1', 50)
const returned = order('XT1', -12)
const lowered = order('XS0', -5)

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
  const shares = settled.orders.slice(1).map((one) => [one.ordersSn, one.receiptAmount])
  expect(settled.amount).toBe(amount)
  expect(settled.orders[0]).toBe(sale)
  expect(Object.fromEntries(shares)).toEqual(credits)
})
