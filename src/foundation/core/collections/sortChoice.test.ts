/*
 * Each row gives the current sort, the tapped column and the expected order: tapping the same
 * column flips it, another starts by its name.
 */
import { expect, it } from 'vitest'
import { nextSort, type SortChoice } from './sortChoice'

it.each<[SortChoice<string>, string, string]>([
  [{ sidx: 'balance', sord: 'desc' }, 'clientName', 'asc'],
  [{ sidx: 'clientName', sord: 'asc' }, 'clientName', 'desc'],
  [{ sidx: 'clientName', sord: 'asc' }, 'balance', 'desc'],
  [{ sidx: 'balance', sord: 'desc' }, 'balance', 'asc'],
])('after %o, a tap on %s sorts %s', (sort, sidx, sord) => {
  expect(nextSort(sort, sidx)).toEqual({ sidx, sord })
})
