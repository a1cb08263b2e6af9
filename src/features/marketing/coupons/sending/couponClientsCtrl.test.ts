/*
 * Checks who may be given a coupon: the filtering and capping of a crowd, the reading of the
 * category limit, and the unticking of clients whom the loaded rows rule out. The last test stubs
 * the post request, so its rows are the ones written here.
 */
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { diraServices } from '@/foundation/core/http'
import { createTicks } from '@/foundation/widgets'
import type { Coupon, CouponClient } from '../types'
import { limitOf, takersAmong, useCouponClients } from './couponClientsCtrl'

/**
 * Ids run from 1 to 50 and categories from 1 to 5 in turn, so each category has ten clients.
 */
const crowd = Array.from({ length: 50 }, (_, index) => ({
  clientId: index + 1,
  clientName: `客户${index}`,
  cellphone: '',
  clientItem: (index % 5) + 1,
}))
/**
 * Five are already received, so a grant of 25 leaves 20 and a grant of 5 leaves none.
 */
const coupon = (grantCount: number) => ({ grantCount, receiveCount: 5 }) as Coupon
const ids = (...asked: Parameters<typeof takersAmong>) =>
  takersAmong(...asked).map(({ clientId }) => clientId)

it('takes the first of a crowd who lack the coupon, as many as there are coupons left', () => {
  const holders = [1, 2, 3, 4, 5]
  expect(ids(crowd, coupon(25), { holders })).toEqual(
    Array.from({ length: 20 }, (_, index) => index + 6),
  )
  expect(ids(crowd, coupon(5), { holders })).toEqual([])
  // Categories 1 and 2 have 20 clients between them, of whom 1 and 2 are holders; the 18 left are
  // far below the 95 coupons remaining.
  expect(ids(crowd, coupon(100), { holders, allowed: [1, 2] })).toHaveLength(18)
})

// With 0 an empty list is a real limit that admits nobody, while with undefined it means that
// there is no limit.
it.each([
  [0, [], []],
  [0, [3], [3]],
  [undefined, [3], [3]],
  [undefined, [], undefined],
  [1, undefined, undefined],
] as const)(
  'with "for all" %o, the listed categories %o mean %o',
  (allMemberItem, listed, limit) => {
    expect(limitOf({ ...coupon(9), allMemberItem }, listed)).toEqual(limit)
  },
)

it('whoever turns out to have the coupon, or to be no client for it, is no longer chosen', async () => {
  const rows = [
    { clientId: 1, clientItem: 1, isReceive: 1 },
    { clientId: 2, clientItem: 2 },
    { clientId: 3, clientItem: 4 },
  ]
  vi.spyOn(diraServices, 'postEncode').mockResolvedValue({ rows, page: 1, total: 1 })
  const ticked = createTicks<CouponClient>()
  for (const client of crowd.slice(0, 3)) ticked.set(client.clientId, client)
  const props = { coupon: coupon(9), canReceiveClaList: [1, 2, 3], ticked }
  const clients = effectScope().run(() => useCouponClients(props))
  const chosen = () => clients?.selection.selected.value.map(({ clientId }) => clientId)
  // The ticks stand until the rows arrive. Then client 1 goes for having the coupon, and client 3
  // because category 4 is not listed.
  expect(chosen()).toEqual([1, 2, 3])
  await expect.poll(chosen).toEqual([2])
})
