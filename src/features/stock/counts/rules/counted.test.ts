/*
 * Checks that `toUnit` removes noise before it cuts: 2.33333 / 0.333333 gives 7, not 6.
 */
import { expect, it } from 'vitest'
import { toUnit } from './counted'

it.each([
  [1.5, 1, 1],
  [2.333331, 0.333333, 7],
  [2.33333, 0.333333, 7],
])('%d main units at a rate of %d open as %d in whole numbers', (number, rate, quantity) => {
  expect(toUnit({ number, rate }, 0).quantity).toBe(quantity)
})
