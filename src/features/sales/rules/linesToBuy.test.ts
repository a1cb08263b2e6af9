/*
 * Checks how the lines of a sale become lines for a supplier: one for each unit of the goods,
 * without what concerned the client.
 */
import { expect, it } from 'vitest'
import type { OrderGood } from '../types'
import { linesToBuy } from './linesToBuy'

const line = (unitId: number, unitQuantity: number, remark = '') =>
  ({ goodsSn: 'A', unitId, unitQuantity, quantity: unitQuantity, remark }) as OrderGood

// Unit 1 adds up to 2 + 3.5 = 5.5 and keeps its place before unit 2. A remark survives only if no
// later line merged into it has one.
it.each<[string, OrderGood[], [number, string][]]>([
  [
    'one unit at its first place',
    [line(1, 2), line(2, 1), line(1, 3.5)],
    [
      [5.5, ''],
      [1, ''],
    ],
  ],
  ['at the quantity precision', [line(1, 0.333), line(1, 0.333)], [[0.666, '']]],
  ['keeping a first remark', [line(1, 1, '甲'), line(1, 1)], [[2, '甲']]],
  ['taking no later remark', [line(1, 1), line(1, 1, '乙')], [[2, '']]],
  ['dropping two remarks', [line(1, 1, '甲'), line(1, 1, '乙')], [[2, '']]],
])('merges %s', (_, lines, expected) => {
  expect(linesToBuy(lines, 3).map((one) => [one.unitQuantity, one.remark])).toEqual(expected)
})

it('leaves the client’s price, gift and batch behind', () => {
  const sold: OrderGood = { ...line(1, 1), truePrice: 9, discount: 90, isGift: 1, batchSn: 'P1' }
  // The price becomes 0 and the discount 100, whatever the sale had.
  expect(linesToBuy([sold], 2)).toMatchObject([
    { truePrice: 0, discount: 100, isGift: 0, batchSn: undefined },
  ])
})
