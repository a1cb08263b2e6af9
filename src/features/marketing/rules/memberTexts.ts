import { DAY } from '@/foundation/core/time/clock'
import { getDayBegin, toDayjs } from '@/foundation/core/time/dates'

const MOST_DAYS = 999

/** Days until the next birthday, in words for the nearest. One on 29 February may be 1 March. */
export function birthdayReminder(time: number | undefined, now = Date.now()): string {
  if (!time) return ''
  const today = getDayBegin(now)
  const born = toDayjs(time)
  const inYear = (year: number) => new Date(year, born.month(), born.date()).getTime()
  const thisYear = inYear(today.getFullYear())
  const next = today.getTime() > thisYear ? inYear(today.getFullYear() + 1) : thisYear
  const days = (next - today.getTime()) / DAY
  if (days < 1) return '今天'
  return days < 2 ? '明天' : `${Math.ceil(days)}`
}

/** Days since she last bought. */
export function businessTimeReminder(time: number | undefined, now = Date.now()): string {
  if (!time) return ''
  const days = (now - time) / DAY
  if (days < 1) return '0'
  return days > MOST_DAYS ? `${MOST_DAYS}+` : `${Math.ceil(days)}`
}
