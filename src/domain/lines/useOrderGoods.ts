import { shallowRef } from 'vue'
import { canScanContinuously, scanCode } from '@/foundation/services'
import { defineWindow, toastShow, useScreen } from '@/foundation/platform'
import { limitPriceToast } from './limitPriceToast'
import { linesText } from './lineLog'
import type { OrderGoods } from './orderGoods'
import { createPickerChoices } from './picker/listChoices'
import { isTaken } from './refusals'
import { projectedLines, type Scanned } from './rules/scanned'
import { isScanSwitchOn } from './scan/scanSwitches'
import { useScanIntoOrder } from './scan/useScanIntoOrder'

const openGoodsPicker = defineWindow(() => import('./picker/GoodsPicker.vue'))
const openContinuousScan = defineWindow(() => import('./scan/ContinuousScan.vue'))
const openScanSettings = defineWindow(() => import('./scan/ScanSettings.vue'))

/** All the ways in which goods enter an editor's document. Scanner guns are heard from now on. */
export function useOrderGoods(order: OrderGoods) {
  const { store } = order
  const screen = useScreen()
  const choices = createPickerChoices()
  const scanner = useScanIntoOrder(order)
  const saleInnerScanGoodsList = shallowRef<readonly Scanned[]>([])

  async function thenWarn(window: Promise<unknown>) {
    const { revision } = store
    await window
    order.context().logStep?.('选好了', { ...store.sums, goodsGroup: linesText(store.entries) })
    if (screen.isAlive() && store.revision !== revision) limitPriceToast(store)
  }

  async function multilineSaleEditScanBarCode() {
    const code = await scanCode()
    if (code && isTaken(store.getOverLimitNumTip())) scanner.take(code)
  }

  async function openSaleInnerScanModal() {
    await thenWarn(openContinuousScan({ order, staged: saleInnerScanGoodsList }))
    // A screen that was cut off with the window open has not given its scans up.
    if (screen.isAlive()) saleInnerScanGoodsList.value = []
  }

  function scan() {
    if (!isScanSwitchOn('isContinuousScanMode')) return multilineSaleEditScanBarCode()
    if (canScanContinuously()) return openSaleInnerScanModal()
    toastShow('当前设备不支持连续扫码')
    return multilineSaleEditScanBarCode()
  }

  return {
    openPicker: () => thenWarn(openGoodsPicker({ order, choices })),
    scan,
    /** Continuous scans that wait to be confirmed. */
    saleInnerScanGoodsList,
    /** The lines with those scans: what a backup keeps. */
    enteredLines: () => projectedLines(store, saleInnerScanGoodsList.value),
    takeCode: scanner.take,
    openScanSettings: () => openScanSettings(),
    /** A scanned code is still being looked up, so the lines are not final. */
    isScanning: scanner.isHandling,
  }
}
