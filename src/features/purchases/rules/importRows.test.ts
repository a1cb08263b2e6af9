/*
 * Pins down the rules for importing a supplier's order: sorting rows into groups, finding free
 * goods numbers, totals, and the texts shown for barcodes and prices. Small builders supply goods
 * with a bottle or a box. The rows are changed in place between the expectations, so the steps
 * within a test depend on their order.
 */
import { expect, it } from 'vitest'
import type { ImportGroup, UpstreamGoods, UpstreamSku } from '../importTypes'
import {
  asCompanyGoods,
  barCodeRepeatedText,
  goodsItemTotalQuantity,
  goodsSnLines,
  goodsToImport,
  importTotals,
  renumber,
  sortImportGoods,
  updatePriceText,
} from './importRows'

const bottle: UpstreamSku = {
  goodsSn: 'A',
  unitId: 1,
  barCode: 'M',
  main: 1,
  unitName: '瓶',
  mainUnitName: '瓶',
  rate: 1,
  skuQuantity: 2,
  skuFactoryPrice: 1,
  skuSalePrice: 2,
}
/**
 * Half a box at 12 bottles, so that the totals also cover fractions.
 */
const box = {
  ...bottle,
  unitId: 2,
  barCode: 'X',
  main: 0,
  unitName: '箱',
  rate: 12,
  skuQuantity: 0.5,
}
/**
 * Has no barcode and no purchase price, which leads to the "/" and the 0 expected for a linked
 * row.
 */
const own = { goodsSn: 'OWN', name: '自有', barCode: '', tradePrice: 9 }

function goods(
  goodsSn: string,
  group: ImportGroup = 'addGoods',
  matched?: string,
  goodsSkus = [bottle],
): UpstreamGoods {
  return {
    group,
    goodsSn,
    goodsName: goodsSn,
    goodsSkus,
    totalSkuQuantity: 0.333,
    totalSkuTrueAmount: 10.1,
    companyGoods: matched ? { ...own, goodsSn: matched } : undefined,
  }
}

/**
 * One goods of each group, given in reverse so that the sorting shows.
 */
const fiveGroups = () =>
  sortImportGoods(
    [
      goods('E', 'disabledUnRelatedGoods', 'E'),
      goods('D', 'disabledRelatedGoods', 'T'),
      goods('C', 'relatedGoods', 'T'),
      goods('T', 'repeatedGoods', 'T'),
      goods('A'),
    ],
    true,
  )

it('renumbers until a number is free, and spares the number of a related goods', async () => {
  const rows = fiveGroups()
  const taken = ['T', 'T_1', 'E']
  // T goes to T_1, which is taken too, and on to T_1_1. E is free at E_1, and A is never touched.
  // Each round asks only about the numbers just changed.
  await renumber(rows, ['A', 'T', 'E'], async (asked) => asked.filter((sn) => taken.includes(sn)))
  expect(rows.map((row) => `${row.group} ${row.importType} ${row.relationGoodsSn}`)).toEqual([
    'addGoods 1 A',
    'repeatedGoods 1 T_1_1',
    'relatedGoods 3 T',
    'disabledRelatedGoods 4 T_1_1',
    'disabledUnRelatedGoods 1 E_1',
  ])
  // The fourth row goes out as T although its own number became T_1_1, because the number of the
  // linked goods comes first.
  expect(goodsToImport(rows, true).map((one) => one.relationGoodsSn)).toEqual([
    'A',
    'T_1_1',
    'T',
    'T',
    'E_1',
  ])
})

it('ends the renumbering although every number is said to be taken', async () => {
  const rows = sortImportGoods([goods('A')], true)
  await renumber(rows, ['A'], async (asked) => asked)
  // The renumbering gives up after a fixed number of rounds, so only the form of the number is
  // checked.
  expect(rows[0]!.relationGoodsSn).toMatch(/^A(_1)+$/)
})

it('counts only the rows that are imported', () => {
  const rows = fiveGroups()
  // Type 2 leaves the repeated row out. Four rows remain: 4 × 0.333 = 1.332 and 4 × 10.1 = 40.4,
  // then 40.4 + 6 - 0.4 = 46.
  rows[1]!.importType = 2
  expect(importTotals(rows, { otherCost: 6, discountPrice: 0.4 }, 2)).toEqual({
    countText: '尝试收藏4个商品,1个商品新增,2个商品异常',
    quantity: 1.332,
    goodsAmount: 40.4,
    orderAmount: 46,
  })
  // With nothing counted, the parts about new and exceptional goods disappear from the text.
  for (const row of rows) row.importType = 2
  expect(importTotals(rows, {}, 2)).toMatchObject({ countText: '尝试收藏0个商品', orderAmount: 0 })
})

it('describes a goods item with several units', () => {
  const skuBarCodeRepeatSku = { barCode: 'M', goodsSn: 'OWN', goodsName: '<b>茶</b>' }
  const skus = [
    { ...box, skuBarCodeRepeatSku },
    { ...bottle, skuBarCodeRepeatSku },
  ]
  const row = sortImportGoods([goods('A', 'addGoods', undefined, skus)], false)[0]!
  // The main unit's barcode comes first although the box stands first in the row.
  expect(goodsSnLines(row, false)).toEqual(['M', 'X'])
  // 0.5 × 12 bottles and 2 × 1 bottle make 8.
  expect(goodsItemTotalQuantity(row)).toBe('商品总数:8瓶 (1箱=12瓶)')
  expect(barCodeRepeatedText(row)).toContain('该商品条码(X,M)和现有商品条码(<b>茶</b>:X、M;)冲突')
  // An edited price equal to the original does not count as a change.
  row.goodsSkus[0]!.updateSkuSalePrice = 2
  expect(updatePriceText(row, true)).toBe('')
  row.goodsSkus[0]!.updateSkuSalePrice = 3
  expect(updatePriceText(row, true)).toBe('已设置多单位价格')
})

it("gives a linked row the supplier's barcodes and the company's prices", () => {
  const row = sortImportGoods([goods('A')], false)[0]!
  Object.assign(row.goodsSkus[0]!, { barCode: 'typed', updateSkuSalePrice: 5 })
  expect(updatePriceText(row, true)).toBe('1/5')
  expect(updatePriceText(row, false)).toBe('5')
  // Linking brings back the supplier's barcode in place of the typed one and drops the edited
  // price. The sale price is 9 × 1.
  expect(asCompanyGoods(row, own, false)).toMatchObject({
    relationGoodsSn: '/',
    goodsSkus: [
      { barCode: 'M', skuFactoryPrice: 0, skuSalePrice: 9, updateSkuSalePrice: undefined },
    ],
  })
})
