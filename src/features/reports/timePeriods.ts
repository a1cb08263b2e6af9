import type { OpenPeriod } from '@/foundation/widgets'

/** What reports call these periods when they hand one over: `thisWeek` is the last 7 days. */
export const TIME_PERIODS = {
  today: 'today',
  yesterday: 'yesterday',
  thisWeek: 'last7Days',
  thisMonth: 'last30Days',
} as const

export type TimePeriod = keyof typeof TIME_PERIODS

/** Nothing for days that have no such name. */
export const timePeriodOf = ({ preset }: OpenPeriod) =>
  (Object.keys(TIME_PERIODS) as TimePeriod[]).find((name) => TIME_PERIODS[name] === preset)
