/*
 * Holds the state of the price window, where goods are priced either by unit or SKU by SKU.
 * `units` has one row for each unit with the prices its SKUs share, and `skus` has the full list;
 * each way of editing changes only its own. They meet on closing, when the unit prices are written
 * over the SKUs if the switch stands on units.
 */
import { computed, ref, shallowRef } from 'vue'
import { isSet } from '@/domain/goods/rules/unitPrices'
import { defineWindow } from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { changeSkus, isInUnit, oneOfEachUnit, withUnitPrice } from '../../rules/skuFields'
import { sharedPrices } from '../../rules/skus'
import type { Figure, ImportSku, SkuPrices } from '../../types'
import { shownPriceKeys } from './shownPrices'

const openSkuPrices = defineWindow(() => import('./SkuPrices.vue'))

/**
 * The prices by unit and those of each SKU are kept apart, so that trying the switch loses neither.
 * The position of the switch decides which of them are taken.
 */
export function usePriceControl(opened: { goodsList: ImportSku[]; isOpenSingle: boolean }) {
  const isBySku = ref(opened.isOpenSingle)
  const skus = shallowRef<readonly ImportSku[]>(opened.goodsList)
  const units = shallowRef(
    oneOfEachUnit(opened.goodsList).map((sku) => ({
      ...sku,
      ...sharedPrices(opened.goodsList, sku.unitId),
    })),
  )
  useUnsavedGuard(() => [isBySku.value, skus.value, units.value])

  // Counts in `skus`, not in `units`: with three SKUs in a unit and one of them priced, the text
  // says 2个未设置.
  const caCulNotSetPriceNum = ({ unitId }: ImportSku, key: keyof SkuPrices) =>
    skus.value.filter((sku) => isInUnit(sku, unitId) && !isSet(sku[key])).length

  function notSetText(unit: ImportSku, key: keyof SkuPrices): string {
    const count = caCulNotSetPriceNum(unit, key)
    return count > 0 ? `${count}个未设置` : '已设置'
  }

  const setUnitPrice = ({ unitId }: ImportSku, key: keyof SkuPrices, price: Figure) =>
    (units.value = withUnitPrice(units.value, unitId, key, price))

  // The inner window gets only the SKUs of this unit, so its answer is merged back by `tempStr`
  // and the SKUs of other units stay as they were.
  async function openGoodsSingleEditModal(unit: ImportSku, type: keyof SkuPrices): Promise<void> {
    const goodsList = skus.value.filter((sku) => isInUnit(sku, unit.unitId))
    const edited = await openSkuPrices({ type, goodsList })
    if (!edited) return
    const pricedOf = ({ tempStr }: ImportSku) => edited.find((sku) => sku.tempStr === tempStr)
    skus.value = skus.value.map((sku) => pricedOf(sku) ?? sku)
  }

  // Only the keys that this user may see are written, so a hidden purchase price keeps what each
  // SKU had.
  function closeHandleSpecData() {
    const keys = shownPriceKeys()
    const goodsList = isBySku.value
      ? [...skus.value]
      : units.value.reduce<ImportSku[]>(
          (priced, unit) =>
            changeSkus(
              priced,
              (sku) => isInUnit(sku, unit.unitId),
              Object.fromEntries(keys.map((key) => [key, unit[key]])),
            ),
          [...skus.value],
        )
    return { goodsList, isOpenSingle: isBySku.value }
  }

  return {
    isBySku,
    units: computed(() => units.value),
    notSetText,
    setUnitPrice,
    openGoodsSingleEditModal,
    closeHandleSpecData,
  }
}
