/*
 * Converts ticked pending shop orders into one sale order each, as drafts or sold at once.
 * choosetransformType guards the way in, and both conversions then map the ticks to
 * TransferredOrder, send them inside run and hand the orders to leave. The set gone is shared
 * between leave and the list's load, so that orders already dealt with stay out of later pages and
 * reloads. It lives as long as this call of useSingleConversion, so a new visit starts with an
 * empty set.
 */
import { watch } from 'vue'
import { StatusCode } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import {
  defineWindow,
  go,
  showConfirm,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { showActions, usePagedList, useTicks } from '@/foundation/widgets'
import { getShopOrders } from '../api'
import { NEEDS_PAYMENT_SETTINGS, sellOrders, toSaleOrders } from '../conversionApi'
import type { SoldBatch } from '../conversionTypes'
import { confirmRefunded, goOrder, offerPaymentSettings } from '../opening'
import { ORDERSTATUS, type ShopOrder, type TransferredOrder } from '../types'

const openSellTips = defineWindow(() => import('./SellTips.vue'))
const openSoldResult = defineWindow(() => import('./SoldResult.vue'))

/**
 * The notice in choosetransformType spells this number out, so the two must change together. 20
 * orders pass and 21 are refused.
 */
const MOST_ORDERS = 20
const HINT = { duration: 'short', position: 'center' } as const

const toTransferred = ({ ordersSn, clientId, salerId }: ShopOrder): TransferredOrder => ({
  ordersSn,
  clientId: clientId ?? '',
  salerId,
})

/** Each ticked order becomes a sale order of its own. */
export function useSingleConversion() {
  const screen = useScreen<'eventmenu.batchProcessOrderBase'>()
  /** Whoever could not be converted has left the list too: she is dealt with one by one. */
  const gone = new Set<string>()
  // The state comes after the spread, so it wins over any state in the screen's parameters.
  const query = { ...screen.params.query, state: ORDERSTATUS.pending }
  const list = usePagedList({
    async load(page) {
      const { rows, total } = await getShopOrders({ ...query, page })
      // The total stays as the server counted it, though orders in gone are filtered out, so a
      // page can show fewer rows than were sent.
      return { rows: rows.filter(({ ordersSn }) => !gone.has(ordersSn)), total }
    },
    key: ({ ordersSn }: ShopOrder) => ordersSn || undefined,
  })
  screen.onStale(['shopOrders', 'documents'], list.reload)

  const ticks = useTicks(list)
  // An order that leaves the list, converted here or elsewhere, loses its tick.
  watch(list.rows, (rows) => {
    const shown = new Map(rows.map((order) => [order.ordersSn, order]))
    ticks.set(ticks.selected.value.flatMap(({ ordersSn }) => shown.get(ordersSn) ?? []))
  })
  const selection = {
    ...ticks,
    // Ticks the rows loaded so far, not those of pages still to come.
    toggleAll: () => ticks.set(ticks.isAll.value ? [] : list.rows.value),
  }

  const { saving, run } = useSave()

  function leave(orders: TransferredOrder[]) {
    const numbers = orders.map(({ ordersSn }) => ordersSn)
    // Converting marks the orders stale before its answer gets here, so a reload may already be
    // under way. load filters when its rows arrive, and by then gone must hold these numbers.
    numbers.forEach((ordersSn) => gone.add(ordersSn))
    list.remove(...numbers)
  }

  async function batchTransToWholesaleOrder() {
    const buttons = ['取消', '确认转单'] as const
    if (!(await showConfirm('确认转为销售单?', { buttons }))) return
    const orders = ticks.selected.value.map(toTransferred)
    const reply = await run((ticket) => withSpinner(toSaleOrders(orders, ticket)))
    if (!reply) return
    const { statusCode, content } = reply
    // Must come before the general check below, which would turn this status into a passing
    // notice. The orders keep their ticks for another try.
    if (statusCode === NEEDS_PAYMENT_SETTINGS) return offerPaymentSettings(content)
    if (statusCode !== StatusCode.success) {
      return toastShow(content || '部分订单转单失败,请重试', HINT)
    }
    leave(orders)
    const wantsSales = await showConfirm('转单成功', { buttons: ['取消', '查看销售单'] })
    if (wantsSales) await go('eventmenu.saleList', {})
  }

  async function transformTosaleOrder() {
    const orders = ticks.selected.value.map(toTransferred)
    const reply = await run((ticket) => withSpinner(sellOrders(orders, ticket)))
    if (!reply) return
    if (reply.statusCode !== StatusCode.success) return toastShow(reply.content ?? '', HINT)
    leave(orders)
    await openSoldResult({ result: filled<SoldBatch>({}, reply.object) })
  }

  async function choosetransformType() {
    const count = ticks.selected.value.length
    if (count === 0) return toastShow('请选择订单', HINT)
    if (count > MOST_ORDERS) return toastShow('批量出售订单不得超过20个，请减少勾选', HINT)
    if (!(await confirmRefunded(ticks.selected.value))) return
    await showActions([
      { text: '转为销售单', run: batchTransToWholesaleOrder },
      {
        text: '转为销售单并出售',
        // Selling starts only after a truthy answer from the tips window; giving it up ends here
        // with nothing sent.
        run: async () => (await openSellTips()) && (await transformTosaleOrder()),
      },
    ])
  }

  return {
    list,
    selection,
    saving,
    choosetransformType,
    open: (order: ShopOrder) => goOrder(order, 'brdBatchProcessOrder'),
  }
}
