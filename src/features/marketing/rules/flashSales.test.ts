/*
 * Covers a flash sale from choosing its goods to saving, reading back and copying it. Lines are
 * built from units or SKUs, a draft holds them, toRecord and toDraft convert between draft and
 * stored sale, and copyOf and renewedLines prepare a new one. Times are offsets from a fixed NOW
 * that is handed to the functions, so no case depends on the clock.
 */
import { describe, expect, test } from 'vitest'
import type { FlashSaleGoods, FlashSku, FlashSpuDetail } from '../flashSales/types'
import {
  chosenSkus,
  copiedTimes,
  copyOf,
  type FlashDraft,
  type FlashLine,
  linesByUnit,
  namedSpecs,
  renewedLines,
  shownState,
  takenFigure,
  toDraft,
  toRecord,
  unitLines,
  validateFlashSaleInfo,
} from './flashSales'

const NOW = 1_000_000_000
const DAY = 86_400_000

// The numbers are the sale's state, the list's filter and the expected state. Times count just for
// a waiting sale, and a filter of 3 wins even over a sale that has not begun.
test.each([
  ['waiting that has begun', { state: 2, begin: -1, end: 1 }, 0, 3],
  ['waiting that is over', { state: 2, begin: -2, end: -1 }, 0, 4],
  ['truly waiting', { state: 2, begin: 1, end: 2 }, 2, 2],
  ['anything on the tab of running ones', { state: 2, begin: 1, end: 2 }, 3, 3],
  ['stopped', { state: 5, begin: -1, end: 1 }, 0, 5],
])('%s is shown by its times', (_, { state, begin, end }, filter, shown) => {
  const sale = { state, beginTime: NOW + begin, endTime: NOW + end }
  expect(shownState(sale, NOW, filter)).toBe(shown)
})

// A sale that is over gets a new one-day span, whatever its former length. A running one has its
// start raised to now and keeps its end.
test.each([
  ['over', [-2, -1], [DAY, 2 * DAY]],
  ['running', [-2, 5], [0, 5]],
  ['waiting', [3, 5], [3, 5]],
])('a copy of one that is %s gets its times', (_, [begin = 0, end = 0], [from = 0, to = 0]) => {
  const times = copiedTimes({ beginTime: NOW + begin, endTime: NOW + end }, NOW)
  expect(times).toEqual({ beginTime: NOW + from, endTime: NOW + to })
})

test('SKUs follow the order of the chosen values and units', () => {
  const sku = (vid: number, unitId: number, isOnSale = 1) =>
    ({
      goodsSn: `${vid}-${unitId}`,
      unitId,
      isOnSale,
      // Ids within a text keep the form in which they came.
      skuProperty: JSON.stringify([{ pid: '1', vid: String(vid) }]),
    }) as FlashSku
  const detail: FlashSpuDetail = {
    spuPropertyList: [{ id: 1, name: '颜色', propertyValueList: [] }],
    goodsUnits: [],
    flashSaleGoods: [sku(7, 1), sku(7, 2), sku(8, 1), sku(8, 2, 0), sku(9, 1)],
  }
  // Values lead and units follow within each: 8 before 7, unit 2 before unit 1. 8-2 is missing as
  // it is off sale, 9-1 as its value was not chosen. Without units nothing matches.
  const chosen = chosenSkus(detail, () => [8, 7], [2, 1])
  expect(chosen.map(({ goodsSn }) => goodsSn)).toEqual(['8-1', '7-2', '7-1'])
  expect(chosenSkus(detail, () => [8, 7], [])).toEqual([])
})

test('specs and values that come as ids alone are named by the SKUs', () => {
  const skuProperty = JSON.stringify([{ pid: 1, pname: '颜色', vid: 7, vname: '蓝色' }])
  const specs = [{ id: 1, propertyValueList: [{ id: 7 }, { id: 8, name: '白色' }] }]
  // Value 7 takes its name from the SKU. Value 8 has its own name and keeps it, though no SKU
  // mentions it.
  expect(namedSpecs(specs, [{ skuProperty }])).toEqual([
    {
      id: 1,
      name: '颜色',
      propertyValueList: [
        { id: 7, name: '蓝色' },
        { id: 8, name: '白色' },
      ],
    },
  ])
})

test('what can be sold is counted in whole units', () => {
  const unit = (rate: number) => ({
    goodsSn: 'A',
    unitId: rate,
    unitName: '',
    price: 2,
    tradePrice: 2,
    rate,
  })
  // 25 pieces fill two boxes of 12, and the remaining one is not counted.
  const goods = { commodityName: '水', salesVolume: 25, unitInfoList: [unit(1), unit(12)] }
  expect(unitLines(goods as never).map(({ available }) => available)).toEqual([25, 2])
})

test('a figure for a unit is rounded, one for a SKU is not', () => {
  expect(takenFigure('flashPrice', 12.345678, false)).toBe(12.3457)
  expect(takenFigure('quantity', 2.5, false)).toBe(3)
  expect(takenFigure('quantity', 2.5, true)).toBe(2.5)
})

describe('a flash sale', () => {
  const line: FlashLine = {
    goodsSn: 'A',
    name: '水',
    unitId: 1,
    unitName: '瓶',
    price: 2,
    flashPrice: 0,
    quantity: 0,
  }
  // This draft must pass validation unchanged, since each refused case below alters it just enough
  // to meet its own message.
  const draft: FlashDraft = {
    name: '秒杀',
    beginTime: NOW,
    endTime: NOW + DAY,
    goodsSn: 'A',
    commodityName: '水',
    restrictionQuantity: 0,
    isMultiSpec: false,
    lines: [line],
    autoOffline: 0,
    deliveryFeeTempletId: 0,
  }

  test('keeps a price of 0 for a unit, but not for a SKU', () => {
    const rowOf = (isMultiSpec: boolean) => toRecord({ ...draft, isMultiSpec }).flashSaleGoodsList
    expect(rowOf(false)).toMatchObject([{ flashPrice: 0, quantity: 0 }])
    // For a SKU, 0 is replaced by the line's price of 2 and a quantity of 1.
    expect(rowOf(true)).toMatchObject([{ flashPrice: 2, quantity: 1 }])
  })

  test('goes back with all that came, while a copy knows nothing of its past', () => {
    const [row] = toRecord(draft).flashSaleGoodsList
    // giftId stands for a field that the editor does not handle. It must survive the trip through
    // the draft, and a copy keeps it too.
    const stored = { ...toRecord(draft), id: 7, state: 5, optimisticLockVersion: 3, giftId: 9 }
    const saved = {
      ...stored,
      flashSaleGoodsList: [{ ...row, flashSaleId: 7 }] as FlashSaleGoods[],
    }
    const read = toDraft({ ...saved, flashSaleGoodsVO: {} }, () => '瓶')
    expect(toRecord(read)).toEqual(saved)
    const { id, state, optimisticLockVersion, ...kept } = saved
    const copy = { ...kept, flashSaleGoodsList: [{ ...row, flashSaleId: null }] }
    // The times stay equal because the draft begins exactly at NOW, which copiedTimes leaves
    // alone. An earlier start would be moved.
    expect(toRecord(copyOf(read, NOW))).toEqual(copy)
  })

  test('is copied with the prices of today, offered as before', () => {
    const unit = { goodsSn: 'A', unitId: 1, unitName: '瓶', price: 3, tradePrice: 3, rate: 1 }
    const goods = { commodityName: '水', unitInfoList: [unit, { ...unit, unitId: 2 }] }
    // The former price of 0 is kept, since defaults replace undefined alone. Unit 2 was not in the
    // sale before, so it is offered at today's price.
    expect(renewedLines(goods as never, [line])).toMatchObject([
      { price: 3, flashPrice: 0, quantity: 0 },
      { price: 3, flashPrice: 3, quantity: 1 },
    ])
    // The cloud may give the units in their order alone.
    const nameless = { goodsSn: 'A', unitName: '', tradePrice: 3 }
    const box = { ...line, unitId: 2, unitName: '箱', flashPrice: 40 }
    // Without ids the units are matched by position. The third has no former line and is dropped,
    // so two lines remain.
    const unitInfoList = [nameless, nameless, nameless]
    const lines = renewedLines({ unitInfoList } as never, [line, box])
    expect(lines).toMatchObject([
      { unitId: 1, unitName: '瓶', price: 3, flashPrice: 0 },
      { unitId: 2, unitName: '箱', price: 3, flashPrice: 40 },
    ])
  })

  // The checks run in a fixed order and the first failure is reported. The last case has its times
  // in order, so it gets past that check and fails just for having ended.
  test.each([
    [{}, undefined],
    [{ name: ' ' }, '请填写活动名称'],
    [{ endTime: NOW }, '开始时间不能大于等于结束时间'],
    [{ restrictionQuantity: undefined }, '限购数量应大于或者等于0'],
    [{ lines: [] }, '请选择参与秒杀的商品'],
    [{ beginTime: 1, endTime: 2 }, '结束时间不能小于等于当前时间'],
  ])('with %o is refused: %s', (change, problem) => {
    expect(validateFlashSaleInfo({ ...draft, ...change }, NOW)).toBe(problem)
  })

  test('shows its main unit first and goods without a unit last', () => {
    // The main unit leads although its id 5 is above 3, and null sorts as infinity.
    const units = [{ unitId: null }, { unitId: 9 }, { unitId: 3 }, { unitId: 5, main: 1 }]
    const groups = linesByUnit(units.map((unit) => ({ ...line, ...unit })))
    expect(groups.map(([first]) => first?.unitId)).toEqual([5, 3, 9, null])
  })
})
