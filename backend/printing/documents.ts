import { endpoint } from '../frame/area'
import { ok } from '../frame/replies'
import { IN_LIST } from '../frame/database'
import { buildCommands } from './commands'
import { printableDocument, readPrintableOrder } from './printableOrder'

export const documentEndpoints = [
  endpoint('/admin/inner/sale/wholesaleOrdersGetForMobilePrint.ac', (call) => ({
    ...ok(),
    ...readPrintableOrder(call, call.input.text('ordersSn')),
  })),
  endpoint('/cloudprint/order/zel/v2/getPrinterCommand.ac', (call) => ok(buildCommands(call))),

  // A print changes nothing in the order, so an open editor keeps its lock version.
  endpoint('/admin/inner/sale/addPrintCounts.ac', (call) => {
    const { id, printCounts } = printableDocument(call, call.input.text('orderSn'))
    call.db.update('documents', id, { printCounts: printCounts + 1 })
    return ok()
  }),
  endpoint('/admin/inner/print/queryPrintCount.ac', ({ db, input }) => {
    const sql = `SELECT ordersSn AS orderSn, printCounts FROM documents WHERE ordersSn ${IN_LIST}`
    return ok(db.all(sql, JSON.stringify(input.jsonList<string>())))
  }),
]
