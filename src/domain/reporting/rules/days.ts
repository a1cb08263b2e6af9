/*
 * Groups rows by calendar day, sums each group and hangs the heading on the group's first row. The
 * map is keyed by the row objects themselves, so a caller must look up the very rows it passed in.
 */
import { groupBy } from '@/foundation/core/collections/collections'
import { sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { DATE, type DateLike, dateFormat, toDayjs } from '@/foundation/core/time/dates'

/**
 * Sunday stands first because `day()` counts from 0 for Sunday.
 */
const WEEKDAYS = ['周日', '周一', '周二', '周三', '周四', '周五', '周六']

interface DayHeading {
  label: string
  total: number
}

const dayLabel = (time: DateLike) => `${dateFormat(time, DATE)} ${WEEKDAYS[toDayjs(time).day()]}`

export const totalOf = <Row>(rows: readonly Row[], amountOf: (row: Row) => number | undefined) =>
  toNumber(sumBy(rows, amountOf))

/** The heading of each day, under the row with which that day begins. */
export function dayHeadings<Row>(
  rows: readonly Row[],
  timeOf: (row: Row) => DateLike | undefined,
  amountOf: (row: Row) => number | undefined,
): Map<Row, DayHeading> {
  const days = groupBy(rows, (row) => dayLabel(timeOf(row) ?? ''))
  return new Map(
    [...days].flatMap(([label, ofDay]) =>
      ofDay[0] === undefined ? [] : [[ofDay[0], { label, total: totalOf(ofDay, amountOf) }]],
    ),
  )
}
