import { toDayjs } from '@/foundation/core/time/dates'

export const LIMITAMOUNT = 99_999_999.99

/** That day at the clock time of `moment`. */
export function atTimeOfDay(day: number, moment: number): number {
  const sinceMidnight = moment - toDayjs(moment).startOf('day').valueOf()
  return toDayjs(day).startOf('day').valueOf() + sinceMidnight
}
