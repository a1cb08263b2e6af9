import { OrderType } from '@/foundation/core/constants/orderType'
import { markStale } from '@/foundation/platform'
import type { PrintElement } from '@/foundation/plugins/printData'
import { clientRecordPrint, wholesaleOrdersGetForMobilePrint } from '../api'
import { financeRecordPrintData } from '@/features/clients/print/financeRecord'
import type { PrintContext } from '../layout/receipt'
import { saleOrderPrintData } from '@/features/sales/print/saleOrder'
import { sampleOrder } from '@/features/sales/print/sampleOrder'
import { sampleStatement, statementPrintData } from '@/features/clients/print/statement'
import { sampleReceipt } from '@/features/clients/print/sampleReceipt'

/** How the app lays a kind of document out. */
interface Builder {
  /**
   * Gathers the document, and gives what lays it out once the template is there too. Missing where
   * the app shows a sample only, and the server builds every print.
   */
  load?(sn: string): Promise<(context: PrintContext) => PrintElement[]>
  layOutSample(context: PrintContext): PrintElement[]
}

interface DocumentKind {
  /** Missing where only the server can build the print. */
  builder?: Builder
  /** Where one more print is recorded. */
  countPath?: string
  /** Its editor prints after saving, when the user wants that. */
  hasAutoPrint?: boolean
  /** Tells the lists of such documents that a batch has changed their print counts. */
  afterBatch?: () => void
}

function builderOf<Document>(
  source: (sn: string) => Promise<Document>,
  sample: (now: number) => Document,
  layOut: (context: PrintContext, document: Document) => PrintElement[],
): Builder {
  return {
    async load(sn) {
      const document = await source(sn)
      return (context) => layOut(context, document)
    },
    layOutSample: (context) => layOut(context, sample(context.now)),
  }
}

const saleKind = (itemType: 1 | 2): DocumentKind => ({
  builder: builderOf(
    wholesaleOrdersGetForMobilePrint,
    (now) => sampleOrder(itemType, now),
    saleOrderPrintData,
  ),
  countPath: '/admin/inner/sale/addPrintCounts.ac',
  hasAutoPrint: true,
  afterBatch: () => markStale('documents'),
})

/** All that printing knows of each order type. A further kind of document is one more entry. */
export const DOCUMENT_KINDS: Partial<Record<number, DocumentKind>> = {
  [OrderType.saleOrder]: saleKind(OrderType.saleOrder),
  [OrderType.saleReturnOrder]: saleKind(OrderType.saleReturnOrder),
  [OrderType.clientDebtBilling]: {
    builder: {
      layOutSample: (context) => statementPrintData(context, sampleStatement(context.now)),
    },
  },
  [OrderType.receiptOrder]: {
    builder: builderOf(clientRecordPrint, sampleReceipt, financeRecordPrintData),
  },
}
