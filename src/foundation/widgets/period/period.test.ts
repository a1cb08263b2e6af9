/*
 * Checks how presets, moved or cleared bounds and the change of day turn into whole days, and how
 * those days read as text and as a query. Results are compared as formatted days. Cases that
 * depend on the present day set a fake clock and hand back the real one when the test finishes, so
 * that no later case inherits it.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import {
  asOfToday,
  clearBound,
  moveBound,
  periodOfDays,
  periodQuery,
  periodText,
  presetPeriod,
  type OpenPeriod,
} from './period'

const days = ({ begin, end }: OpenPeriod) => `${dateFormat(begin, DATE)} ${dateFormat(end, DATE)}`
const march = periodOfDays('2024-03-01', '2024-03-31')

it.each([
  ['yesterday', '2024-03-30 2024-03-30'],
  ['last7Days', '2024-03-25 2024-03-31'],
  ['thisWeek', '2024-03-25 2024-03-31'],
  ['lastMonth', '2024-02-01 2024-02-29'],
] as const)('on Sunday the 31st of March, %s is %s', (preset, expected) => {
  expect(days(presetPeriod(preset, '2024-03-31 15:00'))).toBe(expected)
})

// No limit given means a year, while `Infinity` lifts it. With 30, both ends count: 31 March less
// 29 days is 2 March. A begin past the end collapses to its own day without a message.
it.each([
  ['begin', '2024-04-02', undefined, '2024-04-02 2024-04-02', false],
  ['begin', '2022-01-01', undefined, '2022-01-01 2023-01-02', true],
  ['begin', '2022-01-01', Infinity, '2022-01-01 2024-03-31', false],
  ['end', '2024-03-31', 30, '2024-03-02 2024-03-31', true],
] as const)('moves the %s of March to %s within %s days', (bound, day, limit, expected, isTold) => {
  const { period, message } = moveBound(march, bound, day, { maxDays: limit })
  expect([days(period), !!message]).toEqual([expected, isTold])
})

// `moveBound` keeps the reversed days only when `check` objects to them; its message is not
// returned here.
it.each([
  [undefined, '2024-02-10 2024-02-10'],
  [() => '开始时间不得大于结束时间！', '2024-03-01 2024-02-10'],
])('an end before the begin takes that along, unless the screen refuses it', (check, expected) => {
  const { period } = moveBound(march, 'end', '2024-02-10', { openEnded: true, check })
  expect(days(period)).toBe(expected)
})

it('has only the end that was picked or kept, where it may be open', () => {
  const { period } = moveBound(undefined, 'end', '2024-03-31', { openEnded: true })
  expect(periodQuery(period)).toEqual({ createTimeEnd: '2024-04-01 00:00:00' })
  expect(periodText(period)).toBe('截至 2024-03-31')
  expect(periodText(clearBound(march, 'end'))).toBe('2024-03-01 起')
  expect(clearBound(period, 'end')).toBeUndefined()
})

// On 1 March the month is also "今天", but its own preset is tried first. A day later "本月" spans two
// days, so the listed presets decide.
it('keeps the name that it was chosen by, as long as that is true', () => {
  onTestFinished(() => void vi.useRealTimers())
  vi.setSystemTime('2024-03-01 15:00')
  const month = presetPeriod('thisMonth')
  expect(periodText(month)).toBe('本月')
  vi.setSystemTime('2024-03-02 15:00')
  expect(periodText(month)).toBe('昨天')
})

// March labelled `today` was never a single day, so it stays. `isUntilToday` shifts both ends by
// the one day that has passed.
it.each([
  [presetPeriod('today', '2024-03-31'), '2024-04-01 2024-04-01'],
  [presetPeriod('yesterday', '2024-03-31'), '2024-03-31 2024-03-31'],
  [presetPeriod('lastMonth', '2024-03-31'), '2024-03-01 2024-03-31'],
  [march, '2024-03-01 2024-03-31'],
  [{ ...march, preset: 'today' as const }, '2024-03-01 2024-03-31'],
  [{ ...march, isUntilToday: true }, '2024-03-02 2024-04-01'],
])('on the morning after the 31st of March, %o is %s', (period, expected) => {
  onTestFinished(() => void vi.useRealTimers())
  vi.setSystemTime('2024-04-01 08:00')
  expect(days(asOfToday<OpenPeriod>(period))).toBe(expected)
})

it('asks for the last day whole', () => {
  expect(periodQuery(march)).toEqual({
    createTimeBegin: '2024-03-01 00:00:00',
    createTimeEnd: '2024-04-01 00:00:00',
  })
})
