/*
 * Builds the menu of exports and prints for a client's ledger and opens it at the tap. The tab
 * decides the list: the records get a share window, a link, two server PDFs and a print, the
 * orders a single PDF. Each entry closes over the `LedgerView` handed in, so whichever is tapped
 * works on the client and query the menu was built with.
 */
import { defineWindow } from '@/foundation/platform'
import { excludeSpecial } from '@/foundation/core/text/texts'
import { printDebtDetail } from '@/domain/printing/BluetoothPrintService'
import { type MenuItem, showMenu } from '@/foundation/widgets'
import { shareClientDebtUrl } from '@/foundation/services/sharing/shareLinks'
import { type LedgerView, offerServerPdf } from './serverPdfs'

/**
 * Governs both the share window of the records tab and the PDF of the orders tab.
 */
const EXPORT_RIGHT = 'clientFinanceManExport'

const openShareWindow = defineWindow(() => import('./ClientDebtShare.vue'))

/** The printed statement knows no filter but the period. */
function printStatement({ clientName, recordQuery }: LedgerView) {
  const { oppositeSideId, createTimeBegin, createTimeEnd, sidx, sord } = recordQuery
  const oppositeSideName = excludeSpecial(clientName)
  return printDebtDetail({
    oppositeSideId,
    oppositeSideName,
    createTimeBegin,
    createTimeEnd,
    sidx,
    sord,
  })
}

function shareLink({
  recordQuery: { createTimeBegin, createTimeEnd, oppositeSideId },
}: LedgerView) {
  // The period's end is treated as exclusive. One millisecond less names the last day inside it:
  // an end of 1 May 00:00 becomes 30 April 23:59:59.999, and without the step the link would reach
  // into 1 May.
  const lastDay = createTimeEnd.getTime() - 1
  return shareClientDebtUrl(createTimeBegin, lastDay, oppositeSideId)
}

function recordItems(view: LedgerView): MenuItem[] {
  const { clientName, recordQuery: query } = view
  return [
    {
      text: '导出对账单',
      icon: 'share-o',
      right: EXPORT_RIGHT,
      run: () => openShareWindow({ clientName, query }),
    },
    { text: '微信分享', icon: 'link-o', run: () => shareLink(view) },
    { text: 'PDF账单（按单）', icon: 'description-o', run: () => offerServerPdf('order', view) },
    { text: 'PDF账单（按明细）', icon: 'orders-o', run: () => offerServerPdf('detail', view) },
    {
      text: '打印对账单',
      icon: 'printer',
      right: 'clientFinanceManPrint',
      run: () => printStatement(view),
    },
  ]
}

function orderItems(view: LedgerView): MenuItem[] {
  const run = () => offerServerPdf('orderDetail', view)
  return [{ text: '单据欠款明细PDF', icon: 'description-o', right: EXPORT_RIGHT, run }]
}

/** The files and prints that can be made of the ledger's tab. */
export function showStatementMenu(tap: Event, view: LedgerView, tab: 'records' | 'orders') {
  return showMenu(tap, tab === 'records' ? recordItems(view) : orderItems(view))
}
