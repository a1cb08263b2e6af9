/*
 * Asks the server for the day's figures and whether the album's report is wanted. Each request
 * works out today's limits anew from the device's clock, so a call after midnight covers the new
 * day. The replies differ in shape, and each function unpacks its own, so callers get plain
 * values.
 */
import { accepted, diraServices, unlessRefused, type Envelope } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getDayBegin, getDayEnd, toDayjs } from '@/foundation/core/time/dates'

/** Today's first and last second, as local text with its offset. */
function todayTexts() {
  // The milliseconds are set to zero, so the end of the day reads like "T23:59:59.000+0800".
  const text = (time: Date) => toDayjs(time).millisecond(0).format('YYYY-MM-DDTHH:mm:ss.SSSZZ')
  return { begin: text(getDayBegin(Date.now())), end: text(getDayEnd(Date.now())) }
}

export async function getBalanceSum() {
  const { begin, end } = todayTexts()
  const reply = await diraServices.post<Envelope<{ banlanceAmountSum?: number | null } | null>>(
    '/admin/inner/finance/banlance/record/accountFinaceSum.ac',
    { createTimeBegin: begin, createTimeEnd: end },
  )
  // May be null or undefined when there is no sum; the caller has to provide for that.
  return accepted(reply)?.banlanceAmountSum
}

export async function getSaleSummary() {
  const { begin, end } = todayTexts()
  const reply = await diraServices.post<{ saleNumber?: number; sumTrueAmount?: number }>(
    '/admin/inner/report/sale/saleDetailListSumSimple.ac',
    { beginTime: begin, endTime: end },
  )
  // This reply carries its figures at the top level, not inside an envelope's `object`, and so is
  // checked by another helper than the balance.
  return unlessRefused(reply)
}

/**
 * Unlike the other two, this request sends the limits of the day as milliseconds.
 */
export async function getShopPostSummary() {
  type Summary = { postViewCount?: number; viewClientCount?: number }
  const reply = await diraServices.post<Envelope<Summary | null>>(
    '/admin/inner/shoppost/getCidShopPostSummaryReportInfo.ac',
    { beginTime: getDayBegin(Date.now()).getTime(), endTime: getDayEnd(Date.now()).getTime() },
  )
  // The empty object lets callers destructure the result even if the server sends null.
  return reply.object ?? {}
}

/** True unless she has switched the album report's pushes off. */
export async function wantsAlbumReport(): Promise<boolean> {
  const reply = await diraServices.fullPathHttpPost<Envelope<{ status?: number } | null>>(
    `${ServerConfig.cloudServer}/push/jpush/zel/getJpushUserByResource.ac`,
    { resourceEnName: 'shopPostReportView' },
    { ignoreError: true },
  )
  // Only an explicit 0 means off. A missing object or status counts as wanted.
  return reply.object?.status !== 0
}
