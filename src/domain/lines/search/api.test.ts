/*
 * Checks that a search for bought goods takes its order from the records: they name B then A,
 * while the mocked catalogue lists C, A, B.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { MUL_SPEC_DATA } from '../preferences'
import { CLIENT_PARTY } from '../rules/policy'
import { searchGoods } from './api'

const { SINGLE_MODEL, GOOD_MODEL } = MUL_SPEC_DATA

// In the last case no record has a `spuId`, so C cannot be ruled out and stays, ranked `Infinity`,
// behind A.
it.each([
  ['SKUs', SINGLE_MODEL, {}, '[]', ['B', 'A']],
  ['goods items', GOOD_MODEL, {}, '', ['B', 'A']],
  ['those with specs', GOOD_MODEL, { spuId: 1 }, '[]', ['B', 'A']],
  ['those with specs, where the records do not tell them', GOOD_MODEL, {}, '[]', ['B', 'A', 'C']],
])('of %s, lists only what was bought', async (_, model, told, skuProperty, shown) => {
  const rows = [
    { ...told, goodsSn: 'B' },
    { ...told, goodsSn: 'A' },
  ]
  vi.spyOn(diraServices, 'post').mockResolvedValue({ rows, total: 1 })
  // The `spuId` values are 10 to 12, so a record's 1 matches none and `goodsSn` alone sets the
  // rank.
  const optionList = ['C', 'A', 'B'].map((goodsSn, id) => ({
    goodsSn,
    id: id + 1,
    spuId: id + 10,
    skuProperty,
  }))
  vi.spyOn(diraServices, 'postEncode').mockResolvedValue({ optionList })
  const asker = { source: { party: CLIENT_PARTY }, partyId: 5 }
  const page = await searchGoods(model, { customerBought: true, page: 1 }, asker)
  expect(page.rows.map((goods) => goods.goodsSn)).toEqual(shown)
})
