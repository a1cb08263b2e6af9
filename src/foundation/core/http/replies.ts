/** How the back end answers. `content` is the message for the user. */
export interface Envelope<Payload = undefined> {
  statusCode?: number
  content?: string
  object: Payload
}

/** One page of a list. `total` counts pages, not rows. */
export interface RowsPage<Row> {
  rows: Row[]
  page: number
  total: number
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
  /** Saved, but the client could not be notified. */
  savedWithoutNotice: 50002,
} as const

/** What became of a save, asked by its key. A key that was not booked will not be booked later. */
export type SaveOutcome = { booked: true; reply: unknown } | { booked: false }
