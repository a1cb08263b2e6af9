/*
 * Lists a client's visits page by page and adds new ones, passing both replies through `accepted`.
 */
import { accepted, diraServices, type Envelope, type RowsPage, type SaveTicket } from '@/core/http'
import type { ClientVisit, NewVisit } from './types'

const PATH = '/admin/inner/client/visit'

export async function getClientReturnRecord(clientId: number, pageNum: number) {
  return accepted(
    await diraServices.post<Envelope<RowsPage<ClientVisit>>>(`${PATH}/queryList.ac`, {
      clientId,
      pageNum,
    }),
  )
}

/**
 * The ticket travels in the request options, apart from the visit in the body.
 */
export async function addVisit(visit: NewVisit, ticket: SaveTicket): Promise<void> {
  accepted(await diraServices.post<Envelope>(`${PATH}/add.ac`, visit, { ticket }))
}
