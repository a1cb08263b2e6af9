/** How the back end answers. `content` is the message for the user. */
export interface Envelope<Payload = undefined> {
  statusCode?: number | null
  content?: string | null
  object?: Payload | null
}

/** One page of a list. `total` counts pages, not rows. */
export interface RowsPage<Row> {
  rows: Row[]
  page: number
  total: number
}

type SentPage<Row> = { rows?: Row[] | null; page?: number | null; total?: number | null } | null

/** A page whatever members the reply lacks, with each row turned into a record. */
export function pageOf<Row>(sent: SentPage<Row> | undefined): RowsPage<Row>
export function pageOf<Row, Read>(
  sent: SentPage<Row> | undefined,
  read: (row: Row) => Read,
): RowsPage<Read>
export function pageOf<Row>(sent: SentPage<Row> | undefined, read = (row: Row): unknown => row) {
  return { rows: (sent?.rows ?? []).map(read), page: sent?.page ?? 1, total: sent?.total ?? 0 }
}

export interface OptionListPage<Row> {
  optionList: Row[]
  totalPage: number
}

/** How the cloud's printing services answer. */
export interface CloudResult<Payload = undefined> {
  resultCode: number
  resultMessage?: string
  resultObject: Payload
}

export const StatusCode = {
  failure: 0,
  success: 1,
  /** Another account of the company has changed the record since it was loaded. */
  changedMeanwhile: 1404,
  /** Saved, but the client could not be notified, or the waybill not be subscribed. */
  savedWithoutNotice: 50002,
} as const

/**
 * What became of a save, asked by its key. One that was not booked may still be, if the question kept
 * its key open; once that is `closed` it never will be.
 */
export type SaveOutcome = { booked: true; reply: unknown } | { booked: false; closed?: boolean }
