/*
 * Runs the list of store documents for one door, with a tab for what waits and one for what is
 * done. `useDocumentList` holds the tab, keyword, filters, rows and selection; the code here gives
 * it the fields and the query, and reacts to its state. Ticked rows go to the batch store, and a
 * scanned code opens a document, narrows the list to a client or becomes the keyword.
 */
import { computed, watch } from 'vue'
import { shopFilter, staffFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import type { Saler } from '@/domain/company/types'
import {
  type DocumentFilters,
  type ListParty,
  periodFilter,
} from '@/domain/documents/list/listFilters'
import { type ListedDocument, useDocumentList } from '@/domain/documents/list/useDocumentList'
import { clientFilter } from '@/features/clients/pickers/clientFilter'
import { pickSupplier } from '@/features/suppliers/pickers/suppliers'
import { joinFacts } from '@/foundation/core/text/texts'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { useScreen, withSpinner } from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { showActions } from '@/foundation/widgets'
import { getStorePage } from '../api'
import { BATCH_LIMIT, useBatchStore } from '../batchStore'
import { type Door, doorOfState, OUT } from '../doors'
import {
  findCardHolder,
  findStoreOut,
  isAllStored,
  isStoreOutNumber,
  openStoreOrder,
} from '../open'
import { stateOf, statusTag } from '../rules/records'
import { STORE_STATUS, type StoreOrder } from '../types'

const TAB = { pending: 1, done: 2 }
const { pending, partly, done, revoked, open } = STORE_STATUS

interface StoreFilters extends DocumentFilters {
  status?: number
  saler?: Saler
  distributionUser?: Saler
}

interface StoreRow extends ListedDocument {
  order: StoreOrder
}

function listed(door: Door, order: StoreOrder): StoreRow {
  const { status, createTime, title, printCounts } = order
  // An empty `doneSn` counts as none, so such a row goes by its pending number.
  const ordersSn = order.doneSn || order.pendingSn
  return {
    order,
    ordersSn,
    title,
    printCounts,
    figure: '',
    state: stateOf(order),
    status: statusTag(door, status),
    facts: [
      joinFacts(
        createTime && dateFormat(createTime, DATE_MINUTE),
        order.storehouseName,
        order.handlerName,
      ),
      joinFacts(ordersSn, order.orderSn),
    ],
  }
}

const SUPPLIER_FILTER = {
  kind: 'picker',
  key: 'party',
  label: '供应商',
  async pick(current?: ListParty) {
    const supplier = await pickSupplier({ selectedId: current?.val })
    return supplier && { val: supplier.id, text: supplier.text }
  },
  text: ({ text }: ListParty) => text,
} as const

export function useStoreList() {
  const { name, params } = useScreen<'eventmenu.storeOutList'>()
  const door = doorOfState(name)
  const { word } = door
  const party = door === OUT ? clientFilter('party') : SUPPLIER_FILTER
  const statusesOfTab = (): { value: number; text: string }[] =>
    (isPendingTab.value ? [pending, partly, revoked] : [revoked]).map((value) => ({
      value,
      text: statusTag(door, value).text,
    }))
  const { clientObj } = params
  let givenParty = clientObj && { val: clientObj.id, text: clientObj.clientName }

  const documents = useDocumentList<StoreRow, StoreFilters>({
    kind: door.kind,
    tabs: [
      { value: TAB.pending, text: `待${word}` },
      { value: TAB.done, text: `已${word}` },
    ],
    firstTab: params.orderNo && params.status ? TAB.done : TAB.pending,
    firstKeyword: params.orderNo,
    // Gives the client while `useDocumentList` is being set up; afterwards `givenParty` is empty,
    // so the defaults no longer bring it back.
    defaults: () => ({ party: givenParty }),
    fields: [
      {
        kind: 'chips',
        key: 'status',
        label: '状态',
        // A getter, because the choices depend on the tab at the time of reading. Reading them
        // while this object is built would also fail, as `isPendingTab` is declared further down.
        get options() {
          return statusesOfTab()
        },
      },
      periodFilter(),
      party,
      storehouseFilter('storehouse', { withStopped: true }),
      shopFilter('store'),
      staffFilter('saler', '销售员', { ofCompany: door !== OUT }),
      staffFilter('handler', '制单人', { ofCompany: door !== OUT }),
      door === OUT && staffFilter('distributionUser', '配货员'),
      { kind: 'switch', key: 'isShowPrintCounts', label: '显示打印次数' },
    ],
    party,
    query: (filters) => ({
      depotId: undefined,
      storehouseId: filters.storehouse?.id,
      oppositeId: filters.party?.val,
      businessUserId: filters.saler?.val,
      distributionUserId: filters.distributionUser?.val,
      status: filters.status,
    }),
    async load({ state, status, ...query }: { state?: number; status?: number }) {
      const stage = state === TAB.pending ? 'pending' : 'done'
      // With no status chosen, the pending tab asks for `open` and the other for `done`; a chosen
      // one, such as revoked, takes their place.
      const usual = stage === 'pending' ? open : done
      const page = await getStorePage(door, stage, { ...query, status: status ?? usual })
      return { ...page, rows: page.rows.map((order) => listed(door, order)) }
    },
  })
  // The client that the list was opened with is a condition like any other, and can be cleared.
  givenParty = undefined

  const { tab, keyword, filters, list, selection } = documents
  const isPendingTab = computed(() => tab.value === TAB.pending)
  watch(
    tab,
    () => {
      selection.stop()
      // The done tab offers no status but revoked, so a choice of pending or partly must not
      // follow the user there. With `flush: 'sync'` it is gone before the code that changed the
      // tab runs on.
      if (!isPendingTab.value) filters.set({ status: undefined })
    },
    { flush: 'sync' },
  )

  const withinLimit = () => list.rows.value.slice(0, BATCH_LIMIT)
  // An empty list is not all ticked, though `every` would say so. Rows beyond the limit do not
  // matter: of 130 loaded, the first 100 ticked are enough.
  const isAll = computed(() => list.rows.value.length > 0 && withinLimit().every(selection.has))
  // Rows that are ticked already are passed over, since `toggle` would take them out again.
  const tickLoaded = () =>
    withinLimit().forEach((row) => selection.has(row) || selection.toggle(row))

  // After "all", the rows of further pages are ticked too.
  watch(list.rows, (rows, before) => {
    // A longer list means a further page. Without the check on `before`, the first rows to arrive
    // would tick themselves, as `every` is true of an empty list.
    const hasGrown = before.length > 0 && rows.length > before.length
    if (isPendingTab.value && hasGrown && before.every(selection.has)) tickLoaded()
  })

  // Loads pages until there are enough rows: at 30 a page it stops at 120 and ticks the first 100.
  async function tickFirstHundred() {
    while (list.hasMore.value && list.rows.value.length < BATCH_LIMIT) {
      const before = list.rows.value.length
      await list.loadMore()
      // A load that brings no rows would otherwise leave the loop turning without end.
      if (list.rows.value.length === before) return
    }
    tickLoaded()
  }

  /** A batch takes a hundred at most. */
  function toggleAll() {
    if (isAll.value) return selection.selected.value.forEach(selection.toggle)
    const loaded = list.rows.value.length
    return showActions([
      {
        text: `全部单据(${list.summary.value?.records ?? loaded})`,
        run: () => withSpinner(tickFirstHundred()),
      },
      { text: `当前单据(${loaded})`, run: tickLoaded },
    ])
  }

  const batchStore = useBatchStore(door)
  async function storeSelected() {
    // If the batch did not go through, the ticks stay and the list is not read again.
    if (!(await batchStore(selection.selected.value.map((row) => row.ordersSn)))) return
    selection.stop()
    await list.refresh()
  }

  /** A document's number first, a member card second; anything else is searched for. */
  async function takeCode(code: string) {
    if (door !== OUT) return void (keyword.value = code)
    if (!isStoreOutNumber(code)) {
      const holder = await withSpinner(findCardHolder(code))
      // The code of a card is no text to search for, so the keyword is emptied when the card's
      // holder becomes the condition.
      keyword.value = holder ? '' : code
      if (holder) documents.narrow({ party: { val: holder.id, text: holder.clientName } })
      return
    }
    const found = await withSpinner(findStoreOut(code))
    if (found && !isAllStored(found)) {
      selection.stop()
      documents.clearConditions()
      return void (await openStoreOrder(door, found))
    }
    keyword.value = code
    // Reached with a document just when all of it is stored, so the search for it moves to the
    // done tab.
    if (found) tab.value = TAB.done
  }

  return {
    word,
    isPendingTab,
    documents: {
      ...documents,
      tapRow: (row: StoreRow) =>
        selection.isActive.value ? selection.toggle(row) : openStoreOrder(door, row.order),
    },
    pendingSelection: { selected: selection.selected, isAll, toggleAll },
    storeSelected,
    scan: useScanner(takeCode).scanWithCamera,
  }
}
