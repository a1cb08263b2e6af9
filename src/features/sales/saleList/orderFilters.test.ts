/*
 * Checks how the other bound follows when a period grows too long, and which client fields the
 * combined query holds.
 */
import { expect, it } from 'vitest'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import { sharedQuery } from '@/domain/documents/list/listFilters'
import { limitOrderPeriod, ownQuery } from './orderFilters'

// Counting 367 days on from 2023-01-01 gives 2024-01-03, and the last row counts the same way
// back. The first row is just within the limit, so its bound stays and no message comes.
it.each([
  ['begin', '2023-01-01', '2024-01-02', '2024-01-02', undefined],
  ['begin', '2023-01-01', '2024-06-01', '2024-01-03', '已将查询结束时间调前'],
  ['end', '2022-01-01', '2024-01-03', '2023-01-01', '已将查询开始时间调后'],
] as const)(
  'with a new %s, %s to %s leaves the other bound at %s',
  (moved, begin, end, day, told) => {
    const { time, message } = limitOrderPeriod(moved, begin, end)
    expect([dateFormat(time, DATE), message]).toEqual([day, told && expect.stringContaining(told)])
  },
)

it('sends store 0, and a client in place of "no client"', () => {
  const filters = {
    store: { val: 0, text: '公共门店' },
    party: { val: 7, text: '张丽' },
    clientIsNull: true,
  }
  // Keys that are undefined are ignored by toEqual, so the unused filters need no mention.
  expect({ ...sharedQuery(filters), ...ownQuery(filters) }).toEqual({ storeId: 0, clientId: 7 })
})
