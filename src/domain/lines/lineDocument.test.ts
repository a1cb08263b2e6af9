/*
 * Checks that offersForAll asks again when its goods list grows during the request. Goods B comes
 * while the first answer is being made, so only a second round, asked with B in the list, can know
 * it.
 */
import { expect, it } from 'vitest'
import { offersForAll } from './lineDocument'
import { PLAIN_POLICY } from './rules/policy'
import { sampleRow } from './rules/sampleGoods'
import { LineStore } from './store/lineStore'

it("has a new party's prices also for goods that came while they were asked for", async () => {
  const store = new LineStore(PLAIN_POLICY)
  store.addGoods([sampleRow()])
  const offers = await offersForAll(store, {
    quote: () => ({ price: 0, discount: 100 }),
    async getOffers(goods) {
      const known = new Set(goods.map(({ goodsSn }) => goodsSn))
      store.addGoods([sampleRow({ goodsSn: 'B' })])
      return ({ goodsSn }) => ({ isKnown: known.has(goodsSn) })
    },
  })
  expect(offers?.(sampleRow({ goodsSn: 'B' }))).toEqual({ isKnown: true })
})
