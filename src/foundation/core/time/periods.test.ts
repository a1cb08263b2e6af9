/*
 * Checks the rules for query periods: which bound follows when the other moves, which picked days
 * are refused, and which weeks, months and quarters are on offer. The last of these depend on the
 * current day, so that test sets the clock.
 */
import { afterEach, expect, test, vi } from 'vitest'
import {
  getGlobalTimeData,
  getWeekDates,
  limitTime,
  limitTimeOneYear,
  validateDate,
} from './periods'

const at = (text: string) => new Date(text).getTime()

afterEach(() => vi.useRealTimers())

// 30 March is 29 days after 1 March and passes. With the end on 31 March, the start moves to 31 −
// 29 = 2 March.
test('a period of 30 whole days passes, and one day more moves the other bound', () => {
  expect(limitTime('begin', 29, 30, '2024-03-01', '2024-03-30 23:59:59')).toEqual({
    time: at('2024/03/30 23:59:59'),
  })
  expect(limitTime('end', 29, 30, '2024-03-01', '2024-03-31')).toEqual({
    time: at('2024/03/02'),
    message: '查询时间范围不能超过30天，已将查询开始时间调后。',
  })
  expect(limitTimeOneYear('begin', '2023-01-01 10:00', '2024-06-01')).toEqual({
    time: at('2024/01/02'),
    message: '查询时间跨度不可大于366天，已将查询结束时间调前。',
  })
})

// Only calendar days count: the start picked at 15:00 passes although the end is 00:00 of the same
// day. 3 March 2025 lies 367 days after the start, one too many.
test.each([
  ['start', '2024-03-10 15:00', { time: at('2024/03/10') }],
  ['end', '2024-03-01', { time: at('2024/03/02') - 1 }],
  ['start', '2024-03-11', { message: '开始日期必须等于或早于结束日期。' }],
  ['end', '2024-02-29', { message: '结束日期必须等于或晚于开始日期。' }],
  ['end', '2025-03-03', { message: '开始日期与结束日期的跨度不能超过366天。' }],
] as const)('picking the %s %s for 1 to 10 March', (type, day, verdict) => {
  expect(validateDate(type, day, '2024-03-01 09:00', '2024-03-10')).toEqual({
    valid: 'time' in verdict,
    ...verdict,
  })
})

// The first Monday of 2025 is 6 January, so week 18 begins on 5 May. 2024 begins on a Monday, and
// its week 53 runs into January.
test('the pickers offer the weeks, months and quarters that have begun', () => {
  vi.setSystemTime(at('2025/05/07'))
  expect(getWeekDates(2024)[0]?.text).toBe('第1周（1月1日-1月7日)')
  expect(getWeekDates(2026)).toEqual([])
  const [thisYear, lastYear, ...earlier] = getGlobalTimeData(2024)
  expect(thisYear).toMatchObject({ monthList: [5, 4, 3, 2, 1], quarterList: [2, 1] })
  expect(thisYear?.weekList[0]?.text).toBe('第18周（5月5日-5月11日)')
  expect(lastYear?.weekList[0]?.text).toBe('第53周（12月30日-1月5日)')
  expect(earlier).toEqual([])
})
