/*
 * Offers statements that the server renders as PDFs, to view or to share. One table maps a kind of
 * statement to its action, file ending and query, and the address is built from that entry and
 * what the ledger shows. The file is fetched only once the user picks an action, then handed over
 * under the client's name.
 */
import { setting } from '@/domain/company/settings'
import { handOverPdf } from '@/foundation/services/export/exportFiles'
import { getArrayParam, givenFields } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { transferGMTStringtoBJTime } from '@/foundation/core/time/dates'
import { withSpinner } from '@/foundation/platform'
import { showActions } from '@/foundation/widgets'
import type { LedgerQuery } from '@/domain/ledger/api'
import type { ReceiptStatusQuery } from '../ledger/api'
import { getServerPdf } from './api'

/** What the ledger screen shows at the moment. */
export interface LedgerView {
  clientName: string
  recordQuery: LedgerQuery
  orderQuery: ReceiptStatusQuery
}

/**
 * Conditions that are not set go out as empty strings and stay in the address, as in 'handlerId='.
 * The end is the start of the day after the last: for March it is midnight of 1 April.
 */
function statementQuery({ recordQuery: query }: LedgerView, oppositeSideName: string) {
  return {
    isNewTemplate: setting('enableNewReconciliation'),
    createTimeBegin: transferGMTStringtoBJTime(query.createTimeBegin),
    createTimeEnd: transferGMTStringtoBJTime(query.createTimeEnd),
    oppositeSideId: query.oppositeSideId,
    oppositeSideName,
    businessItem: query.businessItem ?? '',
    accountId: query.accountId ?? '',
    handlerId: query.handlerId ?? '',
  }
}

const PDF_KINDS = {
  order: {
    by: '按单',
    action: 'accountRecordClientListPdf.ac',
    ending: '的客户对账单(按单).pdf',
    // This action alone decodes the name a second time.
    query: (view: LedgerView) => statementQuery(view, encodeURIComponent(view.clientName)),
  },
  detail: {
    by: '按明细',
    action: 'clientWholesaleOrdersListPdf.ac',
    ending: '的客户对账单(按明细).pdf',
    // The name is encoded once, when the address is built: 'A&B' becomes 'A%26B', against
    // 'A%2526B' for the kind `order`.
    query: (view: LedgerView) => statementQuery(view, view.clientName),
  },
  orderDetail: {
    by: '按单',
    action: 'accountRecordClientDetailListPdf.ac',
    ending: '的单据欠款明细.pdf',
    // This list is asked for with the filters and sorting of the orders, not those of the ledger
    // records.
    query: (view: LedgerView) => view.orderQuery,
  },
}

type PdfKind = keyof typeof PDF_KINDS

export function getPDFUrl(kind: PdfKind, view: LedgerView): string {
  const { action, query } = PDF_KINDS[kind]
  const path = `/admin/inner/excelImport/finance/${action}`
  return `${ServerConfig.currentServer}${path}?${getArrayParam(givenFields(query(view)))}`
}

/** Lets the user view or share a statement that the back end makes. */
export function offerServerPdf(kind: PdfKind, view: LedgerView) {
  const { by, ending } = PDF_KINDS[kind]
  // getServerPdf throws when the reply is no PDF, so an error message is never handed over as a
  // file.
  async function handOver(isShare: boolean) {
    const content = await withSpinner(getServerPdf(getPDFUrl(kind, view)))
    await handOverPdf(view.clientName + ending, content, isShare)
  }
  return showActions([
    { text: `查看PDF账单（${by}）`, run: () => handOver(false) },
    { text: `分享PDF账单（${by}）`, run: () => handOver(true) },
  ])
}
