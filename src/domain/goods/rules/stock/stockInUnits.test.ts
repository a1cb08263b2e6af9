/*
 * Checks how an amount in main units is spelled out in the given units.
 */
import { expect, it } from 'vitest'
import { inUnits } from './stockInUnits'

const bottle = { unitName: '瓶', rate: 1 }
const box = { unitName: '箱', rate: 12 }
const glass = { unitName: '杯', rate: 0.25 }

// 13.6 is 12 + 1 + 0.6, and 0.6 / 0.25 makes 2.4 of the smallest unit. 25 / 12 is cut to 2.08.
it.each([
  [25, [bottle, box], '2箱1瓶'],
  [24, [bottle, box], '2箱'],
  [-5, [bottle, box], '-5瓶'],
  [0.5, [bottle, box], '0.5瓶'],
  [0, [bottle, box], '0'],
  [13.6, [bottle, box, glass], '1箱1瓶2.4杯'],
  [25, [bottle, box, box, bottle], '2箱1瓶'],
  [25, [box], '2.08箱'],
])('%d in %j is %s', (number, units, text) => {
  expect(inUnits(number, units, 2)).toBe(text)
})
