import type { Call } from './area'
import type { SqlValue } from './database'
import { paging, rowsPage } from './replies'

/** The page of an ordered query that the request asks for, given how many rows there are. */
export function readPage<Row>(
  { db, input }: Call,
  sql: string,
  values: Record<string, SqlValue>,
  { count = db.value<number>(`SELECT count(*) FROM (${sql})`, values) ?? 0, size = 20 } = {},
) {
  const page = paging(input.number('page'), size)
  const rows = db.all<Row>(`${sql} LIMIT ${page.size} OFFSET :offset`, {
    ...values,
    offset: page.offset,
  })
  return rowsPage(rows, count, page)
}
