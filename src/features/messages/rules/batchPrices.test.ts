/*
 * Checks the pricing rules on two goods: one sold by piece and box, the other with three specs.
 * Inputs and results go through the public functions, so the fixtures pass through the same
 * normalising step as data that arrives. Prices typed by hand, prices of a client category and the
 * quote are then derived from these two objects. The fixtures are shared by the tests, so the
 * functions must return new goods and leave their arguments unchanged.
 */
import { describe, expect, it } from 'vitest'
import {
  handleSelectedGoods,
  isTooHigh,
  quotedGoods,
  withCategoryPrices,
  withSkuPrice,
  withUnitPrice,
} from './batchPrices'

/**
 * The main unit has rate 1 and the box rate 12, so a piece price of 5 makes the box cost 60.
 */
const PIECE = { id: 1, goodsSn: 'A', unitId: 35, unitName: '个', main: true, rate: 1, price: 6 }
const BOX = { id: 2, goodsSn: 'A', unitId: 12, unitName: '箱', main: false, rate: 12, price: 70 }

const plain = handleSelectedGoods({ spuId: 1, goodsSn: 'A', goodUnitList: [PIECE, BOX] })

const sku = (skuId: number, unitId: number | null, price: number | null = 8) => ({
  skuId,
  goodsSn: `S${skuId}`,
  unitId,
  unitMain: unitId === 35,
  price,
  skuProperty: JSON.stringify([
    { pname: '颜色', vname: '红' },
    { pname: '尺码', vname: `L${skuId}` },
  ]),
})
/**
 * The SKUs arrive with no unit, unit 12 and unit 35, the reverse of the order in which they are
 * listed later.
 */
const withSpecs = handleSelectedGoods({
  spuId: 2,
  skuEnable: 1,
  goodsSn: 'S1,S2,S3',
  goodUnitList: [PIECE, BOX],
  commoditySkuList: [sku(1, null, null), sku(2, 12), sku(3, 35)],
})

const prices = (goods: typeof plain) => goods.goodUnitList.map(({ price }) => price)
const skuPrices = (goods: typeof plain) => goods.unitSkuList.flat().map(({ price }) => price)

describe('temporary prices', () => {
  // The first row shows why the cut comes last: 4.555 × 12 is 54.66, whereas 4.55 × 12 would give
  // 54.6. A price for the box leaves the piece at 6, an empty entry counts as 0, and the last row
  // shows that no upper limit applies here.
  it.each([
    [PIECE, '4.555', [4.55, 54.66]],
    [PIECE, '5', [5, 60]],
    [BOX, '50.129', [6, 50.12]],
    [PIECE, '', [0, 0]],
    [PIECE, '9000000', [9000000, 108000000]],
  ])('of %o set to "%s" are %o', (unit, entry, expected) => {
    expect(prices(withUnitPrice(plain, unit, entry, 2))).toEqual(expected)
  })

  it('of a main unit leave the specs alone, which have prices of their own', () => {
    const changed = withUnitPrice(withSpecs, PIECE, '5', 2)
    expect(prices(changed)).toEqual([5, 60])
    // SKU 3 of the main unit comes first, then SKU 2, then SKU 1, whose null price became
    // undefined.
    expect(skuPrices(changed)).toEqual([8, 8, undefined])
    expect(skuPrices(withSkuPrice(changed, { skuId: 2 }, '12.349', 2))).toEqual([
      8,
      12.34,
      undefined,
    ])
  })

  // The entry is cut to two places before it is compared, so 99999999.999 becomes 99999999.99,
  // which is still allowed.
  it.each([
    ['99999999.999', false],
    ['100000000', true],
  ])('of %s are too high: %s', (entry, expected) => expect(isTooHigh(entry)).toBe(expected))

  // A price matches only if both the number and the id agree, so S2 with id 3 hits nothing. The
  // row for S2 without a price leaves its 8 in place.
  it('follow a client category where it has a price', () => {
    const found = [
      { goodsSn: 'A', skuId: 2, price: 66.666 },
      { goodsSn: 'S3', skuId: 3, price: 7 },
      { goodsSn: 'S2', skuId: 3, price: 1 },
      { goodsSn: 'S2', skuId: 2 },
    ]
    const [first, second] = withCategoryPrices([plain, withSpecs], found, 2)
    expect(first && prices(first)).toEqual([6, 66.66])
    expect(second && skuPrices(second)).toEqual([7, 8, undefined])
  })

  // The box starts at 70 and gets 60 from the first category; the second has no price for it. It
  // falls back to 70, to the 50 typed before the first category, or to the 50 typed after it,
  // because typing discards the remembered price.
  it.each([
    ['the shop asks', plain, undefined, [5, 70]],
    ['was typed before', withUnitPrice(plain, BOX, '50', 2), undefined, [5, 50]],
    ['was typed since', plain, '50', [5, 50]],
  ])('of a former category give way to what %s', (_what, goods, entry, expected) => {
    const piece = { goodsSn: 'A', skuId: 1, price: 5 }
    const wholesale = withCategoryPrices([goods], [piece, { ...piece, skuId: 2, price: 60 }], 2)
    const changed = wholesale.map((each) => (entry ? withUnitPrice(each, BOX, entry, 2) : each))
    expect(withCategoryPrices(changed, [piece], 2).map(prices)).toEqual([expected])
  })
})

// A price of 0 counts as not told, so the trade price of 5 is taken instead.
it.each([
  [{ price: 4, tradePrice: 5 }, 4],
  [{ price: 0, tradePrice: 5 }, 5],
  [{}, undefined],
])('goods without units that come with %o cost %s', (sent, expected) =>
  expect(handleSelectedGoods({ spuId: 3, ...sent }).tradePrice).toBe(expected),
)

it('lists specs by unit, the main one first, and quotes them in the order of units', () => {
  expect(withSpecs.propertyFieldsStr).toBe('颜色/尺码')
  expect(withSpecs.unitSkuList.flat().map((each) => each.propertyValuesStr)).toEqual(
    ['L3', 'L2', 'L1'].map((size) => `红/${size}`),
  )
  // Specs are quoted by ascending unit id, so 12 precedes the main unit 35, and the SKU without a
  // unit comes last with price 0 and an empty unit. Units of plain goods stay in the order in
  // which they arrived.
  expect(quotedGoods([withSpecs, plain])).toEqual([
    { goodsSn: 'S2', quantity: 1, price: 8, unitId: 12 },
    { goodsSn: 'S3', quantity: 1, price: 8, unitId: 35 },
    { goodsSn: 'S1', quantity: 1, price: 0, unitId: '' },
    { goodsSn: 'A', quantity: 1, price: 6, unitId: 35 },
    { goodsSn: 'A', quantity: 1, price: 70, unitId: 12 },
  ])
})
