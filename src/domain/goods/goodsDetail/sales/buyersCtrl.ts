/*
 * Shows who bought a goods item in a chosen period, with totals by colour and by client. The query
 * computed from goodsSn and period is shared by all of it: the colour totals, the paged client
 * list, the orders of an opened client and the export. A new query also empties the opened orders
 * and refreshes the update time. Each of the two lists has its own right, and without it no
 * request is sent.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import type { Right } from '@/foundation/core/constants/rights'
import { cut, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { ServerConfig } from '@/foundation/core/serverConfig'
import {
  DATE,
  DATE_MINUTE,
  dateFormat,
  transferGMTStringtoBJTime,
} from '@/foundation/core/time/dates'
import {
  checkRight,
  go,
  toastShow,
  useLoad,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { exportExcelTableByImgeScale } from '@/foundation/services/export/exportFiles'
import {
  type Period,
  pickPeriod,
  presetPeriod,
  showActions,
  showMenu,
  usePagedList,
} from '@/foundation/widgets'
import type { PeriodPreset } from '@/foundation/widgets/period/period'
import {
  getSalesByClient,
  getSalesByColour,
  getSoldOrders,
  getUpdateTime,
  type SoldOrder,
} from '../../api/statistics'
import { colourTotals } from './colourTotals'
import { getClientStatisticsData } from './exportRows'

const PERIODS: { text: string; preset: PeriodPreset }[] = [
  { text: '今天', preset: 'today' },
  { text: '昨天', preset: 'yesterday' },
  { text: '7天', preset: 'last7Days' },
  { text: '30天', preset: 'last30Days' },
]

/**
 * The mark is what goSaleList looks for in an order number to decide which page opens and which
 * right is needed.
 */
const ORDERS: {
  mark: string
  state: 'eventmenu.saleDetail' | 'eventmenu.saleReturnDetail'
  right: Right
  noun: string
}[] = [
  { mark: 'XS', state: 'eventmenu.saleDetail', right: 'wholesaleOrderView', noun: '销售单' },
  {
    mark: 'XT',
    state: 'eventmenu.saleReturnDetail',
    noun: '销售退货单',
    right: 'wholesaleRejectOrderView',
  },
]

/** Opens a sale or a return. Other numbers lead nowhere. */
export function goSaleList(ordersSn: string) {
  // The mark may stand anywhere in the number, and the first match wins, so XS goes before XT.
  const kind = ORDERS.find(({ mark }) => ordersSn.includes(mark))
  if (!kind) return
  const alert = `您没有${kind.noun}的查看权限，请联系贵公司负责人授权`
  if (checkRight(kind.right, { alert })) return go(kind.state, { ordersSn })
}

export function useBuyers(goodsSn: () => string) {
  const maySeeGoods = getUserAccResource('goodsManGoodsSaleVolume')
  const maySeeClients = getUserAccResource('goodsManClientSaleVolume')
  const places = ServerConfig.quantityPrecision

  const period = shallowRef<Period>(presetPeriod('last30Days'))
  const periodLabel = computed(() => {
    const { begin, end, preset } = period.value
    // A period the user picked has no preset, so nothing matches and the label falls back to its
    // two dates.
    const named = PERIODS.find((choice) => choice.preset === preset)
    return named?.text ?? `${dateFormat(begin, DATE)} 至 ${dateFormat(end, DATE)}`
  })

  // Each recomputation makes a new object. showClientPurchaseDetail relies on that to notice a
  // changed query.
  const query = computed(() => ({
    goodsSn: goodsSn(),
    createTimeBegin: transferGMTStringtoBJTime(period.value.begin) ?? undefined,
    createTimeEnd: transferGMTStringtoBJTime(period.value.end) ?? undefined,
  }))

  async function chooseOwnPeriod() {
    // No presets are offered, because the menu that leads here already lists them, and the length
    // is not limited.
    const answer = await pickPeriod(period.value, { presets: [], maxDays: Infinity })
    if (!answer?.period) return
    const { begin, end } = answer.period
    // Only begin and end are kept. With a preset left in place the label would name it in place of
    // the dates.
    period.value = { begin, end }
  }

  const choosePeriod = (tap: Event) =>
    showMenu(tap, [
      ...PERIODS.map(({ text, preset }) => ({
        text,
        checked: text === periodLabel.value,
        run: () => (period.value = presetPeriod(preset)),
      })),
      { text: '自定义', run: chooseOwnPeriod },
    ])

  const updateTime = ref('')
  async function loadUpdateTime() {
    const time = await getUpdateTime().catch(() => toastShow('获取最近更新时间失败'))
    if (time) updateTime.value = dateFormat(time, DATE_MINUTE)
  }

  // Without the right, colourTotals gets an empty list and answers no colours and zero totals.
  const goods = useLoad(
    async () => colourTotals(maySeeGoods ? await getSalesByColour(query.value) : [], places),
    { query },
  )
  const clients = usePagedList({
    query: () => query.value,
    load: async (page, asked) =>
      maySeeClients ? getSalesByClient(page, asked) : { rows: [], total: 0 },
    key: ({ clientId }) => clientId,
  })
  // Quantities are cut row by row before they are summed, as the table does in the export, so the
  // total agrees with the cut figures: at two places 1.009 and 1.009 give 2, not 2.01.
  const totals = computed(() => {
    const { rows, hasMore, loading } = clients
    // A sum over some of the pages would pass for the whole, so there are no totals until the last
    // page is in. An empty list has none either.
    if (hasMore.value || loading.value || rows.value.length === 0) return undefined
    return {
      orderCount: toNumber(sumBy(rows.value, ({ orderCount }) => orderCount)),
      quantity: cut(
        sumBy(rows.value, ({ quantity }) => cut(quantity, places)),
        places,
      ),
      amount: toNumber(sumBy(rows.value, ({ trueAmount }) => trueAmount)),
    }
  })

  /** The orders of the clients whose row is open. */
  const opened = reactive(new Map<number | undefined, SoldOrder[]>())
  // Opened orders belong to the query they were read with and would be wrong under a new one.
  function startAnew() {
    opened.clear()
    void loadUpdateTime()
  }
  void loadUpdateTime()
  watch(query, startAnew)
  // Changed documents leave the query as it is, so the watcher above stays silent and both lists
  // have to be reloaded here.
  useScreen().onStale('documents', () => {
    startAnew()
    return Promise.all([goods.reload(), clients.reload()])
  })

  async function showClientPurchaseDetail(clientId?: number) {
    // Map.delete answers true if the client was open, so the same tap closes the row and ends
    // there. A row without a clientId cannot be opened.
    if (clientId === undefined || opened.delete(clientId)) return
    const asked = query.value
    const orders = await withSpinner(getSoldOrders({ ...asked, clientId }))
    // If the period or the goods changed while the orders were on their way, they are dropped, or
    // they would stand under the wrong period.
    if (asked === query.value) opened.set(clientId, orders)
  }

  // The rows are read anew for the current query, so clients on pages not yet loaded are exported
  // too.
  async function exportClients(type: 'all' | 'order', isShare: boolean) {
    // A failed read is told, and leaves no empty table behind.
    const table = await whileHere(getClientStatisticsData(type, query.value))
    const name = type === 'all' ? '客户统计' : '客户统计按单'
    await exportExcelTableByImgeScale({
      fileName: `${name}_${goodsSn()}_${dateFormat(Date.now(), 'yyyyMMddhhmmss')}`,
      sections: [{ type: 'table', ...table }],
      isShare,
      generation: 'first',
    })
  }

  const openExport = () =>
    showActions([
      { text: '导出汇总', run: () => exportClients('all', false) },
      { text: '导出按单', run: () => exportClients('order', false) },
      { text: '分享汇总', run: () => exportClients('all', true) },
      { text: '分享按单', run: () => exportClients('order', true) },
    ])

  return {
    maySeeGoods,
    maySeeClients,
    periodLabel,
    choosePeriod,
    updateTime,
    goods,
    clients,
    totals,
    opened,
    showClientPurchaseDetail,
    openExport,
  }
}
