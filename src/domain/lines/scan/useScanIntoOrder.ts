/*
 * Connects `useCodes` to the document without staging: `add` writes to the store and returns any
 * refusal for `useCodes` to report. The window callbacks serve barcodes of several goods and lines
 * to be shown, and check price limits once their window is done.
 */
import { limitPriceToast } from '../limitPriceToast'
import type { LineDocument } from '../lineDocument'
import { openLineWindow, openScanResult } from '../pickers/lineWindows'
import { addAsOwnLine, addScanned, type Scanned } from '../rules/scanned'
import type { OrderLine } from '../rules/types'
import type { CodeMatch } from './lookUpCode'
import { reportAdded } from './notices'
import { useCodes } from './useCodes'

/** Each code that reaches the calling screen or window goes straight into the document. */
export function useScanIntoOrder(order: LineDocument) {
  const { store } = order

  function add(scanned: Scanned) {
    const { type, line } = scanned
    const refusal = type === 'serial' ? addAsOwnLine(store, scanned) : addScanned(store, scanned)
    // A truthy result of `limitPriceToast` suppresses the success message.
    if (!refusal && !limitPriceToast(store, [line])) reportAdded(line)
    return refusal
  }

  async function showSeveral(code: string, { rows }: CodeMatch) {
    await openScanResult({ store, context: order.context(), code, rows })
    // The window reports no chosen line here, so all document lines of the offered goods are
    // checked.
    limitPriceToast(
      store,
      store.lines.filter((line) => rows.some((row) => row.goodsSn === line.goodsSn)),
    )
  }

  async function openLine({ goodsSn }: OrderLine) {
    await openLineWindow({ store, context: order.context(), goodsSn })
    limitPriceToast(store, store.entryOf(goodsSn)?.unitList)
  }

  return useCodes(order, { add, showSeveral, openLine })
}
