import { groupBy } from '@/foundation/core/collections/collections'
import type { Sent } from '@/foundation/core/http/sent'
import { calcDetailDiscount } from '@/foundation/core/numbers/decimal'
import { product, roundHalfUp } from '@/foundation/core/numbers/exact'
import type { DiscountGoods, SentDiscountGoods, UnitDiscount, UnitGroup } from '../discounts/types'

/** The prices of a unit's SKUs: one figure when they agree, else the lowest and the highest. */
export const currentPrice = ({ prices }: UnitGroup) =>
  prices.filter((_, position) => position === 0 || position === prices.length - 1)

const discounted = (price: number, discount: number, places: number) =>
  roundHalfUp(product(price, discount, 0.01), places)

export function discountPrice(group: UnitGroup, places: number) {
  const { activityDiscount } = group
  if (activityDiscount === undefined) return []
  return currentPrice(group).map((price) => discounted(price, activityDiscount, places))
}

/** A discount has two places, so not every price can be reached. */
export function discountForPrice(typed: number, price: number, places: number) {
  const activityDiscount = calcDetailDiscount(typed, price)
  return { activityDiscount, isExact: discounted(price, activityDiscount, places) === typed }
}

/**
 * A goods item with its SKUs gathered by unit. `held` has the discounts that an activity holds for
 * SKUs, by their `idUnitId`.
 */
export function toDiscountGoods(
  sent: Sent<SentDiscountGoods>,
  held: ReadonlyMap<string, number | undefined> = new Map(),
): DiscountGoods {
  const skus = sent.skuInfo ?? []
  const units = [...groupBy(skus, ({ unitId }) => unitId ?? undefined)].map(
    ([unitId, ofUnit]): UnitGroup => {
      const prices = new Set(ofUnit.flatMap(({ tradePrice }) => tradePrice ?? []))
      const heldKey = ofUnit.map(({ idUnitId }) => String(idUnitId)).find((key) => held.has(key))
      return {
        unitId,
        unitName: ofUnit[0]?.unitName ?? '',
        prices: [...prices].sort((a, b) => a - b),
        activityDiscount: heldKey === undefined ? 100 : held.get(heldKey),
      }
    },
  )
  return {
    spuId: sent.spuId ?? undefined,
    goodsSn: sent.goodsSn ?? '',
    name: sent.name ?? '',
    imagine: sent.imagine ?? '',
    goodsSnBatchStr: [...new Set(skus.flatMap(({ goodsSn }) => goodsSn ?? []))].join(','),
    units,
  }
}

/** Those of which a refusal names one SKU or another. */
export const goodsNamed = (goods: readonly DiscountGoods[], goodsSns: readonly unknown[]) => {
  const named = new Set(goodsSns.map(String))
  return goods.filter(({ goodsSn, goodsSnBatchStr }) =>
    [goodsSn, ...goodsSnBatchStr.split(',')].some((sn) => named.has(sn)),
  )
}

/** Those that would cost more than without the activity, in one unit or another. */
export const dearerGoods = (goods: readonly DiscountGoods[]) =>
  goods.filter(({ units }) => units.some(({ activityDiscount = 100 }) => activityDiscount > 100))

export const unitDiscounts = (goods: readonly DiscountGoods[]): UnitDiscount[] =>
  goods.flatMap(({ spuId, units }) =>
    units.map(({ unitId, activityDiscount }) => ({ spuId, unitId, activityDiscount })),
  )
