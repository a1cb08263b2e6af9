import type { Dayjs } from 'dayjs'
import { type DateLike, toDayjs } from '@/foundation/core/time/dates'
import { getGlobalTimeData, getWeekDates } from '@/foundation/core/time/periods'
import { type Period, periodOfDays } from './period'

const NAMES = {
  day: '按天',
  week: '按周',
  month: '按月',
  quarter: '按季',
  year: '按年',
  range: '按时间段',
}

export type StepKind = keyof typeof NAMES

export const STEP_KINDS = Object.keys(NAMES) as StepKind[]

export const stepKindName = (kind: StepKind) => NAMES[kind]

/** A whole day, week, month, quarter or year, which can be stepped to the next, or a free range. */
export interface SteppedPeriod extends Period {
  kind: StepKind
}

const FIRST_YEAR = 2014

const startOfQuarter = (day: Dayjs) => day.startOf('month').subtract(day.month() % 3, 'month')
const startOfWeek = (day: Dayjs) => day.startOf('day').subtract((day.day() + 6) % 7, 'day')

const span = (kind: StepKind, first: Dayjs, last: Dayjs): SteppedPeriod => ({
  kind,
  ...periodOfDays(first.valueOf(), last.valueOf()),
})

/** The period of that kind which begins on that day. A range is that day alone. */
function periodFrom(kind: StepKind, first: Dayjs): SteppedPeriod {
  if (kind === 'quarter') return span(kind, first, first.add(2, 'month').endOf('month'))
  if (kind === 'week') return span(kind, first, first.add(6, 'day'))
  return span(kind, first, kind === 'range' ? first : first.endOf(kind))
}

/** The present period of that kind. A range begins `daysBack` days before today. */
export function currentPeriod(
  kind: StepKind,
  { daysBack = 1, now = Date.now() }: { daysBack?: number; now?: DateLike } = {},
): SteppedPeriod {
  const today = toDayjs(now)
  if (kind === 'range') return span(kind, today.subtract(daysBack, 'day'), today)
  if (kind === 'quarter') return periodFrom(kind, startOfQuarter(today))
  if (kind !== 'week') return periodFrom(kind, today.startOf(kind))
  const monday = startOfWeek(today)
  // Weeks are counted from a year's first Monday: the days before it belong to none of that year.
  return monday.year() === today.year() ? periodFrom(kind, monday) : span(kind, today, today)
}

const STEPS = { day: 'day', month: 'month', year: 'year' } as const

/** Before a day that stood alone, at the start of a year, comes the whole week that holds it. */
function stepWeek(first: Dayjs, offset: 1 | -1): Dayjs {
  const monday = startOfWeek(first)
  const isAlone = !monday.isSame(first, 'day')
  return isAlone && offset < 0 ? monday : monday.add(offset, 'week')
}

export function stepPeriod({ kind, begin, ...kept }: SteppedPeriod, offset: 1 | -1): SteppedPeriod {
  if (kind === 'range') return { kind, begin, ...kept }
  const first = toDayjs(begin)
  if (kind === 'week') return periodFrom(kind, stepWeek(first, offset))
  return periodFrom(
    kind,
    kind === 'quarter'
      ? startOfQuarter(first).add(3 * offset, 'month')
      : first.add(offset, STEPS[kind]),
  )
}

/** There is nothing to see in the future. */
export function isLatest({ kind, begin }: SteppedPeriod, now: DateLike = Date.now()): boolean {
  return (
    kind !== 'range' && stepPeriod({ kind, begin, end: begin }, 1).begin > toDayjs(now).valueOf()
  )
}

export function isEarliest({ kind, begin }: SteppedPeriod, minYear = FIRST_YEAR): boolean {
  if (kind === 'week') return begin <= Number(getWeekDates(minYear)[0]?.startOfWeek ?? 0)
  if (kind !== 'month' && kind !== 'year') return false
  return begin <= toDayjs(`${minYear}-01-01`).endOf(kind).valueOf()
}

/** "2025-03-01", "2025年3月", "2025年第1季度", or the two ends. */
export function steppedText({ kind, begin, end }: SteppedPeriod): string {
  const [first, last] = [toDayjs(begin), toDayjs(end)]
  if (kind === 'day') return first.format('YYYY-MM-DD')
  if (kind === 'month') return first.format('YYYY年M月')
  if (kind === 'year') return first.format('YYYY年')
  if (kind === 'quarter') return `${first.year()}年第${Math.floor(first.month() / 3) + 1}季度`
  return `${first.format('YYYY-MM-DD')} 至 ${last.format('MM-DD')}`
}

export interface YearChoices {
  year: number
  choices: { text: string; period: SteppedPeriod }[]
}

/**
 * What can be chosen of that kind, the latest year first, and in it the latest period. A year whose
 * first Monday is yet to come has no week.
 */
export function periodChoices(kind: StepKind, minYear = FIRST_YEAR): YearChoices[] {
  const years = getGlobalTimeData(Math.max(minYear, FIRST_YEAR)).map((entry) => {
    const { year, weekList, monthList, quarterList } = entry
    const from = (month: number, text: string) => ({
      text,
      period: periodFrom(kind, toDayjs(new Date(year, month - 1, 1))),
    })
    const choices = {
      week: () =>
        weekList.map(({ text, startOfWeek }) => ({
          text: text.replace(')', '）'),
          period: periodFrom('week', toDayjs(startOfWeek)),
        })),
      month: () => monthList.map((month) => from(month, `${month}月`)),
      quarter: () => quarterList.map((quarter) => from(3 * quarter - 2, `第${quarter}季度`)),
      year: () => [from(1, `${year}年`)],
    }
    return { year, choices: kind === 'day' || kind === 'range' ? [] : choices[kind]() }
  })
  return years.filter(({ choices }) => choices.length > 0)
}
