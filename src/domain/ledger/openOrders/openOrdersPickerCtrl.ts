/*
 * Pages through a party's open orders and keeps the ticks set on them apart from the loaded rows,
 * matched by order number. The ticks begin with `chosen`, and `confirm` hands them to `answer`
 * with the figures of the rows as listed now.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { sumBy } from '@/foundation/core/numbers/exact'
import { toastShow, useScreen } from '@/foundation/platform'
import { type Period, periodUntilToday, usePagedList } from '@/foundation/widgets'
import type { OpenOrders, PartyKind } from '../partyKind'
import { sameDayOfLastMonth } from '../rules/ledger'
import { maxReceiptOrderNum, reopened } from '../rules/shares'
import type { OpenOrder } from '../types'

export interface OpenOrdersPickerProps {
  partyKind: PartyKind
  source: OpenOrders
  partyId: number
  /** What the payment settles so far. */
  chosen: readonly OpenOrder[]
  /** In a correction: what the stored payment settles. */
  booked: readonly OpenOrder[]
}

export function useOpenOrdersPicker(
  { partyKind, source, partyId, chosen, booked }: OpenOrdersPickerProps,
  answer: (orders: OpenOrder[]) => void,
) {
  const tellOfLimit = () => toastShow(`${partyKind.texts.due}单据数量不能超过${maxReceiptOrderNum}`)
  const ordersSn = ref('')
  const period = ref<Period | undefined>(periodUntilToday(sameDayOfLastMonth(Date.now())))
  const list = usePagedList({
    query: () => ({ partyId, ordersSn: ordersSn.value, period: period.value }),
    async load(page, query) {
      const listed = await source.list(page, query)
      // Booked orders get the same number search as the listed ones; an empty search keeps them
      // all.
      const sought = booked.filter((order) => order.ordersSn.includes(query.ordersSn.toUpperCase()))
      return { ...listed, rows: reopened(listed.rows, sought, page === 1) }
    },
    key: (order) => order.ordersSn,
  })
  useScreen().onStale('balances', list.reload)

  // Shallow, so a change must assign a new array; pushing into this one would update nothing.
  const ticked = shallowRef(chosen)
  watch(list.starts, () => (ticked.value = chosen))

  /** As they are listed now: what is open on an order may have changed since it was ticked. */
  const selected = computed(() => {
    const listed = new Map(list.rows.value.map((order) => [order.ordersSn, order]))
    // Ticked with 100 open and now listed with 60, an order counts 60 in `total`. One outside the
    // loaded rows keeps its ticked copy.
    return ticked.value.map((order) => listed.get(order.ordersSn) ?? order)
  })
  const isSelected = (row: OpenOrder) =>
    ticked.value.some((order) => order.ordersSn === row.ordersSn)
  // `every` is true for an empty list, hence the length check.
  const isAll = computed(() => list.rows.value.length > 0 && list.rows.value.every(isSelected))

  function selectOrder(row: OpenOrder) {
    if (isSelected(row))
      ticked.value = ticked.value.filter((order) => order.ordersSn !== row.ordersSn)
    else if (ticked.value.length < maxReceiptOrderNum) ticked.value = [...ticked.value, row]
    else tellOfLimit()
  }

  function confirm() {
    // `toggleAll` ticks the loaded rows without counting them, so the limit is checked here too.
    // With nothing ticked, `answer` is not called.
    if (selected.value.length > maxReceiptOrderNum) tellOfLimit()
    else if (selected.value.length > 0) answer(selected.value)
  }

  return {
    ordersSn,
    period,
    list,
    selection: {
      selected,
      isAll,
      toggleAll: () => (ticked.value = isAll.value ? [] : list.rows.value),
    },
    total: computed(() => sumBy(selected.value, (order) => order.receiptRemain)),
    isSelected,
    selectOrder,
    confirm,
  }
}
