/*
 * Reads a client's visits one page at a time and posts a new one. Both replies go through
 * `accepted`, and the rows are handed on without filling in missing fields.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  type RowsPage,
  type SaveTicket,
} from '@/foundation/core/http'
import type { ClientVisit, NewVisit } from './types'

export async function getClientReturnRecord(clientId: number, pageNum: number) {
  return accepted(
    await diraServices.post<Envelope<RowsPage<ClientVisit>>>(
      '/admin/inner/client/visit/queryList.ac',
      {
        clientId,
        pageNum,
      },
    ),
  )
}

export async function addVisit(visit: NewVisit, ticket: SaveTicket): Promise<void> {
  accepted(await diraServices.post<Envelope>('/admin/inner/client/visit/add.ac', visit, { ticket }))
}
