/*
 * Follows goods items from the rows of the paper through linking, numbering and storing to the
 * sums of the order. `itemOf` builds an item from partial rows, and the fixtures supply the
 * company's goods it is linked to. The same `linkGoods` runs with both roads: `CLASSIC` empties
 * the row's price where a stored one applies, `RULED` keeps that of the paper and also finds SKUs
 * by specs and barcodes.
 */
import { expect, it } from 'vitest'
import { CLASSIC, RULED } from '../roads'
import type { GoodsOption, ImportItem, RecognisedRow } from '../types'
import { itemSums, orderTotals, rowAmount } from './amounts'
import { BY_NAME, goods, option, read } from './fixtures'
import { getGoodsListByRule } from './grouping'
import { asStored, findGoodsOf, lacksOnlyNumber, linkGoods, withNewNumber } from './linking'

const PLACES = { price: 2, quantity: 2 }

/**
 * All rows get the same name unless they set their own, so they fall into one group. A row with
 * another name would land in a second item, which is not returned.
 */
function itemOf(...rows: Partial<RecognisedRow>[]): ImportItem {
  const [item] = getGoodsListByRule(
    rows.map((row) => read({ goodsName: '茶', ...row })),
    BY_NAME,
  )
  if (!item) throw new Error('No rows')
  return item
}

/**
 * The price of 24 is deliberately not ten times the 2.5 of the default option, so a price worked
 * out from the rate would be noticed.
 */
const box = option({
  goodId: 7,
  idUnitId: '7_2',
  unitId: 2,
  unitName: '箱',
  main: 0,
  rate: 10,
  factoryPrice: 24,
})

// The last column lists, row by row, the fields that must match. An empty `price` means that the
// stored `factoryPrice` applies.
it.each<[string, Partial<RecognisedRow>[], GoodsOption[], object[]]>([
  [
    'by number and unit',
    [{ goodsSn: 'A1', unitName: '箱' }],
    [option(), box],
    [{ tempStr: '7_2', price: '', factoryPrice: 24 }],
  ],
  [
    'alone, without a number',
    [{ quantity: 3, price: 9 }],
    [option()],
    [{ price: '', factoryPrice: 2.5, quantity: 3, checked: true }],
  ],
  ['without a unit', [{ unitName: '' }], [option()], [{ related: 'relation' }]],
  ['not in another unit', [{ unitName: '箱' }], [option()], [{ related: false, checked: false }]],
  ['not in an unknown unit', [{ unitName: '扎' }], [option()], [{ related: false }]],
  ['not one of several', [{}, {}], [option()], [{ related: false }, { related: false }]],
  [
    'keeping its price where none is stored',
    [{ price: 9 }],
    [option({ factoryPrice: 0 })],
    [{ price: 9 }],
  ],
  [
    'keeping its price where none may be seen',
    [{ price: 9 }],
    [option({ factoryPrice: '' })],
    [{ price: 9 }],
  ],
])('links a row %s', (_what, rows, options, expected) => {
  const item = linkGoods(itemOf(...rows), goods(options), 'auto', CLASSIC)
  expect(item.goodsList).toMatchObject(expected)
  // The item is tied to the goods even in the cases where none of its rows finds a SKU.
  expect(item).toMatchObject({ relationGoodsSpuId: 70, goodsRelationType: 'auto' })
})

it('finds a SKU by its specs in any order on the road with match rules, at the price of the paper', () => {
  // The paper has the size first and the record the colour. Both give the key 10-11-20-21.
  const skuProperty = JSON.stringify([
    { pid: 10, pname: '颜色', vid: 11, vname: '红' },
    { pid: 20, pname: '尺码', vid: 21, vname: 'M' },
  ])
  const red = option({ skuEnable: 1, skuProperty })
  const item = linkGoods(itemOf({ propertyName: 'M/红', price: 9 }), goods([red]), 'auto', RULED)
  expect(item.goodsList).toMatchObject([{ price: 9, propertyKey: '10-11-20-21' }])
  expect(item.skuPropertyGroup).toEqual([
    { id: 10, name: '颜色' },
    { id: 20, name: '尺码' },
  ])
})

const piece = option({ barCode: '69' })

// The last column has the unit each row was linked in, or undefined for a row left open. In the
// first two cases the option that must not be chosen stands first, so taking the first would fail.
it.each<[string, Partial<RecognisedRow>[], GoodsOption[], (string | undefined)[]]>([
  ['by a barcode alone', [{ unitName: '', barCode: '69' }], [box, piece], ['件']],
  [
    'in its own unit, though the barcode is that of a piece',
    [{ unitName: '箱', barCode: '69' }],
    [piece, box],
    ['箱'],
  ],
  ['not in a unit that the goods lack', [{ unitName: '箱', barCode: '69' }], [piece], [undefined]],
  [
    'only by its own number, where another article has the same name',
    [{ goodsSn: 'A1' }, { goodsSn: 'B2' }],
    [piece],
    ['件', undefined],
  ],
  ['also to give back', [{ goodsSn: 'X' }, { goodsSn: 'X' }], [piece], ['件', '件']],
])('links a row %s on the road with match rules', (_what, rows, options, expected) => {
  const { goodsList } = linkGoods(itemOf(...rows), goods(options), 'auto', RULED)
  expect(goodsList.map(({ related, unitName }) => (related ? unitName : undefined))).toEqual(
    expected,
  )
})

it('tells the SKUs of a style by their specs, where the paper prints one number for all', () => {
  // `vid` also serves as `goodId`, so the expected ids below read as colours.
  const colour = (vid: number, vname: string, goodsSn: string) =>
    option({
      goodsSn,
      goodId: vid,
      idUnitId: `${vid}_1`,
      skuEnable: 1,
      skuProperty: JSON.stringify([{ pid: 10, pname: '颜色', vid, vname }]),
    })
  // A1 is printed with three different specs, which makes it a style number. It is also the stored
  // number of red, yet blue must find 12 by its colour, and green, which the goods lack, must find
  // nothing.
  const rows = ['蓝', '红', '绿'].map((propertyName) => ({ propertyName, goodsSn: 'A1' }))
  const options = [colour(11, '红', 'A1'), colour(12, '蓝', 'A2')]
  const { goodsList } = linkGoods(itemOf(...rows), goods(options), 'auto', RULED)
  expect(goodsList.map(({ goodId }) => goodId)).toEqual([12, 11, undefined])
})

it('leaves goods of one name to the user, unless a number tells which', () => {
  // Both candidates bear the name, so the name settles nothing; only B2 leaves a single one.
  const twins = [goods([option()]), goods([option({ goodsSn: 'B2' })], { spuId: 71 })]
  expect(findGoodsOf(itemOf({}), twins, 'goodsName')).toBeUndefined()
  expect(findGoodsOf(itemOf({ goodsSn: 'B2' }), twins, 'goodsName')?.spuId).toBe(71)
})

it('makes new goods ready with a number, and keeps what was entered once they are stored', () => {
  // Neither is one SKU in a known unit: the first has a unit that the company lacks, the second
  // names a spec.
  expect(lacksOnlyNumber(itemOf({ unitName: '扎' }))).toBe(false)
  expect(lacksOnlyNumber(itemOf({ propertyName: '红' }))).toBe(false)
  // A delivery and a return in the same unit are two rows but one SKU, so one number serves both.
  const item = itemOf({ quantity: 6, price: 3 }, { quantity: -2, price: 3 })
  expect(lacksOnlyNumber(item)).toBe(true)
  expect(withNewNumber(item, '').checked).toBe(false)

  const ready = withNewNumber(item, 'N1')
  expect(ready.goodsList).toMatchObject([{ related: 'add', checked: true }, { related: 'add' }])
  // `asStored` finds the SKU by number and unit, so the stored option must bear the N1 given
  // before. Quantity and price are not part of a SKU and survive the merge.
  const stored = asStored(ready, goods([option({ goodsSn: 'N1', factoryPrice: 3 })]))
  expect(stored.goodsList).toMatchObject([
    { goodId: 7, isNew: false, quantity: 6, price: 3, checked: true },
    { goodId: 7, quantity: -2 },
  ])
})

it('counts what comes in and what goes back apart, and sums exactly', () => {
  const rows = withNewNumber(
    itemOf({ quantity: 6, price: 12.5 }, { quantity: -2, price: 12.5 }),
    'N',
  )
  const item = { ...rows, ...itemSums(rows.goodsList, PLACES) }
  // 6 × 12.5 less 2 × 12.5 is 50. The returned quantity is counted as a positive 2.
  expect(item).toMatchObject({ purcharseNum: 6, purcharseReturnNum: 2, totalAmount: 50 })
  // The unchecked copy is left out, so one item remains with 6 − 2 = 4 pieces, and 50 + 8 − 0.5
  // makes 57.5.
  const totals = orderTotals(
    [item, { ...item, checked: false }],
    { otherAmount: 8, wipeZero: -0.5 },
    PLACES,
  )
  expect(totals).toMatchObject({
    total: 1,
    totalNumber: 4,
    goodsAmount: 50,
    totalAmount: 57.5,
    holdsReturns: true,
  })
  // With `factoryPrice` empty the price of the paper counts, and the half cent is rounded up.
  expect(rowAmount({ price: 0.125, factoryPrice: '', quantity: 1 }, PLACES)).toBe(0.13)
})
