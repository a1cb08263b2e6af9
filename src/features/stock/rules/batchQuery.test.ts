/*
 * Checks that a repeated sort key goes up, down and then off, and that half-days become local
 * hours.
 */
import { expect, test } from 'vitest'
import { nextBatchSort, pickUpTimeOf } from './batchQuery'

test.each([
  ['', '', 'number asc'],
  ['number', 'asc', 'number desc'],
  ['number', 'desc', ' '],
  ['expireDate', 'desc', 'number asc'],
])('sorting by stock after "%s %s"', (sidx, sord, next) => {
  expect(Object.values(nextBatchSort({ sidx, sord }, 'number')).join(' ')).toBe(next)
})

test.each([
  ['1', 9],
  ['2', 15],
])('half-day %s is sent as %d o’clock', (lastId, hour) => {
  // `Date` counts months from 0, so 2 is March.
  expect(pickUpTimeOf({ date: '2026-03-15', lastId })).toBe(new Date(2026, 2, 15, hour).getTime())
})
