/*
 * Checks the way of a commodity through its draft: toDraft spreads the stored prices over SKUs and
 * units, the draft is edited in place, and toSave sends back only prices that are filled in and
 * units that tell their state. The quantity checks return a tuple of the value to keep and, where
 * the input was refused, a message.
 */
import { expect, it } from 'vitest'
import {
  goodSingleEditBatch,
  type SkuEntry,
  specValueName,
  toDraft,
  toSave,
  validateMinimum,
  validateRestrictionQuantity,
} from './commodityDraft'

// A refused minimum falls back to 0, and an empty one counts as 0. At two places 1.239 becomes
// 1.23, where rounding would give 1.24.
it.each([
  [-1, null, [0, '起订量须大于等于0']],
  [5, 3, [0, '起订量须小于等于限购量']],
  [1.239, null, [1.23]],
  [null, 3, [0]],
])('a minimum of %s with a limit of %s', (minimum, limit, checked) => {
  expect(validateMinimum(minimum, limit, 2)).toEqual(checked)
})

// A refused limit becomes null, the same as an empty one. A minimum of 0 is falsy and skips the
// comparison, so a limit of 1 passes beside it.
it.each([
  [0.5, 0, [null, '限购量须大于等于1']],
  [2, 5, [null, '限购量须大于等于起订量']],
  [null, 5, [null]],
  [1, 0, [1]],
  [7.899, 5, [7.89]],
])('a limit of %s with a minimum of %s', (limit, minimum, checked) => {
  expect(validateRestrictionQuantity(limit, minimum, 2)).toEqual(checked)
})

it('names a SKU by its spec values in the order of their ids', () => {
  // The ids come in descending order, 9 before 2, so the expected text needs the sorting.
  const values = [
    { vid: 9, vname: 'S' },
    { vid: 2, vname: '红色' },
  ]
  expect(specValueName(JSON.stringify(values))).toBe('红色/S')
  expect(specValueName()).toBe('')
})

it('a batch price reaches one unit of all SKUs, and 0 none', () => {
  const price = (goodsId: number, unitId: number) => ({
    goodsId,
    unitId,
    price: 5,
    marketPrice: null,
    barCode: null,
    salesVolume: 0,
  })
  const skus = [1, 2].map(
    (id) => ({ commodityId: id, prices: [price(id, 7), price(id, 8)] }) as Partial<SkuEntry>,
  ) as SkuEntry[]
  // The typed 0 returns before the loop. The 2.999 after it is cut to 2.99 and written to the rows
  // of unit 8 alone.
  goodSingleEditBatch(skus, 8, 0)
  goodSingleEditBatch(skus, 8, 2.999)
  expect(skus.map(({ prices }) => prices.map((row) => row.price))).toEqual([
    [5, 2.99],
    [5, 2.99],
  ])
})

it.each([undefined, []])('with %o told, prices can be typed, and only those are saved', (told) => {
  const unitList = [{ unitId: 7 }, { unitId: 8 }]
  const nothing = { goodVideoInfo: {}, commodityImgs: [], commoditySkuImgList: [] }
  const draft = toDraft({
    ...nothing,
    commodityVO: { id: 1 },
    unitList,
    commodityOnSalePriceList: told,
  })
  expect(toSave(draft).commodityOnSalePriceList).toEqual([])
  // Rows follow the order of unitList, so the second one belongs to unit 8. The row of unit 7
  // still has neither price nor marketPrice and is not sent.
  draft.skus[0]!.prices[1]!.price = 5
  expect(toSave(draft).commodityOnSalePriceList).toEqual([{ goodsId: 1, unitId: 8, price: 5 }])
})

it('every unit has a price field, with the prices that were told in theirs', () => {
  const nothing = { goodVideoInfo: {}, commodityImgs: [], commoditySkuImgList: [] }
  const commodities = [{ id: 1 }, { id: 2 }]
  const { skus } = toDraft({
    ...nothing,
    commodityVO: { id: 1 },
    goodsVo: { skuEnable: 1 },
    commoditySkuList: commodities,
    unitList: [{ unitId: 7 }, { unitId: 8, main: 1 }],
    commodityOnSalePriceList: [
      { goodsId: 1, unitId: 7, price: 5 },
      { goodsId: 2, price: 6 },
    ],
  })
  // The price of goods 2 names no unit and goes to unit 8, which is flagged as main, although unit
  // 7 comes first.
  expect(skus.map(({ prices }) => prices)).toEqual([
    [
      { goodsId: 1, unitId: 7, price: 5 },
      { goodsId: 1, unitId: 8 },
    ],
    [
      { goodsId: 2, unitId: 7 },
      { goodsId: 2, unitId: 8, price: 6 },
    ],
  ])
})

it('an only unit has the barcode of the record, where its price names none', () => {
  const nothing = { goodVideoInfo: {}, commodityImgs: [], commoditySkuImgList: [] }
  const commoditySkuList = [1, 2, 3].map((id) => ({ id, barCode: `record ${id}` }))
  const { skus } = toDraft({
    ...nothing,
    commodityVO: { id: 1 },
    goodsVo: { skuEnable: 1 },
    commoditySkuList,
    commodityOnSalePriceList: [
      { goodsId: 1, price: 5, barCode: 'own' },
      { goodsId: 2, price: 5, barCode: '' },
    ],
  })
  // An empty barcode counts as missing, so goods 2 takes that of its record. Goods 3 has no price
  // at all and still gets a row.
  expect(skus.map(({ prices }) => prices[0]?.barCode)).toEqual(['own', 'record 2', 'record 3'])
})

it('a save takes off sale no unit but one that was switched off', () => {
  const nothing = { goodVideoInfo: {}, commodityImgs: [], commoditySkuImgList: [] }
  const unitList = [{ unitId: 7 }, { unitId: 8, onSale: null }, { unitId: 9, onSale: 0 }] as const
  const draft = toDraft({ ...nothing, commodityVO: { id: 1 }, unitList: [...unitList] })
  // Missing and null are both left out by the loose null check; the explicit 0 of unit 9 is a
  // state and is sent.
  expect(toSave(draft).unitList).toEqual([{ unitId: 9, onSale: 0 }])
})
