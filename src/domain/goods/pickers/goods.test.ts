/*
 * Checks the sort direction for a first choice, a repeated one, a change of column, and the update
 * time, which stays downward.
 */
import { expect, it } from 'vitest'
import { nextOrder } from './goods'

it.each([
  ['name', undefined, 'desc'],
  ['name', { sidx: 'name', sord: 'desc', text: '' }, 'asc'],
  ['goodsSn', { sidx: 'name', sord: 'desc', text: '' }, 'desc'],
  ['updateTime', { sidx: 'updateTime', sord: 'desc', text: '' }, 'desc'],
] as const)('choosing %s after %j sorts %s', (sidx, current, sord) => {
  expect(nextOrder(sidx, current)).toBe(sord)
})
