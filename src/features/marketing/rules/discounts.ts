import { groupBy } from '@/foundation/core/collections/collections'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { calcDetailDiscount } from '@/foundation/core/numbers/decimal'
import { product, roundHalfUp } from '@/foundation/core/numbers/exact'
import type {
  DiscountGoods,
  DiscountSku,
  SentDiscountGoods,
  UnitDiscount,
  UnitGroup,
} from '../discounts/types'

/** The prices of a unit's SKUs: one figure when they agree, else the lowest and the highest. */
export type PriceRange = [price: number] | [lowest: number, highest: number]

export function currentPrice(group: UnitGroup): PriceRange {
  const { unitSkuMinTradePrice: lowest, unitSkuMaxTradePrice: highest } = group
  return lowest === highest ? [lowest] : [lowest, highest]
}

const discounted = (price: number, discount: number, places: number) =>
  roundHalfUp(product(price, discount, 0.01), places)

export const discountPrice = (group: UnitGroup, places: number) =>
  currentPrice(group).map((price) => discounted(price, group.activityDiscount, places))

/** A discount has two places, so not every price can be reached. */
export function discountForPrice(typed: number, price: number, places: number) {
  const activityDiscount = calcDetailDiscount(typed, price)
  return { activityDiscount, isExact: discounted(price, activityDiscount, places) === typed }
}

const NO_SKU: DiscountSku = {
  ...{ goodsSn: '', unitId: 0, unitName: '', main: 0, rate: 1, tradePrice: 0, idUnitId: '' },
}

/** A goods item with its SKUs gathered by unit. `discountOf` knows what an activity holds for a SKU. */
export function toDiscountGoods(
  sent: Sent<SentDiscountGoods>,
  discountOf: (idUnitId: string) => number | undefined = () => undefined,
): DiscountGoods {
  const skus = (sent.skuInfo ?? []).map((sku) => filled(NO_SKU, sku))
  const units = [...groupBy(skus, ({ unitId }) => unitId)].map(([unitId, ofUnit]): UnitGroup => {
    const prices = ofUnit.map(({ tradePrice }) => tradePrice)
    const held = ofUnit.map(({ idUnitId }) => discountOf(idUnitId))
    const { unitName, main, rate } = ofUnit[0] ?? NO_SKU
    return {
      ...{ unitId, unitName, main, rate },
      unitSkuMinTradePrice: Math.min(...prices),
      unitSkuMaxTradePrice: Math.max(...prices),
      activityDiscount: held.find((discount) => discount !== undefined) ?? 100,
    }
  })
  return {
    spuId: sent.spuId ?? 0,
    goodsSn: sent.goodsSn ?? '',
    name: sent.name ?? '',
    imagine: sent.imagine ?? '',
    goodsSnBatchStr: [...new Set(skus.map(({ goodsSn }) => goodsSn))].join(','),
    units,
  }
}

export const unitDiscounts = (goods: readonly DiscountGoods[]): UnitDiscount[] =>
  goods.flatMap(({ spuId, units }) =>
    units.map(({ unitId, activityDiscount }) => ({ spuId, unitId, activityDiscount })),
  )
