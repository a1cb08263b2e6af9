/*
 * Checks what is sent to the back end for imported goods: records of new goods, updates of stored
 * ones, barcodes to test, and the lines and sums of an order. Most cases start from itemOf, which
 * reads and groups rows as an import does, and some link the item to stored goods before the
 * records are made. The later cases cover the messages that stop an order.
 */
import { expect, it } from 'vitest'
import type { Figure, ImportItem } from '../types'
import { itemSums } from './amounts'
import { BY_NAME, goods, option, read } from './fixtures'
import {
  CLASSIC_RECORDS,
  FULL_RECORDS,
  goodsShelfLifeChange,
  isExtended,
  toBarCodeSummary,
  toGoodsUpdate,
  toNewGoods,
} from './goodsRecords'
import { findItemFault } from './editing/goodsNumbers'
import { getGoodsListByRule } from './grouping'
import { linkGoods, withNewNumber } from './linking'
import { findRowFault, splitRows } from './orderOfRows'
import { CLASSIC } from '../roads'
import { setSkuList } from './skus'

/**
 * The fields in `more` are spread last and nothing is worked out anew from them. A test that
 * changes specs or units has to rebuild skuList with setSkuList itself.
 */
function itemOf(
  more: Partial<ImportItem> = {},
  rows = [{ quantity: 6, price: 10 }],
  goodsSn = 'A1',
): ImportItem {
  const rowsRead = rows.map((row) => read({ goodsName: 'N', ...row }))
  const [item] = getGoodsListByRule(rowsRead, BY_NAME)
  if (!item) throw new Error('No rows')
  return { ...withNewNumber(item, goodsSn), ...more }
}

it('describes new goods without specs as one SKU with its units and pictures', () => {
  const imgList = [
    { imgId: 1, url: 'a' },
    { imgId: 2, url: 'b', type: 1 as const },
  ]
  const goodsUnitRelatedList = [{ unitFrom: 2, unitTo: 1, rate: 12 }]
  const { goodsSkuInsertDTOList, goodsSpu } = toNewGoods(
    itemOf({ imgList, goodsUnitRelatedList }),
    CLASSIC_RECORDS,
  )
  // toMatchObject lets objects have further fields, but arrays must agree in length, so this also
  // proves that there is one SKU with one unit. The picture without a type gets 0, and the one
  // with type 1 is also the preview.
  expect(goodsSkuInsertDTOList).toMatchObject([
    {
      goodModel: {
        goodsSn: 'A1',
        name: 'N',
        isOnSale: 1,
        showOrder: 100,
        skuEnable: 0,
        unit: '件',
        blandId: '',
      },
      goodsExtra: { goodsSn: 'A1', shelfLife: null, shelfLifeType: 3, originAddress: null },
      unitList: [
        { main: 1, name: '件', unitId: 1, rate: 1, switchRate: 1, factoryPrice: 10, goodSn: 'A1' },
      ],
      goodsUnitRelatedList: [{ unitFrom: 2, unitTo: 1, rate: 12, goodsSn: 'A1' }],
      imgs: [
        { imgId: 1, imgUrl: 'a', type: 0 },
        { imgId: 2, type: 1 },
      ],
      previewImg: { imgId: 2, imgUrl: 'b' },
    },
  ])
  // Without specs the pictures belong to the SKU, so the goods as a whole list none.
  expect(goodsSpu).toMatchObject({ skuEnable: 0, imgs: [], spuPropertyVOList: [] })
})

it('describes goods with specs as a SKU for each combination, with the pictures of the whole', () => {
  const colours = ['红', '蓝'].map((vname, place) => ({
    pid: 10,
    pname: '颜色',
    vid: 11 + place,
    vname,
  }))
  const item = itemOf({
    skuEnable: 1,
    imgList: [{ imgId: 1, url: 'a', type: 1 }],
    spuBarCode: '69',
    skuPropertyValue: colours.map(({ pid, pname, vid, vname }) => ({
      id: vid,
      name: vname,
      pid,
      pname,
    })),
    propertyKeyArr: colours.map((colour) => ({
      key: `10-${colour.vid}`,
      skuProperty: JSON.stringify([colour]),
      skuPropertyName: colour.vname,
    })),
  })
  // Starting from an empty skuList drops the SKU that itemOf made without specs. The numbers by
  // place then show which SKU a record belongs to.
  const skuList = setSkuList({ ...item, skuList: [] }).map((sku, place) => ({
    ...sku,
    goodsSn: `S${place}`,
  }))
  const { goodsSkuInsertDTOList, goodsSpu } = toNewGoods({ ...item, skuList }, FULL_RECORDS)
  expect(
    goodsSkuInsertDTOList.map(({ goodModel, imgs }) => [goodModel.goodsSn, imgs.length]),
  ).toEqual([
    ['S0', 0],
    ['S1', 0],
  ])
  // The colour is listed once for the goods, and its values once per SKU, tied to it by number: 11
  // to S0 and 12 to S1.
  expect(goodsSpu).toMatchObject({
    imgs: [{ imgId: 1 }],
    spuPropertyVOList: [{ propertyId: 10 }],
    spuSkuPropertyVOList: [
      { propertyId: 10, propertyValueId: 11, goodsSn: 'S0' },
      { propertyId: 10, propertyValueId: 12, goodsSn: 'S1' },
    ],
  })
})

// The hours are the whole part of the figure times the hours of the unit: 2.9 in unit 2 counts as
// 2 × 24 = 48. A missing unit, an empty figure and zero all give an empty value instead of 0
// hours.
it.each([
  [2, 2, 48],
  [1, 3, 720],
  [1, 4, 8760],
  ['2.9', 2, 48],
  [2, undefined, ''],
  ['', 2, ''],
  [0, 2, ''],
])('stores a shelf life of %s in the unit %s as %s hours', (shelfLife, type, hours) => {
  expect(goodsShelfLifeChange(shelfLife, type)).toBe(hours)
})

it('updates goods only by what they lack', () => {
  const linked = linkGoods(itemOf(), goods([option()]), 'auto', CLASSIC)
  expect(isExtended(linked)).toBe(false)
  const unitInfoList = [
    ...linked.unitInfoList,
    { unitId: 2, unitName: '箱', main: 0 as const, rate: 12, isNew: true },
  ]
  // skuList has to be built again with the new unit, or there would be no SKU in boxes. The update
  // still has one entry for goods 7, with both units under it.
  const extended = { ...linked, unitInfoList, skuList: setSkuList({ ...linked, unitInfoList }) }
  expect(isExtended(extended)).toBe(true)
  expect(toGoodsUpdate(extended, CLASSIC_RECORDS)).toMatchObject({
    goodsSpu: { id: 70, skuEnable: 0, spuPropertyVOList: [] },
    goodsSkuList: [
      { goodId: 7, goodsSn: 'A1', unitList: [{ unitId: 1 }, { unitId: 2, rate: 12 }] },
    ],
  })
})

it('leaves out what is not known of a stored unit, so that it stays as it is', () => {
  const stored = goods([option({ main: undefined, rate: '' })])
  const update = toGoodsUpdate(linkGoods(itemOf(), stored, 'auto', CLASSIC), CLASSIC_RECORDS)
  // The fallback to an empty list makes a missing record fail at the expectation below, not while
  // it is taken apart.
  const [unit] = update.goodsSkuList[0]?.unitList ?? []
  expect(unit).toMatchObject({ unitId: 1, main: undefined, rate: undefined, switchRate: undefined })
})

it('adds a unit to goods with an odd number, and leaves the barcode that it does not know', () => {
  const skuProperty = JSON.stringify([{ pid: 10, pname: '颜色', vid: 11, vname: '红' }])
  // The quote would be refused in the number of new goods, as a later test shows. These goods are
  // stored under it already, so adding a unit must still pass.
  const red = option({ goodsSn: '5"02', skuEnable: 1, skuProperty })
  const linked = linkGoods(itemOf(), goods([red]), 'manual', CLASSIC)
  const box = { unitId: 2, unitName: '箱', main: 0 as const, rate: 12, isNew: true }
  const unitInfoList = [...linked.unitInfoList, box]
  const extended = { ...linked, unitInfoList, skuList: setSkuList({ ...linked, unitInfoList }) }
  expect(findItemFault(extended)).toBeUndefined()
  // The field has to be absent, as an empty one would still be sent.
  expect(toGoodsUpdate(extended, FULL_RECORDS).goodsSpu).not.toHaveProperty('spuBarCode')
})

it('tests the barcodes that it brings, and not those that the goods have', () => {
  const withCode = (item: ImportItem, barCode: string): ImportItem => ({
    ...item,
    skuList: item.skuList.map((sku) => ({ ...sku, barCode })),
  })
  const linked = linkGoods(itemOf(), goods([option({ barCode: '68' })]), 'auto', CLASSIC)
  // The three are new goods with 69, stored goods with their own 68, and the same stored goods
  // changed to 67. Neither road lists 68.
  const items = [withCode(itemOf(), '69'), linked, withCode(linked, '67')]
  const listed = (records: typeof FULL_RECORDS) =>
    toBarCodeSummary(items, records).skuBarCodeList.flatMap(({ barCode }) => barCode)
  expect(listed(FULL_RECORDS)).toEqual(['69', '67'])
  // The classic road stores new goods without a barcode.
  expect(listed(CLASSIC_RECORDS)).toEqual(['67'])
})

it('puts what comes in on a purchase and what goes back on a return, a line for each unit', () => {
  const rows = [6, -2, 1].map((quantity) => ({ quantity, price: 12.5 }))
  const terms = { discount: 100, places: { price: 2, quantity: 2 } }
  const { purchase, purchaseReturn } = splitRows([itemOf({}, rows)], terms)
  // The rows of 6 and 1 add up to one purchase line of 7, and the -2 becomes a return line with
  // the positive quantity 2.
  expect(purchase).toMatchObject([{ unitQuantity: 7, price: 12.5, truePrice: 12.5, discount: 100 }])
  expect(purchaseReturn).toMatchObject([{ unitQuantity: 2 }])
})

it.each<[string, Figure, Figure, number[], boolean?]>([
  ['beside a record price that gives it', 5, 4.75, [5, 95, 4.75]],
  ['at a price of its own', 5, 4, [4.21, 95, 4]],
  ['at the price of the record, where the paper has none', 5, '', [5, 95, 4.75]],
  ['for nothing, as the paper says', 5, 0, [0, 95, 0]],
  ['where the record has no price either', '', '', [0, 95, 0]],
  ['as the back end knows, of which the buyer is told nothing', '', '', [], true],
])(
  'books what a supplier who gives 95%% charges %s',
  (_how, factoryPrice, price, expected, seesNoPrices) => {
    const item = itemOf({}, [{ quantity: 1, price: 1 }])
    // Both prices are set on the finished rows, so that the price of the record and that of the
    // paper can differ.
    const goodsList = item.goodsList.map((row) => ({ ...row, factoryPrice, price }))
    const terms = { discount: 95, places: { price: 2, quantity: 2 }, seesNoPrices }
    const [line] = splitRows([{ ...item, goodsList }], terms).purchase
    const booked = [line?.price, line?.discount, line?.truePrice]
    // Fields left undefined are dropped, so the buyer who sees no prices gives an empty list. A
    // price of 0 stays in.
    expect(booked.filter((figure) => figure !== undefined)).toEqual(expected)
  },
)

it.each([
  [[], '请选择商品！'],
  [[{ quantity: 0, price: 1 }], '【N】数量不可为0'],
  [[{ quantity: 1, price: -1 }], '【N】拿货价不可小于0'],
  [
    [
      { quantity: 1, price: 1 },
      { quantity: 2, price: 3 },
    ],
    '【N】相同商品暂不支持同时存在2条采购记录',
  ],
  [
    [
      { quantity: 1, price: 1 },
      { quantity: -2, price: 3 },
    ],
    undefined,
  ],
])('says what an order would refuse of %j', (rows, fault) => {
  // itemOf throws when there are no rows, so the case without goods passes an empty list of items.
  const items = rows.length > 0 ? [itemOf({}, rows)] : []
  expect(findRowFault(items, { price: 2, quantity: 2 })).toBe(fault)
})

// These items are built while the tests are being collected, so an error in building one fails the
// file and not a single case. Stored goods are named 茶 in the message, by their record and not by
// the paper.
it.each([
  ['without a name', itemOf({ goodsName: '' }), '【没有名称】请输入商品名称'],
  ['with quotes in their number', itemOf({}, undefined, '5"02'), '【N】货号不能包含特殊字符'],
  [
    'that are no longer sold',
    linkGoods(itemOf(), goods([option({ isOnSale: 0 })]), 'manual', CLASSIC),
    '【茶】已停用，不能开单',
  ],
])('refuses goods %s before anything is created', (_which, item, fault) => {
  expect(findRowFault([item], { price: 2, quantity: 2 })).toBe(fault)
})

it('does not leave goods out unsaid that were taken in again without their rows', () => {
  const empty = itemOf({ goodsName: '茶' })
  // Rows that are not checked do not count for the order. The first item is in order, so the
  // message has to come from the second.
  const rows = empty.goodsList.map((row) => ({ ...row, checked: false }))
  const items = [itemOf(), { ...empty, goodsList: rows }]
  expect(findRowFault(items, { price: 2, quantity: 2 })).toBe('【茶】请选择商品！')
})

it('totals what the order will cost: rows of one SKU become one line, which is rounded once', () => {
  const { goodsList } = itemOf(
    {},
    [1, 1, -1].map((quantity) => ({ quantity, price: 0.125 })),
  )
  // The quantities add up to 1, so 0.125 is left to pay, and two places make that 0.12.
  expect(itemSums(goodsList, { price: 2, quantity: 2 }).totalAmount).toBe(0.12)
})
