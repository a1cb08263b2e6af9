/*
 * Checks how sparsely filled replies become records, above all that an untold value stays apart
 * from a real 0 or an empty text. Several cases carry the record on into the draft, price and save
 * rules, because a default set too early would only do harm there.
 */
import { expect, it } from 'vitest'
import { clientPricesByUnit } from '../rules/skuFacts'
import { copyOfDraft, draftOfStored } from '../rules/draft/draftOfStored'
import { toGoodsSpuInfo } from '../rules/draft/goodsRecord'
import { newUnitRow } from '../rules/unitChain'
import { toListRow, toMediaList, toSkuDetail, toSpuDetail } from './records'

it('takes no missing figure of a list row for 0', () => {
  // `number` is null and `tradePrice` is absent, and both must end as undefined, while the 0 of
  // `factoryPrice` is a real price. `goodId` falls back to `id`.
  const row = toListRow({ id: 7, name: null, imagine: 'a.png', number: null, factoryPrice: 0 })
  expect(row).toMatchObject({ goodId: 7, name: '', picture: 'a.png', isOnSale: 1, factoryPrice: 0 })
  expect([row.number, row.tradePrice]).toEqual([undefined, undefined])
})

// -1 is an answer, no category, and gives an empty list. Null is no answer and must stay
// undefined.
it.each([
  [3, [3]],
  [-1, []],
  [null, undefined],
])('reads the lone category %s of a bare SKU as %j', (categoryId, categoryIds) => {
  const sku = toSkuDetail({ goodsVO: { name: '水', remark: null, categoryId }, goodsExtraVO: null })
  expect(sku?.goodsVO).toMatchObject({ originalName: '水', categoryIds })
})

it.each([
  [1, 1],
  ['0', 0],
  [2, 0],
  [null, undefined],
])('reads the state %s of a SKU as %s', (sent, isOnSale) => {
  // `JSON.parse` returns `any`, which lets the text '0' past the type check, as a real reply could
  // bring it.
  const goodsVO = JSON.parse(JSON.stringify({ isOnSale: sent }))
  expect(toSkuDetail({ goodsVO })?.goodsVO.isOnSale).toBe(isOnSale)
})

it('starts the copy of a goods item with what new goods have where the reply told nothing', () => {
  // The SKU tells only its id, so the remaining fields must come from the defaults for new goods.
  // `specs` is set by hand to show that a known value survives the copy.
  const stored = draftOfStored(toSpuDetail({ goodsSkuList: [{ goodsVO: { id: 7 } }] }), [])
  const { good } = copyOfDraft({ ...stored, good: { ...stored.good, specs: '550ml' } })
  expect(good).toMatchObject({ specs: '550ml', remark: '', serialnoEnable: 0, showOrder: 100 })
})

it('gives a client price without a unit to the main unit, and an empty one to nobody', () => {
  const sku = toSkuDetail({
    goodsVO: {},
    goodsUnitList: [{ unitId: 5, main: 1 }],
    goodsClientItemList: [
      { clientItemId: 1, price: '4.50', unitId: null },
      { clientItemId: 2, price: '', unitId: 5 },
    ],
  })
  // The grades stand in the order of the expected prices: grade 1 gets 4.5 on the main unit
  // although its `unitId` is null, and grade 2 gets undefined, not 0.
  const grades = [1, 2].map((id) => ({ id, name: '' }))
  const [main] = clientPricesByUnit(sku!, grades)
  expect(main?.prices.map(({ price }) => price)).toEqual([4.5, undefined])
})

it('prices the main unit from the SKU where the units bring no prices, and no other at 0', () => {
  // The second unit must not be priced by its rate: neither 2 nor 24 × 2 = 48 may appear there.
  const sku = toSkuDetail({
    goodsVO: { tradePrice: 2, factoryPrice: 1.1, barCode: '690' },
    goodsUnitList: [{ main: 1 }, { main: 0, rate: 24 }],
  })
  expect(sku?.goodsVO.tradePrice).toBe(2)
  expect(sku?.goodsUnitList).toMatchObject([
    { salePrice: 2, factoryPrice: 1.1, barCode: '690' },
    { salePrice: undefined, factoryPrice: undefined, barCode: null },
  ])
})

it('keeps a picture under either name of its address', () => {
  // The second entry has only `imgUrl`, and the third has no address at all and must drop out.
  const goodsAlbumList = [{ url: 'a' }, { url: null, imgUrl: 'b' }, {}]
  const media = toMediaList({ goodsAlbumList, goodsVideoList: null })
  expect(media.map(({ url }) => url)).toEqual(['a', 'b'])
})

it('saves nothing that the reply has not told', () => {
  const told = { goodsVO: { id: 7, goodsSn: 'A', blandId: 3 }, goodsExtraVO: { id: 7 } }
  const draft = draftOfStored(toSpuDetail({ goodsSkuList: [told] }), [newUnitRow(1)])
  // The round trip through JSON drops keys whose value is undefined, so the `in` check below sees
  // just what a request body would hold.
  const sent = JSON.parse(JSON.stringify(toGoodsSpuInfo(draft, [])))
  const [{ goodModel, goodsExtra, ...lists }] = sent.goodsSkuInsertDTOList
  const untold = [
    'isOnSale',
    'remark',
    'weight',
    'wechatShopOnsaleStatus',
    'postStatus',
    'shelfLife',
    'clientPointGoods',
  ]
  // Merging the three levels lets one check cover them all. The `blandId` expected below proves
  // that told values do get through.
  const members = { ...goodModel, ...goodsExtra, ...lists }
  expect(untold.filter((member) => member in members)).toEqual([])
  expect(goodModel.blandId).toBe(3)
  expect(sent).not.toHaveProperty('categoryIds')
  expect(sent).not.toHaveProperty('attributes')
})

it('reads the specs from the SKUs where the goods item does not list them', () => {
  // Both SKUs share pid '1', so they must give one spec with two values, and the text ids must
  // come out as numbers.
  const sku = (vid: string, vname: string) => ({
    goodsVO: { skuProperty: JSON.stringify([{ pid: '1', pname: '颜色', vid, vname }]) },
  })
  const { specList } = toSpuDetail({ goodsSkuList: [sku('3', '红'), sku('4', '黑')] }).spuQueryVO
  expect(specList).toMatchObject([{ propertyId: 1, values: [{ id: 3 }, { id: 4, name: '黑' }] }])
})
