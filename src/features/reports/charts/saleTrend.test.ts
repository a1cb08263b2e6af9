/*
 * Checks that the profit series has values only where costs may be seen, while sales and
 * quantities are drawn in both cases.
 */
import { expect, it, vi } from 'vitest'
import { seesCosts } from '../seesCosts'
import { saleTrend } from './saleTrend'

vi.mock('../seesCosts')

it.each([
  [true, [[30], [12], [3]]],
  [false, [[30], [], [3]]],
])('draws profits where costs are seen: %s', (sees, values) => {
  vi.mocked(seesCosts).mockReturnValue(sees)
  const day = {
    calDate: '2024-03-01',
    amount: 30,
    quantity: 3,
    sumGrossProfit: sees ? 12 : undefined,
  }
  expect(saleTrend([day]).series.map((series) => series.values)).toEqual(values)
})
