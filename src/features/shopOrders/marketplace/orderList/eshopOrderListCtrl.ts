/*
 * Drives the list of marketplace orders: filters and keyword form the query, the query feeds a
 * paged list, and ticks on its rows feed the batch actions. The ticked orders are derived from the
 * loaded rows, so the batch works on current data and not on what a row was when it was ticked.
 * Shipping a single order takes its own path and reads the order afresh first.
 */
import { computed, ref, watch } from 'vue'
import { showDeliveryTraces } from '@/domain/documents/delivery/traces'
import { identified } from '@/foundation/core/http/identified'
import { go, ticketOf, toastShow, useSave, useScreen, withSpinner } from '@/foundation/platform'
import { followTodayIn, showMenu, useFilters, usePagedList, useTicks } from '@/foundation/widgets'
import { getEshopOrder, getEshopOrders, shipEshopOrder } from '../api'
import { shippingRefusal } from '../rules/orders'
import { agreed } from '../tellingRefusal'
import { type EshopOrderRow, isStoredOrder, TRADE_STATUS } from '../types'
import { eshopOrderFields, queryOf, usualFilters } from './eshopOrderFilters'
import { useEshopBatch } from './useEshopBatch'

export function useEshopOrderList() {
  const screen = useScreen<'eventmenu.taoBaoOrderList'>()
  const keyword = ref('')
  const filters = useFilters(usualFilters, eshopOrderFields)
  followTodayIn(filters)
  const list = usePagedList({
    query: () => queryOf(filters.values.value, keyword.value),
    load: (page, query) => getEshopOrders({ ...query, page }),
    key: ({ id }: EshopOrderRow) => id,
  })

  const ticks = useTicks(list)
  /** As the list shows them now, and in its order. */
  const ticked = computed(() => list.rows.value.filter(ticks.has).filter(isStoredOrder))
  // Ticks of rows that are gone, or that are not stored orders, are dropped once the rows change,
  // so no batch can reach an order that is out of sight.
  watch(list.rows, () => ticks.set(ticked.value))
  watch(list.starts, () => ticks.set([]))

  screen.onStale(['eshopOrders', 'documents'], (marks) => {
    // A single mark without `keepsTicks`, or an undefined one, clears the ticks; they stay if all
    // marks ask for it. This comes before the reload, so the new rows meet the ticks already
    // settled.
    if (!marks.every((mark) => mark?.keepsTicks)) ticks.set([])
    return list.reload()
  })

  const batch = useEshopBatch(ticked)

  const showActionsheet = (tap: Event) =>
    showMenu(tap, [
      filters.values.value.status === TRADE_STATUS.toSend && {
        text: '发 货',
        icon: 'logistics',
        run: batch.sendOrders,
      },
      { text: '转 销 售 单', icon: 'exchange', run: batch.transOrders },
      { text: '打 印 快 递 单', icon: 'description', run: batch.openWaybills },
      { text: '删 除', icon: 'delete-o', danger: true, run: batch.deleteOrders },
    ])

  const { run } = useSave()

  const sendEshopOrderAct = (row: EshopOrderRow) => {
    const { id: orderId, orderSn } = identified(row, 'id')
    return run(
      async (ticket) => {
        // A colleague may have given it another number since the list was loaded.
        const { eshopOrderDeliveryVO } = await withSpinner(getEshopOrder(orderId))
        // Ships with the delivery details just read, not with those of the row.
        const request = shipEshopOrder(orderId, eshopOrderDeliveryVO, ticket)
        if (await agreed(request, shippingRefusal(orderSn))) toastShow('发货成功！')
      },
      ticketOf(`eshopOrder shipment ${orderId}`),
    )
  }

  return {
    keyword,
    filters,
    list,
    ticks,
    showActionsheet,
    sendEshopOrderAct,
    // An id of 0 or an empty one becomes null, leaving the delivery number to identify the parcel.
    openQueryTraces: ({ deliveryId, deliverySn }: EshopOrderRow) =>
      showDeliveryTraces({ deliveryId: deliveryId || null, deliverySn }, { withoutPhone: true }),
    open: (row: EshopOrderRow) =>
      go('eventmenu.eshopOrderEdit', {
        id: identified(row, 'id').id,
        // The callback travels with the parameters, so the edit screen can switch this list's
        // status filter.
        onSent: () => filters.set({ status: TRADE_STATUS.toSend }),
      }),
  }
}
