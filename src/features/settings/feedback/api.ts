/*
 * Sends a report, reduced by `formOf` to the fields its type needs, and fetches the sent reports
 * page by page.
 */
import {
  diraServices,
  pageOf,
  StatusCode,
  unlessRefused,
  type Envelope,
  type RowsPage,
  type SaveTicket,
} from '@/foundation/core/http'
import { formOf } from './reports'
import type { Report, SentReport } from './types'

/** Answers whether it was accepted. */
export async function sendReport(report: Report, ticket: SaveTicket): Promise<boolean> {
  const path = '/admin/feedback/feedbackSaveOrUpdate.ac'
  const reply = await diraServices.postEncode<Envelope>(path, formOf(report), { ticket })
  // Any other status gives false, while an error thrown by the request itself goes on to the
  // caller.
  return reply.statusCode === StatusCode.success
}

export async function getSentReports(page: number) {
  const path = '/admin/feedback/feedbackListJSON.ac'
  return pageOf(unlessRefused(await diraServices.postEncode<RowsPage<SentReport>>(path, { page })))
}
