/*
 * Checks that getCategoryList drops id -1 and keeps id 5, on a stubbed cached GET, so no server is
 * asked.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { getCategoryList } from './dictionaries'

it("leaves out the cloud's own entry for goods without a category", async () => {
  const rows = [
    { id: -1, name: '未分类' },
    { id: 5, name: '饮料' },
  ]
  vi.spyOn(diraServices.httpCacheGet, 'get').mockResolvedValue({ rows })
  expect((await getCategoryList()).map(({ id }) => id)).toEqual([5])
})
