/*
 * Checks reading, writing and shifting of dates. Most rows start from one fixed local time, so
 * their results hold in whatever zone the tests run. The last table sets the zone itself, because
 * there the result depends on it.
 */
import { afterEach, expect, test, vi } from 'vitest'
import {
  calendarDaysBetween,
  compareDatesByParts,
  compareDay,
  dateFormat,
  getDayBeginStr,
  getDayEnd,
  getDayEndStr,
  getOffsetDayBeginStr,
  getOffsetMinuteBeginStr,
  parseDate,
  timestampToUTCDate,
  transferGMTStringtoBJTime,
} from './dates'

/**
 * The month counts from 0, so this is 5 January. The single-digit fields show whether a pattern
 * pads them.
 */
const time = new Date(2024, 0, 5, 21, 7, 3, 5)

afterEach(() => vi.unstubAllEnvs())

test.each([
  ['yyyy-MM-dd hh:mm:ss.S', '2024-01-05 21:07:03.5'],
  ['yy年M月d日 第q季', '24年1月5日 第1季'],
])('the pattern %s gives %s', (pattern, text) => {
  expect(dateFormat(time, pattern)).toBe(text)
})

// The offset of 173 minutes leads from 21:07:03 to 00:00:03 of the next day, which is then cut to
// the minute. The comparison by year and day passes for 5 February, as the month is not listed.
test.each<[() => unknown, unknown]>([
  [() => parseDate('2024-01-05'), new Date(2024, 0, 5)],
  [() => parseDate('2024/1/5 21:07'), new Date(2024, 0, 5, 21, 7)],
  [() => parseDate(String(time.getTime())), time],
  [() => parseDate('soon'), null],
  [() => dateFormat(undefined), ''],
  [() => getDayEnd(time), new Date(2024, 0, 5, 23, 59, 59, 999)],
  [() => getDayBeginStr(time), '2024-01-05 00:00:00'],
  [() => getDayEndStr(time), '2024-01-05 23:59:59'],
  [() => calendarDaysBetween(time, '2024-01-06 00:01'), 1],
  [() => calendarDaysBetween(time, '2024-01-04 23:59'), -1],
  [() => getOffsetDayBeginStr(time, -5), '2023-12-31 00:00:00'],
  [() => getOffsetMinuteBeginStr(time, 173), '2024-01-06 00:00:00'],
  [() => timestampToUTCDate(time).toISOString(), '2024-01-05T21:07:03.000Z'],
  [() => compareDay('2020-01-01', '2999-01-01'), true],
  [() => compareDay('2020-01-01', '2020-01-02'), false],
  [() => compareDay('', '2999-01-01'), false],
  [() => compareDatesByParts(time, '2024-02-05', ['year', 'day']), true],
  [() => compareDatesByParts(time, '2024-01-12', ['year', 'day']), false],
])('%s', (read, expected) => {
  expect(read()).toEqual(expected)
})

test.each([
  ['Asia/Shanghai', '2024-01-05 00:00:00'],
  ['UTC', '2024-01-05 08:00:00'],
  ['America/New_York', '2024-01-05 13:00:00'],
])('midnight in %s reaches the back end as %s', (zone, sent) => {
  // The zone must be set before the call, which reads the text as local time. Midnight in New York
  // is 05:00 UTC in January, hence 13:00 in UTC+8.
  vi.stubEnv('TZ', zone)
  expect(transferGMTStringtoBJTime('2024-01-05 00:00:00')).toBe(sent)
})
