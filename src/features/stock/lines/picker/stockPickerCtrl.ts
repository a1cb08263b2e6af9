import type { PickerChoices } from '@/domain/lines/goodsPicker/listChoices'
import type { PickTarget } from '@/domain/lines/goodsPicker/pickTarget'
import { defineWindow, useWindow, withSpinner } from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { isStillScanning } from '../isStillScanning'
import { controlsOf, enterQuantity } from '../quantityEntry'
import type { StockDocument } from '../types'

const openSkuList = defineWindow(() => import('./SkuListWindow.vue'))

export function useStockPicker(document: StockDocument, choices: PickerChoices) {
  const scanner = useScanner(document.takeCode)
  useWindow().beforeDismiss(() => !isStillScanning(scanner))
  const showStore = () => choices.current.value.showStore.value

  async function createGoods() {
    const goodsSn = await document.createGoods?.()
    if (goodsSn) choices.current.value.showOnly(goodsSn)
  }

  const target: PickTarget = {
    findPage: document.findPage,
    goodsOf: document.goodsOf,
    quantityOfSpu: document.quantityOfSpu,
    categoryCounts: document.categoryCounts,
    controlsOf: (goodsSn) => controlsOf(document, goodsSn),
    openSku: (goodsSn) => enterQuantity(document, goodsSn),
    async openItem({ spuId, spu }) {
      const skus = await withSpinner(document.findSkus(spuId))
      const title = spu?.name ?? ''
      await openSkuList({ title, target, showStore: showStore(), goodsSns: () => skus })
    },
    takeCode: scanner.take,
    createGoods: document.createGoods && createGoods,
  }

  const showPicked = () =>
    openSkuList({
      title: '已选商品',
      target,
      showStore: showStore(),
      goodsSns: document.pickedGoods,
      remove: document.removeGoods,
    })

  return { target, showPicked }
}
