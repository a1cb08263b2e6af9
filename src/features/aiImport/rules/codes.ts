import { groupBy, uniqueArray } from '@/foundation/core/collections/collections'
import type { ImportItem } from '../types'
import { withSkus } from './editing/rowLinks'
import { getNeedGoodsSnInfo, skuKeyOf } from './skus'

// Numbers and barcodes of what the import creates.

export interface Codes {
  /** By spec combination. */
  numbers?: ReadonlyMap<string, string>
  /** By SKU key. */
  barCodes?: ReadonlyMap<string, string>
  spuBarCode?: string
}

/** What the SKUs that the import creates still lack. */
export function codeNeedsOf({ goodsRelationType, spuBarCode, skuList }: ImportItem) {
  const fresh = skuList.filter(({ isNew }) => isNew)
  const { needGoodsSnKeys, needBarCodeKeys } = getNeedGoodsSnInfo({ skuList: fresh, skuEnable: 1 })
  return {
    numbers: needGoodsSnKeys,
    barCodes: needBarCodeKeys,
    needsSpuBarCode: !goodsRelationType && !spuBarCode,
  }
}

/** What was entered meanwhile stays, and so does all that the company's goods have. */
export function withCodes(item: ImportItem, { numbers, barCodes, spuBarCode }: Codes): ImportItem {
  const skuList = item.skuList.map((sku) => {
    if (!sku.isNew) return sku
    const goodsSn = sku.goodsSn || (numbers?.get(sku.propertyKey ?? '') ?? '')
    if (sku.barCode) return { ...sku, goodsSn }
    const barCode = barCodes?.get(skuKeyOf(sku)) ?? ''
    return { ...sku, goodsSn, barCode, givenBarCode: barCode }
  })
  const coded = withSkus(item, skuList)
  if (item.goodsRelationType) return coded
  const goodsSn = item.skuEnable ? item.goodsSn : (skuList[0]?.goodsSn ?? '')
  return { ...coded, goodsSn, spuBarCode: item.spuBarCode || (spuBarCode ?? '') }
}

/** The paper's own numbers, where each stands for one spec combination and nobody bears it yet. */
export function withPaperNumbers(item: ImportItem, taken: ReadonlySet<string>): ImportItem {
  const numbers = new Map<string, string>()
  const own = item.skuList.map((sku) => sku.goodsSn)
  for (const [goodsSn, rows] of groupBy(item.goodsList, ({ originItem }) => originItem.goodsSn)) {
    const [key = '', ...others] = uniqueArray(rows.map(({ propertyKey = '' }) => propertyKey))
    // With two numbers for one combination, the paper does not say which is its own.
    if (goodsSn && others.length === 0 && !taken.has(goodsSn) && !own.includes(goodsSn))
      numbers.set(key, numbers.has(key) ? '' : goodsSn)
  }
  return withCodes(item, { numbers })
}
