import { computed, ref, watch } from 'vue'
import { pickClient } from '@/features/clients/pickers/clients'
import { useScanner } from '@/foundation/services'
import { SALE_ORDER_TYPE } from '@/foundation/core/constants/saleOrderType'
import {
  defineWindow,
  findScreen,
  go,
  goByName,
  markStale,
  toastShow,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { batchPrint } from '@/domain/printing/batchPrint'
import { aForAccResource } from '@/foundation/session/functionTaps'
import { getOrderIndustryTypes } from '../homeTextile/homeTextile'
import { showMenu, usePagedList, useSelection } from '@/foundation/widgets'
import { customPictureItem } from '../customPicture'
import { getOrderPage } from '../orderApi'
import { kindOfState, SALE, SALE_RETURN } from '../orderKinds'
import type { OrderQuery, OrderRow } from '../orderTypes'
import { isPartlyPaid } from '../rules/savedOrders'
import { ORDER_STATE } from '@/domain/documents/types'
import { queryOf, useOrderFilters } from './orderFilters'
import { useListTab } from './useListTab'

const showScannerPopup = defineWindow(() => import('./ScannerWindow.vue'))

export function useSaleList() {
  const screen = useScreen<'eventmenu.saleList'>()
  const kind = kindOfState(screen.name)
  const { tabs, tab, rememberTab } = useListTab(kind, screen.params.queryState)
  const keyword = ref('')
  const filters = useOrderFilters(kind)
  const isNarrowed = computed(() => !!keyword.value || filters.count.value > 0)

  /** Looked up beside each page, so that a tap on an order need not wait for it. */
  const industryTypes = new Map<string, number>()

  async function load(page: number, query: OrderQuery) {
    const reply = await getOrderPage(kind, { ...query, page })
    void getOrderIndustryTypes(reply.rows.map((row) => row.ordersSn)).then((found) =>
      found.forEach((type, ordersSn) => industryTypes.set(ordersSn, type)),
    )
    return reply
  }

  const list = usePagedList({
    query: () => ({
      ...queryOf(filters.values.value),
      state: tab.value || undefined,
      ordersSn: keyword.value,
    }),
    load,
    key: (row: OrderRow) => row.ordersSn,
  })
  const selection = useSelection(list)

  watch(list.starts, rememberTab)
  screen.onStale('documents', list.reload)
  screen.on('refreshSaleOrderPrintCounts', () => {
    const { isShowPrintCounts, printStatus } = filters.values.value
    if (isShowPrintCounts || printStatus !== undefined) markStale('documents')
  })

  function goSale({ ordersSn, state, saleCombinedPays }: OrderRow) {
    const orderIndustryType = industryTypes.get(ordersSn) ?? SALE_ORDER_TYPE.UNKNOWN.id
    const params = { ordersSn, orderIndustryType }
    if (state !== ORDER_STATE.draft) return goByName(kind.states.detail, params)
    const awaitsRest = !kind.isReturn && isPartlyPaid(saleCombinedPays)
    const editor = awaitsRest ? 'eventmenu.salePartialPayment' : kind.states.editor()
    return aForAccResource(kind.rights.edit, editor, params)
  }

  /** Whatever the filters say. */
  async function findOrder(code: string): Promise<OrderRow | undefined> {
    const { rows } = await withSpinner(getOrderPage(kind, { ordersSn: code }))
    const found = rows.find((row) => row.ordersSn === code)
    if (!found) toastShow('未找到指定单据，请重新扫码！')
    return found
  }

  async function openFound(search: Promise<OrderRow | undefined>) {
    const row = await search
    if (!row || !screen.isShown.value) return
    selection.stop()
    await goSale(row)
  }

  const { scanWithCamera } = useScanner((code) => openFound(findOrder(code)))

  async function chooseClient() {
    const client = await pickClient({ selectedId: filters.values.value.client?.val })
    if (client) filters.set({ client, clientIsNull: undefined })
  }

  function clearQueryCondition() {
    keyword.value = ''
    filters.reset()
  }

  async function printSelected() {
    const sn = selection.selected.value.map((row) => row.ordersSn)
    if (await batchPrint(kind.orderType, sn)) selection.stop()
  }

  function openMenu(tap: Event) {
    const other = kind.isReturn ? SALE : SALE_RETURN
    return showMenu(tap, [
      { text: '批量打印', icon: 'printer', right: kind.rights.print, run: selection.start },
      { text: '扫码枪找单', icon: 'scan', run: () => openFound(showScannerPopup({ findOrder })) },
      { text: other.texts.list, icon: 'orders-o', run: () => goByName(other.states.list) },
      customPictureItem(),
      { text: '操作记录', icon: 'clock-o', run: () => go('eventmenu.operationRecords') },
    ])
  }

  return {
    kind,
    tabs,
    tab,
    keyword,
    filters,
    isNarrowed,
    list,
    selection,
    hasEditor: !!findScreen(kind.states.editor()),
    tapRow: (row: OrderRow) => (selection.isActive.value ? selection.toggle(row) : goSale(row)),
    createNewOrder: () => aForAccResource(kind.rights.edit, kind.states.editor()),
    scanWithCamera,
    chooseClient,
    clearQueryCondition,
    printSelected,
    openMenu,
  }
}
