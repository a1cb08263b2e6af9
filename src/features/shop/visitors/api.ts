/*
 * Posts a visit query and turns the answer's map from day to visits into a list of day entries,
 * putting an empty list or 0 where the answer leaves something out.
 */
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import type { VisitPeriod } from '../rules/visitPeriod'
import type { VisitReply } from '../settingsTypes'

export interface VisitQuery extends VisitPeriod {
  accessSource: string
  clientId?: number
}

export async function getVisits(query: VisitQuery) {
  const reply = await diraServices.post<Envelope<VisitReply>>(
    '/admin/shop/wechat/memberlog/memberMallLogListJSON.ac',
    query,
  )
  const sent = accepted(reply)
  // Days keep the order that Object.entries gives them. A day sent with null still gets its entry.
  return {
    days: Object.entries(sent?.timeSlsMap ?? {}).map(([day, visits]) => ({
      day,
      visits: visits ?? [],
    })),
    numberObj: {
      allNumber: sent?.allNumber ?? 0,
      queryAllNumber: sent?.queryAllNumber ?? 0,
      todayNumber: sent?.todayNumber ?? 0,
      todayTouristNumber: sent?.todayTouristNumber ?? 0,
    },
  }
}
