import { defineWindow } from '@/foundation/platform'

/** One SKU that is in the store already, with all its units. */
export const openLineWindow = defineWindow(
  () => import('../lineWindows/singleGoods/LineWindow.vue'),
)

/** All SKUs of a goods item with specs. It loads them itself. */
export const openSpecWindow = defineWindow(() => import('../lineWindows/specGoods/SpecWindow.vue'))

/** The goods that share a scanned code. */
export const openScanResult = defineWindow(
  () => import('../lineWindows/scanBarCodeResult/ScanBarCodeResult.vue'),
)
