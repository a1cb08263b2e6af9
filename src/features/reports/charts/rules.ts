import { product, quotient, toNumber } from '@/foundation/core/numbers/exact'
import { ReportConstant } from '@/foundation/core/constants/report'
import {
  type DateLike,
  dateFormat,
  getDayBegin,
  getDayEnd,
  getOffsetDayBegin,
  toDayjs,
} from '@/foundation/core/time/dates'

export interface Span {
  begin: number
  end: number
}

const MOST_DAYS = 30

/**
 * Whole days. One that would make the span too long moves to where it fits. `isFull` tells that the
 * limit was reached, counted up to the very moment that was picked.
 */
export function movedSpan(span: Span, bound: keyof Span, day: DateLike) {
  const picked = { ...span, [bound]: day }
  const latestEnd = toDayjs(picked.begin).add(MOST_DAYS - 1, 'day')
  const isFull = latestEnd.isBefore(toDayjs(picked.end))
  const begin =
    isFull && bound === 'begin' ? getOffsetDayBegin(span.end, 1 - MOST_DAYS) : picked.begin
  const end = isFull && bound === 'end' ? latestEnd.valueOf() : picked.end
  return { span: { begin: getDayBegin(begin).getTime(), end: getDayEnd(end).getTime() }, isFull }
}

const [WAN, QIANWAN] = [10_000, 10_000_000]
const inUnit = (value: number, unit: number, name: string) => toNumber(quotient(value, unit)) + name

function largeText(value: number, size: number): string {
  if (size >= QIANWAN) return inUnit(value, QIANWAN, '千万')
  return size >= WAN ? inUnit(value, WAN, '万') : String(value)
}

/** "2.5万" at a tick of the axis of amounts, and "-2.5万" below 0. */
export const amountTick = (value: number) => largeText(value, Math.abs(value))

/** The axis of quantities abbreviates only what is above 0. */
export const quantityTick = (value: number) => largeText(value, value)

/** A name with a run of `longest` signs or more is broken once, one sign before. */
export function inTwoLines(name: string, longest: number): string {
  const start = name.search(new RegExp(`\\S{${longest}}`))
  if (start < 0) return name
  const end = start + longest - 1
  return `${name.slice(0, end)}\n${name.slice(end)}`
}

const EARLIEST = new Date(2014, 8, 30).getTime()

/** The twelve whole months before this one, the latest first. Each is named by its last day. */
export function turnOverRateMonths(now: DateLike) {
  return Array.from({ length: 12 }, (_, back) => {
    const lastDay = toDayjs(now).startOf('month').subtract(back, 'month').subtract(1, 'day')
    return { value: lastDay.valueOf(), text: dateFormat(lastDay.valueOf(), 'yyyy年M月') }
  }).filter(({ value }) => value >= EARLIEST)
}

/** Of a fraction, exactly. */
export const percent = (rate: number) => toNumber(product(rate, 100))

export const percentText = (rate?: number) => (rate === undefined ? undefined : `${percent(rate)}%`)

export const levelText = (level?: number) =>
  ReportConstant.reportLevel.find(({ val }) => val === level)?.text ?? '—'
