import { ref, type Ref, watch } from 'vue'
import { toastShow, useScreen, withSpinner } from '@/foundation/platform'
import { type PagedRows, showActions, useTicks } from '@/foundation/widgets'
import { getExpressOrders } from '../expressApi'
import type { LinkedOrder } from '../expressTypes'

const USUAL_PAGE_SIZE = 18
/** For orders that have come since the list was loaded. */
const SPARE_ROWS = 10

type List = PagedRows<LinkedOrder> & {
  summary: Readonly<Ref<{ records?: number | null } | undefined>>
}

/** The orders that are gathered for printing or subscribing. They need not all be loaded. */
export function useExpressBatch(list: List, query: () => object) {
  const screen = useScreen()
  const isActive = ref(false)
  const isAll = ref(false)
  const ticks = useTicks(list)

  // A ticked order may have been subscribed or revoked since: the batch goes by what the row shows.
  watch(list.rows, (rows) => ticks.add(rows.filter(ticks.has)))

  function take(orders: readonly LinkedOrder[]) {
    ticks.set(orders)
    isAll.value = orders.length > 0
  }

  function toggle(order: LinkedOrder) {
    ticks.toggle(order)
    if (ticks.selected.value.length === 0) isAll.value = false
  }

  async function takeAllMatching(records: number) {
    const ask = (count: number) =>
      withSpinner(
        getExpressOrders({
          ...query(),
          page: 1,
          pageSize: (count || USUAL_PAGE_SIZE) + SPARE_ROWS,
        }),
      )
    const found = await ask(records)
    // While another search loads, the list's count is still that of the former.
    const isShort = (found.records ?? 0) > found.rows.length
    const { rows } = isShort ? await ask(found.records ?? 0) : found
    if (rows.length > 0) take(rows)
    else toastShow('获取所有数据失败,请重试')
  }

  function toggleAll() {
    if (isAll.value) return take([])
    const records = list.summary.value?.records ?? 0
    return showActions([
      { text: `所有物流信息(${records})`, run: () => takeAllMatching(records) },
      { text: `当前物流信息(${list.rows.value.length})`, run: () => take(list.rows.value) },
    ])
  }

  function stop() {
    isActive.value = false
    take([])
  }

  screen.endOnBack(() => isActive.value, stop)

  const start = () => void (isActive.value = true)
  return {
    isActive,
    isAll,
    selected: ticks.selected,
    has: ticks.has,
    toggle,
    toggleAll,
    start,
    stop,
  }
}
