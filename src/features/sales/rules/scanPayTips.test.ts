/*
 * Checks around midnight of the 8th, in local time, when a closed invitation returns; month index
 * 4 is May.
 */
import { expect, it } from 'vitest'
import { isAutoOpenScanPayTips } from './scanPayTips'

const at = (day: number, hour = 0) => new Date(2026, 4, day, hour)

it.each([
  [undefined, at(7, 23), false],
  [undefined, at(8), true],
  [at(7), at(8, 1), true],
  [at(8, 9), at(8, 10), false],
  [at(8, 9), at(31), false],
])('closed at %s, the invitation shows at %s: %s', (closedAt, now, isShown) => {
  expect(isAutoOpenScanPayTips(closedAt?.getTime(), now)).toBe(isShown)
})
