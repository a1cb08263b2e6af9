import type { Dayjs } from 'dayjs'
import {
  DATE,
  dateFormat,
  getDayBegin,
  getDayEnd,
  getOffsetDayBegin,
  toDayjs,
  transferGMTStringtoBJTime,
  type DateLike,
} from '@/foundation/core/time/dates'
import {
  limitTime,
  limitTimeOneYear,
  type Bound,
  type SpanLimit,
} from '@/foundation/core/time/periods'

/** Whole days, as time stamps: from the start of the first to the end of the last. */
export interface Period {
  begin: number
  end: number
  /** What it was chosen as. On the first of a month "今天" and "本月" are the same days. */
  preset?: PeriodPreset
  /** It was not picked, but covers so many days up to today. */
  isUntilToday?: boolean
}

/** A period that may lack its start or its end. */
export type OpenPeriod = Partial<Period>

/** Tells why a period will not do, if so. */
export type PeriodCheck = (period: OpenPeriod) => string | undefined

/** For a screen that has words of its own for a period that ends before it begins. */
export const refuseReversed =
  (message: string): PeriodCheck =>
  ({ begin, end }) =>
    begin && end && begin > end ? message : undefined

export interface PeriodRules {
  presets?: readonly PeriodPreset[]
  /** The user may also choose no period at all. */
  optional?: boolean
  /** Each end is picked and cleared by itself, in any order: the answer is an `OpenPeriod`. */
  openEnded?: boolean
  /** How many days it may cover; a year unless given. `Infinity` for no limit. */
  maxDays?: number
  /** No day after today can be picked. */
  untilToday?: boolean
  /** Each end is a minute, picked by itself. No limit applies. */
  toTheMinute?: boolean
  /** With `toTheMinute`, an end that would pass the other is refused. */
  keepsOrder?: boolean
  /** An end that would pass the other, or make the period too long, is refused. */
  refuses?: boolean
  /** A rule of the screen's own in place of that. */
  limit?: SpanLimit
  /**
   * Says why a picked end will not do, if so. The period then stays as it was, or takes the `day`
   * that is named instead.
   */
  refuse?: (
    moved: Bound,
    day: DateLike,
    period: OpenPeriod,
  ) => string | { message: string; day: DateLike } | undefined
  /** Asked when the user confirms. Until then an end may pass the other, if this refuses that. */
  check?: PeriodCheck
}

const lastDays = (days: number) => (today: Dayjs) => [today.subtract(days - 1, 'day'), today]
const monthBefore = (today: Dayjs) => today.subtract(1, 'month')

const PRESETS = {
  today: { text: '今天', days: lastDays(1) },
  yesterday: { text: '昨天', days: (today) => lastDays(1)(today.subtract(1, 'day')) },
  last7Days: { text: '近7天', days: lastDays(7) },
  last30Days: { text: '近30天', days: lastDays(30) },
  last90Days: { text: '近90天', days: lastDays(90) },
  thisWeek: { text: '本周', days: (today) => lastDays(today.day() || 7)(today) },
  thisMonth: { text: '本月', days: (today) => [today.startOf('month'), today] },
  thisQuarter: {
    text: '本季度',
    days: (today) => [today.startOf('month').subtract(today.month() % 3, 'month'), today],
  },
  lastMonth: {
    text: '上月',
    days: (today) => [monthBefore(today).startOf('month'), monthBefore(today).endOf('month')],
  },
  thisYear: { text: '今年', days: (today) => [today.startOf('year'), today] },
} satisfies Record<string, { text: string; days: (today: Dayjs) => Dayjs[] }>

export type PeriodPreset = keyof typeof PRESETS

export const USUAL_PRESETS: readonly PeriodPreset[] = [
  'today',
  'yesterday',
  'last7Days',
  'last30Days',
  'thisMonth',
  'lastMonth',
  'thisYear',
]

export const presetText = (preset: PeriodPreset) => PRESETS[preset].text

export function periodOfDays(first: DateLike, last: DateLike): Period {
  return { begin: getDayBegin(first).getTime(), end: getDayEnd(last).getTime() }
}

/** For a list that shows the latest days unless the user picks others. */
export const periodUntilToday = (first: DateLike): Period => ({
  ...periodOfDays(first, Date.now()),
  isUntilToday: true,
})

export function presetPeriod(preset: PeriodPreset, now: DateLike = Date.now()): Period {
  const [first = now, last = now] = PRESETS[preset].days(toDayjs(now)).map(Number)
  return { ...periodOfDays(first, last), preset }
}

/** The preset that it was chosen as while that still means these days, or else the first that does. */
export function presetOf(period: OpenPeriod, presets = USUAL_PRESETS): PeriodPreset | undefined {
  return [...(period.preset ? [period.preset] : []), ...presets].find((preset) => {
    const { begin, end } = presetPeriod(preset)
    return period.begin === begin && period.end === end
  })
}

/** As many days, up to today. */
function movedToToday<Span extends OpenPeriod>(period: Span): Span {
  const { begin = 0, end = 0 } = period
  const days = toDayjs(getDayBegin(Date.now())).diff(getDayBegin(end), 'day')
  if (days === 0) return period
  return { ...period, ...periodOfDays(getOffsetDayBegin(begin, days), Date.now()) }
}

/**
 * The days that it means by now, for a period that was chosen on an earlier day as a preset, or that goes
 * up to today. Any other, or one whose days were never those of its preset, stays as it is.
 */
export function asOfToday<Span extends OpenPeriod>(period: Span): Span {
  const { begin, end, preset, isUntilToday } = period
  if (isUntilToday) return movedToToday(period)
  if (!preset || !end) return period
  const today = presetPeriod(preset)
  // "昨天" and "上月" end before the day on which they are chosen, all others with it.
  const wasChosen = [end, end + 1].some((day) => {
    const then = presetPeriod(preset, day)
    return then.begin === begin && then.end === end
  })
  return wasChosen && today.end !== end ? { ...period, ...today } : period
}

const isOfWholeDays = ({ begin, end }: OpenPeriod) =>
  (!begin || begin === getDayBegin(begin).getTime()) &&
  (!end || [getDayBegin(end), getDayEnd(end)].some((bound) => bound.getTime() === end))

/**
 * "本月", "03-01 起", or "03-01 至 03-15", with the years where they are not this one. Two days come in
 * two parts, which may stand one below the other.
 */
export function periodTexts(
  period: OpenPeriod = {},
  presets = USUAL_PRESETS,
): [text: string, last?: string] {
  const preset = presetOf(period, presets)
  if (preset) return [presetText(preset)]
  const days = [period.begin, period.end]
  const isThisYear = days.every((day) => !day || toDayjs(day).isSame(Date.now(), 'year'))
  const minutes = isOfWholeDays(period) ? '' : ' hh:mm'
  const [first, last] = days.map((day) => dateFormat(day, (isThisYear ? 'MM-dd' : DATE) + minutes))
  if (!first) return [last ? `截至 ${last}` : '全部时间']
  if (!last) return [`${first} 起`]
  return first === last ? [first] : [`${first} 至`, last]
}

export const periodText = (...args: Parameters<typeof periodTexts>) =>
  periodTexts(...args).join(' ')

/** Moves one bound. The other follows where it must, and for too long a span `message` says so. */
export function moveBound(
  period: OpenPeriod | undefined,
  moved: Bound,
  day: DateLike,
  { maxDays, openEnded, limit, refuse, check }: PeriodRules = {},
): { period: OpenPeriod; message?: string } {
  const refusal = period && refuse?.(moved, day, period)
  if (refusal) {
    if (typeof refusal === 'string') return { period, message: refusal }
    const instead = periodOfDays(refusal.day, refusal.day)[moved]
    return { period: { ...period, [moved]: instead }, message: refusal.message }
  }
  const other =
    period?.[moved === 'begin' ? 'end' : 'begin'] ?? (openEnded ? undefined : Date.now())
  if (other === undefined) return { period: { [moved]: periodOfDays(day, day)[moved] } }
  const [begin, end] = moved === 'begin' ? [day, other] : [other, day]
  if (getDayBegin(begin) > getDayBegin(end)) {
    const crossed = periodOfDays(begin, end)
    // A screen that refuses it in words of its own does so once the user confirms.
    return { period: check?.(crossed) ? crossed : periodOfDays(day, day) }
  }
  const { time, message } =
    limit?.(moved, begin, end) ??
    (maxDays
      ? limitTime(moved, maxDays - 1, maxDays, begin, end)
      : limitTimeOneYear(moved, begin, end))
  return { period: moved === 'begin' ? periodOfDays(day, time) : periodOfDays(time, day), message }
}

export function moveToMinute(
  period: OpenPeriod | undefined,
  moved: Bound,
  minute: DateLike,
  { keepsOrder }: PeriodRules = {},
): { period?: OpenPeriod; message?: string } {
  const time = toDayjs(minute).startOf('minute').valueOf()
  const changed = { begin: period?.begin, end: period?.end, [moved]: time }
  if (!keepsOrder || !(Number(changed.begin) > Number(changed.end))) return { period: changed }
  const message = moved === 'begin' ? '开始时间不能大于结束时间' : '结束时间不能小于开始时间'
  return { period, message }
}

/** Without either bound there is no period. */
export function clearBound(period: OpenPeriod | undefined, cleared: Bound): OpenPeriod | undefined {
  const kept = cleared === 'begin' ? 'end' : 'begin'
  return period?.[kept] ? { [kept]: period[kept] } : undefined
}

/** As list requests send it: Beijing time, ending at the start of the day after the last. */
export function periodQuery({ begin, end }: OpenPeriod = {}): {
  createTimeBegin?: string
  createTimeEnd?: string
} {
  const wallTime = (time: DateLike) => transferGMTStringtoBJTime(time) ?? undefined
  return {
    ...(begin && { createTimeBegin: wallTime(begin) }),
    ...(end && { createTimeEnd: wallTime(getOffsetDayBegin(end, 1)) }),
  }
}
