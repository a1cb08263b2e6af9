/*
 * Lists sales or returns by filters and sends the ticked ones to the printer as express sheets.
 * The filters become a plain query, `load` picks the document kind from it and fetches a page, and
 * the ticks follow the rows: a fresh start of the list empties them, and a row that drops out
 * loses its tick. `wasAtPrinter` records which way the user last left and decides how the list is
 * renewed once documents are stale. On Android, entering the screen also starts a timer that lets
 * go of the Bluetooth printer.
 */
import { onScopeDispose, watch } from 'vue'
import { staffFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import type { Saler, Storehouse } from '@/domain/company/types'
import type { DeliveryCompany } from '@/domain/documents/delivery/types'
import { getDocumentPage } from '@/domain/documents/documentApi'
import { kindOfNumber, openDocument } from '@/domain/documents/kinds'
import { type ListParty, periodFilter } from '@/domain/documents/list/listFilters'
import { ORDER_STATE } from '@/domain/documents/types'
import { goBluetoothPrintList, isBlePrinted } from '@/domain/printing/BluetoothPrintService'
import { clientFilter } from '@/features/clients/pickers/clientFilter'
import { OrderType } from '@/foundation/core/constants/orderType'
import { device } from '@/foundation/core/device'
import { allPages } from '@/foundation/core/http/allPages'
import { filled } from '@/foundation/core/http/sent'
import { getDayBeginStr, getDayEndStr, getOffsetDayBegin } from '@/foundation/core/time/dates'
import { goByName, offered, toastShow, useScreen } from '@/foundation/platform'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { useScanner } from '@/foundation/services'
import {
  chooseOne,
  type FilterField,
  followTodayIn,
  type OpenPeriod,
  periodUntilToday,
  useFilters,
  usePagedList,
  useTicks,
} from '@/foundation/widgets'
import { getCompanyListPage } from './sheetApi'

/** What this list reads of a row of the sales or the returns. */
interface SheetOrder {
  ordersSn: string
  state?: number
  clientName?: string
  businessTime?: number
  remark?: string
}

interface SheetFilters {
  /** The order type of sales or of returns. */
  itemType?: number
  period?: OpenPeriod
  client?: ListParty
  clientIsNull?: boolean
  ordersSn?: string
  saler?: Saler
  company?: Pick<DeliveryCompany, 'id' | 'name'>
  depot?: Storehouse
  state?: number
}

const FIELDS: FilterField<SheetFilters>[] = [
  { ...periodFilter(), uncounted: true },
  {
    kind: 'chips',
    key: 'itemType',
    label: '单据类型',
    options: [
      { value: OrderType.saleOrder, text: '销售单' },
      { value: OrderType.saleReturnOrder, text: '销售退货单' },
    ],
  },
  {
    kind: 'chips',
    key: 'state',
    label: '单据状态',
    options: [
      { value: ORDER_STATE.sold, text: '已完成' },
      { value: ORDER_STATE.draft, text: '草稿' },
      { value: ORDER_STATE.revoked, text: '已撤销' },
    ],
  },
  { ...clientFilter('client'), excludes: ['clientIsNull'] },
  { kind: 'switch', key: 'clientIsNull', label: '只看无客户的单据', excludes: ['client'] },
  { kind: 'text', key: 'ordersSn', label: '单号' },
  staffFilter('saler', '销售员'),
  {
    kind: 'picker',
    key: 'company',
    label: '物流公司',
    pick: (current) =>
      chooseOne<Pick<DeliveryCompany, 'id' | 'name'>>({
        title: '物流公司',
        // Walks through the pages, since the chooser shows the companies as one list.
        items: () => allPages(getCompanyListPage),
        key: ({ id }) => id,
        text: ({ name }) => name,
        selected: current?.id,
      }),
    text: ({ name }) => name,
  },
  storehouseFilter('depot', { ofCompany: true }),
]

/**
 * A function, so that the seven days are counted from the moment the filters are made, not from
 * the time this module was loaded.
 */
const usualFilters = (): SheetFilters => ({
  itemType: OrderType.saleOrder,
  period: periodUntilToday(getOffsetDayBegin(Date.now(), -7)),
})

/**
 * Turns the picked objects into ids and the period into day bounds. A cleared type falls back to
 * sales, because `load` needs a type to find the document kind. A switch that is off gives
 * undefined instead of false, the same as one that was never touched.
 */
const queryCondition = ({ period, ...filters }: SheetFilters) => ({
  itemType: filters.itemType ?? OrderType.saleOrder,
  createTimeBegin: period?.begin && getDayBeginStr(period.begin),
  createTimeEnd: period?.end && getDayEndStr(period.end),
  salerId: filters.saler?.val,
  deliveryCompanyId: filters.company?.id,
  depotId: filters.depot?.id,
  state: filters.state,
  clientId: filters.client?.val,
  clientIsNull: filters.clientIsNull || undefined,
  ordersSn: filters.ordersSn,
})

const PRINTER_RELEASE_MS = 2000

export function useLogisticsOrderList() {
  const screen = useScreen()
  const filters = useFilters(usualFilters, () => FIELDS)
  followTodayIn(filters)
  const list = usePagedList({
    query: () => queryCondition(filters.values.value),
    async load(page, query) {
      const kind = offered('documentKinds').find(({ orderType }) => orderType === query.itemType)
      // Where no kind is offered for this order type, the list stays empty and nothing is asked.
      if (!kind) return { rows: [], total: 0 }
      const { rows, total } = await getDocumentPage<SheetOrder>(kind, { ...query, page })
      return { rows: rows.map((row) => filled<SheetOrder>({ ordersSn: '' }, row)), total }
    },
    key: ({ ordersSn }: SheetOrder) => ordersSn,
  })
  const selection = useTicks(list)
  watch(list.starts, () => selection.set([]))
  // When A and B are left of the rows A, B and C, a tick on C goes too, so that no document out of
  // sight is printed.
  watch(list.rows, (rows) => {
    const listed = new Set(rows.map(({ ordersSn }) => ordersSn))
    selection.set(selection.selected.value.filter(({ ordersSn }) => listed.has(ordersSn)))
  })

  /** What was printed loses its tick. What she has only looked at or corrected keeps it. */
  let wasAtPrinter = false
  screen.onStale('documents', () => (wasAtPrinter ? list.refresh() : list.reload()))

  // A code that is scanned here is meant for no other screen.
  useScanner()

  // A colleague's phone cannot reach the printer while this one holds it, which only a print may.
  let release: number | undefined
  screen.onEnter(() => {
    if (device.platform !== 'android') return
    // Asked when the timer fires, not on entry: within these two seconds another screen may have
    // been opened that needs the connection.
    const close = () =>
      screen.isShown.value && isBlePrinted.value && quietly(pluginProxy.bluetoothPrinter?.close())
    release = window.setTimeout(close, PRINTER_RELEASE_MS)
  })
  // A timer still waiting must not fire for a screen that is gone.
  onScopeDispose(() => clearTimeout(release))

  function goSale({ ordersSn, state }: SheetOrder) {
    wasAtPrinter = false
    // A draft opens in the editor of its kind. Another state gives false, and an unknown number or
    // a kind without an editor gives nothing; these open the document itself.
    const editor = state === ORDER_STATE.draft && kindOfNumber(ordersSn)?.states.editor()
    return editor ? goByName(editor, { ordersSn }) : openDocument(ordersSn)
  }

  function printExpressArray() {
    const sn = selection.selected.value.map(({ ordersSn }) => ordersSn)
    if (sn.length === 0) return toastShow('请选择单据进行快递单打印')
    // Set after the check for ticks, so a refused tap leaves it unchanged.
    wasAtPrinter = true
    return goBluetoothPrintList({ orderType: OrderType.logisticsOrder, sn })
  }

  return { filters, list, selection, goSale, printExpressArray }
}
