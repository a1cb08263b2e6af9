/*
 * Turns a handed-over search into the period that a report begins with, and gives the rules for
 * moving its bounds.
 */
import { TIME_PERIODS } from '@/features/reports/timePeriods'
import { getDayBegin } from '@/foundation/core/time/dates'
import { type Period, type PeriodRules, presetPeriod } from '@/foundation/widgets'
import type { ViewSearch } from './types'

/** Days that were handed over win over a name, which may be that of the report before. */
export function periodOf({ beginTime, endTime, timePeriod }: ViewSearch): Period | undefined {
  if (beginTime && endTime) return { begin: beginTime, end: endTime }
  // An empty or absent name means this month; only `all` leaves the period open.
  return timePeriod === 'all' ? undefined : presetPeriod(TIME_PERIODS[timePeriod || 'thisMonth'])
}

export const VIEW_PERIODS: PeriodRules = {
  presets: Object.values(TIME_PERIODS),
  optional: true,
  maxDays: 30,
  refuse(moved, day, { begin, end }) {
    if (moved === 'begin') {
      // Both sides are cut to the start of their day, so a period of a single day passes.
      return end && getDayBegin(day) > getDayBegin(end) ? '开始时间不得大于结束时间！' : undefined
    }
    return begin && getDayBegin(day) < getDayBegin(begin) ? '结束时间不得小于开始时间！' : undefined
  },
}
