/*
 * Connects the code lookup to the document without a window in between. A serial number gets a
 * line of its own, while other codes go through addScanned. A refusal is returned for useCodes to
 * report.
 */
import { toastShow } from '@/platform'
import { limitPriceToast } from '../limitPriceToast'
import type { OrderGoods } from '../orderGoods'
import { addAsOwnLine, addScanned, type Scanned } from '../rules/scanned'
import { useCodes } from './useCodes'

/** Each code that reaches the calling screen or window goes straight into the document. */
export function useScanIntoOrder(order: OrderGoods) {
  const { store } = order

  function add(scanned: Scanned) {
    const { type, line } = scanned
    const refusal = type === 'serial' ? addAsOwnLine(store, line) : addScanned(store, scanned)
    // The success message gives way when limitPriceToast has something to say about the line.
    if (!refusal && !limitPriceToast(store, [line])) {
      toastShow(`添加成功：${line.name} +${line.quantity}${line.unitName}`, {
        duration: 'short',
        position: 'top',
      })
    }
    return refusal
  }

  return useCodes(order, { add })
}
