/*
 * Checks how the stock APIs read replies, above all what they make of fields that are absent or
 * null. Each test replaces fetch with a fixed reply, calls the real API function and compares the
 * result. The reply is built inside the stub, because a Response body can be read only once and a
 * test may make two requests.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { toEditedLine } from '@/domain/lines/rules/savedLines'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getCount } from './counts/api'
import { getBatchStockPage, getGoodsBatchPage } from './queries/api'
import { getTransfer } from './transfers/api'
import { waitingStatus } from './transfers/texts'
import { transferPolicy } from './transfers/transferEdit/editorKind'

// One test sets the precision to 0, and this shared setting would otherwise carry over into the
// tests after it.
afterEach(() => void (ServerConfig.quantityPrecision = 2))

// The stored copy must equal the reply exactly, without fields filled in by the reading. An absent
// transferNumber stays undefined and does not become 0.
it('sends back of a transfer what the cloud has told of it, and no more', async () => {
  const order = { orderNo: 'DB1', status: 1, woutNumber: 3 }
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ statusCode: 1, order })))
  const transfer = await getTransfer('DB1')
  expect(transfer.stored).toEqual(order)
  expect(transfer.order.transferNumber).toBeUndefined()
})

// Absent and null differ for the remark: absent keeps the known one, null empties it. For the
// warehouse both keep the known 2, and the string "3" is read as the number 3.
it.each([
  [{}, 2, '二楼'],
  [{ storehouseId: null, remark: null }, 2, ''],
  [{ storehouseId: '3', remark: '三楼' }, 3, '三楼'],
])('of a count that is read again and comes with %j, knows the rest', async (sent, ...now) => {
  const reply = { order: { orderNo: 'PD1', ...sent } }
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(reply)))
  const known = { orderNo: 'PD1', orderType: 2, storehouseId: 2, remark: '二楼' }
  const { header } = await getCount('PD1', known)
  expect([header.orderType, header.storehouseId, header.remark]).toEqual([2, ...now])
})

// What waits to go out is the transferred number less what went out, and what waits to come in is
// what went out. With 5 transferred and none out that gives 5 and 0; with 5 out it gives 0 and 5.
// In status 3 without a transferNumber both stay unknown.
it.each([
  [{ status: 3 }, '调拨中', undefined, undefined],
  [{ status: 3, transferNumber: 5 }, '待出库', 5, 0],
  [{ status: 3, transferNumber: 5, outNumber: 5 }, '待入库', 0, 5],
  [{ status: 2 }, undefined, 0, 0],
])('of a transfer that comes as %j, it says %s', async (sent, status, woutNumber, winNumber) => {
  const reply = { statusCode: 1, order: { orderNo: 'DB1', ...sent } }
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(reply)))
  const { order } = await getTransfer('DB1')
  expect(waitingStatus(order)?.text).toBe(status)
  expect([order.woutNumber, order.winNumber]).toEqual([woutNumber, winNumber])
})

// Dividing by the rate gives 1.5 / 1 = 1.5 and 0.333333 / 0.333333 = 1. The saved line keeps its
// 1.5 at precision 0, and only the line drafted for editing is cut to 1.
it('tells of a transfer what moved, also where the company counts in whole numbers now', async () => {
  ServerConfig.quantityPrecision = 0
  const orderGoods = [
    { transferNumber: 1.5, rate: 1 },
    { transferNumber: 0.333333, rate: 0.333333 },
  ]
  const reply = { statusCode: 1, order: { orderNo: 'DB1' }, orderGoods }
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(reply)))
  const { goodsGroup } = await getTransfer('DB1')
  expect(goodsGroup.map((line) => line.unitQuantity)).toEqual([1.5, 1])
  const drafted = goodsGroup.map((line) => toEditedLine(line, transferPolicy()).quantity)
  expect(drafted).toEqual([1, 1])
})

// Both ways of reading batches must leave the number undefined, since a 0 would claim that the
// batch is used up.
it('does not take a batch whose stock is not told for an empty one', async () => {
  vi.stubGlobal(
    'fetch',
    async () => new Response(JSON.stringify({ rows: [{ batchSn: 'MY2401' }] })),
  )
  const { rows } = await getGoodsBatchPage(1, { storehouseId: 1, goodsSn: 'SP1' })
  const [listed] = (await getBatchStockPage(1, {})).rows
  expect([rows[0]?.number, listed?.number]).toEqual([undefined, undefined])
})
