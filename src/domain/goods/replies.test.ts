/*
 * Runs the real request and loading functions against a stubbed `fetch`, to pin down how they cope
 * with replies that are empty, refused, partial or typed differently. A test first calls `answer`
 * with a function from address to body, then calls the code and compares the result. The last
 * group feeds one consistent goods item through several requests and checks that its parts still
 * find each other.
 */
import { describe, expect, it, vi } from 'vitest'
import { getClientItems } from './api/clientItems'
import { getAllBlandList, getUnits } from './api/dictionaries'
import { getStockRows } from './api/list'
import { getPropertyDetailById, getSpecTemplates } from './api/specs'
import { getEditedSerialGroups, getGoodsStoredCount } from './api/stock'
import { loadGoodsDetail } from './goodsDetail/loadGoodsDetail'
import { loadStoredDraft } from './goodsEdit/loadStoredDraft'
import { startCorrection } from './pickers/stock'
import { refreshValues } from './rules/specChoice'

/**
 * Replaces the global `fetch`. A new `Response` is built for every request, since a body can be
 * read only once.
 */
function answer(bodyOf: (address: string) => object | null) {
  vi.stubGlobal('fetch', async (address: string) => new Response(JSON.stringify(bodyOf(address))))
}

it.each([
  ['client categories', () => getClientItems({ fresh: true }), []],
  ['brands', getAllBlandList, []],
  ['units', getUnits, []],
  ['the stock of a count', () => getGoodsStoredCount(1, 'A'), undefined],
])('takes {} and null for %s that are not told', async (_, request, expected) => {
  for (const body of [{}, null]) {
    answer(() => body)
    expect(await request()).toEqual(expected)
  }
})

it('counts a SKU too that no warehouse has ever held', async () => {
  const held = [{ goodsSn: 'A', goodsStoredVOList: [{ storehouseId: 8, number: 5 }] }]
  const object = { goodsStoreHouoseDTOList: held }
  // The stock request gets the envelope; any other address, such as that of the warehouses, gets
  // an empty list.
  answer((address) => (address.includes('getSpuStored') ? { statusCode: 1, object } : []))
  const { stock } = await startCorrection(5, ['B', 'A'])
  // The result follows the order asked for, B before A, and not that of the reply. B is not among
  // the held SKUs and so gets an empty list.
  expect(stock).toEqual([{ goodsSn: 'B', goodsStoredVOList: [] }, held[0]])
})

it('imports a ready-made spec just as it was offered', async () => {
  // The null `unit` matters: the entry must keep it, not lose it or have it filled with a default.
  const entry = { name: '鞋码', unit: null }
  answer(() => [entry])
  expect((await getSpecTemplates()).map((template) => template.entry)).toEqual([entry])
})

it('takes no refusal of serial numbers for goods without stock', async () => {
  // The rejection has to carry the cloud's own `content`, so that a refusal is not mistaken for an
  // empty list.
  answer(() => ({ statusCode: 0, content: '请稍后再试' }))
  await expect(getEditedSerialGroups('A')).rejects.toThrow('请稍后再试')
})

it('opens the page of a SKU of which nothing else can be read', async () => {
  const sku = { goodsVO: { id: '7', goodsSn: 'A', name: '水', tradePrice: 2 } }
  // Only the SKU itself is answered and everything else is refused. Its id comes as the text '7'
  // and is expected as the number 7.
  answer((address) => (address.includes('getGoodsSkuJsonById') ? sku : { statusCode: 0 }))
  const shown = { goods: { id: 7, name: '水' }, stockRows: undefined, clientItems: [], media: [] }
  expect(await loadGoodsDetail(7)).toMatchObject(shown)
})

describe('goods of which each reply names its ids in another form', () => {
  const value = { id: 11, propertyId: 1, groupId: 4, name: '红' }
  const sku = {
    goodsVO: {
      id: 7,
      spuId: 5,
      goodsSn: 'A',
      name: 'T恤',
      skuEnable: 1,
      skuProperty: JSON.stringify([{ pid: '1', pname: '颜色', vid: '11', vname: '红' }]),
    },
    goodsUnitList: [
      { unitId: 3, main: 1, salePrice: 2, barCode: '690' },
      { unitId: 9, main: 0, rate: 24, salePrice: 40, barCode: '691' },
    ],
    goodsClientItemList: [{ clientItemId: 6, unitId: 9, price: 36 }],
  }
  // Here `id` is the record's own number (21, 22) and `unitId` the unit's (3, 9). The SKU's units
  // and client prices refer to `unitId`, so joining by `id` would find nothing.
  const units = [
    { id: 21, unitId: 3, main: 1, name: '件' },
    { id: 22, unitId: 9, main: 0, name: '箱', rate: 24 },
  ]
  const spec = { propertyId: 1, propertyName: '颜色', values: [value] }
  const replies: Record<string, object> = {
    'v2/goods/getSpuDetail': {
      statusCode: 1,
      object: { spuQueryVO: { id: 5, skuEnable: 1, specList: [spec] }, goodsSkuList: [sku] },
    },
    getGoodsUnit: { statusCode: 1, object: units },
    getPropertyDetailById: {
      statusCode: 1,
      object: { propertyValueGroupVOList: [{ id: 4 }], propertyValueVOList: [value] },
    },
    getGoodsStoredCountInfo: [{ storehouseId: 8, number: 500 }],
  }
  const storehouses = [{ id: 8, name: '总仓', status: 1 }]
  // Turns the values of keys named `id` or ending in `Id` into texts, at any depth: `unitId: 9`
  // becomes '9', while `rate: 24` stays a number. The JSON text in `skuProperty` is left as it is;
  // its ids are texts from the start.
  const withTextIds = (body: object) =>
    JSON.parse(JSON.stringify(body, (key, id) => (/^id$|Id$/.test(key) ? String(id) : id)))

  // One run per reply, with only that reply's ids as texts. The others keep numbers, so a strict
  // comparison between two replies would fail in some run.
  it.each(Object.keys(replies))(
    'keeps prices, specs and stock together (%s in texts)',
    async (texts) => {
      answer((address) => {
        const path = Object.keys(replies).find((part) => address.includes(part)) ?? ''
        const others = address.includes('storehouse') ? storehouses : { statusCode: 1 }
        const body = replies[path] ?? others
        return path === texts ? withTextIds(body) : body
      })
      const { unitList, selectedSpecList, defaultSpecList } = await loadStoredDraft({ spuId: 5 })
      // Prices are looked up by the unit's `key`, so a key built differently in the unit list and
      // in the SKU shows up as undefined.
      const [piece, box] = unitList.map(({ key }) => selectedSpecList[0]?.units[key])
      expect(piece).toMatchObject({ salePrice: 2, barCode: '690' })
      // The price 36 for client category 6 was sent with `unitId` 9 and must land on the box, not
      // on the piece.
      expect(box).toMatchObject({ salePrice: 40, barCode: '691', clientPrices: { 6: 36 } })
      const chosen = defaultSpecList.flatMap(({ values }) => values)
      // The chosen value stems from the SKU's or item's specs and is matched against the
      // separately read spec; a mismatch of 11 and '11' would leave none.
      expect(refreshValues(chosen, await getPropertyDetailById(1))).toHaveLength(1)
      // The warehouse name comes from another reply, joined through warehouse 8.
      expect(await getStockRows('A')).toMatchObject([{ storehouseName: '总仓', number: 500 }])
    },
  )
})
