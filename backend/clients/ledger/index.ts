import type { Area } from '../../frame/area'
import { debtEndpoints } from './debts'
import { orderEndpoints } from './orders'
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
    ...statementPdfEndpoints,
  ],
}
