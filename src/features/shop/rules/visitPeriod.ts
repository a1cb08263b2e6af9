/*
 * Keeps a period of visits in order while its ends are picked one at a time. withBegin and withEnd
 * take the period so far and the picked moment in milliseconds, and return a new period, which
 * comes back even when a warning goes with it.
 */
import { getDayBegin, getDayEnd } from '@/foundation/core/time/dates'

export interface VisitPeriod {
  createTimeBegin: number
  createTimeEnd: number
}

/**
 * Spans are cut to whole days of this length, so 30 days and 23 hours pass without a warning and
 * 31 days do not.
 */
const DAY_MS = 86_400_000

/** More than 30 days are only warned about. */
const spanWarning = ({ createTimeBegin, createTimeEnd }: VisitPeriod) =>
  Math.trunc((createTimeEnd - createTimeBegin) / DAY_MS) > 30
    ? '查询时间不能超过一个月！'
    : undefined

interface Moved {
  period: VisitPeriod
  warning?: string
}

export function withBegin({ createTimeEnd }: VisitPeriod, picked: number): Moved {
  if (picked >= createTimeEnd) {
    // Falls back to the start of the day on which the period ends, so that the begin does not lie
    // after the end.
    const period = { createTimeBegin: getDayBegin(createTimeEnd).getTime(), createTimeEnd }
    return { period, warning: '开始时间不能晚于结束时间' }
  }
  const period = { createTimeBegin: picked, createTimeEnd }
  return { period, warning: spanWarning(period) }
}

/** `now` is the moment at which the picker was opened. */
export function withEnd({ createTimeBegin }: VisitPeriod, picked: number, now: number): Moved {
  // A day that is not over yet ends at `now`.
  const endOf = (day: number) => Math.min(getDayEnd(day).getTime(), now)
  const createTimeEnd = endOf(picked)
  const period = { createTimeBegin, createTimeEnd }
  // endOf has already cut such a pick to `now`, so the period can be returned as it is.
  if (picked > now) return { period, warning: '结束时间不能晚于当前时间' }
  if (createTimeEnd > createTimeBegin) return { period, warning: spanWarning(period) }
  // The period shrinks to the day on which it begins, again no further than `now`.
  const firstDay = { createTimeBegin, createTimeEnd: endOf(createTimeBegin) }
  return { period: firstDay, warning: '结束时间不能早于开始时间' }
}
