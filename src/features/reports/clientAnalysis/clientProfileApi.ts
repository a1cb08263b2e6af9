/*
 * Posts a query for the client profile and gives the accepted report, or an empty object where
 * there is none.
 */
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import type { ClientProfileQuery, ClientProfileReport } from './types'

export async function getClientProfileReport(query: ClientProfileQuery) {
  const reply = await diraServices.post<Envelope<ClientProfileReport>>(
    '/admin/inner/report/sale/queryClientProfileReport.ac',
    query,
  )
  return accepted(reply) ?? {}
}
