/*
 * Paper rows go through getGoodsListByRule to become one import item, and the editing functions
 * are then applied to it in the order in which a user would edit. Most cases link goods or choose
 * a unit first, add SKUs or specs next, and finally compare skuList with goodsList, because a row
 * and the SKU it stands for must agree on unit, number and price. Each step returns a new item, so
 * an earlier one such as the paper item can be used again as a starting point or for comparison.
 * Apart from constants the cases share no state.
 */
import { expect, it } from 'vitest'
import { CLASSIC } from '../../roads'
import type { ImportItem, RecognisedRow, SkuSpecValue } from '../../types'
import { findItemFault, withGoodsSn, withNumbers, withTypedNumber } from './goodsNumbers'
import {
  isMainUnitOpen,
  pricedByRates,
  startEditing,
  withMainUnit,
  withoutMainUnit,
  withUnitRates,
  withUnits,
} from './mainUnit'
import { addSku, proposeSpecs, withoutUnused, withSpecs } from './newSkus'
import { hasFreeSku, linkToSku, withSkus } from './rowLinks'
import { codeNeedsOf, withCodes } from '../codes'
import { BY_NAME, goods, option, read } from '../fixtures'
import { getGoodsListByRule } from '../grouping'
import { linkGoods } from '../linking'
import { withBatchPrice } from '../rowChanges'
import { getNeedGoodsSnInfo } from '../skus'

/**
 * The rows share one goods name unless a row brings its own, so that they group into a single
 * item. Only the first item is returned: rows that fell into a second group would vanish without
 * an error. With readsSpecs the grouping also turns property names into spec values.
 */
function itemOf(rows: Partial<RecognisedRow>[], readsSpecs = false): ImportItem {
  const [item] = getGoodsListByRule(
    rows.map((row) => read({ goodsName: '茶', ...row })),
    { ...BY_NAME, readsSpecs },
  )
  if (!item) throw new Error('No rows')
  return item
}

const PIECE = { id: 1, name: '件' }
const BUNDLE = { id: 9, name: '扎' }
/**
 * The ids have to agree with those that the readings get. 红 is value 11 of spec 10 in both, so the
 * key 10-11 made here also finds a SKU that was read from the paper.
 */
const specs = (colour: [number, string], size?: [number, string]): SkuSpecValue[] => [
  { pid: 10, pname: '颜色', vid: colour[0], vname: colour[1] },
  ...(size ? [{ pid: 20, pname: '尺码', vid: size[0], vname: size[1] }] : []),
]
const RED_M = specs([11, '红'], [21, 'M'])
const BLUE_L = specs([12, '蓝'], [22, 'L'])

it('takes a unit that the company lacked for all rows that name it, at the paper price', () => {
  const paper = itemOf([
    { unitName: '扎', quantity: 30, price: 6.8 },
    { unitName: '扎', quantity: -2, price: 6.8 },
  ])
  expect(hasFreeSku(paper, 0)).toBe(false)
  const item = withMainUnit(paper, BUNDLE)
  // toMatchObject compares the length of arrays too, so this also proves that the purchase of 30
  // and the return of 2 share one SKU.
  expect(item.skuList).toMatchObject([{ unitId: 9, main: 1, factoryPrice: 6.8 }])
  expect(item.goodsList).toMatchObject([
    { unitId: 9, related: 'add', checked: true, quantity: 30, price: 6.8 },
    { unitId: 9, related: 'add', quantity: -2 },
  ])
})

it('gives new goods the number that was typed before they had a unit', () => {
  // No SKU can bear the number yet, so withGoodsSn leaves it on the item. withTypedNumber copies
  // it to the SKU once withMainUnit has made one.
  const typed = withGoodsSn(startEditing(itemOf([{ unitName: '扎', quantity: 3 }])), 'N1')
  const item = withTypedNumber(withMainUnit(typed, BUNDLE))
  expect([item.skuList, item.goodsList]).toMatchObject([[{ goodsSn: 'N1' }], [{ goodsSn: 'N1' }]])
})

it('keeps what was entered when the main unit changes, and goes back to the paper without one', () => {
  const paper = itemOf([{ quantity: 3, price: 5 }])
  const opened = startEditing(paper)
  const priced = withSkus(
    opened,
    opened.skuList.map((sku) => ({ ...sku, tradePrice: 9 })),
  )
  // The former main unit is not in the new list, so withUnits renames the SKU and its row instead
  // of building them anew. That is how the price of 9 and the number survive.
  const linked = withMainUnit(withGoodsSn(priced, 'N1'), BUNDLE)
  expect(linked.skuList).toMatchObject([{ unitName: '扎', tradePrice: 9, goodsSn: 'N1' }])
  expect(linked.goodsList).toMatchObject([{ unitName: '扎', tradePrice: 9, goodsSn: 'N1' }])
  const bare = withoutMainUnit(linked, paper)
  expect(bare.unitInfoList).toMatchObject([{ unitName: '', main: 1 }])
  expect(bare.goodsList).toEqual(paper.goodsList)
})

it('counts a row in the unit that the paper says, whatever the main unit, and never in another', () => {
  const opened = startEditing(itemOf([{ unitName: '箱', quantity: 5, price: 24 }]))
  const piece = { unitId: 1, unitName: '件', main: 1, rate: 1, isNew: true } as const
  const box = { unitId: 2, unitName: '箱', main: 0, rate: 12, isNew: true } as const
  const relation = { unitFrom: 2, unitTo: 1, rate: 12 }
  // The row names 箱, which is among the new units, so its 24 is the cost of a box. The piece gets
  // no cost from it, not even 24 / 12 = 2.
  const item = withUnits(opened, {
    unitInfoList: [piece, box],
    goodsUnitRelatedList: [relation],
  })
  expect(item.goodsList).toMatchObject([{ unitId: 2, quantity: 5, factoryPrice: 24 }])
  expect(item.skuList.map((sku) => [sku.unitId, sku.factoryPrice])).toEqual([
    [1, ''],
    [2, 24],
  ])
  // The same in two steps.
  const inPieces = withMainUnit(opened, PIECE)
  expect(inPieces.goodsList).toMatchObject([{ unitId: 1, quantity: 5 }])
  const units = { unitInfoList: [piece, box], goodsUnitRelatedList: [relation] }
  // Here the row is already counted in pieces. Only the unit name in its originItem tells
  // withUnits to move it to the box that has just been added, and the result must equal the single
  // step above.
  expect(withUnits(inPieces, units)).toEqual(item)
  // With the box gone, the row must wait for the user. Linking it to the only unit left would turn
  // 5 boxes into 5 pieces.
  const bare = withUnits(item, { unitInfoList: [piece], goodsUnitRelatedList: [] })
  expect(startEditing(bare).goodsList).toMatchObject([{ related: false, checked: false }])
})

it('prices follow the units of an edited item, but what a new SKU costs', () => {
  const box = { idUnitId: '7_2', unitId: 2, unitName: '箱', main: 0, rate: 12 } as const
  const stored = goods([option(), option({ ...box, factoryPrice: 30, tradePrice: 45 })], {
    goodsUnitRelatedList: [{ unitFrom: 2, unitTo: 1, rate: 12 }],
  })
  const paper = itemOf([{ unitName: '扎', quantity: 5, price: 21 }])
  const item = linkGoods(paper, stored, 'manual', CLASSIC)
  const bundle = { unitId: 9, unitName: '扎', main: 0, rate: 10, isNew: true } as const
  // The box goes from 12 to 24 pieces. Its cost of 30 was exactly 12 × 2.5 and so becomes 24 × 2.5
  // = 60, while its sale price of 45 was not 12 × 4 = 48 and stays. The new bundle is sold for 10
  // × 4 = 40, but its cost remains the 21 of the paper, since pricedByRates leaves factoryPrice
  // alone on a new SKU.
  const edited = withUnits(item, {
    unitInfoList: [
      ...item.unitInfoList.map((unit) => (unit.main ? unit : { ...unit, rate: 24 })),
      bundle,
    ],
    goodsUnitRelatedList: [
      { unitFrom: 2, unitTo: 1, rate: 24 },
      { unitFrom: 9, unitTo: 1, rate: 10 },
    ],
  })
  // The box was made cheaper than its pieces, which are sold for 4.
  expect(pricedByRates(item, edited, 2).skuList).toMatchObject([
    { factoryPrice: 2.5, tradePrice: 4 },
    { rate: 24, factoryPrice: 60, tradePrice: 45 },
    { rate: 10, factoryPrice: 21, tradePrice: 40 },
  ])
})

it('gives a main unit to stored goods that had none, until the import is saved', () => {
  const none = option({ unitId: 0, unitName: '' })
  const stored = linkGoods(itemOf([{ quantity: 5 }]), goods([none]), 'manual', CLASSIC)
  const first = withMainUnit(stored, BUNDLE)
  const item = withMainUnit(first, PIECE)
  // A unitId of 0 counts as no unit. After the first choice the isNew flag of the unit keeps the
  // question open, which is why the bundle can still be replaced by the piece.
  expect([stored, first, item].map(isMainUnitOpen)).toEqual([true, true, true])
  // The stored SKU itself takes the new unit: it keeps its goodId and stays isNew false, so no
  // second SKU appears beside it.
  expect(item.skuList).toMatchObject([{ goodId: 7, isNew: false, unitId: 1, tradePrice: 4 }])
  expect(item.goodsList).toMatchObject([{ goodId: 7, related: 'relation', unitId: 1, quantity: 5 }])
  const known = linkGoods(itemOf([{}]), goods([option()]), 'manual', CLASSIC)
  expect(isMainUnitOpen(known)).toBe(false)
})

it('gives new goods just the SKUs that their rows stand for, each at its own price', () => {
  const rows = [
    { propertyName: '红/M', price: 45, quantity: 3 },
    { propertyName: 'M/红', price: 45, quantity: -1 },
    { propertyName: '蓝/L', price: 50, quantity: 2 },
  ]
  const started = withMainUnit(itemOf(rows), PIECE)
  const first = addSku(started, 0, { skuPropertyList: RED_M })
  // Adding the SKU for the first row also links the second, which prints the same values in the
  // other order. The blue row still waits.
  expect(first.goodsList.map(({ related }) => related)).toEqual(['add', 'add', false])
  // The one SKU is bought by the first row already, and this row buys as well, so it needs a SKU
  // of its own.
  expect(hasFreeSku(first, 2)).toBe(false)
  const item = addSku(first, 2, { skuPropertyList: BLUE_L })
  expect(item.skuList.map((sku) => [sku.propertyName, sku.factoryPrice])).toEqual([
    ['红/M', 45],
    ['蓝/L', 50],
  ])
  expect(item.goodsList.map(({ quantity }) => quantity)).toEqual([3, -1, 2])

  expect(findItemFault(item)).toBe('请输入货号')
  const { needGoodsSnKeys } = getNeedGoodsSnInfo(item)
  // Numbers are handed out by the place of each key in needGoodsSnKeys, so N1 goes to 红/M and N2
  // to 蓝/L. Both rows of 红/M then show N1.
  const numbered = withNumbers(item, needGoodsSnKeys, ['N1', 'N2'])
  expect(numbered.goodsList.map(({ goodsSn }) => goodsSn)).toEqual(['N1', 'N1', 'N2'])
  expect(findItemFault(numbered)).toBeUndefined()
})

it('gives new goods one price where their rows cost another than on the paper, but all the same', () => {
  const rows = ['红/M', '蓝/L'].map((propertyName) => ({ propertyName, price: 45 }))
  const started = withMainUnit(itemOf(rows), PIECE)
  // The price is typed before any spec SKU exists. SKUs added later must take the 50 that the rows
  // cost now, not the 45 on the paper.
  const typed = withBatchPrice(started, '50', { price: 2, quantity: 2 })
  const first = addSku(typed, 0, { skuPropertyList: RED_M })
  const item = addSku(first, 1, { skuPropertyList: BLUE_L })
  expect(item.skuList.map(({ factoryPrice }) => factoryPrice)).toEqual([50, 50])
  expect(item.skuPriceEnable).toBe(false)
})

it('a row that is counted in boxes after all takes its price with it, whatever other colours cost', () => {
  const rows = [
    { propertyName: '红', price: 35 },
    { propertyName: '蓝', price: 360 },
  ]
  const piece = { unitId: 1, unitName: '件', main: 1, rate: 1, isNew: true } as const
  const box = { unitId: 2, unitName: '箱', main: 0, rate: 10, isNew: true } as const
  const item = withUnits(startEditing(itemOf(rows, true)), {
    unitInfoList: [piece, box],
    goodsUnitRelatedList: [{ unitFrom: 2, unitTo: 1, rate: 10 }],
  })
  // The SKUs run 红 in 件 and 箱, then 蓝 in 件 and 箱, so the last one is the blue box. The 360 moves
  // there as it is and leaves the blue piece empty. Nothing is worked out from the rate of 10,
  // neither 36 for that piece nor 350 for a red box.
  const { skuList } = linkToSku(item, 1, item.skuList.at(-1)!)
  expect(skuList.map(({ factoryPrice }) => factoryPrice)).toEqual([35, '', '', 360])
})

it('adds a unit with its exact rate to goods of the company, under the same number', () => {
  const stored = linkGoods(
    itemOf([{ unitName: '箱', price: 24, quantity: 2 }]),
    goods([option()]),
    'manual',
    CLASSIC,
  )
  const item = addSku(stored, 0, {
    unitInfo: { unitId: 2, unitName: '箱', main: 0, rate: 12, isNew: true },
    goodsUnitRelated: { unitFrom: 2, unitTo: 1, rate: 12 },
  })
  // 24 for a box of 12 would make 2 a piece, yet the stored SKU keeps its own cost of 2.5. Only
  // the new SKU takes the paper price.
  expect(item.skuList).toMatchObject([
    { unitId: 1, isNew: false, factoryPrice: 2.5 },
    { unitId: 2, isNew: true, goodsSn: 'A1', rate: 12, factoryPrice: 24 },
  ])
  expect(item.goodsList).toMatchObject([{ unitName: '箱', related: 'add', quantity: 2 }])
})

it('forgets the specs and the units that no row stands for any more', () => {
  const rows = [
    { propertyName: '红', quantity: 3 },
    { propertyName: '蓝', quantity: 2 },
  ]
  const box = (rate: number, unitId: number) => ({
    unitInfo: { unitId, unitName: String(unitId), main: 0, rate, isNew: true } as const,
    goodsUnitRelated: { unitFrom: unitId, unitTo: 1, rate },
  })
  const wrong = addSku(withMainUnit(itemOf(rows), PIECE), 0, {
    skuPropertyList: specs([13, '混装']),
    ...box(12, 2),
  })
  const both = addSku(wrong, 1, { skuPropertyList: specs([11, '红']), ...box(6, 3) })
  // Two colours times three units, the main one included, make six SKUs, though just two of them
  // have a row.
  expect(both.skuList).toHaveLength(6)
  // The first row leaves 混装 and unit 2, so both go, along with the conversion of unit 2. Unit 1
  // stays without any row in it, because it is the main unit and unit 3 is converted to it.
  const item = withoutUnused(linkToSku(both, 0, both.skuList.at(-1)!))
  expect(item.skuList.map(({ propertyName, unitId }) => [propertyName, unitId])).toEqual([
    ['红', 1],
    ['红', 3],
  ])
  expect(item.goodsList[0]).toMatchObject({ related: 'add', unitId: 3, quantity: 3 })
  expect(item).toMatchObject({
    skuPropertyValue: [{ id: 11 }],
    goodsUnitRelatedList: [{ unitFrom: 3 }],
  })
})

it.each([
  ['turns into the right one, with its codes', 1, ['紫 T1 690', '蓝  691']],
  ['stays for another row, with the barcode of that', 2, ['红 T1 692', '蓝  691', '紫  690']],
])('a colour that was read wrongly %s', (_, count, expected) => {
  const rows = ['红', '蓝', '红'].map((propertyName, place) => ({
    propertyName,
    barCode: `69${place}`,
  }))
  // A count of 1 takes two rows, so 红 belongs to the first row alone. A count of 2 adds a second
  // red row, with barcode 692.
  const item = startEditing(itemOf(rows.slice(0, count + 1), true))
  const typed = withSkus(
    item,
    item.skuList.map((sku) => (sku.propertyName === '红' ? { ...sku, goodsSn: 'T1' } : sku)),
  )
  // With no other red row, respecified turns the red SKU into 紫 and it keeps T1 and 690. With one,
  // the red SKU stays with T1 and takes 692 from the row that is left, while 紫 is added with 690
  // and without a number.
  const { skuList } = addSku(typed, 0, { skuPropertyList: specs([14, '紫']) })
  expect(skuList.map((sku) => `${sku.propertyName} ${sku.goodsSn} ${sku.barCode}`)).toEqual(
    expected,
  )
})

// The two edits differ in rank: a code handed in through withCodes gives way to the printed 690
// when the row returns, but one that was typed on the SKU stays. The key 10-11-1 is 红 in unit 1.
it.each<[string, (item: ImportItem) => ImportItem, string[]]>([
  [
    'one given',
    (item) => withCodes(item, { barCodes: new Map([['10-11-1', 'B1']]) }),
    ['690', '691'],
  ],
  [
    'one typed',
    (item) =>
      withSkus(
        item,
        item.skuList.map((sku) => (sku.propertyName === '红' ? { ...sku, barCode: 'T1' } : sku)),
      ),
    ['T1', '691'],
  ],
])('a printed barcode comes back with its row to %s meanwhile', (_, edit, expected) => {
  const rows = ['红', '蓝'].map((propertyName, place) => ({ propertyName, barCode: `69${place}` }))
  const barCodesOf = ({ skuList }: ImportItem) => skuList.map(({ barCode }) => barCode)
  const opened = startEditing(itemOf(rows, true))
  const [red, blue] = opened.skuList
  // The red SKU loses its barcode with its row, and the blue one keeps its own 691 instead of
  // taking over 690.
  const wrong = linkToSku(opened, 0, blue!)
  expect(barCodesOf(wrong)).toEqual(['', '691'])
  expect(barCodesOf(linkToSku(edit(wrong), 0, red!))).toEqual(expected)
})

it('a barcode that is printed for two colours is that of both, so that the save asks about it', () => {
  const rows = ['红', '蓝'].map((propertyName) => ({ propertyName, barCode: '690' }))
  const barCodesOf = ({ skuList }: ImportItem) => skuList.map(({ barCode }) => barCode)
  const paper = itemOf(rows, true)
  expect(barCodesOf(startEditing(paper))).toEqual(['690', '690'])
  // codeNeedsOf lists both colours although each row prints a barcode. Once each has been given
  // its own code, the shared 690 is on neither.
  const barCodes = new Map(codeNeedsOf(paper).barCodes.map((key, place) => [key, `B${place}`]))
  expect(barCodesOf(startEditing(withCodes(paper, { barCodes })))).toEqual(['B0', 'B1'])
})

it('a printed barcode stays in its unit, whether its row gets another colour or unit first', () => {
  const rows = ['690', '691', ''].map((barCode) => ({
    propertyName: barCode ? '红' : '蓝',
    barCode,
  }))
  const piece = { unitId: 1, unitName: '件', main: 1, rate: 1, isNew: true } as const
  const box = { unitId: 2, unitName: '箱', main: 0, rate: 8, isNew: true } as const
  const item = withUnits(startEditing(itemOf(rows, true)), {
    unitInfoList: [piece, box],
    goodsUnitRelatedList: [{ unitFrom: 2, unitTo: 1, rate: 8 }],
  })
  const [, redBox, bluePiece, blueBox] = item.skuList
  for (const first of [redBox!, bluePiece!]) {
    // The row ends as a blue box, but 690 was printed for pieces. It therefore follows the row to
    // 蓝 and stays on the blue piece, while 691 of the other red row is on the red piece. The step
    // in between must not matter.
    const { skuList } = linkToSku(linkToSku(item, 0, first), 0, blueBox!)
    expect(skuList.map(({ barCode }) => barCode)).toEqual(['691', '', '690', ''])
  }
})

it('six boxes never become six pieces, though the paper says pieces', () => {
  const piece = { unitId: 1, unitName: '件', main: 1, rate: 1, isNew: true } as const
  const box = { unitId: 2, unitName: '箱', main: 0, rate: 8, isNew: true } as const
  const paper = itemOf([{ propertyName: '红', quantity: 6 }], true)
  const both = withUnits(startEditing(paper), {
    unitInfoList: [piece, box],
    goodsUnitRelatedList: [{ unitFrom: 2, unitTo: 1, rate: 8 }],
  })
  const boxes = linkToSku(both, 0, both.skuList[1]!)
  const colour = [{ pid: 10, pname: '颜色' }]
  // At 8 to a box the row stands for 48 pieces. Once the box is gone, it keeps the name 箱 and
  // loses its SKU, and choosing specs afterwards must not link it to the piece either.
  const inPieces = withUnits(boxes, { unitInfoList: [piece], goodsUnitRelatedList: [] })
  const changed = [
    addSku(boxes, 0, { skuPropertyList: specs([12, '蓝']) }),
    withSpecs(boxes, colour, paper),
    inPieces,
    withSpecs(inPieces, colour, paper),
  ]
  expect(changed.map(({ goodsList: [row] }) => [row?.unitName, row?.related])).toEqual([
    ['箱', 'add'],
    ['箱', 'add'],
    ['箱', false],
    ['箱', false],
  ])
})

it('lets a row give back what another row buys, but buys a SKU on one row only', () => {
  const rows = [6, -2, 3].map((quantity) => ({ unitName: '扎', quantity }))
  const stored = linkGoods(itemOf(rows), goods([option()]), 'manual', CLASSIC)
  const [sku] = stored.skuList
  const item = sku ? linkToSku(stored, 0, sku) : stored
  // The first row may keep the SKU that it has, and the second gives goods back, so it can share
  // that SKU. The third would buy it a second time.
  expect([0, 1, 2].map((place) => hasFreeSku(item, place))).toEqual([true, true, false])
})

it('has no specs any more once a row with specs is a SKU without any', () => {
  const stored = linkGoods(
    itemOf([{ propertyName: '红', quantity: 4 }]),
    goods([option()]),
    'manual',
    CLASSIC,
  )
  const [sku] = stored.skuList
  const item = sku ? linkToSku(stored, 0, sku) : stored
  expect(item).toMatchObject({ skuEnable: 0, propertyKeyArr: [] })
  expect(item.goodsList).toMatchObject([{ related: 'relation', propertyName: '', quantity: 4 }])
})

it('multiplies rates along their conversions without rounding', () => {
  const unit = (unitId: number, main: 0 | 1 = 0) => ({
    unitId,
    unitName: String(unitId),
    main,
    rate: 1,
    isNew: true,
  })
  const relations = [
    { unitFrom: 3, unitTo: 2, rate: 2.5 },
    { unitFrom: 2, unitTo: 1, rate: 1.25 },
  ]
  // Unit 3 reaches the main unit through unit 2: 2.5 × 1.25 = 3.125, which two decimals would
  // spoil. The rate of 1 that each unit starts with is replaced where a conversion starts from it,
  // and the main unit keeps its own.
  const rates = withUnitRates([unit(3), unit(2), unit(1, 1)], relations).map(({ rate }) => rate)
  expect(rates).toEqual([3.125, 1.25, 1])
})

it('proposes what the names of the paper say, in the order of the specs', () => {
  const rows = [{ propertyName: '混装/L' }, { propertyName: '红/M' }, { propertyName: '紫/M' }]
  const named = itemOf(rows, true)
  // The item is built without readsSpecs, so the specs come from the named one. 混装 could be a
  // colour or a size, but L has taken the size, which leaves the colour. 紫 matches no known value
  // and stays open.
  const proposed = rows.map((_, place) => proposeSpecs(itemOf(rows), place, named))
  expect(proposed.map((entries) => entries.map(({ vname }) => vname))).toEqual([
    ['混装', 'L'],
    ['红', 'M'],
    [undefined, 'M'],
  ])
})

it('reads names that several specs have once the user says which specs the goods have', () => {
  const item = itemOf([{ propertyName: '红/混装' }, { propertyName: '混装/混装' }], true)
  const chosen = [
    { pid: 20, pname: '尺码' },
    { pid: 10, pname: '颜色' },
  ]
  const { goodsList } = withSpecs(startEditing(item), chosen, item)
  // Keys follow the chosen order, size before colour. In the first row 红 can only be a colour, so
  // 混装 fills the size as 23. In the second both names are shared and are taken in order: 23 for
  // the size, then 13 for the colour.
  expect(goodsList.map(({ propertyKey }) => propertyKey)).toEqual(['20-23-10-11', '20-23-10-13'])
  expect(goodsList.every(({ related }) => related)).toBe(true)
})

it.each([
  [[4, 4], false, [4, 4, 4, 4], [7, 7, 7, 7]],
  // What nobody bought has no price of its own.
  [[4, 6], true, [4, '', '', 6], [7, '', '', 7]],
])('gives the SKUs of new goods what their rows cost: %j', (prices, isOwn, paid, typed) => {
  const rows = ['红/M', '蓝/L'].map((propertyName, place) => ({
    propertyName,
    price: prices[place],
  }))
  // Two colours and two sizes make four SKUs, of which only the first and the last have a row.
  const item = startEditing(itemOf(rows, true))
  const pricesOf = ({ skuList }: ImportItem) => skuList.map(({ factoryPrice }) => factoryPrice)
  expect([item.skuPriceEnable, pricesOf(item)]).toEqual([isOwn, paid])
  // With one price for all, 7 reaches the SKUs without a row too. With own prices those stay
  // empty, and skuPriceEnable remains true even though both bought SKUs now cost 7.
  const changed = withBatchPrice(item, '7', { price: 2, quantity: 2 })
  expect([changed.skuPriceEnable, pricesOf(changed)]).toEqual([isOwn, typed])
})

it('lets a row without spec values wait once new goods have specs', () => {
  const item = startEditing(itemOf([{ quantity: 3, price: 5 }], true))
  expect(item.goodsList).toMatchObject([{ related: 'add', checked: true }])
  // The row has no value to propose, so addNamedSkus skips it and no SKU is made. Starting the
  // editing again must not link it either.
  const specified = startEditing(withSpecs(item, [{ pid: 10, pname: '颜色' }], item))
  expect(specified).toMatchObject({ skuList: [], goodsList: [{ related: false, checked: false }] })
})

it.each([
  ['', '蓝', 'add'],
  ['500ml', '', 'add'],
  // She may mean another SKU than the only one that is left.
  ['500ml', '蓝', false],
])(
  'a row that prints "%s", and was "%s" until the goods lost their specs, is a SKU: %s',
  (name, colour, is) => {
    const paper = itemOf([{ propertyName: name, quantity: 3, price: 5 }], true)
    const opened = startEditing(paper)
    const linked = linkToSku(opened, 0, opened.skuList[0]!)
    const specified = withSpecs(linked, [{ pid: 10, pname: '颜色' }], paper)
    // An empty colour skips addSku, so the row is still waiting when the specs are taken away
    // again.
    const given = colour
      ? addSku(specified, 0, { skuPropertyList: specs([12, colour]) })
      : specified
    expect(withSpecs(given, [], paper).goodsList).toMatchObject([{ related: is }])
  },
)
