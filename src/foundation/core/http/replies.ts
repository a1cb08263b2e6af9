/** How the back end answers. `content` is the message for the user. */
export interface Envelope<Payload = undefined> {
  statusCode?: number | null
  content?: string | null
  object?: Payload | null
}

/** One page of a list. `total` counts pages, `records` the rows of all, where the list tells them. */
export interface RowsPage<Row> {
  rows: Row[]
  page: number
  total: number
  records?: number
}

/** How a page arrives that is to choose from. */
export interface OptionListPage<Row> {
  optionList: Row[]
  totalPage: number
}

interface SentPage<Row> {
  rows?: Row[] | null
  page?: number | null
  total?: number | null
  records?: number | null
  optionList?: Row[] | null
  totalPage?: number | null
}

/**
 * A page of either kind, whatever members the reply lacks, with each row turned into a record. A row
 * that is read as `[]` is left out.
 */
export function pageOf<Row>(sent: SentPage<Row> | null | undefined): RowsPage<Row>
export function pageOf<Row, Read>(
  sent: SentPage<Row> | null | undefined,
  read: (row: Row) => Read | readonly Read[],
): RowsPage<Read>
export function pageOf<Row>(sent: SentPage<Row> | null | undefined, read?: (row: Row) => unknown) {
  const rows = sent?.rows ?? sent?.optionList ?? []
  return {
    rows: read ? rows.flatMap((row) => read(row)) : rows,
    page: sent?.page ?? 1,
    total: sent?.total ?? sent?.totalPage ?? 0,
    records: sent?.records ?? undefined,
  }
}

/** How some of the cloud's services answer. */
export interface CloudResult<Payload = undefined> {
  resultCode?: number | null
  resultMessage?: string | null
  content?: string | null
  resultObject?: Payload | null
}

/** The same answer in the usual envelope. */
export const inEnvelope = <Payload>(result: CloudResult<Payload>): Envelope<Payload> => ({
  statusCode: result.resultCode,
  content: result.resultMessage || result.content,
  object: result.resultObject,
})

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
