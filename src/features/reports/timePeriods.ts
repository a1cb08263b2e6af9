import { type OpenPeriod, type PeriodPreset, presetPeriod } from '@/foundation/widgets'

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

const NAMED: Partial<Record<string, PeriodPreset>> = {
  ...TIME_PERIODS,
  theWeek: 'thisWeek',
  theMonth: 'thisMonth',
  theQuarter: 'thisQuarter',
  theYear: 'thisYear',
}

export interface HandedPeriod {
  timePeriod?: string
  beginTime?: number
  endTime?: number
}

/** The period with which another screen leads here, if it does. Its own dates win over its name. */
export function handedPeriod({ timePeriod, beginTime, endTime }: HandedPeriod) {
  const preset = NAMED[timePeriod ?? '']
  const period: OpenPeriod = {
    ...(beginTime && { begin: beginTime }),
    ...(endTime && { end: endTime }),
  }
  if (period.begin || period.end) return preset ? { ...period, preset } : period
  return preset ? presetPeriod(preset) : timePeriod === 'all' ? period : undefined
}
