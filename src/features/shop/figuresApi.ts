/*
 * Fetches the micro-shop's daily orders and today's visitors. A refused reply is an error for the
 * orders, but only a missing figure for the visitors.
 */
import {
  accepted,
  diraServices,
  ifAccepted,
  inEnvelope,
  type CloudResult,
  type Envelope,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getDayBeginStr, getOffsetDayBegin } from '@/foundation/core/time/dates'
import type { DayOfOrders } from './settingsTypes'

const QUIET = { ignoreError: true }

/** The micro-shop's orders of each of the latest `days`, today last. */
export async function getOrdersByDay(days = 7): Promise<DayOfOrders[]> {
  // One moment serves both ends of the period. With 7 days the offset is 1 - 7 = -6: six earlier
  // days and today.
  const now = new Date()
  const reply = await diraServices.post<Envelope<DayOfOrders[]>>(
    '/admin/shop/wechat/memberOrders/getMemberOrdersNumberByDate.ac',
    { beginTime: getOffsetDayBegin(now, 1 - days), endTime: now },
    QUIET,
  )
  return (accepted(reply) ?? []).map((day) => filled({ number: 0, amount: 0 }, day))
}

/** Who has come to the micro-shop today. Nothing when the cloud does not say. */
export async function getVisitorNumber(): Promise<number | undefined> {
  const reply = await diraServices.fullPathPostEncode<CloudResult<{ totalCount: number }>>(
    `${ServerConfig.cloudServer}/ths/zsm/log/member/getCurrentVisitMemberMallLog.ac?isNew=true`,
    { createTimeBegin: getDayBeginStr(Date.now()) },
    QUIET,
  )
  const visits = ifAccepted(inEnvelope(reply))
  // Keeps an unknown figure apart from zero: no answer stays `undefined`, while an answer without
  // a count gives 0.
  return visits && (visits.totalCount ?? 0)
}
