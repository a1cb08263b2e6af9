/*
 * Feeds each order into the next tap and checks the query after every step, from the first column
 * down to the empty order.
 */
import { expect, it } from 'vitest'
import { sortQuery, tapColumn } from './query'

it('sorts by the tapped columns in their order', () => {
  const steps: [tapped: string, sidx: string, sort: string][] = [
    ['a', 'a', 'desc'],
    ['a', 'a', 'asc'],
    ['b', 'a asc, b', 'desc'],
    ['a', 'b', 'desc'],
    ['b', 'b', 'asc'],
    ['b', '', ''],
  ]
  let order: ReturnType<typeof tapColumn> = []
  for (const [tapped, sidx, sort] of steps) {
    order = tapColumn(order, tapped)
    expect(sortQuery(order)).toEqual({ sidx, sort })
  }
})
