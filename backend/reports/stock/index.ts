/*
 * Joins the endpoints of the four kinds of stock report into one list for registration.
 */
import { countReportEndpoints } from './counts'
import { goodsSummaryEndpoints } from './goodsSummary'
import { storeDocumentReportEndpoints } from './storeDocuments'
import { transferReportEndpoints } from './transfers'

export const stockReportEndpoints = [
  ...countReportEndpoints,
  ...transferReportEndpoints,
  ...storeDocumentReportEndpoints,
  ...goodsSummaryEndpoints,
]
