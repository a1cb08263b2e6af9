/*
 * Pins down how periods are counted back from fixed moments where the earlier month is shorter.
 */
import { expect, it } from 'vitest'
import { dateFormat } from '@/foundation/core/time/dates'
import { boughtPeriods, boughtPeriodText, lastMonths, runningMonths } from './boughtPeriods'

/**
 * Months count from 0, so this is 31 May.
 */
const NOW = new Date(2025, 4, 31, 15)

it('counts back from today, to the last day of a month that is too short', () => {
  expect(boughtPeriods(NOW).map(({ period }) => dateFormat(period?.begin))).toEqual([
    '',
    '2025-05-01 00:00:00',
    '2025-02-28 00:00:00',
    '2024-05-31 00:00:00',
  ])
})

it('names a period only on the day on which it was chosen', () => {
  const period = boughtPeriods(NOW)[1]?.period
  expect(boughtPeriodText(period, NOW)).toBe('近30天')
  // A day later the offer runs from 2 May to 1 June, so the dates no longer match.
  expect(boughtPeriodText(period, new Date(2025, 5, 1))).toBe('05/01-05/31')
})

it('counts calendar months back from the very moment', () => {
  const now = new Date(2025, 2, 31, 15, 20).getTime()
  expect(lastMonths({ text: '近30天买过', months: 1 }, now)).toMatchObject({
    begin: new Date(2025, 1, 28, 15, 20).getTime(),
    end: now,
  })
  // February 2025 has 28 days, so its 31st runs over to 3 March.
  const begin = new Date(2025, 2, 3, 15, 20).getTime()
  expect(runningMonths({ months: 1 }, now)).toEqual({ begin, end: now })
})
