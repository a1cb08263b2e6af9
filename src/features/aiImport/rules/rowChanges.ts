import { isSet } from '@/domain/goods/rules/unitPrices'
import { GOODS_MAX_NUMBER } from '@/domain/lines/rules/policy'
import { getFullValidNum, getValidNum } from '@/foundation/core/numbers/decimal'
import { toNumber } from '@/foundation/core/numbers/exact'
import type { ImportItem, ImportRow, ImportSku } from '../types'
import type { Places } from './amounts'
import { changeSkus, isInUnit } from './skuFields'
import { isSameSku, skuKeyOf } from './skus'

// What the user types for a row of a goods item, or for all of them at once.

const { NINTH, AMOUNT } = GOODS_MAX_NUMBER

export const withRow = (item: ImportItem, row: ImportRow, changes: Partial<ImportRow>) => ({
  ...item,
  goodsList: item.goodsList.map((one) => (one === row ? { ...row, ...changes } : one)),
})

/**
 * What is paid for a new SKU is what its record will say. Where that differs within a unit of new
 * goods, the SKUs have prices of their own.
 */
export function withPrice(
  item: ImportItem,
  rows: readonly ImportRow[],
  price: number | '',
): ImportItem {
  const newSkus = rows.filter(({ isNew, related }) => isNew && related)
  const goodsList = item.goodsList.map((row) => {
    if (!rows.includes(row)) return row
    return { ...row, price, ...(newSkus.includes(row) && { factoryPrice: price }) }
  })
  const keys = new Set(newSkus.map(skuKeyOf))
  const others = item.goodsList.filter((row) => row.related && !keys.has(skuKeyOf(row)))
  const hasOnePrice = !item.goodsRelationType && !item.skuPriceEnable
  /** Where new goods have one price and keep one, the SKUs that no row names follow it. */
  const follows = (sku: ImportSku) =>
    hasOnePrice &&
    newSkus.some(({ unitId }) => isInUnit(sku, unitId)) &&
    !others.some(({ unitId }) => isInUnit(sku, unitId))
  const isPaid = (sku: ImportSku) => sku.isNew && (keys.has(skuKeyOf(sku)) || follows(sku))
  const skuList = changeSkus(item.skuList, isPaid, { factoryPrice: price })
  const differs = skuList.some(
    (sku) =>
      isSet(sku.factoryPrice) &&
      toNumber(sku.factoryPrice) !== toNumber(price) &&
      newSkus.some(({ unitId }) => isInUnit(sku, unitId)),
  )
  const skuPriceEnable = item.skuPriceEnable || (!item.goodsRelationType && differs)
  return { ...item, goodsList, skuList, skuPriceEnable }
}

/** Why the row cannot have the quantity: one SKU is bought once and given back once. */
export function findQuantityFault(
  { goodsList }: Pick<ImportItem, 'goodsList'>,
  row: ImportRow,
  quantity: number,
): string | undefined {
  if (quantity === 0) return '数量不可为0'
  // A row that is not chosen makes no record, and one that waits for its specs is no SKU yet.
  const isTwin = (other: ImportRow) =>
    other !== row &&
    other.checked &&
    isSameSku(other, row) &&
    Number(other.quantity) < 0 === quantity < 0
  return row.checked && goodsList.some(isTwin) ? '相同商品暂不支持同时存在2条采购记录' : undefined
}

/** A typed figure for every row. Where a row cannot have the quantity, it keeps its own. */
export function withBatchQuantity(item: ImportItem, typed: string, places: Places) {
  const held = Math.max(-NINTH, Math.min(NINTH, Number(typed)))
  const quantity = getFullValidNum(held, 0, places.quantity)
  let fault: string | undefined
  let changed = item
  for (const row of item.goodsList) {
    const reason = findQuantityFault(changed, row, quantity)
    fault ??= reason
    if (!reason) changed = withRow(changed, row, { quantity })
  }
  return { item: changed, fault }
}

export function withBatchPrice(item: ImportItem, typed: string, places: Places): ImportItem {
  const price = getValidNum(Math.min(AMOUNT, Math.abs(Number(typed))), 0, places.price)
  return withPrice(item, item.goodsList, price)
}
