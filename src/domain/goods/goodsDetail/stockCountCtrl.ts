/*
 * Books a counted quantity for one SKU in a chosen warehouse and shows the difference from the
 * stock before. Changing the warehouse reads that stock anew. Saving compares it once more with
 * the server and goes through only if it still equals what the user saw, so sales made in the
 * meantime are not overwritten.
 */
import { computed, ref, watch } from 'vue'
import { settleTicket } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { add, cut } from '@/foundation/core/numbers/exact'
import {
  markStale,
  showAlert,
  toastShow,
  useLoad,
  useSave,
  withSpinner,
} from '@/foundation/platform'
import type { Storehouse } from '@/domain/company/types'
import { useForm } from '@/foundation/widgets'
import { markGoodsStale } from '../staleMarks'
import { getGoodsStoredCount, storeCount } from '../api/stock'
import type { GoodsVO } from '../types'

export interface StockCountProps {
  goods: Pick<GoodsVO, 'spuId' | 'goodsSn' | 'unit'>
  storehouses: Storehouse[]
}

/** Counts one SKU in one warehouse. */
export function useStockCount({ goods, storehouses }: StockCountProps, onSaved: () => void) {
  const { goodsSn, unit, spuId } = goods
  const { saving, run } = useSave()
  const { validate } = useForm()
  // With no warehouse the id is 0, and then the stock is not asked for.
  const storehouseId = ref(storehouses[0]?.id ?? 0)
  const counted = ref<number | null>()

  // It is read anew, because sales go on while the page stands open.
  const before = useLoad(async () =>
    storehouseId.value > 0 ? getGoodsStoredCount(storehouseId.value, goodsSn) : undefined,
  )
  watch(storehouseId, () => {
    // Cleared at once, so the figure of the previous warehouse is neither shown nor compared while
    // the new one loads.
    before.data.value = undefined
    void before.reload()
  })

  const inUnit = (quantity: number) => `${cut(quantity, ServerConfig.quantityPrecision)}${unit}`

  const beforeText = computed(() => {
    if (before.data.value !== undefined) return inUnit(before.data.value)
    return before.failure.value ? '加载失败，点击重试' : '—'
  })

  const differenceText = computed(() => {
    // Both undefined and null mean that nothing is entered, but a count of 0 is a valid one.
    if (counted.value == null || before.data.value === undefined) return undefined
    // Counted less before: 8 against 10.5 gives -2.5, shown as "盘亏 2.5" with the unit.
    const difference = add(counted.value, -before.data.value)
    if (difference === 0) return '与盘点前库存一致'
    return `${difference > 0 ? '盘盈' : '盘亏'} ${inUnit(Math.abs(difference))}`
  })

  const store = () =>
    run(async (ticket) => {
      // Taken before the first await, so typing during the save cannot change what is compared and
      // booked.
      const [number, shown] = [counted.value, before.data.value]
      if (!validate() || number == null) return
      // An attempt whose answer was lost may have changed the stock itself.
      const isBooked = (await settleTicket(ticket))?.booked
      const place = storehouseId.value
      // If the ticket is already booked, the stock holds the new count. With 10 shown and 8
      // counted a fresh read would give 8 and raise a false alarm, so the shown number is kept.
      const beforeNumber = isBooked ? shown : await withSpinner(getGoodsStoredCount(place, goodsSn))
      if (beforeNumber === undefined) return toastShow('还没有读到盘点前库存，请稍后再试')
      if (beforeNumber !== shown) {
        // She has counted what was there then: booked now, this would bring back what was sold since.
        before.data.value = beforeNumber
        return showAlert(`盘点前库存现为${inUnit(beforeNumber)}，请核对实际数量后再保存。`)
      }
      await withSpinner(storeCount(place, { goodsSn, number, beforeNumber }, ticket))
      // Marked only once the count is stored; a failure above leaves other pages as they are and
      // the form open.
      markGoodsStale({ spuId, change: 'updated' })
      markStale('documents')
      toastShow('库存调整成功！')
      onSaved()
    })

  return { storehouseId, counted, before, beforeText, differenceText, saving, store }
}
