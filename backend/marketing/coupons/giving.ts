/*
 * Hands coupons to clients and tells who holds which and who could still get one. giveCoupons
 * serves both the sending endpoint here and the clients' own claims: it works out who lacks each
 * coupon, checks the number left and then each client before handing over. The list of coupons not
 * yet received asks the same hindranceOf, so its canReceive follows the check made on giving.
 */
import type { ListedCoupon } from '@/features/marketing/coupons/types'
import { readClient } from '../../books/clients'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, paging, refuse, rowsPage, sliceOf } from '../../frame/replies'
import {
  clientItemsOfCoupons,
  handOver,
  hindranceOf,
  holdersOfCoupon,
  readCoupon,
  readCoupons,
} from '../../lines/coupons'
import { couponsInStatus, toCoupon } from './records'

/**
 * Cuts the page out of the full list, so that the total counts all coupons of the client.
 */
function listReceived({ db, input }: Call) {
  const coupons = readCoupons(
    db,
    'id IN (SELECT couponId FROM clientCoupons WHERE clientId = :clientId)',
    { clientId: input.requiredNumber('clientId') },
  )
  const asked = paging(input.number('page'))
  return rowsPage(sliceOf(coupons, asked).map(toCoupon), coupons.length, asked)
}

/**
 * Held coupons are filtered out before the page is cut; the other way round, pages would run short
 * and the total be wrong. Hindrances are worked out for the rows of the page alone.
 */
function listNotReceived({ db, input }: Call) {
  const client = readClient(db, input.requiredNumber('clientId'))
  const coupons = couponsInStatus(db, input.number('status')).filter(
    ({ id }) => !holdersOfCoupon(db, id).includes(client.id),
  )
  const asked = paging(input.number('page'))
  const rows = sliceOf(coupons, asked).map((coupon): ListedCoupon => ({
    ...toCoupon(coupon),
    canReceive: !hindranceOf(db, coupon, client),
  }))
  return rowsPage(rows, coupons.length, asked)
}

/** Each client gets each coupon once. When one of them cannot have one, nobody gets anything. */
export function giveCoupons(db: Database, couponIds: number[], clientIds: number[]): number {
  let given = 0
  // The sets drop repeated ids, so a coupon or client named twice counts once.
  for (const couponId of new Set(couponIds)) {
    const coupon = readCoupon(db, couponId)
    const holders = new Set(holdersOfCoupon(db, couponId))
    // Present holders are passed over without a message, so a list can be sent again with a few
    // clients added.
    const takers = [...new Set(clientIds)].filter((clientId) => !holders.has(clientId))
    // With 5 issued and 3 received, 2 are left: two takers pass, three are refused.
    const left = coupon.grantCount - coupon.receiveCount
    if (takers.length > left) refuse(`“${coupon.couponName}”仅剩${left}张，不够发放`)
    for (const clientId of takers) {
      const hindrance = hindranceOf(db, coupon, readClient(db, clientId))
      // Earlier clients in the loop may have theirs by now. That nobody gets anything rests on a
      // refused request having its writes undone, which coupons.test.ts expects of saveCoupon.
      if (hindrance) refuse(hindrance)
      handOver(db, couponId, clientId)
    }
    given += takers.length
  }
  // Zero means that there was nobody to give to, and is refused so that it isn't reported as a
  // success.
  return given || refuse('所选客户已领取，无法再次发放')
}

export const givingEndpoints = [
  endpoint('/admin/coupon/getReceivedCouponList.ac', listReceived),
  endpoint('/admin/coupon/getNotReceivedCouponList.ac', listNotReceived),
  endpoint('/admin/coupon/sendCouponToClient.ac', ({ db, input }) => {
    const { couponIdList, clientIdList } = input.jsonWith<{
      couponIdList: number[]
      clientIdList: number[]
    }>({ couponIdList: ['number'], clientIdList: ['number'] }, 'couponIdList', 'clientIdList')
    // A Set does not match the text "7" with the number 7, so the ids are made numbers before
    // holders are looked up.
    giveCoupons(db, couponIdList.map(Number), clientIdList.map(Number))
    return ok(undefined, '发放成功')
  }),
  endpoint('/admin/coupon/getApplyCouponMemberItemId.ac', ({ db, input }) =>
    ok(clientItemsOfCoupons(db, input.jsonList<number>('number').map(Number))),
  ),
  endpoint('/admin/coupon/getApplyCouponMemberItem.ac', ({ db, input }) =>
    ok(
      clientItemsOfCoupons(db, [input.requiredNumber('couponId')]).map((memberItemId) => ({
        memberItemId,
      })),
    ),
  ),
  endpoint('/admin/coupon/getReceivedCouponClientIds.ac', ({ db, input }) =>
    ok(holdersOfCoupon(db, input.requiredNumber('couponId'))),
  ),
]
