/*
 * Tests how the rows of a paper become goods items that are linked, new or waiting, and what
 * becomes of prices, numbers and typed figures as that changes. `answer` replaces `fetch` with
 * fixed replies, and `importOf` builds a paper from a few rows and reads it, so each test states
 * just its rows and what the company is said to have. Many cases run on both roads, which must
 * agree. Rights and settings are shared by all tests, so a test that changes them has to put them
 * back.
 */
import { expect, it, vi } from 'vitest'
import { AppContext } from '@/foundation/core/appContext'
import type { Right } from '@/foundation/core/constants/rights'
import { sleep } from '@/foundation/core/time/clock'
import { CLASSIC, type Road, RULED } from '../roads'
import { withUnits } from '../rules/editing/mainUnit'
import { goods, LISTS, option, read } from '../rules/fixtures'
import type { ImportItem, RecognisedRow, ThirdPartyImport } from '../types'
import { useImportItems } from './useImportItems'

/**
 * The box costs 24 and holds 12 pieces at 2 each, which fits the unit relation in the replies
 * below.
 */
const BOX = { goodsSn: 'A1', unitId: 2, main: 0, skuEnable: 0, factoryPrice: 24 }
const PIECE = { goodsSn: 'A1', unitId: 1, main: 1, skuEnable: 0, factoryPrice: 2 }

/** Goods as the company's cloud is known to name them. */
const SPARSE = { spuId: 70, isOnSale: 1, optionList: [PIECE, BOX] }
/**
 * Goods with a name and a single SKU. `more` is spread last, so it can replace the id, the options
 * or whether the goods are on sale; without it the id is 70.
 */
const named = (name: string, goodsSn: string, more = {}) => ({
  ...SPARSE,
  name,
  optionList: [{ ...PIECE, goodsSn, goodId: 7 }],
  ...more,
})

// The company has its goods numbers given.
AppContext.industryConfig = { ...AppContext.industryConfig, showGoodsSn: false }

// With this right the user sees what goods cost, so prices are not blanked in the tests below.
AppContext.rights = new Set(['goodsManPurchasePrice'])

/**
 * Counts the requests that are open now, and the most that were open at once since the last
 * `answer`.
 */
const requests = { open: 0, most: 0 }

/**
 * An empty list means that the company knows no such goods. `undefined` makes the query itself
 * fail, which must not be taken for the same thing.
 */
function answer(found: object[] | undefined) {
  requests.most = 0
  const replies: Record<string, unknown> = {
    aiQueryGoodsList: found ? { statusCode: 1, object: found } : { statusCode: 0, content: '忙' },
    getAllUnitJSON: LISTS.units,
    getSpuDetail: {
      statusCode: 1,
      object: {
        skuSelectVOList: { optionList: [PIECE, BOX].map((sku) => ({ ...sku, goodId: 7 })) },
      },
    },
    getAllGoodsUnitRelated: { statusCode: 1, object: [{ unitFrom: 2, unitTo: 1, rate: 12 }] },
    generateGoodsSnByNextNumber: {
      statusCode: 1,
      object: { nextNumber: 9, goodSns: ['N1', 'N2', 'N3'] },
    },
  }
  // The reply is chosen by the last part of the path before `.ac`. A `New` at its end is cut off,
  // so both spellings of a request share one reply, and a request without a reply of its own gets
  // bare success.
  vi.stubGlobal('fetch', async (address: string) => {
    const [, name = ''] = /(\w+)\.ac/.exec(address) ?? []
    // The request is counted as open before the pause, so that requests sent together are seen to
    // overlap.
    requests.most = Math.max(requests.most, ++requests.open)
    await sleep(0)
    requests.open--
    return new Response(JSON.stringify(replies[name.replace(/New$/, '')] ?? { statusCode: 1 }))
  })
}

const ROADS: [string, Road][] = [
  ['as the page reads it', CLASSIC],
  ['with match rules', RULED],
]

/**
 * Rows are dresses, two of each, unless they say otherwise. The same lines serve as both lists of
 * the paper, so either road finds them. The paper is returned too, so that a test can read it a
 * second time.
 */
async function importOf(road: Road, rows: Partial<RecognisedRow>[], found?: object[]) {
  answer(found)
  const lines = rows.map((row) => read({ goodsName: '连衣裙', quantity: 2, ...row }))
  const bindAttrs = ['goodsName', 'goodsSn']
  const paper = {
    goodsList: lines,
    ruledGoodsList: lines,
    bindAttrs,
  } as unknown as ThirdPartyImport
  const goodsOfPaper = useImportItems(road, paper, LISTS)
  await goodsOfPaper.readPaper()
  return { ...goodsOfPaper, paper }
}

/**
 * Sums up what became of an item: the id of its linked goods, `new` if it is ticked without a
 * link, or `waits` if the user has yet to decide.
 */
const becomes = ({ relationGoodsSpuId, checked }: ImportItem) =>
  relationGoodsSpuId ?? (checked ? 'new' : 'waits')

it('goods that were renamed and stored are found again when the paper is read anew', async () => {
  const first = await importOf(RULED, [{ goodsName: '茶' }, { goodsName: '咖啡' }], [])
  // The item is stored under another name than the paper has for it.
  first.keepStored('茶', goods([option()], { name: '龙井茶' }))

  // A fresh import on the same paper starts without the items of the first, yet it must show the
  // stored name and leave the other goods as they were.
  const again = useImportItems(RULED, first.paper, LISTS)
  await again.readPaper()
  expect(again.items.value.map(({ goodsName }) => goodsName)).toEqual(['龙井茶', '咖啡'])
})

it.each(ROADS)(
  '%s, goods are known by their number where the cloud names nothing else',
  async (_, road) => {
    // The find has no name, so the number A1 must make the match, and the name then comes from the
    // row. The row counts in boxes and gets their rate of 12.
    const { items } = await importOf(road, [{ goodsSn: 'A1', unitName: '箱' }], [SPARSE])
    expect(items.value).toMatchObject([
      {
        relationGoodsSpuId: 70,
        relationGoodsName: '连衣裙',
        goodsList: [{ goodId: 7, unitName: '箱', rate: 12, checked: true }],
      },
    ])
  },
)

it.each(ROADS)('%s, a printed price counts for who sees or may change prices', async (_, road) => {
  async function pricesFor(...rights: Right[]) {
    AppContext.rights = new Set(rights)
    // One row is a purchase and the other, with a negative quantity, a return, as the right to
    // change prices is checked for each kind.
    const rows = [1, -1].map((quantity) => ({ goodsSn: 'A1', unitName: '箱', quantity, price: 3 }))
    // The SKU has no cost of its own here, so a price in the result can only be the printed one.
    const option = { ...BOX, factoryPrice: undefined }
    const found = [{ ...SPARSE, optionList: [{ ...option, goodId: 7 }] }]
    const { items } = await importOf(road, rows as Partial<RecognisedRow>[], found)
    return items.value.flatMap(({ goodsList }) => goodsList.map(({ price }) => price))
  }
  const before = AppContext.rights
  // The first right gives neither row its price. The second covers changing purchase prices, so
  // the return stays empty. Whoever sees what goods cost gets both.
  expect(await pricesFor('purchaseOrderPurchasePrice')).toEqual(['', ''])
  expect(await pricesFor('purchaseOrderChangePriceByUnitPrice')).toEqual([3, ''])
  expect(await pricesFor('goodsManPurchasePrice')).toEqual([3, 3])
  AppContext.rights = before
})

it('a rate that is corrected in the list corrects what its unit costs', async () => {
  const rows = [{ goodsSn: 'A1', unitName: '箱' }]
  const { items, complete } = await importOf(RULED, rows, [SPARSE])
  await complete('连衣裙', (item) =>
    withUnits(item, {
      unitInfoList: item.unitInfoList.map((unit) => (unit.main ? unit : { ...unit, rate: 24 })),
      goodsUnitRelatedList: [{ unitFrom: 2, unitTo: 1, rate: 24 }],
    }),
  )
  // The piece still costs 2, so a box of 24 costs 48, where it was 24 at a rate of 12.
  expect(items.value[0]?.skuList.map(({ factoryPrice }) => factoryPrice)).toEqual([2, 48])
})

// Each case names its rows, what the company answers and what becomes of each item. Two rows of
// one name form one item, so two numbers give a single `waits`. Any doubt makes an item wait:
// several candidates, stopped goods, a find without a name or a query that failed.
it.each<[string, Partial<RecognisedRow>[], object[] | undefined, unknown[]]>([
  ['nobody knows', [{}, { goodsName: '茶' }], [], ['new', 'new']],
  ['of two numbers under one name', [{ goodsSn: 'A01' }, { goodsSn: 'A02' }], [], ['waits']],
  [
    'that may be either of two',
    [{ goodsSn: 'A01' }, { goodsSn: 'A02' }],
    [named('连衣裙', 'A01'), named('连衣裙', 'A02', { spuId: 71 })],
    ['waits'],
  ],
  [
    'that are stopped',
    [{}, { goodsName: '茶' }],
    [named('连衣裙', 'A', { isOnSale: 0 })],
    ['waits', 'new'],
  ],
  ['that a nameless find may be', [{}, { goodsName: '茶' }], [SPARSE], ['waits', 'waits']],
  ['while the company could not be asked', [{}], undefined, ['waits']],
])('new goods are made only of what is surely new: goods %s', async (_, rows, found, expected) => {
  for (const [, road] of ROADS) {
    const { items } = await importOf(road, rows, found)
    expect(items.value.map(becomes)).toEqual(expected)
  }
})

it.each(ROADS)(
  '%s, goods that wait go on waiting while others become new by hand',
  async (_, road) => {
    const rows = [{ goodsSn: 'A01' }, { goodsSn: 'A02' }, { goodsName: '茶' }]
    const { items, unlink } = await importOf(road, rows, [named('茶', 'T1')])
    expect(items.value.map(becomes)).toEqual(['waits', 70])
    // Unlinking one item must not let the other, which is still undecided, become new along with
    // it.
    await unlink('茶')
    expect(items.value.map(becomes)).toEqual(['waits', 'new'])
  },
)

it('with match rules, an item is in with its rows, which keep what was typed as their link changes', async () => {
  const rows = [{ goodsName: '茶', unitName: '件', price: 3 }]
  const { items, ...list } = await importOf(RULED, rows, [named('茶', 'T1')])
  const item = () => items.value[0]!
  // The tick of the item, the tick of its row and the quantity that counts must move together.
  const inOrder = () => [item().checked, item().goodsList[0]?.checked, item().purcharseNum]
  await list.toggleItem(item())
  expect(inOrder()).toEqual([false, false, 0])
  await list.toggleItem(item())
  expect(inOrder()).toEqual([true, true, 2])

  // 7 at 4 each makes 28. Both figures were typed, so the total must be the same after the link is
  // undone and after a new one is made.
  list.setQuantity(item(), item().goodsList[0]!, 7)
  list.setPrice(item(), item().goodsList[0]!, 4)
  await list.unlink('茶')
  expect(item()).toMatchObject({ goodsRelationType: '', totalAmount: 28 })
  // A picture of new goods would pass for that of the company's goods, which is not changed.
  list.change('茶', (one) => ({ ...one, imgList: [{ imgId: 1, url: 'new' }] }))
  list.linkByHand('茶', goods([option()]))
  // Linking drops the picture that was added while the item was new.
  expect(item()).toMatchObject({ goodsRelationType: 'manual', totalAmount: 28, imgList: [] })
})

it('goods that are completed in the list take the number on the paper, unless others have it', async () => {
  const rows = ['茶', '咖啡'].map((goodsName) => ({ goodsName, goodsSn: 'P7', unitName: '扎' }))
  const { items, complete } = await importOf(RULED, rows, [])
  const unit = { unitId: 9, unitName: '扎', main: 1, rate: 1, isNew: true } as const
  // The items are completed one after another, so the second finds P7 taken by the first and gets
  // N1, the first generated number.
  for (const { key } of items.value)
    await complete(key, (item) =>
      withUnits(item, { unitInfoList: [unit], goodsUnitRelatedList: [] }),
    )
  expect(items.value.map(({ goodsSn }) => goodsSn)).toEqual(['P7', 'N1'])
})

it('goods that only a barcode of the whole goods can have found are not made anew', async () => {
  const rows = [{ goodsName: '新茶', spuBarCode: '69' }, { goodsName: '咖啡' }]
  const { items } = await importOf(RULED, rows, [named('龙井', 'T1')])
  // The find has another name, but it may have been found by the barcode 69, so the tea waits. The
  // coffee has no barcode that could have led there and is new.
  expect(items.value.map(becomes)).toEqual(['waits', 'new'])
})

it('the goods of a long paper are asked for a few at a time', async () => {
  // Each row finds goods of its own, so there are 30 items whose details have to be requested.
  const rows = Array.from({ length: 30 }, (_, number) => ({ goodsName: `茶${number}` }))
  const found = rows.map(({ goodsName: name }, number) => ({
    ...SPARSE,
    name,
    spuId: 100 + number,
  }))
  const { items } = await importOf(CLASSIC, rows, found)
  // The ids run from 100 to 129 in the order of the rows, so asking in groups must not mix up the
  // answers.
  expect(items.value.map(becomes)).toEqual(found.map(({ spuId }) => spuId))
  expect(requests.most).toBeLessThan(10)
})
