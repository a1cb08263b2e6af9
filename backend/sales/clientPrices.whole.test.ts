/*
 * Runs the sale editor's line store and goods picker against a connected shop, to check prices and
 * discounts when a client is chosen, when pages load and when requests fail. orderFor builds the
 * store for a client and hands out the few steps the tests combine: choose changes the client,
 * loadPage fetches a page of goods, and box reads the line under test.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { documentTarget } from '@/domain/lines/goodsPicker/documentTarget'
import { LineStore } from '@/domain/lines/store/lineStore'
import { saleLinePolicy, setClient } from '@/features/sales/linePolicy'
import { getClientPricing } from '@/features/sales/pricingApi'
import { takesPoints } from '@/features/sales/rules/pricing'
import { diraServices, RequestError } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { CLIENTS, STOREHOUSES } from '../books/seed/fixed'
import { connectShop } from '../connectShop'

vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  // Its timer would ring after the page has gone.
  toastShow: vi.fn(),
}))

const { water, giftBox } = GOODS

beforeEach(() => {
  connectShop()
  ServerConfig.businessConfigValue = { defaultLastPrice: 1 }
})

async function orderFor(clientId: number) {
  const store = new LineStore(saleLinePolicy())
  const context = { partyId: 0, storehouseId: STOREHOUSES.main.id }
  async function choose(id: number, freshPrice = false) {
    const { terms, offers } = await getClientPricing(id, store.loadedGoods)
    setClient(store, terms, offers, freshPrice)
    context.partyId = id
  }
  await choose(clientId)
  const ways = { listsBought: true, takeCode: vi.fn() }
  const picker = documentTarget({ store, context: () => context }, ways)
  // Looked up on each call, because the entry is absent until a page has been loaded.
  const box = () => store.entryOf(water.goodsSn)?.unitList.find((line) => !line.main)
  return { store, choose, box, loadPage: () => picker.findPage('single', { page: 1 }) }
}

it('prices a page for the client and the running discount, with one request of each kind', async () => {
  const { store, box, loadPage } = await orderFor(CLIENTS.debtor.id)
  // Set after the client is chosen, so the four calls counted below belong to the page alone.
  const spies = [vi.spyOn(diraServices, 'postEncode'), vi.spyOn(diraServices, 'postArrParamEncode')]
  await loadPage()
  expect([box()?.price, store.lineOfUnit(giftBox.goodsSn)?.discount]).toEqual([40, 80])
  expect(spies.flatMap((spy) => spy.mock.calls)).toHaveLength(4)
})

it('offers no goods while their prices for the client are missing', async () => {
  const { store, loadPage } = await orderFor(CLIENTS.debtor.id)
  vi.spyOn(diraServices, 'postArrParamEncode').mockRejectedValue(new Error('lost'))
  await expect(loadPage()).rejects.toThrow('lost')
  expect(store.loadedGoods).toEqual([])
})

it('leaves a line its limited-time discount when that cannot be read for the next client', async () => {
  const { store, choose, loadPage } = await orderFor(CLIENTS.debtor.id)
  await loadPage()
  // Fails one request only, so what is asked after it gets its normal answer.
  vi.spyOn(diraServices, 'postArrParamEncode').mockRejectedValueOnce(new RequestError('noReply'))
  await choose(0, true)
  expect(store.lineOfUnit(giftBox.goodsSn)?.discount).toBe(80)
})

it('asks again for a page that was on its way when the client was chosen', async () => {
  const { store, box, loadPage } = await orderFor(0)
  const { terms, offers } = await getClientPricing(CLIENTS.debtor.id, [])
  // The page is asked for while the anonymous client is chosen, and the client changes before it
  // arrives. 40 is the debtor's price, so the first answer cannot have been used as it was.
  const loading = loadPage()
  setClient(store, terms, offers)
  await loading
  expect(box()?.price).toBe(40)
})

// 40 is the debtor's price and stays without freshPrice. With it the box falls back to 45, its
// price without that client.
it.each([
  [false, 40],
  [true, 45],
])(
  'leaves the anonymous client only a price that is kept on request (%s)',
  async (freshPrice, price) => {
    const { store, choose, box, loadPage } = await orderFor(CLIENTS.debtor.id)
    await loadPage()
    store.setQuantity(box()!, 1)
    await choose(0, freshPrice)
    expect(box()).toMatchObject({ price, clientPrice: undefined })
    // The line has a quantity of 1, so the 0 does not come from an empty order.
    expect(store.subtotal(takesPoints).totalAmount).toBe(0)
  },
)
