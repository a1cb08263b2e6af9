/*
 * Answers with the printer commands of one document, or with the print counts of a list of
 * documents.
 */
import { endpoint } from '../frame/area'
import { ok } from '../frame/replies'
import { IN_LIST } from '../frame/database'
import { buildCommands } from './commands'
import type { Print } from './prints'

export const documentEndpoints = (prints: Print[]) => [
  endpoint('/cloudprint/order/zel/v2/getPrinterCommand.ac', (call) =>
    ok(buildCommands(prints, call)),
  ),
  endpoint('/admin/inner/print/queryPrintCount.ac', ({ db, input }) => {
    // The whole list is bound as one JSON parameter, whatever its length.
    const sql = `SELECT ordersSn AS orderSn, printCounts FROM documents WHERE ordersSn ${IN_LIST}`
    return ok(db.all(sql, JSON.stringify(input.jsonList<string>('text'))))
  }),
]
