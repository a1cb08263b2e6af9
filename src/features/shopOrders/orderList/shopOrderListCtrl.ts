/*
 * Holds the state and actions of the shop order list: the chosen tab, the typed or scanned number
 * and the filters together form the query of a paged list. Before a page is loaded, a sale's
 * number is swapped for that of the shop order behind it. The menu leads on to batch conversion
 * with the same filters and number, after the same swap. The list is read again when shop orders
 * or documents go stale and whenever the screen is returned to.
 */
import { computed, ref } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { flagText } from '@/foundation/core/numbers/flags'
import { checkRight, go, useLoad, useScreen, whileHere } from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { type MenuItem, useFilters, usePagedList, type WithGaps } from '@/foundation/widgets'
import { findSale } from '@/features/sales/api'
import { getWechatShopBaseConfig } from '@/features/shop/api'
import { getShopOrders } from '../api'
import { goOrder } from '../opening'
import { ORDERSTATUS, type ShopOrder } from '../types'
import { ownQuery, type ShopOrderFilters, shopOrderFilterFields } from './orderFilters'

export const TABS = [
  { value: ORDERSTATUS.all, text: '全部' },
  { value: ORDERSTATUS.pending, text: '待确认' },
  { value: ORDERSTATUS.forSale, text: '待出售' },
  { value: ORDERSTATUS.toBeReceived, text: '待收货' },
  { value: ORDERSTATUS.completed, text: '已完成' },
  { value: ORDERSTATUS.toAfterSales, text: '退款/售后' },
]

/** A sale order's number finds the shop order that the sale was made from. */
async function shopOrderSnOf(typed: string): Promise<string> {
  // Only a text containing XS costs a lookup. Where no sale is found, or the sale names no
  // preOrdersSn, the typed text itself is searched for.
  const sale = typed.includes('XS') ? await findSale(typed) : undefined
  return sale?.preOrdersSn || typed
}

export function useShopOrderList() {
  const screen = useScreen<'eventmenu.brdOrderList'>()
  // With ?? a handed-over state of 0 or '' is kept; only a missing one falls back to all orders.
  const state = ref<number | ''>(screen.params.orderStatus ?? ORDERSTATUS.all)
  const keyword = ref('')
  const filters = useFilters((): ShopOrderFilters => ({}), shopOrderFilterFields)

  const list = usePagedList({
    // The number stays as typed here, because this function is synchronous and finding a sale has
    // to be awaited; load does the swap.
    query: () => ({
      ...ownQuery(filters.values.value),
      state: state.value,
      ordersSn: keyword.value.trim(),
    }),
    load: async (page, query) =>
      getShopOrders({ ...query, page, ordersSn: await shopOrderSnOf(query.ordersSn) }),
    // An empty number becomes undefined, so that rows without one do not all share the key ''.
    key: ({ ordersSn }: ShopOrder) => ordersSn || undefined,
  })
  screen.onStale(['shopOrders', 'documents'], list.reload)
  // Nobody here marks what a buyer has ordered meanwhile.
  screen.onReturn(list.reload)

  const shop = useLoad(getWechatShopBaseConfig)
  // Read again on return, so that the menu's text about automatic conversion follows a setting
  // changed in the meantime.
  screen.onReturn(shop.reload)
  const transferText = () =>
    flagText(shop.data.value?.autoTransferOrderStatus, '：已开启', '：未开启')

  const { scanWithCamera } = useScanner((code) => void (keyword.value = code))

  /** 1 converts orders one by one, 2 merges those of each client. */
  async function processOrders(processType: 1 | 2) {
    // Without the right nothing is looked up and no screen is opened.
    if (!checkRight('shopOrderEdit')) return
    const ordersSn = await whileHere(shopOrderSnOf(keyword.value.trim()))
    // An empty number is passed as undefined, not as a number to match. The chosen tab is not
    // added to this query.
    const query = { ...ownQuery(filters.values.value), ordersSn: ordersSn || undefined }
    await go('eventmenu.batchProcessOrderBase', { query, processType })
  }

  const menu = (): WithGaps<MenuItem> => [
    { text: '批量转单', icon: 'exchange', run: () => processOrders(1) },
    { text: '按客户合并转单', icon: 'cluster-o', run: () => processOrders(2) },
    {
      text: `自动转单${transferText()}`,
      icon: 'setting-o',
      right: 'commodityManView',
      run: () => go('eventmenu.shopDetail', {}),
    },
  ]

  return {
    state,
    keyword,
    filters,
    list,
    menu,
    scan: scanWithCamera,
    mayProcess: computed(
      () =>
        getUserAccResource('shopOrderEdit') &&
        (state.value === ORDERSTATUS.all || state.value === ORDERSTATUS.pending),
    ),
    processOrders,
    open: (order: ShopOrder) => goOrder(order),
  }
}
