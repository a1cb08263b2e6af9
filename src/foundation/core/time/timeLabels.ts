/*
 * Words a moment relative to now, in two ways. The chat label goes by calendar days and names the
 * part of the day; the message age goes by elapsed time. Both fall back to a date, with the year
 * only when it is not the current one.
 */
import { DAY, HOUR, MINUTE } from './clock'
import { calendarDaysBetween, dateFormat } from './dates'

function partOfDay(hour: number): string {
  if (hour < 6) return '凌晨'
  if (hour < 12) return '早上'
  if (hour < 14) return '中午'
  return hour < 18 ? '下午' : '晚上'
}

function isThisYear(date: Date): boolean {
  return date.getFullYear() === new Date().getFullYear()
}

/** The time of a chat message, which counts in SECONDS. */
export function getChartTime(seconds: number, short = false): string {
  const date = new Date(seconds * 1000)
  const clock = partOfDay(date.getHours()) + dateFormat(date, 'h:mm')
  const daysAgo = calendarDaysBetween(date, Date.now())
  if (daysAgo === 0) return clock
  const timePart = short ? '' : clock
  // This comes before the test of the year, so 31 December still reads 昨天 on 1 January.
  if (daysAgo === 1) return `昨天 ${timePart}`
  if (isThisYear(date)) return dateFormat(date, 'M月d日 ') + timePart
  return short ? dateFormat(date, 'yyyy年M月') : dateFormat(date, 'yyyy年M月d日 ') + timePart
}

/** "3小时前" for what is recent, the date after 15 days. */
export function formatMsgTime(time: number): string {
  const age = Date.now() - time
  // The limits rise, so the first that fits decides. A time slightly ahead of this clock has a
  // negative age and ends here, too.
  if (age <= MINUTE) return '1分钟前'
  if (age <= HOUR) return `${Math.floor(age / MINUTE)}分钟前`
  if (age <= DAY) return `${Math.floor(age / HOUR)}小时前`
  if (age <= 15 * DAY) return `${Math.floor(age / DAY)}天前`
  return dateFormat(time, isThisYear(new Date(time)) ? 'M-d h:m' : 'yyyy-M-d h:m')
}
