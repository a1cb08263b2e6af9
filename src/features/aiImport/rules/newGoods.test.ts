/*
 * Follows new goods from the rows of the paper to their SKUs. Rows are grouped into one goods item
 * and prepared, and each change of specs, units or codes returns a new item whose rows are matched
 * to its SKUs again. Many cases therefore look at related, which is 'add' for a row that names a
 * new SKU and false for one that waits for the user.
 */
import { expect, it } from 'vitest'
import type { ImportItem, RecognisedRow, UnitEntry } from '../types'
import { BY_NAME, LISTS, read } from './fixtures'
import { getGoodsListByRule } from './grouping'
import {
  codeNeedsOf,
  prepared,
  withCodes,
  withoutMultiUnit,
  withPaperNumbers,
  withSpecs,
  withUnits,
} from './newGoods'

/**
 * Only the first group is kept, so rows that fall into another one would be missing from the
 * result.
 */
function itemOf(...rows: Partial<RecognisedRow>[]): ImportItem {
  const all = rows.map((row) => read({ goodsName: '裙', price: 9, quantity: 1, ...row }))
  const [item] = getGoodsListByRule(all, { ...BY_NAME, readsSpecs: true })
  if (!item) throw new Error('No rows')
  return prepared(item)
}

const statesOf = ({ goodsList }: ImportItem) => goodsList.map(({ related }) => related)
const [件, 箱]: UnitEntry[] = [
  { unitId: 1, unitName: '件', main: 1, rate: 1, isNew: true },
  { unitId: 2, unitName: '箱', main: 0, rate: 10, isNew: true },
]
if (!件 || !箱) throw new Error('No units')

// A main unit is made only when the rows share one known unitId, which neither 扎 nor 件 beside 箱
// provides.
it.each<[string, Partial<RecognisedRow>[], (string | boolean)[]]>([
  [
    'that name specs and unit',
    [{ propertyName: '红/M' }, { propertyName: '蓝/M' }],
    ['add', 'add'],
  ],
  ['without specs', [{}], ['add']],
  [
    'but not one whose value nobody knows',
    [{ propertyName: '红/M' }, { propertyName: '紫/M' }],
    ['add', false],
  ],
  ['but not in a unit that the company lacks', [{ unitName: '扎' }], [false]],
  ['but not in two units', [{ unitName: '件' }, { unitName: '箱' }], [false, false]],
])('makes rows ready %s', (_what, rows, expected) => {
  expect(statesOf(itemOf(...rows))).toEqual(expected)
})

it('records the prices and barcodes of the paper, each with its SKU', () => {
  const item = itemOf(
    { propertyName: '红/M', price: 9, barCode: '69' },
    { propertyName: '蓝/L', price: 11 },
  )
  // Prices 9 and 11 differ within one unit, so they must belong to the SKUs. Two colours by two
  // sizes make four SKUs, and the two that no row names keep empty figures.
  expect(item.skuPriceEnable).toBe(true)
  expect(item.skuList.map(({ factoryPrice, barCode }) => [factoryPrice, barCode])).toEqual([
    ...[
      [9, '69'],
      ['', ''],
      ['', ''],
      [11, ''],
    ],
  ])
})

it('reads the rows by the specs that the user gives the goods item', () => {
  const unread = itemOf({ propertyName: '混装/M' }, { propertyName: '紫/混装' })
  expect(statesOf(unread)).toEqual([false, false])
  const item = withSpecs(unread, LISTS.specs, LISTS.specValues)
  expect(statesOf(item)).toEqual(['add', false])
  // Values already read are found by the id of their spec, not by their place in the text, so
  // turning the specs round gives M/混装.
  const turned = withSpecs(item, [...LISTS.specs].reverse(), LISTS.specValues)
  expect(turned.goodsList[0]).toMatchObject({
    propertyName: 'M/混装',
    related: 'add',
    checked: true,
  })
  // Without specs no value can be missing, so even the row with the unknown 紫 becomes ready.
  expect(statesOf(withSpecs(item, [], LISTS.specValues))).toEqual(['add', 'add'])
})

it('has rows wait whose unit is taken from the goods item, and takes them back with it', () => {
  const both = {
    unitInfoList: [件, 箱],
    goodsUnitRelatedList: [{ unitFrom: 2, unitTo: 1, rate: 10 }],
  }
  const item = withUnits(itemOf({}, { unitName: '箱', price: 90 }), both)
  expect(statesOf(item)).toEqual(['add', 'add'])
  // The 箱 row keeps unitId 2 though no SKU has it now, and by that id the second withUnits finds
  // its unit again.
  const single = withoutMultiUnit(item)
  expect(single).toMatchObject({ goodsUnitRelatedList: [], unitInfoList: [{ unitId: 1 }] })
  expect(single.goodsList).toMatchObject([{ checked: true }, { checked: false, related: false }])
  expect(statesOf(withUnits(single, both))).toEqual(['add', 'add'])
})

// 扎 has no id and is the only such name, so it falls to the main unit. With a second unknown name,
// both rows would wait.
it('means the main unit by the one unit that the company lacks', () => {
  const item = withUnits(itemOf({ unitName: '扎' }), {
    unitInfoList: [件],
    goodsUnitRelatedList: [],
  })
  expect(item.goodsList).toMatchObject([{ unitId: 1, related: 'add' }])
})

it('lacks a number for each combination and a barcode for each SKU, and puts each in its place', () => {
  const units = { unitInfoList: [件, 箱], goodsUnitRelatedList: [] }
  const item = withUnits(itemOf({ propertyName: '红/M' }, { propertyName: '蓝/M' }), units)
  // Two combinations in two units make four SKUs. A number belongs to the combination, so N0
  // serves both units of 红/M, while each SKU needs its own barcode.
  const needs = codeNeedsOf(item)
  expect([needs.numbers.length, needs.barCodes.length, needs.needsSpuBarCode]).toEqual([2, 4, true])
  const numbers = new Map(needs.numbers.map((key, place) => [key, `N${place}`]))
  const barCodes = new Map(needs.barCodes.map((key, place) => [key, `B${place}`]))
  const coded = withCodes(item, { numbers, barCodes, spuBarCode: 'S' })
  expect(coded.skuList.map(({ goodsSn, barCode }) => goodsSn + barCode)).toEqual([
    ...['N0B0', 'N0B1', 'N1B2', 'N1B3'],
  ])
  expect(coded.goodsList).toMatchObject([{ goodsSn: 'N0', barCode: 'B0' }, { goodsSn: 'N1' }])
  expect(codeNeedsOf(coded)).toEqual({ numbers: [], barCodes: [], needsSpuBarCode: false })
})

it('takes a number of the paper only where it stands for one SKU, and nobody bears it', () => {
  const numbersOf = (...goodsSns: string[]) =>
    withPaperNumbers(
      itemOf(
        ...['红/M', '蓝/M'].map((propertyName, place) => ({
          propertyName,
          goodsSn: goodsSns[place],
        })),
      ),
      new Set(['used']),
    ).skuList.map(({ goodsSn }) => goodsSn)
  expect(numbersOf('A', 'B')).toEqual(['A', 'B'])
  // A stands for two spec combinations here, so neither SKU takes it.
  expect(numbersOf('A', 'A')).toEqual(['', ''])
  expect(numbersOf('used', 'B')).toEqual(['', 'B'])
})
