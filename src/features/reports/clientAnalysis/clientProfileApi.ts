import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import type { ClientProfileQuery, ClientProfileReport } from './types'

export async function getClientProfileReport(query: ClientProfileQuery) {
  const reply = await diraServices.post<Envelope<Sent<ClientProfileReport> | null>>(
    '/admin/inner/report/sale/queryClientProfileReport.ac',
    query,
  )
  return accepted(reply) ?? {}
}
