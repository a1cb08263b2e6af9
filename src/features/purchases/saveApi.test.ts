/*
 * Checks which rows getPriceSyncOffer keeps, using a mocked reply.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { getPriceSyncOffer } from './saveApi'

it('keeps the rows of the price sync as they came, and none without a new price', async () => {
  // Without a lowest price the highest serves as both; goods 8 lack the highest and drop out.
  const sent = { skuId: 7, factoryPrice: 4, currentMaxFactoryPrice: 5 }
  const rows = [sent, { skuId: 8, factoryPrice: 4 }]
  vi.spyOn(diraServices, 'post').mockResolvedValue({ statusCode: 1, object: { rows } })
  const offer = await getPriceSyncOffer(1, [])
  expect(offer.rows).toEqual([{ sent, lowest: 5, highest: 5 }])
})
