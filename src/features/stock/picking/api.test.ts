/*
 * Checks which number a store document goes by at each stage, that the row's own number stands in
 * when that one is absent, and that query fields without a value are not sent.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { getStoreOutsToPick } from './api'

it.each([
  ['pending', { woutSn: 'DC1', outSn: 'CK1' }, 'DC1'],
  ['done', { woutSn: 'DC1', outSn: 'CK1' }, 'CK1'],
  ['done', { woutSn: 'DC1' }, 'ROW1'],
] as const)('a %s row with %j is the document %s', async (stage, numbers, sn) => {
  const rows = [{ businessSn: 'ROW1', ...numbers }]
  const post = vi.spyOn(diraServices, 'postEncode').mockResolvedValue({ rows })
  const query = { page: 1, orderNo: '', storehouseId: undefined, handlerId: undefined }
  expect((await getStoreOutsToPick(stage, query)).rows).toMatchObject([{ key: 'ROW1', sn }])
  expect(post.mock.lastCall?.[1]).toEqual({ page: 1, orderNo: '' })
})
