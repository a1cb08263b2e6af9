/*
 * Sets up the list of transfers: its tabs, filters, page loading and menu. The chosen filters are
 * reduced to ids, sent together with the tab's state, and each order that comes back is reshaped
 * into the row that the shared document list shows. The tab for transfers under way appears only
 * when the company setting for storing out and in is on.
 */
import { staffFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import { setting } from '@/domain/company/settings'
import type { Saler, Storehouse } from '@/domain/company/types'
import { type DocumentFilters, periodFilter } from '@/domain/documents/list/listFilters'
import { type ListedDocument, useDocumentList } from '@/domain/documents/list/useDocumentList'
import { operationRecordsItem } from '@/domain/documents/operationRecords/operationRecordsItem'
import { statusOfState } from '@/domain/documents/rules/savedDocuments'
import { LIST_STATE } from '@/domain/documents/types'
import { joinFacts } from '@/foundation/core/text/texts'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { useScanner } from '@/foundation/services'
import { getTransferPage } from '../api'
import { TRANSFER } from '../kind'
import { waitingStatus, wayText } from '../texts'
import { TRANSFER_STATUS, type TransferOrder } from '../types'

/**
 * The names of these members are the keys given to the filter fields below, and `query` reads them
 * by the same names.
 */
interface TransferFilters extends DocumentFilters {
  outStorehouse?: Storehouse
  inStorehouse?: Storehouse
  submitUser?: Saler
}

function listed(order: TransferOrder): ListedDocument {
  const { orderNo, state, businessTime, woutNumber, winNumber } = order
  const waiting = waitingStatus(order)
  // A missing count is treated as 0 and left out: 5 pending out and 0 pending in give just `待出 5`.
  const pending = joinFacts(
    (woutNumber ?? 0) > 0 && `待出 ${woutNumber}`,
    (winNumber ?? 0) > 0 && `待入 ${winNumber}`,
  )
  // The status that follows from the state comes first, and the waiting status only fills in where
  // there is none. A quantity of 0 is shown as 0, and the dash stands for a missing one. The
  // pending note needs both a waiting status and a pending count. Line breaks and runs of spaces
  // in the remark shrink to one space, which keeps it in a single line of text.
  return {
    ordersSn: orderNo,
    state,
    printCounts: order.printCounts,
    title: wayText(order),
    status: statusOfState(state) ?? waiting,
    facts: [
      joinFacts(businessTime && dateFormat(businessTime, DATE_MINUTE), order.submitUserName),
      joinFacts(orderNo, order.remark.replace(/\s+/g, ' ')),
    ],
    figure: `数量 ${order.transferNumber ?? '—'}`,
    figureNote: waiting && pending ? { text: pending } : undefined,
  }
}

export function useTransferList() {
  const documents = useDocumentList<ListedDocument, TransferFilters>({
    kind: TRANSFER,
    tabs: [
      { value: LIST_STATE.all, text: '全部' },
      ...(setting('woutOrWinStore') ? [{ value: TRANSFER_STATUS.moving, text: '调拨中' }] : []),
      { value: TRANSFER_STATUS.done, text: TRANSFER.texts.booked },
      { value: TRANSFER_STATUS.draft, text: '草稿' },
      { value: TRANSFER_STATUS.revoked, text: '已撤销' },
    ],
    defaults: () => ({}),
    fields: [
      periodFilter(),
      storehouseFilter('outStorehouse', { label: '调出仓库', withStopped: true, ofCompany: true }),
      storehouseFilter('inStorehouse', { label: '调入仓库', withStopped: true, ofCompany: true }),
      staffFilter('submitUser', '制单人', { ofCompany: true }),
      { kind: 'switch', key: 'isShowPrintCounts', label: '显示打印次数' },
    ],
    // A filter that is not set gives undefined as its id.
    query: ({ outStorehouse, inStorehouse, submitUser }) => ({
      outStorehouseId: outStorehouse?.id,
      inStorehouseId: inStorehouse?.id,
      submitUser: submitUser?.val,
    }),
    // The tab's value arrives as `state` but is sent as `status`, so it is taken out of the other
    // conditions first.
    async load({ state, ...query }: { state?: number }) {
      const page = await getTransferPage({ ...query, status: state })
      // Only the rows are replaced; whatever else the page carries is passed on as it came.
      return { ...page, rows: page.rows.map(listed) }
    },
  })

  // A code scanned here means nothing, unless the next screen is already on its way.
  useScanner()

  return { documents, menu: () => [documents.batchPrintItem, operationRecordsItem()] }
}
