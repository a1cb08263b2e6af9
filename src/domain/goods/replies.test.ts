import { expect, it, vi } from 'vitest'
import { getClientItems } from './api/clientItems'
import { getAllBlandList, getUnits } from './api/dictionaries'
import { getGoodsStoredCount } from './api/stock'
import { loadGoodsDetail } from './goodsDetail/loadGoodsDetail'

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

it('opens the page of a SKU of which nothing else can be read', async () => {
  const sku = { goodsVO: { id: '7', goodsSn: 'A', name: '水', tradePrice: 2 } }
  answer((address) => (address.includes('getGoodsSkuJsonById') ? sku : { statusCode: 0 }))
  const shown = { goods: { id: 7, name: '水' }, stockRows: undefined, clientItems: [], media: [] }
  expect(await loadGoodsDetail(7)).toMatchObject(shown)
})
