/*
 * Checks the chat label, its short form and the age of the same moments against a clock fixed at
 * noon.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { formatMsgTime, getChartTime } from './timeLabels'

beforeEach(() => vi.setSystemTime(new Date('2024/03/25 12:00')))
afterEach(() => vi.useRealTimers())

// 12:30 is still to come, and its negative age falls under the first limit. Exactly one hour still
// counts in minutes.
test.each([
  ['2024/03/25 12:30', '中午12:30', '中午12:30', '1分钟前'],
  ['2024/03/25 11:00', '早上11:00', '早上11:00', '60分钟前'],
  ['2024/03/24 23:59', '昨天 晚上23:59', '昨天 ', '12小时前'],
  ['2024/03/10 14:00', '3月10日 下午14:00', '3月10日 ', '14天前'],
  ['2024/03/05 09:07', '3月5日 早上9:07', '3月5日 ', '3-5 9:7'],
  ['2023/12/31 05:00', '2023年12月31日 凌晨5:00', '2023年12月', '2023-12-31 5:0'],
])('%s', (text, chat, shortChat, age) => {
  const time = new Date(text).getTime()
  expect(getChartTime(time / 1000)).toBe(chat)
  expect(getChartTime(time / 1000, true)).toBe(shortChat)
  expect(formatMsgTime(time)).toBe(age)
})
