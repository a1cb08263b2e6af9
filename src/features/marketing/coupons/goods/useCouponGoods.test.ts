/*
 * Runs the goods selection against a mocked HTTP client, with two categories that share one SKU.
 * It chooses everything, then clears everything, and checks the counts at each step.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { diraServices } from '@/foundation/core/http'
import { GoodsMode } from './api'
import { useCouponGoods } from './useCouponGoods'

test('goods of two categories count in both, so that all can be chosen and cleared', async () => {
  // SKU 11 is in both categories, so the counts are 2 and 3 while only four different SKUs are
  // chosen.
  const goodsOf: Record<string, number[]> = { 1: [10, 11], 2: [11, 12, 13] }
  vi.spyOn(diraServices, 'post').mockResolvedValue({
    page: 1,
    total: 1,
    rows: Object.entries(goodsOf).map(([id, { length }]) => ({ id: Number(id), goodsNum: length })),
  })
  vi.spyOn(diraServices.httpCacheGet, 'get').mockResolvedValue([])
  vi.spyOn(diraServices, 'postArrParamEncode').mockImplementation(async (_, form) => ({
    page: 1,
    total: 1,
    rows: goodsOf[String(form.categoryIdsStr)]?.map((goodsId) => ({ goodsId })),
  }))
  const goods = effectScope().run(() =>
    useCouponGoods({ selectGoodsIds: [], showType: GoodsMode.singles }),
  )!
  const counts = () => goods.list.rows.value.map(({ couponGoodsNum }) => couponGoodsNum)
  await expect.poll(counts).toEqual([0, 0])

  // Deliberately not awaited: `selectGoodsIds` has to wait for the running choice itself.
  void goods.pushAll()
  // The window may be left at once.
  expect(await goods.selectGoodsIds()).toHaveLength(4)
  expect(counts()).toEqual([2, 3])
  expect(goods.chooseAllGoodsOrNo.value).toBe(true)
  // Everything is chosen by now, so the same call clears.
  await goods.pushAll()
  expect(counts()).toEqual([0, 0])
  expect(await goods.selectGoodsIds()).toEqual([])
})
