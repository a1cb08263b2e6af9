import { expect, it, vi } from 'vitest'
import { getTransfer } from './transfers/api'

it('sends back of a transfer what the cloud has told of it, and no more', async () => {
  const order = { orderNo: 'DB1', status: 1, woutNumber: 3 }
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ statusCode: 1, order })))
  const transfer = await getTransfer('DB1')
  expect(transfer.stored).toEqual(order)
  expect(transfer.order.transferNumber).toBeUndefined()
})
