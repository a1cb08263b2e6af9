/*
 * Drives the list of purchases and the list of purchase returns with the same code. The name of
 * the current screen decides the kind, which then sets the tabs' wording, the request and the
 * menu. Filters are turned into query values, a page is loaded, and its rows are mapped to the
 * general form that the shared document list shows.
 */
import { getStockStorehouses } from '@/domain/company/api'
import { shopFilter, staffFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import {
  type DocumentFilters,
  type ListParty,
  periodFilter,
  PRINT_FILTERS,
} from '@/domain/documents/list/listFilters'
import { type ListedDocument, useDocumentList } from '@/domain/documents/list/useDocumentList'
import { operationRecordsItem } from '@/domain/documents/operationRecords/operationRecordsItem'
import { statusOfState, totalText } from '@/domain/documents/rules/savedDocuments'
import { LIST_STATE, ORDER_STATE } from '@/domain/documents/types'
import { pickSupplier } from '@/features/suppliers/pickers/suppliers'
import { lbMoney } from '@/foundation/core/numbers/money'
import { joinFacts } from '@/foundation/core/text/texts'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { go, goByName, useScreen } from '@/foundation/platform'
import { getPurchasePage } from '../api'
import { kindOfState, PURCHASE, PURCHASE_RETURN, type PurchaseKind } from '../kinds'
import { NO_SUPPLIER, waitingStatus } from '../rules/savedPurchases'
import type { PurchaseRow } from '../types'

interface PurchaseFilters extends DocumentFilters {
  remark?: string
}

/**
 * Serves both as a filter field and as the list's party, so the two share one key and one picker.
 */
const SUPPLIER = {
  kind: 'picker',
  key: 'party',
  label: '供应商',
  text: ({ text }: ListParty) => text,
  async pick(current?: ListParty) {
    const supplier = await pickSupplier({ selectedId: current?.val })
    // A cancelled pick passes its empty result on instead of building a party without an id.
    return supplier && { val: supplier.id, text: supplier.text }
  },
} as const

/**
 * Turns a row into what the list displays. The state's own status goes first, and only a state
 * without one falls back to the waiting status. An empty supplier name is replaced as well as a
 * missing one, and line breaks in the remark become single spaces so that it stays on one line.
 */
const listedPurchase = (kind: PurchaseKind, order: PurchaseRow): ListedDocument => ({
  ordersSn: order.purchaseSn,
  state: order.state,
  printCounts: order.printCounts,
  title: order.supplierName || NO_SUPPLIER,
  status: statusOfState(order.state) ?? waitingStatus(kind, order),
  facts: [
    joinFacts(order.businessTime && dateFormat(order.businessTime, DATE_MINUTE), order.handlerName),
    joinFacts(order.purchaseSn, order.remark.replace(/\s+/g, ' ')),
  ],
  figure: totalText(order, lbMoney),
})

export function usePurchaseList() {
  const kind = kindOfState(useScreen().name)

  const documents = useDocumentList<ListedDocument, PurchaseFilters>({
    kind,
    // The cloud's purchase lists take one state or none.
    tabs: [
      { value: LIST_STATE.all, text: '全部' },
      { value: ORDER_STATE.sold, text: kind.texts.booked },
      { value: ORDER_STATE.draft, text: '草稿' },
      { value: ORDER_STATE.revoked, text: '已撤销' },
    ],
    // The list opens without filters.
    defaults: () => ({}),
    fields: [
      periodFilter(),
      SUPPLIER,
      staffFilter('handler', '制单人', { ofCompany: true }),
      storehouseFilter('storehouse', { offered: getStockStorehouses }),
      shopFilter('store'),
      { kind: 'text', key: 'remark', label: '备注', placeholder: '备注中的文字' },
      ...PRINT_FILTERS,
    ],
    party: SUPPLIER,
    // Only the supplier's id goes to the back end. The text kept beside it is for display.
    query: ({ party, remark }) => ({ supplierId: party?.val, remark }),
    async load(query) {
      const page = await getPurchasePage(kind, query)
      // The other values of the page are passed on unchanged, and only its rows are replaced.
      return { ...page, rows: page.rows.map((row) => listedPurchase(kind, row)) }
    },
  })

  // The menu links each list to its counterpart.
  const other = kind.isReturn ? PURCHASE : PURCHASE_RETURN
  // Built anew at each call. On the returns list the scan entry is false instead of an item,
  // because goods are scanned in only for purchases.
  const menu = () => [
    !kind.isReturn && {
      text: '扫码导入',
      icon: 'scan',
      run: () => go('eventmenu.scanImportGoods'),
    },
    documents.batchPrintItem,
    { text: other.texts.list, icon: 'orders-o', run: () => goByName(other.states.list) },
    operationRecordsItem(),
  ]

  return { documents, menu }
}
