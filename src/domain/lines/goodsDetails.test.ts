/*
 * Checks the requests for goods, stock and serial numbers against canned replies. Each test
 * replaces `postEncode`, `post` or both on `diraServices`, calls the real function, then looks at
 * the form that was sent or at what the reply left in the result or the `LineStore`. The tests
 * share the clock and the company's settings, so both are put back after each one.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { diraServices, RequestError } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getGoodsListStoredCount, getUnitsOf, reloadStock } from './goodsDetails'
import { LineStore } from './store/lineStore'
import { PLAIN_POLICY } from './rules/policy'
import { SAMPLE_BOX, sampleLine, sampleRow } from './rules/sampleGoods'
import { searchGoods, selectGoods } from './search/api'
import { getOfferedSerialNos } from './serialNoApi'

afterEach(() => {
  vi.useRealTimers()
  ServerConfig.companyConfigData = {}
})

// At 300 ids a page, 650 goods make pages of 300, 300 and 50. Each asks for 30 units per good,
// hence 9000, 9000 and 1500, and -1 stands in where the document has no warehouse.
it('loads 650 goods in three pages', async () => {
  vi.useFakeTimers()
  const post = vi.spyOn(diraServices, 'postEncode').mockResolvedValue({ optionList: [sampleRow()] })
  const rows = getUnitsOf(
    Array.from({ length: 650 }, (_, goodId) => ({ goodId, goodsSn: `G${goodId}` })),
    { partyId: 0, source: {} },
  )
  // The loader pauses before the second and third page. On the fake clock those pauses end only
  // when the timers are run, so awaiting `rows` first would hang.
  await vi.runAllTimersAsync()
  expect(await rows).toHaveLength(3)
  expect(post.mock.calls.map(([, form]) => form)).toMatchObject(
    [9000, 9000, 1500].map((pageSize) => ({ pageSize, storehouseId: -1 })),
  )
})

// The page size for one good is the larger of the limit and 30: a limit of 2 still asks for 30, a
// limit of 40 asks for 40.
it.each([
  [2, 30],
  [40, 40],
])('finds all units of goods to which no more than %d may be added', async (limit, pageSize) => {
  ServerConfig.companyConfigData = { unitNumberLimitObjConfigValue: limit }
  const post = vi.spyOn(diraServices, 'postEncode').mockResolvedValue({ optionList: [sampleRow()] })
  await getUnitsOf([{ goodId: 1, goodsSn: 'A' }], { partyId: 0, source: {} })
  expect(post.mock.lastCall?.[1]).toMatchObject({ pageSize })
})

it.each([
  [1, { number: 7, unitList: [{ quantity: 1 }, { unitName: '箱' }] }],
  [2, { number: 100, unitList: [{ quantity: 1 }] }],
])('takes the stock of warehouse 1 only while the order is there (%d)', async (now, expected) => {
  const optionList = [sampleRow({ number: 7 }), sampleRow({ ...SAMPLE_BOX, number: 7 })]
  vi.spyOn(diraServices, 'postEncode').mockResolvedValue({ optionList })
  vi.spyOn(diraServices, 'post').mockResolvedValue({ statusCode: 1 })
  const store = new LineStore(PLAIN_POLICY)
  store.load([sampleLine()])
  const context = { partyId: 0, storehouseId: 1 }
  const reloading = reloadStock(store, () => context)
  // `reloadStock` copies the context before its first await, so this change falls between question
  // and answer. With 1 the warehouse is the same, and the stock of 7 and the box arrive; with 2
  // the answer is dropped and the line keeps its 100.
  context.storehouseId = now
  await reloading
  expect(store.entryOf('A')).toMatchObject(expected)
})

it('knows no stock where that of the new warehouse could not be read', async () => {
  vi.spyOn(diraServices, 'postEncode').mockRejectedValue(new RequestError('noReply'))
  vi.spyOn(diraServices, 'post').mockResolvedValue({ statusCode: 1 })
  const store = new LineStore(PLAIN_POLICY)
  store.load([sampleLine()])
  const reloading = reloadStock(store, () => ({ partyId: 0, storehouseId: 1 }))
  await expect(reloading).rejects.toThrow('网络')
  expect(store.lines).toMatchObject([{ quantity: 1, number: undefined }])
})

it('sends no kind of order with a search for a document that has none', async () => {
  const post = vi.spyOn(diraServices, 'postEncode').mockResolvedValue({})
  const asker = { partyId: 0, source: {} }
  await searchGoods('single', { page: 1 }, asker)
  await selectGoods({ page: 1 }, asker)
  for (const [, form] of post.mock.calls) expect(form).not.toHaveProperty('orderType')
})

it.each([{}, []])('after the reply %j there is no stock, and a refusal is told', async (reply) => {
  const post = vi.spyOn(diraServices, 'postEncode').mockResolvedValue(reply)
  expect((await getGoodsListStoredCount(1, ['A'])).get('A')).toMatchObject({ number: 0 })
  post.mockResolvedValue({ statusCode: 0, content: '无权限' })
  await expect(getGoodsListStoredCount(1, ['A'])).rejects.toThrow('无权限')
})

// Y names no warehouse and is offered both times, X lies in warehouse 2 and needs `returned`, and
// the record without a serial number is left out both times.
it('offers no serial number of another warehouse, unless it comes back from its buyer', async () => {
  const object = [{ storehouseId: 1 }, { storehouseId: 2, serialNo: 'X' }, { serialNo: 'Y' }]
  vi.spyOn(diraServices, 'post').mockResolvedValue({ statusCode: 1, object })
  const offered = async (side?: 'returned') =>
    (await getOfferedSerialNos('A', { storehouseId: 1 }, side)).map(({ serialNo }) => serialNo)
  expect([await offered(), await offered('returned')]).toEqual([['Y'], ['X', 'Y']])
})
