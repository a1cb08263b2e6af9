import { toDayjs } from '@/foundation/core/time/dates'

export const LIMITAMOUNT = 99_999_999.99

/**
 * That day at the clock time of `moment`. A day that was picked begins at midnight; where none was,
 * `day` is when she began, and an entry that was saved after midnight stands at its own day's end.
 */
export function atTimeOfDay(day: number, moment: number): number {
  const sinceMidnight = moment - toDayjs(moment).startOf('day').valueOf()
  return Math.max(day, toDayjs(day).startOf('day').valueOf() + sinceMidnight)
}
