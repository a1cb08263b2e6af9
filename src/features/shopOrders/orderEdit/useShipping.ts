import { computed, ref } from 'vue'
import { getExpressOrdersOfShopOrder, getReferences } from '@/features/delivery/expressApi'
import { isWaybill, linked } from '@/features/delivery/rules/expressOrders'
import { subscription } from '@/features/delivery/subscription'
import { getUserAccResource } from '@/foundation/core/appContext'
import { type SaveTicket, StatusCode, unlessForbidden } from '@/foundation/core/http'
import { toastShow, useLoad, useSave, useScreen, withSpinner } from '@/foundation/platform'
import { ship } from '../api'
import { confirmRefunded } from '../opening'
import { shippingOf } from '../rules/shipping'
import type { ShopOrder } from '../types'

export const IN_SHOP_ORDER = { isInShopOrder: true }

/** The parcels of a shop order, and telling its buyer that they are on their way. */
export function useShipping(ordersSn: string) {
  function getParcels() {
    const parcels = getExpressOrdersOfShopOrder(ordersSn)
    // Whoever may not see parcels has none to ship. To all others, a list that was not read is not empty.
    return getUserAccResource('expressOrderView') ? parcels : unlessForbidden(parcels)
  }
  const expressOrders = useLoad(getParcels)
  const references = useLoad(getReferences)
  const screen = useScreen()
  screen.onStale(['expressOrders', 'documents', 'shopOrders'], expressOrders.reload)
  screen.onStale(['deliveryCompanies', 'deliverySenders'], references.reload)

  const deliveryServiceList = computed(() =>
    (expressOrders.data.value ?? []).map((order) => linked(order, references.data.value)),
  )
  const unsubscribed = computed(() => {
    const [first] = deliveryServiceList.value
    return first && isWaybill(first) && !first.deliverySn ? first : undefined
  })

  const { saving, run } = useSave()
  /** Here and now: the order itself does not tell, and would be refused a second time. */
  const isShipped = ref(false)

  async function send(order: ShopOrder, ticket: SaveTicket) {
    // A number may have come or gone since they were shown.
    expressOrders.data.value = await withSpinner(getParcels())
    if (unsubscribed.value) return toastShow('请先订阅后在保存')
    const shipping = shippingOf(order, deliveryServiceList.value)
    if (shipping.shippingList.length === 0) return toastShow('至少需要填写一条物流信息')
    if (!(await confirmRefunded([order], '发货'))) return
    const { statusCode, content } = await withSpinner(ship(order.ordersSn, shipping, ticket))
    isShipped.value = statusCode === StatusCode.success
    toastShow(isShipped.value ? '发货成功' : content || '立即发货失败，请重试')
  }

  const subscribeAndShip = (order: ShopOrder) =>
    run(async (ticket) => {
      const waybill = unsubscribed.value
      if (waybill && (await subscription(waybill, IN_SHOP_ORDER))) await send(order, ticket)
    })

  return {
    deliveryServiceList,
    unsubscribed,
    isShipping: saving,
    isShipped,
    atAnoeSubmitOrder: (order: ShopOrder) => run((ticket) => send(order, ticket)),
    subscribeAndShip,
  }
}
