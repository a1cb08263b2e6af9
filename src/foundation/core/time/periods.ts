import dayjs, { type Dayjs } from 'dayjs'
import {
  calendarDaysBetween,
  type DateLike,
  getDayBegin,
  getDayEnd,
  getOffsetDayBegin,
  parseDate,
  toDayjs,
} from './dates'

const YEAR_DAYS = 366
const FIRST_YEAR = 2014
const MONDAY = 1

/** Whether `end` falls on the day that many days after `begin`, or earlier. */
export function isInDays(begin: DateLike, end: DateLike, days: number): boolean {
  return calendarDaysBetween(begin, end) <= days
}

export type Bound = 'begin' | 'end'

export interface LimitedBound {
  /** The bound that the user did not move. When it had to follow, it is the START of its day. */
  time: number
  /** Present when the bound had to follow: the caller toasts it. */
  message?: string
}

/** Where the other bound goes when the user has moved one. */
export type SpanLimit = (moved: Bound, begin: DateLike, end: DateLike) => LimitedBound

function limitSpan(
  moved: Bound,
  days: number,
  begin: DateLike,
  end: DateLike,
  reason: string,
): LimitedBound {
  if (isInDays(begin, end, days))
    return { time: toDayjs(moved === 'begin' ? end : begin).valueOf() }
  if (moved === 'begin') {
    const time = getOffsetDayBegin(begin, days).getTime()
    return { time, message: `${reason}，已将查询结束时间调前。` }
  }
  const time = getOffsetDayBegin(end, -days).getTime()
  return { time, message: `${reason}，已将查询开始时间调后。` }
}

/** Keeps a query period within 366 days by moving the other bound. */
export function limitTimeOneYear(moved: Bound, begin: DateLike, end: DateLike): LimitedBound {
  return limitSpan(moved, YEAR_DAYS, begin, end, '查询时间跨度不可大于366天')
}

/** Keeps a query period within `days`. A period of 30 days shown ends 29 days after it begins. */
export function limitTime(
  moved: Bound,
  days: number,
  daysShown: number,
  begin: DateLike,
  end: DateLike,
): LimitedBound {
  return limitSpan(moved, days, begin, end, `查询时间范围不能超过${daysShown}天`)
}

type DateVerdict = { valid: true; time: number } | { valid: false; message: string }

function readBound(value: DateLike | null | undefined, name: string): Date | null {
  const date = parseDate(value)
  if (value && !date) throw new TypeError(`无效的 ${name}`)
  return date
}

/** Checks a picked day against the other bound; a valid one comes back as its start or its end. */
export function validateDate(
  type: 'start' | 'end',
  selected: DateLike,
  start?: DateLike | null,
  end?: DateLike | null,
): DateVerdict {
  const day = parseDate(selected)
  if (!day) throw new TypeError('无效的 selectedTime')
  const startDate = readBound(start, 'startTime')
  const endDate = readBound(end, 'endTime')
  const [from, to] = type === 'start' ? [day, endDate] : [startDate, day]
  const span = from && to ? calendarDaysBetween(from, to) : 0
  if (span > YEAR_DAYS) return { valid: false, message: '开始日期与结束日期的跨度不能超过366天。' }
  if (span < 0) {
    const message =
      type === 'start' ? '开始日期必须等于或早于结束日期。' : '结束日期必须等于或晚于开始日期。'
    return { valid: false, message }
  }
  return { valid: true, time: (type === 'start' ? getDayBegin(day) : getDayEnd(day)).getTime() }
}

interface Week {
  weekNum: number
  /** Monday, 00:00. */
  startOfWeek: Date
  /** Sunday, also 00:00. */
  endOfWeek: Date
  text: string
}

function weekFrom(monday: Dayjs, weekNum: number): Week {
  const sunday = monday.add(6, 'day')
  return {
    weekNum,
    startOfWeek: monday.toDate(),
    endOfWeek: sunday.toDate(),
    text: `第${weekNum}周（${monday.format('M月D日')}-${sunday.format('M月D日')})`,
  }
}

/** The weeks of a year that have begun. Days before its first Monday belong to none. */
export function getWeekDates(year: number): Week[] {
  const newYear = dayjs(new Date(year, 0, 1))
  const weeks: Week[] = []
  let monday = newYear.add((MONDAY + 7 - newYear.day()) % 7, 'day')
  while (monday.year() === year && monday.valueOf() <= Date.now()) {
    weeks.push(weekFrom(monday, weeks.length + 1))
    monday = monday.add(1, 'week')
  }
  return weeks
}

interface YearPeriods {
  year: number
  weekList: Week[]
  monthList: number[]
  quarterList: number[]
}

function countDown(from: number, to: number): number[] {
  return Array.from({ length: from - to + 1 }, (_, index) => from - index)
}

/** What the period pickers offer, every list with the latest first. */
export function getGlobalTimeData(minYear?: number): YearPeriods[] {
  const today = dayjs()
  return countDown(today.year(), Math.min(minYear || FIRST_YEAR, today.year())).map((year) => {
    const lastMonth = year === today.year() ? today.month() + 1 : 12
    return {
      year,
      weekList: getWeekDates(year).reverse(),
      monthList: countDown(lastMonth, 1),
      quarterList: countDown(Math.ceil(lastMonth / 3), 1),
    }
  })
}
