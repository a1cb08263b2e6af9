/*
 * Checks the rules for returns with exchange: how much may come back, what a batch must hold, and
 * which way the money goes.
 */
import { describe, expect, it } from 'vitest'
import type { OrderLine } from '@/domain/lines/rules/types'
import { isShortOfBatch, moneyWaysOf, overReturnedGoods } from './exchange'

const line = (type: 1 | 2, quantity: number, rate = 1) =>
  ({ goodsSn: 'A', type, quantity, rate, batch: { batchSn: 'B', batchSnNumber: 10 } }) as OrderLine

describe('a return with exchange', () => {
  // 2 boxes of 12 and 5 pieces make 29, so 28 is too few and 29 just enough. The 9 sold pieces do
  // not count.
  it.each([
    [28, ['A']],
    [29, []],
    [undefined, []],
  ])('of 2 boxes of 12 and 5 pieces, with %s returnable', (most, over) => {
    const returnable = new Map(most === undefined ? [] : [['A', most]])
    expect(overReturnedGoods([line(2, 2, 12), line(2, 5), line(1, 9)], returnable)).toEqual(over)
  })

  it('sets what comes back against what leaves a batch', () => {
    const sold = line(1, 12)
    expect(isShortOfBatch(sold, [sold])).toBe(true)
    // 12 leave and 3 come back: 9 fit in the batch of 10.
    expect(isShortOfBatch(sold, [sold, line(2, 3)])).toBe(false)
  })

  // 30 less 45.50 is -15.50, due to the shop. Adding 20 makes 4.50, due to the client.
  it.each([
    [{ promotionAmount: 0 }, true, true],
    [{ promotionAmount: 20 }, false, false],
    [{ promotionAmount: 0, payOrCharge: 0 }, true, false],
  ])('of 30 against 45.50 with %o', (order, isDueToShop, isPaidToShop) => {
    const lines = [
      { type: 2, trueAmount: -30 },
      { type: 1, trueAmount: 45.5 },
    ]
    expect(moneyWaysOf({ itemType: 2, ...order }, lines)).toEqual({ isDueToShop, isPaidToShop })
  })
})
