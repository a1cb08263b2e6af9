/*
 * Brings goods into an editor's document through the picker, a single or continuous scan, a
 * scanner gun or a goods id. Scans by camera and gun share one scanner, so their codes take the
 * same path into the store. The windows write into the order they are given, and price limits are
 * checked once they close.
 */
import { canScanContinuously, scanCode } from '@/commonModule'
import { defineWindow, toastShow, useScreen, withSpinner } from '@/platform'
import { getGoodsDetailsByPage } from './goodsDetails'
import { limitPriceToast } from './limitPriceToast'
import { askFor, type OrderGoods } from './orderGoods'
import { createPickerChoices, type PageType } from './picker/listChoices'
import { isTaken } from './refusals'
import { isScanSwitchOn } from './scan/scanSwitches'
import { useScanIntoOrder } from './scan/useScanIntoOrder'

const openGoodsPicker = defineWindow(() => import('./picker/GoodsPicker.vue'))
const openContinuousScan = defineWindow(() => import('./scan/ContinuousScan.vue'))
const openScanSettings = defineWindow(() => import('./scan/ScanSettings.vue'))

/** All the ways in which goods enter an editor's document. Scanner guns are heard from now on. */
export function useOrderGoods(order: OrderGoods, pageType: PageType = 1) {
  const { store } = order
  const screen = useScreen()
  const choices = createPickerChoices(pageType)
  const scanner = useScanIntoOrder(order)

  screen.onStale('goodListRefresh', (changes) => {
    // Only goods that are not picked are forgotten, so changed goods data does not remove lines
    // from the document.
    for (const change of changes) store.forgetUnpicked(change?.spuId)
  })

  async function thenWarn(window: Promise<unknown>) {
    // The revision before opening tells whether lines were written meanwhile: if it is 7 before
    // and after, no price warning is due. The editor may also be gone by then.
    const { revision } = store
    await window
    order.context().logStep?.('选好了', { ...store.sums })
    if (screen.isAlive() && store.revision !== revision) limitPriceToast(store)
  }

  async function scanOnce() {
    const code = await scanCode()
    // A document at its limit refuses here, before the code is looked up.
    if (code && isTaken(store.getOverLimitNumTip())) scanner.take(code)
  }

  function scan() {
    if (!isScanSwitchOn('isContinuousScanMode')) return scanOnce()
    if (canScanContinuously()) return thenWarn(openContinuousScan({ order }))
    toastShow('当前设备不支持连续扫码')
    return scanOnce()
  }

  /** Adds one main unit of a SKU. */
  async function addGoodsById(goodId: number) {
    const rows = await withSpinner(
      askFor(order, (context) => getGoodsDetailsByPage([goodId], context)),
    )
    store.addGoods(rows)
    // The line can be found only after addGoods. When the request returns no rows, nothing is
    // added.
    const line = rows[0] && store.lineOfUnit(rows[0].goodsSn)
    if (line) isTaken(store.stepQuantity(line, 1))
  }

  return {
    openPicker: () => thenWarn(openGoodsPicker({ order, choices })),
    scan,
    openScanSettings: () => openScanSettings(),
    addGoodsById,
    /** A scanned code is still being looked up, so the lines are not final. */
    isScanning: scanner.isHandling,
  }
}
