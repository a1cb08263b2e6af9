/*
 * Turns a number of seconds into a clock text, and the time of a purchase into a label in days.
 */
import { calendarDaysBetween } from './dates'
import { getPositiveInt, padLeft } from '../numbers/numberTexts'

/** "01:02:05", or "62:05" for the type "min". */
export function toHourMinSecond(
  duration: number | string | null | undefined,
  type?: 'min',
): string {
  const seconds = getPositiveInt(duration)
  const minutes = Math.floor(seconds / 60)
  // For 3725 seconds there are 62 whole minutes: [62] for "min", otherwise [1, 2]; the remaining 5
  // seconds follow.
  const larger = type === 'min' ? [minutes] : [Math.floor(minutes / 60), minutes % 60]
  return [...larger, seconds % 60].map((part) => padLeft(part, 2)).join(':')
}

/** When a client last bought, in calendar days. */
export function lastTimeFilter(time: number | null | undefined): string {
  if (!time) return '未购买过'
  const days = calendarDaysBetween(time, Date.now())
  // A time later today or on a coming day gives 0 or less and also reads 今天.
  return days > 0 ? `${days}天前` : '今天'
}
