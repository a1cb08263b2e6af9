/*
 * Defines the upload period filter and turns its days into query times: a last day of 5 May gives
 * an endTime of 6 May, 00:00.
 */
import { getOffsetDayBegin } from '@/foundation/core/time/dates'
import { type OpenPeriod, refuseReversed } from '@/foundation/widgets'

export const PERIOD_FILTER = {
  kind: 'period',
  key: 'period',
  optional: true,
  openEnded: true,
  maxDays: Infinity,
  check: refuseReversed('开始时间不得大于结束时间！'),
} as const

/** It ends where the day after the last begins. */
export const timesOf = ({ begin, end }: OpenPeriod = {}) => ({
  beginTime: begin,
  endTime: end ? getOffsetDayBegin(end, 1).getTime() : undefined,
})
