/*
 * Checks that periods of each kind are found from a given moment, stepped back and forth, and
 * stopped at the latest and earliest ones. The calendar's awkward places are covered: a Sunday,
 * the turn of a year and the days before its first Monday. `now` is passed in where the functions
 * take it; `periodChoices` is tested under a fake clock.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import {
  currentPeriod,
  isEarliest,
  isLatest,
  periodChoices,
  type StepKind,
  type SteppedPeriod,
  stepPeriod,
} from './periodSteps'

const days = ({ begin, end }: SteppedPeriod) =>
  `${dateFormat(begin, DATE)} ${dateFormat(end, DATE)}`

// The last column is only the day on which the next period begins. A range cannot be stepped, so
// it comes back unchanged both ways and is never the latest.
it.each<[StepKind, string, string, string, string]>([
  ['day', '2025-03-01 15:00', '2025-03-01 2025-03-01', '2025-02-28 2025-02-28', '2025-03-02'],
  ['week', '2025-03-16 15:00', '2025-03-10 2025-03-16', '2025-03-03 2025-03-09', '2025-03-17'],
  ['month', '2025-12-31 15:00', '2025-12-01 2025-12-31', '2025-11-01 2025-11-30', '2026-01-01'],
  ['quarter', '2025-03-31 15:00', '2025-01-01 2025-03-31', '2024-10-01 2024-12-31', '2025-04-01'],
  ['year', '2025-03-31 15:00', '2025-01-01 2025-12-31', '2024-01-01 2024-12-31', '2026-01-01'],
  ['range', '2025-03-01 15:00', '2025-02-28 2025-03-01', '2025-02-28 2025-03-01', '2025-02-28'],
])('a %s at %s is %s', (kind, now, current, previous, next) => {
  const period = currentPeriod(kind, { now })
  expect(days(period)).toBe(current)
  expect(days(stepPeriod(period, -1))).toBe(previous)
  expect(dateFormat(stepPeriod(period, 1).begin, DATE)).toBe(next)
  expect(isLatest(period, now)).toBe(kind !== 'range')
  expect(isLatest(stepPeriod(period, -1), now)).toBe(false)
})

// 1 January 2027 is a Friday whose Monday falls in 2026, so it stands alone. Stepping back gives
// the whole week around it, and both count as latest because the next week begins on the 4th.
it('leads from a day before the first Monday of the year to the whole weeks around it', () => {
  const friday = currentPeriod('week', { now: '2027-01-01 15:00' })
  const week = stepPeriod(friday, -1)
  const steps = [friday, week, stepPeriod(week, -1), stepPeriod(friday, 1)]
  expect(steps.map(days)).toEqual([
    '2027-01-01 2027-01-01',
    '2026-12-28 2027-01-03',
    '2026-12-21 2026-12-27',
    '2027-01-04 2027-01-10',
  ])
  expect(steps.slice(0, 3).map((period) => isLatest(period, '2027-01-01'))).toEqual([
    true,
    true,
    false,
  ])
})

// 8 January 2020 lies in the week of that year's first Monday, the 6th.
it('goes back to the earliest year, but by quarters and days without end', () => {
  const first = (kind: StepKind) => currentPeriod(kind, { now: '2020-01-08' })
  const kinds = ['day', 'week', 'month', 'quarter', 'year', 'range'] as const
  expect(kinds.filter((kind) => isEarliest(first(kind), 2020))).toEqual(['week', 'month', 'year'])
  expect(isEarliest(currentPeriod('month', { now: '2020-02-01' }), 2020)).toBe(false)
})

// On 2 January 2027 no Monday of that year has come, so 2027 is dropped and 2026 leads.
it('offers nothing that has not begun', () => {
  onTestFinished(() => void vi.useRealTimers())
  vi.setSystemTime('2025-05-07 12:00')
  const texts = (kind: StepKind, minYear: number) =>
    periodChoices(kind, minYear).map(({ year, choices }) => [
      year,
      choices[0]?.text,
      choices.length,
    ])
  expect(texts('quarter', 2024)).toEqual([
    [2025, '第2季度', 2],
    [2024, '第4季度', 4],
  ])
  expect(texts('month', 2030)).toEqual([[2025, '5月', 5]])
  vi.setSystemTime('2027-01-02 12:00')
  expect(texts('week', 2026)).toEqual([[2026, '第52周（12月28日-1月3日）', 52]])
})
