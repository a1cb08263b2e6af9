import { dateFormat, toDayjs, transferGMTStringtoBJTime } from '@/foundation/core/time/dates'
import type { OpenPeriod } from '@/foundation/widgets'

// How a report's period travels. An end that is missing is not sent.

/** From the start of the first day or minute to the start of the one after the last. */
function bounds({ begin, end }: OpenPeriod, unit: 'day' | 'minute') {
  const first = begin ? toDayjs(begin).startOf(unit).toDate() : undefined
  const after = end ? toDayjs(end).add(1, unit).startOf(unit).toDate() : undefined
  return { first, after }
}

const asText = (unit: 'day' | 'minute') => (period: OpenPeriod) => {
  const { first, after } = bounds(period, unit)
  return {
    beginTime: transferGMTStringtoBJTime(first) ?? undefined,
    endTime: transferGMTStringtoBJTime(after) ?? undefined,
  }
}

const asDates = (unit: 'day' | 'minute') => (period: OpenPeriod) => {
  const { first, after } = bounds(period, unit)
  return { beginTime: first?.toISOString(), endTime: after?.toISOString() }
}

/** Beijing time as text, as the lists that are forms take it. */
export const beijingDays = asText('day')
export const beijingMinutes = asText('minute')

/** The phone's own days as text, from the first to the one after the last. */
export const localDays = (period: OpenPeriod) => {
  const { first, after } = bounds(period, 'day')
  return { beginTime: dateFormat(first), endTime: dateFormat(after) }
}

/** Date-times in UTC, as requests for sums take them. */
export const utcDays = asDates('day')
export const utcMinutes = asDates('minute')

/** Milliseconds; the end belongs to the period. */
export const milliseconds = ({ begin, end }: OpenPeriod) => ({ beginTime: begin, endTime: end })

/** Local time as text; the end belongs to the period. */
export const localTexts = ({ begin, end }: OpenPeriod) => ({
  beginTime: dateFormat(begin),
  endTime: dateFormat(end),
})
