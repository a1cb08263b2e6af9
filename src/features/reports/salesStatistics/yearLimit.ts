import { type DateLike, getDayBegin, toDayjs } from '@/foundation/core/time/dates'
import type { PeriodRules } from '@/foundation/widgets'

/** The same date in another year. The 29th of February becomes the 1st of March. */
function yearsFrom(day: DateLike, years: number): Date {
  const date = toDayjs(day).toDate()
  return new Date(date.getFullYear() + years, date.getMonth(), date.getDate())
}

/** A range covers a calendar year at most: the picked end itself moves where it would be longer. */
export const withinOneYear: NonNullable<PeriodRules['refuse']> = (moved, day, { begin, end }) => {
  const picked = getDayBegin(day)
  const message = '时间跨度不能超过一年'
  if (moved === 'begin' && end) {
    if (picked > getDayBegin(end)) return '开始时间不能大于结束时间'
    const earliest = yearsFrom(end, -1)
    return picked < earliest ? { message, day: earliest } : undefined
  }
  if (moved === 'end' && begin) {
    if (picked < getDayBegin(begin)) return '结束时间不能小于开始时间'
    const latest = yearsFrom(begin, 1)
    return picked > latest ? { message, day: latest } : undefined
  }
  return undefined
}
