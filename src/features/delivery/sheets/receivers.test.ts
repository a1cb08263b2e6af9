/*
 * Checks that a batch larger than one default page gets a receiver for each number, in the order
 * of the batch.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { loadReceivers } from './receivers'

const PAGE_SIZE = 18

it('finds a receiver for every express order of a batch, however many a page holds', async () => {
  // Thirty-six numbers, two default pages. A request without a page size would get just the first
  // eighteen.
  const sn = Array.from({ length: 2 * PAGE_SIZE }, (_, index) => `KD${index}`)
  vi.spyOn(diraServices, 'post').mockImplementation((_path, _body, { params } = {}) => {
    const { pageSize = PAGE_SIZE } = { ...params }
    const rows = sn.slice(0, Number(pageSize)).map((orderSn) => ({ orderSn }))
    return Promise.resolve({ rows, page: 1, total: Math.ceil(sn.length / Number(pageSize)) })
  })
  const receivers = await loadReceivers({ orderType: 31, sn, isOfExpressOrders: true })
  expect(receivers.map(({ orderSn }) => orderSn)).toEqual(sn)
})
