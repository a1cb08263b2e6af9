/*
 * Checks how durations are written and how the days since a purchase are counted.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { lastTimeFilter, toHourMinSecond } from './durations'

afterEach(() => vi.useRealTimers())

test.each([
  [null, '00:00:00', '00:00'],
  [59.9, '00:00:59', '00:59'],
  [3725, '01:02:05', '62:05'],
])('%j seconds read %s or %s', (seconds, long, short) => {
  expect([toHourMinSecond(seconds), toHourMinSecond(seconds, 'min')]).toEqual([long, short])
})

test('the last purchase counts in calendar days', () => {
  // One minute past midnight, two minutes back is already yesterday, so the label says 1 day. A
  // time of 0 counts as no purchase.
  vi.setSystemTime(new Date('2024/03/25 00:01'))
  expect(lastTimeFilter(Date.now())).toBe('今天')
  expect(lastTimeFilter(Date.now() - 120_000)).toBe('1天前')
  expect(lastTimeFilter(0)).toBe('未购买过')
})
