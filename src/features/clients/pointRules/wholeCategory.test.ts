/*
 * Tests the chunked sending of goods and the choice of category ids, with the API mocked. A fake
 * withProgress runs the work at once and keeps its options and last fraction in `progress`,
 * through which a test can read how far it got or stop it.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { withProgress } from '@/foundation/services'
import { updateClientPointGoods } from './api'
import { categoryIdsOf, dealALLGoodsTask } from './wholeCategory'

/**
 * Hoisted because vitest moves vi.mock above the other statements.
 */
const progress = vi.hoisted(() => ({ fraction: 0, stop: () => {} }))

vi.mock('./api')
vi.mock('@/foundation/services', () => {
  const run: typeof withProgress = (_, work, options) => {
    // Puts the task's own `stop` over the empty one, so calling progress.stop() sets the real
    // flag.
    Object.assign(progress, options)
    return work((fraction) => (progress.fraction = fraction))
  }
  return { withProgress: run }
})

/**
 * 250 ids make three chunks: 100, 100 and 50.
 */
const goodsIds = Array.from({ length: 250 }, (_, index) => index + 1)
const update = vi.mocked(updateClientPointGoods)
const yes = { statusCode: 1, object: undefined }
const sent = () => update.mock.calls.flatMap(([change]) => change.unapplyGoodsIds ?? [])

// `void` matters: the mock is itself a function, and vitest would run a returned function as
// cleanup.
beforeEach(() => void update.mockReset().mockResolvedValue(yes))

it('sends every goods item once, and ends at 100%', async () => {
  expect(await dealALLGoodsTask(1, goodsIds, false)).toBeUndefined()
  expect(sent()).toEqual(goodsIds)
  expect(progress.fraction).toBe(1)
})

it('stops after the chunk that is on its way', async () => {
  update.mockImplementationOnce(async () => {
    // Stops while the first chunk is under way, so that chunk still completes and the second is
    // never sent.
    progress.stop()
    return yes
  })
  expect(await dealALLGoodsTask(1, goodsIds, false)).toBe('已终止任务')
  expect(update).toHaveBeenCalledOnce()
})

it('ends at the first refusal', async () => {
  update.mockResolvedValueOnce(yes).mockResolvedValueOnce({ ...yes, statusCode: 0, content: '忙' })
  expect(await dealALLGoodsTask(1, goodsIds, false)).toBe('失败，忙')
  expect(update).toHaveBeenCalledTimes(2)
})

it('takes no category without an id for the goods that have none', async () => {
  expect(await categoryIdsOf({ id: -1, name: '未分类' })).toBe('-1')
  await expect(categoryIdsOf({ name: '茶' })).rejects.toThrow()
})
