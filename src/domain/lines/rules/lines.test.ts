/*
 * Checks which setting decides how a line's amount is rounded.
 */
import { expect, it } from 'vitest'
import { lineAmount } from './lines'
import { PLAIN_POLICY } from './policy'
import { sampleLine } from './sampleGoods'

// 0.333 × 5
it.each([
  [0, false, 2],
  [0, true, 1.67],
  [2, true, 1.67],
  [4, true, 1.665],
])('with %s price places and cents: %s, a line comes to %s', (pricePrecision, hasCents, amount) => {
  // Cents matter only at 0 price places; otherwise the price places decide, so 4 keeps 1.665
  // whole.
  const line = { ...sampleLine(), quantity: 0.333, truePrice: 5 }
  expect(lineAmount(line, { ...PLAIN_POLICY, pricePrecision, hasCents })).toBe(amount)
})
