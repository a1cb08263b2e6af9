import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { findSpuIds } from './api'

const PAGE_SIZE = 20

it('finds every goods item of a batch, however many requests that takes', async () => {
  vi.spyOn(diraServices, 'get').mockImplementation(async (_, options) => {
    const { goodsSns, page } = options?.params as { goodsSns: string[]; page: number }
    const rows = goodsSns.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE)
    return {
      rows: rows.map((goodsSn) => ({ spuId: Number(goodsSn) })),
      ...{ page, total: Math.ceil(goodsSns.length / PAGE_SIZE) },
    }
  })
  const spuIds = Array.from({ length: 130 }, (_, index) => index + 1)
  expect(await findSpuIds(spuIds.map(String))).toEqual(spuIds)
})
