import dayjs, { type Dayjs } from 'dayjs'
import utc from 'dayjs/plugin/utc.js'
import type { Input } from './input'
import { refuseMember } from './shapes'

dayjs.extend(utc)

/** The shop lives in UTC+8, as the cloud does, whatever zone this machine is in. */
export const SHOP_OFFSET_MINUTES = 8 * 60
const SHOP_OFFSET = SHOP_OFFSET_MINUTES * 60 * 1000

/** What the shop's clock shows at that moment. Compare it only with its like; `momentOf` leads back. */
export const wallClock = (time = Date.now()): Dayjs => dayjs.utc(time + SHOP_OFFSET)

export const momentOf = (wall: Dayjs): number => wall.valueOf() - SHOP_OFFSET

export const isSameDay = (a: number, b: number) => wallClock(a).isSame(wallClock(b), 'day')

const DAY = 24 * 60 * 60 * 1000

const dayNumber = (time: number) => Math.floor((time + SHOP_OFFSET) / DAY)

/** Midnights since that moment: what was yesterday is 1 day ago, however late it was. */
export const daysAgo = (time: number) => Math.max(0, dayNumber(Date.now()) - dayNumber(time))

/** In SQL, the shop's day on which the moment in a column lies, as a number. */
export const dayOf = (column: string) => `((${column} + ${SHOP_OFFSET}) / ${DAY})`

/** The same as `daysAgo`, in SQL. */
export const daysSince = (column: string) => `max(0, ${dayNumber(Date.now())} - ${dayOf(column)})`

const HAS_ZONE = /:\d\d(\.\d+)?(Z|[+-]\d\d:?\d\d)$/

/** A time arrives as milliseconds, as ISO text with its zone, or as the shop's wall time. */
export function readTime(input: Input, name: string): number | undefined {
  // A plus that was not escaped in an address arrives as a blank.
  const text = input.text(name).replace(/(\.\d{3}) (\d{4})$/, '$1+$2')
  if (!text) return undefined
  if (/^\d{10,15}$/.test(text)) return Number(text)
  const time = HAS_ZONE.test(text) ? Date.parse(text) : momentOf(dayjs.utc(text))
  return Number.isNaN(time) ? refuseMember(name) : time
}

/** For `IN_PERIOD`. The end is the first moment that does not belong to it. */
export function periodOf(begin = 0, end = Number.MAX_SAFE_INTEGER) {
  // An order that is dated ahead is owed already, so a period that reaches today holds it.
  return { begin, end: end > Date.now() ? Number.MAX_SAFE_INTEGER : end }
}

export const readPeriod = (input: Input) =>
  periodOf(readTime(input, 'createTimeBegin'), readTime(input, 'createTimeEnd'))

export const IN_PERIOD = 'businessTime >= :begin AND businessTime < :end'
