/*
 * Checks how SKUs become units with one discount each, how discounts and prices convert into each
 * other, and how a picked day or time is merged into a moment. Goods are built by toDiscountGoods
 * and then read by the other functions.
 */
import { expect, test } from 'vitest'
import {
  discountForPrice,
  discountPrice,
  goodsNamed,
  toDiscountGoods,
  unitDiscounts,
} from './discounts'
import { atTimeOfDay, onDay } from './moments'

const sku = (goodsSn: string, unitId: number, tradePrice: number) => ({
  goodsSn,
  unitId,
  tradePrice,
  idUnitId: `${goodsSn}_${unitId}`,
})

test('SKUs are gathered by unit, each with the discount that the activity holds for it', () => {
  const skuInfo = [sku('A', 1, 8), sku('A', 2, 45), sku('B', 1, 10), sku('B', 2, 45)]
  // Holding one SKU is enough for its whole unit: unit 2 gets 85, and 45 becomes 38.25. Unit 1 is
  // not held and falls back to 100.
  const held = new Map([['B_2', 85]])
  const goods = toDiscountGoods({ spuId: 7, skuInfo }, held)
  expect(goods.goodsSnBatchStr).toBe('A,B')
  // A refusal may name any of them.
  expect(goodsNamed([goods], ['B'])).toEqual([goods])
  expect(goodsNamed([goods], ['C'])).toEqual([])
  expect(goods.units.map((unit) => [unit.activityDiscount, discountPrice(unit, 2)])).toEqual([
    [100, [8, 10]],
    [85, [38.25]],
  ])
})

test('a discount that was not told is none: it shows no price, and is not saved as another', () => {
  const skuInfo = [sku('A', 1, 8), sku('A', 2, 45)]
  // A key present with undefined differs from a missing key, which would mean 100. JSON then
  // leaves the undefined discount out.
  const goods = toDiscountGoods({ spuId: 7, skuInfo }, new Map([['A_1', undefined]]))
  expect(goods.units.map((unit) => discountPrice(unit, 2))).toEqual([[], [45]])
  expect(JSON.parse(JSON.stringify(unitDiscounts([goods])))).toEqual([
    { spuId: 7, unitId: 1 },
    { spuId: 7, unitId: 2, activityDiscount: 100 },
  ])
})

// 100 of 299 is 33.444…%, cut to 33.44. That gives back 99.99 and not 100, so it is not exact.
test.each([
  [17, 20, { activityDiscount: 85, isExact: true }],
  [100, 299, { activityDiscount: 33.44, isExact: false }],
  [0, 20, { activityDiscount: 0, isExact: true }],
])('a price of %d typed on %d becomes a discount', (typed, price, expected) => {
  expect(discountForPrice(typed, price, 2)).toEqual(expected)
})

test('a picked day keeps the time, and a picked time the day', () => {
  const at = (text: string) => new Date(text).getTime()
  const time = at('2024-05-01T08:30:00')
  expect(onDay(time, at('2024-05-03T21:15:00'))).toBe(at('2024-05-03T08:30:00'))
  expect(atTimeOfDay(time, at('2024-05-03T21:15:00'))).toBe(at('2024-05-01T21:15:00'))
})
