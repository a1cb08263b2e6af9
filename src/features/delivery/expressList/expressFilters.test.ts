/*
 * Checks how `expressQuery` turns a period into two limits and which keys each kind of order gets.
 */
import { expect, test } from 'vitest'
import { presetPeriod } from '@/foundation/widgets'
import { expressQuery, usualFilters } from './expressFilters'

test("a Sunday's week runs from the Monday before it to the next", () => {
  // Months count from 0, so this is Sunday, 10 March 2024.
  const period = presetPeriod('thisWeek', new Date(2024, 2, 10, 15))
  expect(expressQuery(5, { period, isPrinted: 0 })).toMatchObject({
    businessTimeBegin: '2024-03-04 00:00:00',
    businessTimeEnd: '2024-03-11 00:00:00',
    isPrinted: 0,
    isSubscribed: '',
  })
})

test("a document's normal orders are asked for without period and subscription", () => {
  // Subscription is set on purpose, to show that this kind drops it.
  const query = expressQuery(4, { ...usualFilters('XS1'), isSubscribed: 1 })
  expect(query).toMatchObject({ businessSn: 'XS1', businessTimeBegin: '', businessTimeEnd: '' })
  expect(query).not.toHaveProperty('isSubscribed')
})
