import {
  DATE,
  DATE_MINUTE,
  dateFormat,
  parseDate,
  type DateLike,
} from '@/foundation/core/time/dates'
import type { WheelSet } from './wheelSet'

export const DATE_PATTERNS = { date: DATE, month: 'yyyy-MM', time: 'hh:mm', datetime: DATE_MINUTE }
export type DateMode = keyof typeof DATE_PATTERNS

export interface DateLimits {
  minDate?: DateLike | null
  maxDate?: DateLike | null
}

const YEARS_AROUND = 50
const UNITS = ['年', '月', '日', '时', '分']

/** Year, month, day, hour and minute, as far as the pattern has them. */
export function dateParts(date: DateLike | null | undefined, mode: DateMode): string[] {
  return dateFormat(date, DATE_PATTERNS[mode]).match(/\d+/g) ?? []
}

function numberWheel(first: number, last: number, unit = '') {
  return Array.from({ length: Math.max(1, last - first + 1) }, (_, index) => {
    const value = String(first + index).padStart(2, '0')
    return { value, text: value + unit }
  })
}

/** The wheels for a day offer only what lies within the limits; those for the clock are whole. */
export function fitDateWheels(
  wanted: readonly string[],
  mode: DateMode,
  { minDate, maxDate }: DateLimits = {},
): WheelSet {
  const [earliest, latest] = [dateParts(minDate, 'date'), dateParts(maxDate, 'date')]
  const thisYear = new Date().getFullYear()
  const wheels: WheelSet = { columns: [], values: [] }
  const { columns, values } = wheels

  function addWheel(first: number, last: number, unit?: string) {
    const column = numberWheel(first, last, unit)
    const index = Math.min(Number(wanted[values.length] ?? first), last) - first
    columns.push(column)
    values.push(column[Math.max(0, index)]?.value ?? '')
  }

  function addDayWheel(first: number, last: number) {
    const limited = (limit: string[], otherwise: number) => {
      const isAtLimit = values.every((value, position) => value === limit[position])
      return Number((isAtLimit && limit[values.length]) || otherwise)
    }
    addWheel(limited(earliest, first), limited(latest, last), UNITS[values.length])
  }

  if (mode !== 'time') {
    addDayWheel(thisYear - YEARS_AROUND, thisYear + YEARS_AROUND)
    addDayWheel(1, 12)
  }
  if (mode === 'date' || mode === 'datetime') {
    addDayWheel(1, new Date(Number(values[0]), Number(values[1]), 0).getDate())
  }
  if (mode === 'time' || mode === 'datetime') {
    addWheel(0, 23, UNITS[3])
    addWheel(0, 59, UNITS[4])
  }
  return wheels
}

/** A time alone lies on today; a day begins at midnight, and a month on its first. */
export function dateOfWheels(values: readonly string[], mode: DateMode): Date {
  const parts = mode === 'time' ? [...dateParts(Date.now(), 'date'), ...values] : values
  const [year = 0, month = 1, day = 1, hour = 0, minute = 0] = parts.map(Number)
  return new Date(year, month - 1, day, hour, minute)
}

/** Compares no finer than the wheels go, so that a limit of "now" still allows today. */
export function limitProblem(date: Date, mode: DateMode, limits: DateLimits): string | undefined {
  const coarse = (time: DateLike) =>
    dateFormat(time, DATE_PATTERNS[mode === 'time' ? 'datetime' : mode])
  const [earliest, latest] = [parseDate(limits.minDate), parseDate(limits.maxDate)]
  if (earliest && coarse(date) < coarse(earliest)) return '不能小于指定时间'
  return latest && coarse(date) > coarse(latest) ? '不能大于指定时间' : undefined
}
