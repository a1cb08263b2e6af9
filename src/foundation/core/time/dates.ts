import dayjs, { type Dayjs } from 'dayjs'

/** A date, a time stamp in milliseconds, or a local "2024-01-05 09:07" (also with "/"). */
export type DateLike = Date | number | string

export const DATE = 'yyyy-MM-dd'
export const DATE_MINUTE = 'yyyy-MM-dd hh:mm'
const DATE_TIME = 'yyyy-MM-dd hh:mm:ss'

const BEIJING_OFFSET_MINUTES = 8 * 60

const fields: Record<string, (wall: Date) => number> = {
  M: (wall) => wall.getUTCMonth() + 1,
  d: (wall) => wall.getUTCDate(),
  h: (wall) => wall.getUTCHours(),
  m: (wall) => wall.getUTCMinutes(),
  s: (wall) => wall.getUTCSeconds(),
  S: (wall) => wall.getUTCMilliseconds(),
  q: (wall) => Math.floor(wall.getUTCMonth() / 3) + 1,
}

/** For calendar arithmetic. Also reads a time stamp that arrived as a text. */
export function toDayjs(time: DateLike): Dayjs {
  return dayjs(typeof time === 'string' && /^\d{9,}$/.test(time) ? Number(time) : time)
}

/** The date that a text or a time stamp names, or null when it is empty or unreadable. */
export function parseDate(value: DateLike | null | undefined): Date | null {
  if (!value) return null
  const date = typeof value === 'string' ? toDayjs(value).toDate() : new Date(value)
  return Number.isNaN(date.getTime()) ? null : date
}

/**
 * Writes local time, or that of the zone `utcOffset` minutes east of UTC.
 * The letters are y M d h (0-23) m s S q; a single letter has no leading zero.
 * An empty or unreadable date gives the empty text.
 */
export function dateFormat(
  time: DateLike | null | undefined,
  pattern = DATE_TIME,
  utcOffset?: number,
): string {
  const date = parseDate(time)
  if (!date) return ''
  const wall = new Date(date.getTime() + (utcOffset ?? -date.getTimezoneOffset()) * 60_000)
  return pattern.replace(/([yMdhmsSq])\1*/g, (run, letter: string) => {
    const field = fields[letter]
    if (!field) return String(wall.getUTCFullYear()).slice(-run.length)
    return run.length === 1 ? String(field(wall)) : `0${field(wall)}`.slice(-2)
  })
}

/** 00:00:00.000 of that day. */
export function getDayBegin(time: DateLike): Date {
  return toDayjs(time).startOf('day').toDate()
}

/** 23:59:59.999 of that day. */
export function getDayEnd(time: DateLike): Date {
  return toDayjs(time).endOf('day').toDate()
}

export function getDayBeginStr(time: DateLike): string {
  return dateFormat(getDayBegin(time))
}

export function getDayEndStr(time: DateLike): string {
  return dateFormat(getDayEnd(time))
}

/** The start of the day that many days later (earlier when negative). */
export function getOffsetDayBegin(time: DateLike, days: number): Date {
  return toDayjs(time).add(days, 'day').startOf('day').toDate()
}

export function getOffsetDayBeginStr(time: DateLike, days: number): string {
  return dateFormat(getOffsetDayBegin(time, days))
}

/** The start of the minute that many minutes later. */
function getOffsetMinuteBegin(time: DateLike, minutes: number): Date {
  return toDayjs(time).add(minutes, 'minute').startOf('minute').toDate()
}

export function getOffsetMinuteBeginStr(
  time: DateLike | null | undefined,
  minutes: number,
): string | undefined {
  return time ? dateFormat(getOffsetMinuteBegin(time, minutes)) : undefined
}

/** How many midnights lie between the two; negative when `end` is on an earlier day. */
export function calendarDaysBetween(begin: DateLike, end: DateLike): number {
  return toDayjs(end).startOf('day').diff(toDayjs(begin).startOf('day'), 'day')
}

/** A local time as the back end reads it: wall time in UTC+8. Null when empty or unreadable. */
export function transferGMTStringtoBJTime(time: DateLike | null | undefined): string | null {
  const date = parseDate(time)
  return date && dateFormat(date, DATE_TIME, BEIJING_OFFSET_MINUTES)
}

/** As `transferGMTStringtoBJTime`, with a point and the milliseconds, as opening amounts are dated. */
export function preciseBeijingTime(time: DateLike | null | undefined): string {
  const date = parseDate(time)
  return date ? `${transferGMTStringtoBJTime(date)}.${date.getMilliseconds()}` : ''
}

/** The instant whose UTC fields are the local fields of `time` (of now, when there is none). */
export function timestampToUTCDate(time?: DateLike, milliseconds = false): Date {
  const local = toDayjs(time || Date.now())
  const kept = milliseconds ? local : local.millisecond(0)
  return kept.add(-local.toDate().getTimezoneOffset(), 'minute').toDate()
}

/** Whether now lies between the two, both included. */
export function compareDay(begin?: DateLike | null, end?: DateLike | null): boolean {
  const from = parseDate(begin)
  const to = parseDate(end)
  const now = new Date()
  return !!from && !!to && from <= now && now <= to
}

type DatePart = 'year' | 'month' | 'day' | 'hour' | 'minute' | 'second'

/** Whether the two agree in every listed part. */
export function compareDatesByParts(a: DateLike, b: DateLike, parts: readonly DatePart[]): boolean {
  return parts.every((part) => {
    const unit = part === 'day' ? 'date' : part
    return toDayjs(a).get(unit) === toDayjs(b).get(unit)
  })
}
