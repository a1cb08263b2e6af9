import { shallowRef } from 'vue'
import { canScanContinuously, scanCode } from '@/foundation/services'
import { defineWindow, toastShow, useScreen } from '@/foundation/platform'
import { limitPriceToast } from './limitPriceToast'
import { linesText } from './lineLog'
import type { LineDocument } from './lineDocument'
import { createPickerChoices } from './goodsPicker/listChoices'
import { isTaken } from './refusals'
import { projectedLines, type Scanned } from './rules/scanned'
import { isContinuousScanMode } from './scan/scanSwitches'
import type { GatheredCoupon } from './search/types'
import { useScanIntoOrder } from './scan/useScanIntoOrder'

const openGoodsPicker = defineWindow(() => import('./goodsPicker/GoodsPicker.vue'))
const openContinuousScan = defineWindow(() => import('./scan/ContinuousScan.vue'))
const openScanSettings = defineWindow(() => import('./scan/ScanSettings.vue'))

/** All the ways in which goods enter an editor's document. Scanner guns are heard from now on. */
export function useGoodsInput(order: LineDocument) {
  const { store } = order
  const screen = useScreen()
  const choices = createPickerChoices(store.policy)
  const scanner = useScanIntoOrder(order)
  const stagedScans = shallowRef<readonly Scanned[]>([])

  /** Opens a window that changes the lines, and afterwards warns of prices that are too low. */
  async function openThenWarn(open: () => Promise<unknown>) {
    const { revision } = store
    await scanner.openAfterCodes(open)
    order.context().logStep?.('选好了', { ...store.sums, goodsGroup: linesText(store.entries) })
    if (screen.isAlive() && store.revision !== revision) limitPriceToast(store)
  }

  async function scanOnce() {
    const code = await scanCode()
    if (code && isTaken(store.refusalWhenFull())) scanner.take(code)
  }

  async function scanContinuously() {
    await openThenWarn(() => openContinuousScan({ order, staged: stagedScans }))
    // A screen that was cut off with the window open has not given its scans up.
    if (screen.isAlive()) stagedScans.value = []
  }

  function scan() {
    if (!isContinuousScanMode.value) return scanOnce()
    if (canScanContinuously()) return scanContinuously()
    toastShow('当前设备不支持连续扫码')
    return scanOnce()
  }

  return {
    openPicker: () => openThenWarn(() => openGoodsPicker({ order, choices })),
    /** The picker with only the goods that count towards a coupon, for this once. */
    gatherFor(coupon: GatheredCoupon) {
      const choices = createPickerChoices(store.policy, coupon)
      return openThenWarn(() => openGoodsPicker({ order, choices }))
    },
    scan,
    /** Continuous scans that wait to be confirmed. */
    stagedScans,
    /** The lines with those scans: what a backup keeps. */
    enteredLines: () => projectedLines(store, stagedScans.value),
    takeCode: scanner.take,
    takeLabel: scanner.takeLabel,
    openScanSettings: () => openScanSettings({ takesSerialNos: store.policy.scan.takesSerialNos }),
    openAfterCodes: scanner.openAfterCodes,
    /** A scanned code is still being looked up, so the lines are not final. */
    isScanning: scanner.isHandling,
  }
}
