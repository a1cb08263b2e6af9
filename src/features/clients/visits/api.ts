/*
 * Loads a client's visits and stores new ones, whether a user wrote them or the app noted them.
 * Rows pass through `toVisit`, so that screens need not handle null. Both ways of adding post to
 * `ADD` and mark the client's visits stale only afterwards, so a request that throws leaves no
 * mark.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import type { ClientVisit, NewVisit, VisitReply } from '../types'

const ADD = '/admin/inner/client/visit/add.ac'

/**
 * Missing coordinates become undefined rather than 0, which would be a real place on the map.
 */
export const toVisit = (visit: VisitReply): ClientVisit => ({
  content: visit.content ?? '',
  visitType: visit.visitType ?? 0,
  longitude: visit.longitude ?? undefined,
  latitude: visit.latitude ?? undefined,
  address: visit.address ?? '',
  visitUserName: visit.visitUserName ?? '',
  visitTime: visit.visitTime ?? 0,
  imgList: (visit.imgList ?? []).map((picture) => filled({ url: '' }, picture)),
})

export async function getClientReturnRecord(clientId: number, pageNum: number) {
  const reply = await diraServices.post<RowsPage<ClientVisit>>(
    '/admin/inner/client/visit/queryList.ac',
    { clientId, pageNum },
  )
  const { rows, total } = pageOf(unlessRefused(reply))
  // The page and the index keep keys apart even when two visits have the same time or none: the
  // first row of page 2 starts with `2-0-`.
  return {
    rows: rows.map((visit, index) => ({
      key: `${pageNum}-${index}-${visit.visitTime}`,
      ...toVisit(visit),
    })),
    total,
  }
}

export async function addVisit(visit: NewVisit, ticket: SaveTicket): Promise<void> {
  accepted(await diraServices.post<Envelope>(ADD, visit, { ticket }))
  markStale('clientVisits', visit.clientId)
}

/** What the app notes by itself: no kind of visit and no place. */
export async function addSystemVisit(clientId: number, what: string): Promise<void> {
  accepted(await diraServices.post<Envelope>(ADD, { clientId, content: `【系统记录】${what}` }))
  markStale('clientVisits', clientId)
}
