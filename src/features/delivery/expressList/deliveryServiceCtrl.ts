/*
 * Drives the screen that lists express orders, one kind at a time, with filters, paging and a
 * batch mode. The screen's parameters set the start: a document's number narrows the list,
 * `isEdit` opens the order if it is the only one, and `isShowBatchEdit` starts the batch. The list
 * stays empty until `isAsked` is true, and from then on follows the filters and the kind. Rows
 * stay as loaded and get their names through `withLinks`, so the names may arrive later than the
 * list.
 */
import { computed, ref, shallowReactive, watch } from 'vue'
import { DeliveryServiceType } from '@/domain/documents/delivery/types'
import { openDocument } from '@/domain/documents/kinds'
import { checkRight, defineWindow, go, useLoad, useSave, useScreen } from '@/foundation/platform'
import {
  followTodayIn,
  presetPeriod,
  type RowKey,
  showActions,
  showMenu,
  useFilters,
  usePagedList,
} from '@/foundation/widgets'
import { addWaybill, batchPrint, editExpressOrder } from '../expressActions'
import { getExpressOrders, getReferences, hasUsedWaybills } from '../expressApi'
import { type LinkedOrder, REMARK_TYPE } from '../expressTypes'
import { linked } from '../rules/expressOrders'
import { batchSubscribed } from '../subscription'
import { expressFilterFields, expressQuery, type PERIODS, usualFilters } from './expressFilters'
import { useExpressBatch } from './useExpressBatch'

const openRemarkSetting = defineWindow(() => import('../remarks/RemarkSettingWindow.vue'))

const chooseRemarkSetting = () =>
  showActions(
    [
      { text: '普通快递', run: () => openRemarkSetting({ type: REMARK_TYPE.normalSetting }) },
      { text: '电子面单', run: () => openRemarkSetting({ type: REMARK_TYPE.waybillSetting }) },
    ],
    { title: '备注设置' },
  )

export function useDeliveryService() {
  const screen = useScreen<'eventmenu.deliveryService'>()
  const { businessSn, isEdit, isShowBatchEdit } = screen.params
  // Opened without a kind, the screen shows waybills.
  const deliveryType = ref(screen.params.deliveryType ?? DeliveryServiceType.cainiao)
  const showsWaybills = computed(() => deliveryType.value === DeliveryServiceType.cainiao)
  const filters = useFilters(
    () => usualFilters(businessSn),
    () => expressFilterFields(deliveryType.value, !businessSn),
  )
  followTodayIn(filters)

  /** A shop that has never used a waybill gets their list only when it asks for it. */
  const isAsked = ref(!!businessSn || !showsWaybills.value)
  // Works one way only: nothing here sets `isAsked` back to false.
  const ask = () => void (isAsked.value = true)
  const references = useLoad(getReferences)
  const usage = useLoad(hasUsedWaybills)
  // A failed check counts as asking too. Otherwise a shop that does use waybills would be left
  // without its list.
  watch([usage.data, usage.failure], ([hasUsed, failure]) => (hasUsed || failure) && ask())

  const query = () => expressQuery(deliveryType.value, filters.values.value)
  const list = usePagedList({
    // Until the list is asked for the query is undefined, and `load` answers that with an empty
    // page instead of a request.
    query: () => (isAsked.value ? query() : undefined),
    load: async (page, asked) =>
      asked ? getExpressOrders({ ...asked, page }) : { rows: [], total: 0, records: 0 },
    key: ({ id }: LinkedOrder) => id,
  })
  // A name that was missing is asked for again with the list.
  watch(list.starts, () => {
    const { companies, senders, carriers } = references.data.value ?? {}
    // While the first load has brought nothing yet, no second one is started. A reload follows
    // only when the data is there but one of its three parts is missing.
    if (references.data.value && !(companies && senders && carriers)) void references.reload()
  })
  const withLinks = (order: LinkedOrder) => linked(order, references.data.value)

  const batch = useExpressBatch(list, query)
  if (isShowBatchEdit) batch.start()

  // The ticks belong to the kind that was shown, and `printBatch` prints by the kind shown now, so
  // a batch must not outlive the change.
  watch(deliveryType, batch.stop)
  // Whoever changes the kind or a filter wants to see the list, so this counts as asking.
  watch([deliveryType, filters.values], ask)
  // If the list has not been asked for, a change to the orders is itself a reason to show it.
  screen.onStale(['expressOrders', 'documents'], () => (isAsked.value ? list.reload() : ask()))
  screen.onStale(['deliveryCompanies', 'deliverySenders'], references.reload)

  if (isEdit) {
    // Waits for the first rows that are not empty and then stops, so that later reloads do not
    // open the editor again. With two or more orders it is open which one is meant, and none is
    // edited.
    const stopWaiting = watch(list.rows, ([order, other]) => {
      if (!order) return
      stopWaiting()
      if (!other) void editExpressOrder(withLinks(order))
    })
  }

  // Holds keys and not orders, so a row stays open when a reload brings a new object for it.
  const opened = shallowReactive(new Set<RowKey>())
  function showReceive(order: LinkedOrder) {
    if (batch.isActive.value) batch.toggle(order)
    else if (!opened.delete(list.key(order))) opened.add(list.key(order))
  }

  function addDeliveryService() {
    if (!checkRight('expressOrderNew')) return
    return showsWaybills.value ? addWaybill() : go('eventmenu.printLogisticsForClient')
  }

  const { run } = useSave()
  // The batch ends only if `batchSubscribed` gives a truthy result, so otherwise the ticks are
  // kept.
  const subscribeBatch = () =>
    run(async (ticket) => (await batchSubscribed(batch.selected.value, ticket)) && batch.stop())

  const showMore = (tap: Event) =>
    showMenu(tap, [
      {
        text: '备注设置',
        icon: 'setting-o',
        right: 'expressOrderSetting',
        run: chooseRemarkSetting,
      },
      { text: '按销售单打印', icon: 'printer', run: () => go('eventmenu.logisticsOrderList') },
    ])

  return {
    businessSn,
    deliveryType,
    showsWaybills,
    filters,
    usage,
    isAsked,
    list,
    withLinks,
    batch,
    isOpen: (order: LinkedOrder) => opened.has(list.key(order)),
    showReceive,
    showMore,
    addDeliveryService,
    subscribeBatch,
    printBatch: () => batchPrint(batch.selected.value, showsWaybills.value),
    selectBusinessTime(preset: (typeof PERIODS)[number]) {
      filters.set({ period: presetPeriod(preset) })
      return list.refresh()
    },
    goBusinessSnDetail: (order: LinkedOrder) => openDocument(order.businessSn ?? ''),
  }
}
