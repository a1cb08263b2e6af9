/*
 * Connects a stock document to the goods picker by building the target through which the picker
 * reads goods and changes quantities. Quantity changes go through quantityEntry, and the lists of
 * SKUs open in a second window that works on the same target. One scanner serves the picker, and
 * its state also decides whether the window may close.
 */
import type { PickerChoices } from '@/domain/lines/goodsPicker/listChoices'
import type { PickTarget, SoughtGoods } from '@/domain/lines/goodsPicker/pickTarget'
import { defineWindow, useWindow, withSpinner } from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { isStillScanning } from '../isStillScanning'
import { addQuantity, controlsOf, enterQuantity } from '../quantityEntry'
import type { StockDocument } from '../types'

const openSkuList = defineWindow(() => import('./SkuListWindow.vue'))
type SkuListProps = Parameters<typeof openSkuList>[0]

export function useStockPicker(document: StockDocument, choices: PickerChoices) {
  const scanner = useScanner(document.takeCode)
  useWindow().beforeDismiss(() => !isStillScanning(scanner))
  const showStore = () => choices.current.value.showStore.value

  async function createGoods(sought?: SoughtGoods) {
    const goodsSn = await scanner.openAfterCodes(async () => document.createGoods?.(sought))
    if (goodsSn) choices.showOnly(goodsSn)
  }

  function stepEach(goodsSns: string[], step: number) {
    for (const goodsSn of goodsSns) {
      // Only the first unit is stepped. Goods the document does not hold have no unit to change,
      // so addQuantity leaves them alone.
      const [{ unitId = 0, quantity = 0 } = {}] = document.goodsOf(goodsSn)?.unitList ?? []
      // A step down stops at zero: with a quantity of 2 and a step of -5, the amount added is -2.
      addQuantity(document, goodsSn, unitId, Math.max(step, -quantity))
    }
  }

  const openSkus = (list: Omit<SkuListProps, 'target' | 'showStore' | 'takeCode'>) =>
    scanner.openAfterCodes(() =>
      openSkuList({ ...list, target, showStore: showStore(), takeCode: document.takeCode }),
    )

  const target: PickTarget = {
    findPage: document.findPage,
    listedFor: document.listedFor,
    goodsOf: document.goodsOf,
    quantityOfSpu: document.quantityOfSpu,
    categoryCounts: document.categoryCounts,
    controlsOf: (goodsSn) => controlsOf(document, goodsSn),
    openSku: (goodsSn) => enterQuantity(document, goodsSn),
    async openItem({ spuId, spu }) {
      const skus = await withSpinner(document.findSkus(spuId))
      const title = spu?.name ?? ''
      // Left undefined when the document does not step all SKUs together.
      const stepAll = document.stepsAllSkus ? (step: number) => stepEach(skus, step) : undefined
      await openSkus({ title, goodsSns: () => skus, stepAll })
    },
    takeCode: scanner.take,
    createGoods: document.createGoods && createGoods,
  }

  async function showPicked() {
    // Promise.resolve gives withSpinner a promise even when the document has no loadPicked.
    await withSpinner(Promise.resolve(document.loadPicked?.()))
    await openSkus({
      title: '已选商品',
      goodsSns: document.pickedGoods,
      remove: document.removeGoods,
    })
  }

  return { target, showPicked }
}
