import { computed, watch } from 'vue'
import { sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { useScreen } from '@/foundation/platform'
import type { SubOrder } from '../types'
import type { EditedCount } from './editedCount'
import type { Counting } from './useCounting'

const PAUSE_MS = 2000

/** What the page shows of the sub-orders. It also keeps the number of goods that are left up to date. */
export function useCountOverview(count: EditedCount, counting: Counting) {
  const { isOnTop } = useScreen()
  const { share, offline } = counting

  /** Goods counted at 0 show only in the number of rows, and that is told of the whole count alone. */
  const hasRows = ({ number }: SubOrder) =>
    number !== 0 || (count.subOrders.value.length === 1 && !!count.rowCount.data.value)

  /** The sub-order in which she counts shows her changes, saved or not. */
  function readOverview() {
    const subOrders = count.subOrders.value.map((subOrder) => {
      const tally = subOrder.id === share.value?.subOrderId ? share.value.tally : undefined
      const totals = tally?.totals.value
      return {
        ...subOrder,
        ...totals,
        isOwn: count.isOwn(subOrder) && !count.isViewOnly,
        isBegun: totals ? totals.goodsCount > 0 : hasRows(subOrder),
        isChanged: !!tally?.isChanged.value,
      }
    })
    const totalOf = (figure: 'number' | 'unitNumber') =>
      counting.isEmpty() ? undefined : toNumber(sumBy(subOrders, (row) => row[figure]))
    return { subOrders, number: totalOf('number'), unitNumber: totalOf('unitNumber') }
  }
  // Under a window it rests, so that a scan does not draw a page that nobody sees.
  const overview = computed<ReturnType<typeof readOverview>>((before) =>
    before && !isOnTop.value ? before : readOverview(),
  )

  // What she has counted is no longer among the rest, whose number is asked for anew when she pauses.
  watch(
    () =>
      counting.isChanged() &&
      isOnTop.value &&
      !offline.isOn.value &&
      share.value?.tally.totals.value.goodsCount,
    (goodsCount, _before, onCleanup) => {
      if (!goodsCount) return
      const renew = () => share.value?.tally.arrived().then(count.notCounted.reload)
      const timer = setTimeout(renew, PAUSE_MS)
      onCleanup(() => clearTimeout(timer))
    },
  )

  return overview
}
