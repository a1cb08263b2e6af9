/*
 * Pins the sort direction: only the current field, when descending, turns ascending, and an empty
 * field clears the direction.
 */
import { expect, test } from 'vitest'
import { nextSort } from './goodsQuery'

test.each([
  ['name', 'desc', 'name', 'asc'],
  ['name', 'asc', 'name', 'desc'],
  ['name', 'desc', 'goodsSn', 'desc'],
  ['name', 'asc', '', ''],
])('sorted by %s %s, choosing "%s" gives "%s"', (sidx, sord, chosen, direction) => {
  expect(nextSort({ sidx, sord }, chosen)).toEqual({ sidx: chosen, sord: direction })
})
