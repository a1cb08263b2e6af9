/*
 * Prepares what a client bought for display: exact totals, a heading for each day, and the widest
 * category that a chosen one can stand for. Headings are keyed by the row objects themselves, so
 * they must be looked up with the same objects that were passed in.
 */
import { groupBy } from '@/foundation/core/collections/collections'
import { DATE, dateFormat, toDayjs } from '@/foundation/core/time/dates'
import { sumBy, toNumber } from '@/foundation/core/numbers/exact'
import type { BoughtLine, BoughtOrder, BoughtRow } from '../buyingTypes'

/**
 * In the order of `day()`, which counts from Sunday as 0.
 */
const WEEKDAYS = ['周日', '周一', '周二', '周三', '周四', '周五', '周六']

interface BuyingDay {
  label: string
  totalPrice: number
}

const dayLabel = ({ businessTime }: BoughtLine | BoughtOrder) =>
  `${dateFormat(businessTime, DATE)} ${WEEKDAYS[toDayjs(businessTime).day()]}`

export const amountOf = (row: BoughtRow) =>
  'trueTotalAmount' in row ? row.trueTotalAmount : row.trueAmount

export const totalOf = (rows: readonly BoughtRow[]) => toNumber(sumBy(rows, amountOf))

/** The heading of each day, under the row with which that day begins. */
export function dayHeadings(rows: readonly BoughtRow[]): Map<BoughtRow | undefined, BuyingDay> {
  // Rows without a `businessTime` get no heading and count towards no day's sum.
  const days = groupBy(
    rows.filter((row) => 'businessTime' in row),
    dayLabel,
  )
  return new Map([...days].map(([label, data]) => [data[0], { label, totalPrice: totalOf(data) }]))
}

/** A category that is its parent's only child stands for that parent too. */
export function widestCategory<Category extends { id: number; pid: number }>(
  categories: readonly Category[],
  chosen: Category,
): Category {
  // The climb ends at a category whose `pid` matches no id in the list, such as 0 at the top.
  const parent = categories.find(({ id }) => id === chosen.pid)
  const isOnlyChild = categories.filter(({ pid }) => pid === chosen.pid).length === 1
  return parent && isOnlyChild ? widestCategory(categories, parent) : chosen
}
