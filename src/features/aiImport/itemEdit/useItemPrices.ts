/*
 * Supplies the price fields of the item editor and opens the window that fits the item. Prices
 * live on the SKUs of the shared draft, and each change puts a new SKU list into it through
 * withSkus. A window that is closed without an answer leaves the draft alone.
 */
import { computed, type ShallowRef } from 'vue'
import { priceRangeText } from '@/domain/goods/rules/priceRange'
import { isSet } from '@/domain/goods/rules/unitPrices'
import { toNumber } from '@/foundation/core/numbers/exact'
import { withSkus } from '../rules/editing/rowLinks'
import { PRICE_NAMES } from '../rules/skus'
import type { ImportItem, SkuPrices } from '../types'
import { openGoodPriceControl, openMultiUnitPrice } from '../windows'
import { fieldPrice, shownPriceKeys } from '../windows/skuFields/shownPrices'

type PriceKey = keyof SkuPrices

/** One SKU has its prices on the item itself; several units or specs have windows for theirs. */
export function useItemPrices(item: ShallowRef<ImportItem>) {
  const keys = shownPriceKeys()
  // True only without specs and with exactly one SKU; an empty SKU list is not single.
  const isSingle = computed(() => !item.value.skuEnable && item.value.skuList.length === 1)

  function rangeOf(key: PriceKey): string {
    const set = item.value.skuList.flatMap((sku) => (isSet(sku[key]) ? toNumber(sku[key]) : []))
    // Unset prices are left out, so 12, 9.5 and an unset one give the range from 9.5 to 12. The
    // check for none matters because Math.min() of nothing is Infinity.
    return set.length > 0 ? priceRangeText(Math.min(...set), Math.max(...set)) : ''
  }

  const prices = computed(() => {
    const [sku] = item.value.skuList
    if (!sku) return []
    // `value` comes from the first SKU alone and suits the single case; `range` covers all SKUs.
    return keys.map((key) => ({
      key,
      label: PRICE_NAMES[key],
      value: fieldPrice(sku[key]),
      range: rangeOf(key),
    }))
  })

  function setSingleSkuPrice(key: PriceKey, price: number | null | undefined): void {
    // Writes the price to every SKU in the list, so call it only while isSingle holds. A cleared
    // field is kept as an empty text.
    const skuList = item.value.skuList.map((sku) => ({ ...sku, [key]: price ?? '' }))
    item.value = withSkus(item.value, skuList)
  }

  async function showMultiUnitPriceModal(type: PriceKey): Promise<void> {
    const skuList = await openMultiUnitPrice({ type, goodsList: item.value.skuList })
    if (skuList) item.value = withSkus(item.value, skuList)
  }

  async function showGoodPriceControlModal(): Promise<void> {
    const { skuList: goodsList, skuPriceEnable: isOpenSingle } = item.value
    const priced = await openGoodPriceControl({ goodsList, isOpenSingle })
    if (!priced) return
    // The switch for prices per SKU comes back with the prices and is stored together with them,
    // so the two cannot disagree.
    const { goodsList: skuList, isOpenSingle: skuPriceEnable } = priced
    item.value = withSkus({ ...item.value, skuPriceEnable }, skuList)
  }

  return {
    isSingle,
    prices,
    setSingleSkuPrice,
    // Specs decide the window: with them it shows all prices at once, without them just the price
    // that was tapped, for each unit.
    showPriceModal: (key: PriceKey) =>
      item.value.skuEnable ? showGoodPriceControlModal() : showMultiUnitPriceModal(key),
  }
}
