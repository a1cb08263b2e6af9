/*
 * Turns goods and SKU records into display text and per-unit client prices. The summary works on
 * the groups built from a SKU, so a price missing there stays undefined and is left out of the
 * range.
 */
import { isSet } from './unitPrices'
import type { GoodsVO, SkuDetail } from '../types'
import type { SkuUnit } from '../types/units'
import type { Named } from './goodsQuery'
import { priceRangeText } from './priceRange'
import { parseSkuProperty, specText } from './skuName'

export const displayName = ({ originalName, skuProperty }: GoodsVO) =>
  `${originalName} ${specText(parseSkuProperty(skuProperty))}`.trim()

/** "件 / 箱(12件)" */
export function unitLine(units: SkuUnit[]): string {
  // Without a main unit its name is empty, and the filter below keeps it from leaving a stray
  // separator.
  const mainName = units.find((unit) => unit.main)?.unitName ?? ''
  const others = units.filter((unit) => !unit.main)
  const texts = others.map(({ unitName, rate }) => `${unitName}(${rate}${mainName})`)
  return [mainName, ...texts].filter(Boolean).join(' / ')
}

export interface UnitClientPrices {
  unitName: string
  /** One for each client category; without a price, it pays the sale price. */
  prices: (Named & { price?: number })[]
}

export function clientPricesByUnit(sku: SkuDetail, clientItems: Named[]): UnitClientPrices[] {
  return sku.goodsUnitList.map(({ unitId, unitName, main }) => ({
    unitName,
    prices: clientItems.map(({ id, name }) => {
      // A price without a unit id counts for the main unit only, so other units do not inherit it.
      const found = sku.goodsClientItemList.find(
        (price) => price.clientItemId === id && (price.unitId ? price.unitId === unitId : main),
      )
      return { id, name, price: isSet(found?.price) ? Number(found?.price) : undefined }
    }),
  }))
}

/** With several units the range of all prices; with one, the first category's that has a price. */
export function clientPriceSummary(groups: UnitClientPrices[]): string {
  // Flattening an empty list drops missing prices but keeps 0.
  const prices = groups.flatMap((group) => group.prices).flatMap(({ price }) => price ?? [])
  // Without prices the first is undefined and gives empty text; Math.min of nothing would be
  // Infinity.
  if (groups.length === 1 || prices.length === 0) return priceRangeText(prices[0])
  return priceRangeText(Math.min(...prices), Math.max(...prices))
}
