/*
 * Checks how recognised rows become goods items and how the units and SKUs of an item are built
 * from them. Most cases run rows through `getGoodsListByRule` with the company lists of the
 * fixtures and look at keys, specs or SKUs. The last ones call `setUnitInfoList` and `setSkuList`
 * directly on hand-made units, to follow what an edit keeps and what it replaces.
 */
import { expect, it } from 'vitest'
import type { ImportItem, UnitEntry } from '../types'
import { BY_NAME, read } from './fixtures'
import { getGoodsListByRule, isSought, NO_DATA_KEY } from './grouping'
import { getNeedGoodsSnInfo, setSkuList, setUnitInfoList } from './skus'
import { checkProperty } from './specs'

/**
 * With `readsSpecs` on, spec names are looked up in the company's lists.
 */
const ruled = { ...BY_NAME, readsSpecs: true }

it('makes one goods item of all rows with the same text, whole, in the order of the paper', () => {
  const rows = [{ goodsName: 'A_1' }, { goodsName: 'A' }, { goodsName: 'A_1' }, {}].map(read)
  const items = getGoodsListByRule(rows, BY_NAME)
  expect(items.map(({ key, goodsList }) => [key, goodsList.length])).toEqual([
    ['A_1', 2],
    ['A', 1],
    [NO_DATA_KEY, 1],
  ])
})

it('keeps goods apart by name that do not print what the paper is grouped by', () => {
  // The first two rows have no number, so their keys are the no-data key plus "A" and "B". The
  // third has the key "1" and stays apart from the other "A".
  const rows = [{ goodsName: 'A' }, { goodsName: 'B' }, { goodsName: 'A', goodsSn: '1' }].map(read)
  const items = getGoodsListByRule(rows, { ...BY_NAME, relationType: 'goodsSn' })
  expect(items.map(({ goodsName }) => goodsName)).toEqual(['A', 'B', 'A'])
  expect(items.filter(isSought).map(({ key }) => key)).toEqual(['1'])
})

it('has the one SKU of goods without specs ready, unless the company lacks the unit', () => {
  const unitsOf = (unitName: string) =>
    getGoodsListByRule([read({ goodsName: 'A', unitName, price: 3 })], BY_NAME)[0]?.skuList
  expect(unitsOf('件')).toMatchObject([{ unitId: 1, main: 1, factoryPrice: 3, isNew: true }])
  // An unknown unit leaves the item without a main unit, and so without a SKU.
  expect(unitsOf('扎')).toEqual([])
})

it('reads spec names, and a name that two specs have by its place', () => {
  // "混装" is both a colour and a size: in front it is read as colour 13, behind as size 23. "紫" is
  // unknown, so its row keeps the size alone and fails the check.
  const rows = ['红/M', '混装/L', '蓝/混装', '紫/M'].map((propertyName) =>
    read({ goodsName: 'A', propertyName }),
  )
  const [item] = getGoodsListByRule(rows, ruled)
  expect(item?.skuPropertyGroup.map(({ name }) => name)).toEqual(['颜色', '尺码'])
  expect(item?.goodsList.map(({ propertyKey }) => propertyKey)).toEqual([
    '10-11-20-21',
    '10-13-20-22',
    '10-12-20-23',
    '20-21',
  ])
  const fits = item?.goodsList.map((row) =>
    checkProperty(item.skuPropertyGroup, row.skuProperty, row.propertyName),
  )
  expect(fits).toEqual([true, true, true, false])
  // Three colours times three sizes; the unknown one adds none.
  expect(item?.propertyKeyArr).toHaveLength(9)
})

it('makes no goods with the same spec twice of a line that names two colours', () => {
  const [item] = getGoodsListByRule([read({ goodsName: 'A', propertyName: '红/蓝' })], ruled)
  expect(item).toMatchObject({ skuPropertyGroup: [], skuList: [] })
})

const unit = (unitId: number, more?: Partial<UnitEntry>): UnitEntry => ({
  unitId,
  unitName: `单位${unitId}`,
  main: 0,
  rate: 12,
  isNew: true,
  ...more,
})
const main = unit(1, { main: 1, rate: 1 })

// After the title come the changes to the added unit, the id of the unit it replaces, the unit ids
// that rows use, and the expected ids. Each case starts from units 1 (main) and 2.
it.each<[string, Partial<UnitEntry>, number | undefined, number[], number[]]>([
  [
    'a second main unit takes the place of the first',
    { unitId: 3, main: 1 },
    undefined,
    [],
    [3, 2],
  ],
  ['a unit that nothing uses gives its place', { unitId: 3 }, 2, [1], [1, 3]],
  ['a unit in use stays', { unitId: 3 }, 2, [2], [1, 2, 3]],
  ['the main unit stays', { unitId: 3 }, 1, [2], [1, 2, 3]],
  ['any other is added', { unitId: 3 }, undefined, [], [1, 2, 3]],
])('%s', (_what, added, old, used, expected) => {
  const rows = used.map((unitId) => ({ unitId }))
  const units = setUnitInfoList([main, unit(2)], added, old ? { unitId: old } : undefined, rows)
  expect(units.map(({ unitId }) => unitId)).toEqual(expected)
})

it('lists every combination in every unit, and keeps what was entered', () => {
  const combination = (key: string) => ({ key, skuProperty: `[${key}]`, skuPropertyName: key })
  const source = {
    propertyKeyArr: [combination('1-1'), combination('1-2')],
    skuList: [],
    unitInfoList: [main, unit(2)],
    relationGoodsList: [],
    skuPriceEnable: false,
    skuEnable: 1 as const,
  }
  const first = setSkuList(source)
  expect(first.map(({ propertyKey, unitId }) => `${propertyKey} ${unitId}`)).toEqual([
    ...['1-1 1', '1-1 2', '1-2 1', '1-2 2'],
  ])
  // Only combination 1-1 in unit 1 is filled in. With `skuPriceEnable` off its price of 9 also
  // shows for 1-2 in unit 1, but not in unit 2. The number is not shared, so 1-2 still needs one.
  const entered = first.map((sku, place) =>
    place === 0 ? { ...sku, goodsSn: 'X1', tradePrice: 9 } : sku,
  )
  const again = setSkuList({ ...source, skuList: entered })
  expect(again.map(({ tradePrice }) => tradePrice)).toEqual([9, '', 9, ''])
  const item: Pick<ImportItem, 'skuList' | 'skuEnable'> = { skuList: again, skuEnable: 1 }
  expect(getNeedGoodsSnInfo(item).needGoodsSnKeys).toEqual(['1-2'])
  expect(setSkuList({ ...source, propertyKeyArr: [], unitInfoList: [] })).toEqual([])
})
