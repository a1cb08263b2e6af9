import { askedOrder, groupLines, type LineQuery, type Measure } from '../../books/lineReport'
import type { Call } from '../../frame/area'
import { readPage } from '../../frame/pages'

export type LineGroup = Parameters<typeof groupLines>[1]

/** The page of a grouping that a list asks for. An export asks for larger pages. */
export function listLines(call: Call, query: LineQuery, group: LineGroup, measures: Measure[]) {
  const { db, input } = call
  const { sql, values } = groupLines(query, group, measures, askedOrder(input))
  const count = db.value<number>(`SELECT count(*) FROM (${sql})`, values) ?? 0
  const page = readPage<Record<string, unknown>>(call, sql, values, {
    count,
    size: input.number('pageSize'),
  })
  return { ...page, records: count }
}
