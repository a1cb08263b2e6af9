import { computed, ref } from 'vue'
import { getExpressOrdersOfShopOrder, getReferences } from '@/features/delivery/expressApi'
import type { LinkedOrder } from '@/features/delivery/expressTypes'
import { isWaybill, linked } from '@/features/delivery/rules/expressOrders'
import { subscription } from '@/features/delivery/subscription'
import { getUserAccResource } from '@/foundation/core/appContext'
import { type SaveTicket, StatusCode, unlessForbidden } from '@/foundation/core/http'
import { toastShow, useLoad, useSave, useScreen, withSpinner } from '@/foundation/platform'
import { ship } from '../api'
import { shippingOf } from '../rules/shipping'
import type { ShopOrder } from '../types'

export const IN_SHOP_ORDER = { isInShopOrder: true }

/** The parcels of a shop order, and telling its buyer that they are on their way. */
export function useShipping(ordersSn: string) {
  const expressOrders = useLoad(() => {
    const parcels = getExpressOrdersOfShopOrder(ordersSn)
    // Whoever may not see parcels has none to ship. To all others, a list that was not read is not empty.
    return getUserAccResource('expressOrderView') ? parcels : unlessForbidden(parcels)
  })
  const references = useLoad(getReferences)
  const screen = useScreen()
  screen.onStale(['expressOrders', 'documents', 'shopOrders'], expressOrders.renew)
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

  async function send(order: ShopOrder, parcels: LinkedOrder[], ticket: SaveTicket) {
    const shipping = shippingOf(order, parcels)
    if (shipping.shippingList.length === 0) return toastShow('至少需要填写一条物流信息')
    const { statusCode, content } = await withSpinner(ship(order.ordersSn, shipping, ticket))
    isShipped.value = statusCode === StatusCode.success
    toastShow(isShipped.value ? '发货成功' : content || '立即发货失败，请重试')
  }

  const atAnoeSubmitOrder = (order: ShopOrder) =>
    run(async (ticket) => {
      // The buyer would get no number to follow.
      if (!expressOrders.data.value) await withSpinner(expressOrders.reload())
      if (!expressOrders.data.value) return toastShow(expressOrders.failure.value ?? '获取数据失败')
      if (unsubscribed.value) return toastShow('请先订阅后在保存')
      await send(order, deliveryServiceList.value, ticket)
    })

  const subscribeAndShip = (order: ShopOrder) =>
    run(async (ticket) => {
      const waybill = unsubscribed.value
      const deliverySn = waybill && (await subscription(waybill, IN_SHOP_ORDER))
      if (!deliverySn) return
      const numbered = (parcel: LinkedOrder) =>
        parcel.id === waybill.id ? { ...parcel, deliverySn } : parcel
      await send(order, deliveryServiceList.value.map(numbered), ticket)
    })

  return {
    expressOrders,
    deliveryServiceList,
    unsubscribed,
    isShipping: saving,
    isShipped,
    atAnoeSubmitOrder,
    subscribeAndShip,
  }
}
