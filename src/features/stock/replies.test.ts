import { expect, it, vi } from 'vitest'
import { getBatchStockPage, getGoodsBatchPage } from './queries/api'
import { getTransfer } from './transfers/api'

it('sends back of a transfer what the cloud has told of it, and no more', async () => {
  const order = { orderNo: 'DB1', status: 1, woutNumber: 3 }
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ statusCode: 1, order })))
  const transfer = await getTransfer('DB1')
  expect(transfer.stored).toEqual(order)
  expect(transfer.order.transferNumber).toBeUndefined()
})

it('does not take a batch whose stock is not told for an empty one', async () => {
  vi.stubGlobal(
    'fetch',
    async () => new Response(JSON.stringify({ rows: [{ batchSn: 'MY2401' }] })),
  )
  const { rows } = await getGoodsBatchPage(1, { storehouseId: 1, goodsSn: 'SP1' })
  const [listed] = (await getBatchStockPage(1, {})).rows
  expect([rows[0]?.number, listed?.number]).toEqual([undefined, undefined])
})
