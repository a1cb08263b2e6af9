/*
 * Checks that a discount reaches its unit whether the cloud writes the unit's key as a number or
 * as text, with two faked replies served in order.
 */
import { expect, test, vi } from 'vitest'
import { getGoodsOfDiscount } from './api'

test.each([5, '5', '5_1'])('a unit finds its discount by the key %o', async (idUnitId) => {
  const replies = [
    { statusCode: 1, object: { rows: [{ spuId: 7, idUnitId, activityDiscount: 85 }] } },
    {
      optionList: [{ spuId: 7, skuInfo: [{ unitId: 1, idUnitId: Number(idUnitId) || idUnitId }] }],
    },
  ]
  vi.stubGlobal('fetch', async () => Response.json(replies.shift()))
  const [goods] = await getGoodsOfDiscount(3)
  expect(goods?.units).toMatchObject([{ unitId: 1, activityDiscount: 85 }])
})
