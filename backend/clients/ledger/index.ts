/*
 * Puts together the ledger of the clients: debts, orders, receipts, statements and their prints,
 * each from its own module. Only the link for sharing a statement is defined here. Code shared
 * with other ledgers receives `CLIENT` to know which party it works for.
 */
import { readClient } from '../../books/clients'
import { endpoint, type Area } from '../../frame/area'
import { shareStatement } from '../../ledger/shareStatement'
import { debtEndpoints } from './debts'
import { orderEndpoints } from './orders'
import { CLIENT } from './party'
import { clientPrints, printEndpoint } from './prints'
import { receiptEndpoints } from './receipts'
import { statementEndpoint } from './statement'
import { statementPdfEndpoints } from './statementPdfs'

/** What clients owe, and receiving it. */
export const ledgerArea: Area = {
  settings: { receiptWholesaleAvailable: 1, enableNewReconciliation: 1 },
  prints: clientPrints,
  endpoints: [
    printEndpoint,
    ...debtEndpoints,
    ...orderEndpoints,
    ...receiptEndpoints,
    statementEndpoint,
    endpoint(
      '/admin/share/getDocumentationClientAccountBillUrl.ac',
      'clientFinanceManView',
      (call) => {
        // The name is looked up by id in the books and not taken from the request.
        const { clientName } = readClient(call.db, call.input.requiredNumber('oppositeSideId'))
        return shareStatement(call, CLIENT, clientName)
      },
    ),
    ...statementPdfEndpoints,
  ],
}
