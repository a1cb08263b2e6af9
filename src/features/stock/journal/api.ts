/*
 * Posts a caller's query for journal records and returns a page for a list, the statistics, or
 * plain rows for an export. Page and export rows both go through `toRecord`, so they share one
 * blank record.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { BLANK_MOVEMENT, keyed } from '../queries/api'
import type { JournalRecord, JournalStatistics } from './types'

/**
 * A prefix, not a folder: the suffixes join it without a slash, as in
 * `goodsStoredRecordListJSONNew.ac`.
 */
const BASE = '/admin/inner/storehouse/record/goodsStoredRecord'

const BLANK: JournalRecord = {
  ...BLANK_MOVEMENT,
  unit: '',
  operatorName: '',
  numberAndUnit: '',
  numberStoredAndUnit: '',
}

const toRecord = (sent: Sent<JournalRecord>) => filled(BLANK, sent)

export async function getJournalPage(page: number, query: object) {
  type Reply = RowsPage<JournalRecord>
  const reply = await diraServices.post<Reply>(`${BASE}ListJSONNew.ac`, query, { params: { page } })
  return keyed(pageOf(unlessRefused(reply), toRecord), page)
}

export async function getJournalStatistics(query: object) {
  type Reply = Envelope<JournalStatistics>
  const sums = accepted(await diraServices.post<Reply>(`${BASE}StatisticsJSON.ac`, query))
  return filled<JournalStatistics>({}, sums)
}

export async function getExportedRecords(page: number, query: object) {
  type Reply = Envelope<JournalRecord[]>
  const options = { params: { page } }
  const reply = await diraServices.post<Reply>(`${BASE}ExportDataJSON.ac`, query, options)
  // A reply whose `object` is null or absent gives an empty array, and the rows are not `keyed` as
  // those of a page are.
  return (unlessRefused(reply).object ?? []).map(toRecord)
}
