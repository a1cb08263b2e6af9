import { expect, it } from 'vitest'
import type { OpenOrder } from '../types'
import { settledBy } from './shares'

const order = (ordersSn: string, receiptRemain: number, receiptAmount?: number): OpenOrder => ({
  ordersSn,
  receiptRemain,
  receiptAmount,
})

const sale = order('XS2', 19.2, 19.2)
const older = order('XS1', 50)
const returned = order('XT1', -12)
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
  const settled = settledBy(named, open, left)
  expect(
    Object.fromEntries(settled.map(({ ordersSn, receiptAmount }) => [ordersSn, receiptAmount])),
  ).toEqual(shares)
})
