/*
 * Checks that saved ids find their way back to edited lines, and that returned goods cost no more
 * than their sale now asks.
 */
import { expect, it } from 'vitest'
import { SAMPLE_BOX, SAMPLE_POLICY, sampleLine } from '@/domain/lines/rules/sampleGoods'
import type { OrderGood } from '../types'
import { atPricesSold, withSavedIds } from './orderLines'

// An id still in the draft is kept and not given out twice: where a line holds 2, the other gets
// 1. The stale 9 is replaced.
it.each([
  ['saved by this editor', [{ isDraftSave: true }, { isDraftSave: true }], [1, 2]],
  ['loaded before', [{ isDraftSave: true, orderGoodsId: 2 }, { isDraftSave: true }], [2, 1]],
  ['added since', [{}, { isDraftSave: true }], [undefined, 1]],
  ['taken out, saved and put back', [{ isDraftSave: true, orderGoodsId: 9 }], [1]],
])('a line that was %s has the id of its own line in the draft', (_, lines, expected) => {
  const saved = [1, 2].map((id) => ({ id, goodsSn: sampleLine().goodsSn, unitId: 1 }))
  const named = withSavedIds(lines.map(sampleLine), [{ id: 3, goodsSn: 'X', unitId: 1 }, ...saved])
  expect(named.map((line) => line.orderGoodsId)).toEqual(expected)
})

const BOX = { goodsSn: 'A', unitId: SAMPLE_BOX.unitId, rate: SAMPLE_BOX.rate }

// A box at 96 holds 12 bottles, so a bottle comes back at 8. Exchange goods keep their price, and
// so do goods from elsewhere; copied goods no longer on the sale drop to 0.
it.each([
  ['a box', 'a box at 96', BOX, 120, 96],
  ['a box', 'a box at 120', BOX, 120, 120],
  ['a bottle', 'a box at 96', {}, 10, 8],
  ['a bottle', 'a box at 100', {}, 8.33, 8.33],
  ['goods taken off the sale', 'a box at 96', { goodsSn: 'B', copyTimeStamp: 5 }, 10, 0],
  ['goods from elsewhere', 'a box at 96', { goodsSn: 'B' }, 10, 10],
  ['a bottle in exchange', 'a box at 96', { type: 1 as const }, 10, 10],
])('%s, where the sale has %s, comes back at no more', (_, sold, changes, truePrice, expected) => {
  // The sale's price is read from the last word of the case's text.
  const asked = Number(sold.split(' ').at(-1))
  const orderGood = [{ ...BOX, price: asked, discount: 100, truePrice: asked } as OrderGood]
  const line = sampleLine({ type: 2, price: truePrice, truePrice, ...changes })
  const [now] = atPricesSold([line], orderGood, SAMPLE_POLICY)
  expect(now?.truePrice).toBe(expected)
})
