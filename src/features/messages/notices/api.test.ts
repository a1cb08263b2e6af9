/*
 * Checks two rules of the notice requests against mocked HTTP services: a goods lookup gathers all
 * its pages, and a notice without a state takes it from the query.
 */
import { expect, it, vi } from 'vitest'
import { diraServices, type FormFields } from '@/foundation/core/http'
import { findSpuIds, getPushEventList } from './api'

const PAGE_SIZE = 20

it('finds every goods item of a batch, on however many pages they come', async () => {
  // Serves whatever batch it is sent in pages of 20, with `total` as the number of pages. All 130
  // in one batch would make 7 pages, the last with 10.
  vi.spyOn(diraServices, 'postArrParamEncode').mockImplementation(async (_, form: FormFields) => {
    const { goodsSns, page } = form as { goodsSns: string[]; page: number }
    const rows = goodsSns.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE)
    return {
      rows: rows.map((goodsSn) => ({ spuId: Number(goodsSn) })),
      page,
      total: Math.ceil(goodsSns.length / PAGE_SIZE),
    }
  })
  const spuIds = Array.from({ length: 130 }, (_, index) => index + 1)
  expect(await findSpuIds(spuIds.map(String))).toEqual(spuIds)
})

it('a notice that does not tell its state has the one that was asked for', async () => {
  vi.spyOn(diraServices, 'fullPathHttpPost').mockResolvedValue({
    statusCode: 1,
    object: { rows: [{ id: 7 }], page: 1, total: 1 },
  })
  // The state is asked for as the text '2' and must come back as the number 2.
  expect((await getPushEventList(1, { pushState: '2' })).rows).toEqual([{ id: 7, pushState: 2 }])
  expect((await getPushEventList(1, {})).rows).toEqual([{ id: 7 }])
})
