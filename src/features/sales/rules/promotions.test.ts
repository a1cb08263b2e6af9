/*
 * Checks how points and a coupon share one order: how much points may pay, how choosing one
 * affects the other, and how both follow changed lines. The choices are plain records that each
 * function takes and returns anew, or answers with a refusal, so the cases chain calls or compare
 * results directly. The same coupon and funds serve most cases.
 */
import { expect, it } from 'vitest'
import type { ApplicableCoupon } from '../types'
import {
  calcScore,
  capPointCash,
  editCouponAsCash,
  followCoupons,
  followPointFunds,
  pointsFor,
  maxCouponAsCash,
  pointsChangedBy,
  promotionFields,
  takeSearchedCoupon,
  toggleCoupon,
  togglePointCash,
} from './promotions'

const coupon: ApplicableCoupon = {
  couponId: 1,
  couponCode: 'YHQ1',
  couponName: '满50减10',
  benifitAmount: 10,
  isCanUse: true,
  shortage: 0,
}
const tooFar = { ...coupon, isCanUse: false, shortage: 4.5 }
/**
 * With the coupon of 10, 48.7 is left to pay, which allows 48 steps, but 3150 points cover only
 * 31. The score is therefore the bound until a case changes it.
 */
const funds = { pointAmount: 58.7, clientScore: 3150, rule: { point: 100, amount: 1 } }
const sold = (couponPromotionAmount: number) => ({ promotionAmount: 20, couponPromotionAmount })
const refusal = (message: string) => ({ message, isToast: true })

// A sold deduction holds only while its coupon amount matches and it exceeds today's most. So 20
// stands when nothing is payable now, gives way to 31, and is ignored when the sale had no coupon.
// Without a rule the amount survives, but its points count as 0.
it.each([
  [{}, { point: 3100, amount: 31 }],
  [{ clientScore: 9000 }, { point: 4800, amount: 48 }],
  [{ clientScore: 99 }, { point: 0, amount: 0 }],
  [{ pointAmount: 8 }, { point: 0, amount: 0 }],
  [{ rule: undefined }, { point: 0, amount: 0 }],
  // What points paid of a sold order, under the rules of its day.
  [
    { sold: sold(10), pointAmount: 0 },
    { point: 2000, amount: 20 },
  ],
  [
    { sold: sold(10), rule: undefined },
    { point: 0, amount: 20 },
  ],
  [{ sold: sold(10) }, { point: 3100, amount: 31 }],
  [
    { sold: sold(0), pointAmount: 0 },
    { point: 0, amount: 0 },
  ],
])('with %j and a coupon of 10, points pay at most %j', (changes, most) => {
  expect(maxCouponAsCash({ ...funds, ...changes }, coupon)).toEqual(most)
})

it.each([
  ['40', 31, 3100],
  ['12.9', 12, 1200],
  ['-3', 0, 0],
  ['', 0, 0],
])('a typed deduction of "%s" is %d for %d points', (typed, amount, point) => {
  expect(editCouponAsCash(typed, { point: 3100, amount: 31 })).toEqual({ amount, point })
})

it('counts the points of a deduction that is no whole money', () => {
  expect(pointsFor(15.5, { point: 3100, amount: 15.5 })).toBe(3100)
})

it('switches points off when a coupon is chosen or dropped', () => {
  // toEqual treats a key that is undefined as absent, so these cases do not tell a cleared choice
  // from a missing one.
  expect(toggleCoupon({ pointCash: 31 }, coupon, false)).toEqual({ coupon })
  expect(toggleCoupon({ pointCash: 31, coupon }, coupon, false)).toEqual({})
  expect(togglePointCash({ coupon }, 31, false)).toEqual({ coupon, pointCash: 31 })
  expect(togglePointCash({ coupon, pointCash: 31 }, 31, false)).toEqual({ coupon })
})

it('refuses what cannot be used', () => {
  const onlyOne = refusal('当前订单仅支持选择一个优惠活动')
  expect(togglePointCash({ coupon }, 31, true)).toEqual(onlyOne)
  expect(takeSearchedCoupon({ pointCash: 31 }, coupon, true)).toEqual(onlyOne)
  expect(togglePointCash({}, 0, false)).toEqual(refusal('积分抵现金额小于零不能使用积分抵现'))
  expect(toggleCoupon({}, tooFar, false)).toEqual(refusal('该优惠券适用还差4.5'))
  // A searched coupon is checked for its shortage first, so it gets another message than the same
  // coupon chosen from the list.
  expect(takeSearchedCoupon({}, tooFar, false)).toEqual(refusal('未达满减金额'))
  expect(takeSearchedCoupon({}, undefined, false)).toEqual(refusal('无对应优惠券'))
})

it('follows the lines: a coupon out of reach goes, and points pay what they can', () => {
  const both = { coupon, pointCash: 5 }
  // Coupons must be followed before points, because the coupon's amount lowers what points may
  // pay. The 5 in use rises to 31.
  expect(promotionFields(followPointFunds(followCoupons(both, [coupon]), funds))).toMatchObject({
    promotionTypeArr: [2, 100],
    promotionAmount: 31,
    couponPromotionAmount: 10,
  })
  const shrunk = followPointFunds(followCoupons(both, [tooFar]), { ...funds, pointAmount: 0.5 })
  expect(promotionFields(shrunk)).toMatchObject({ promotionTypeArr: [], promotionId: undefined })
})

// Only an amount above the most is changed: 5 stays 5 here, where followPointFunds would raise it
// to 31.
it.each([
  [5, 5],
  [31, 31],
  [40, 31],
])('points that paid %d of a saved order pay %d today', (pointCash, today) => {
  expect(capPointCash({ coupon, pointCash }, funds)).toEqual({ coupon, pointCash: today })
})

it('gives the points of a sold order back to its change, told or not', () => {
  const rule = { point: 100, amount: 1 }
  expect(pointsChangedBy({ scoreChange: -275, promotionAmount: 3 }, rule)).toBe(-275)
  expect(pointsChangedBy({ promotionAmount: 3 }, rule)).toBe(-300)
  // toBe tells 0 from -0, so negating zero points must still end in a plain 0.
  expect(pointsChangedBy({ promotionAmount: 3 })).toBe(0)
})

it('earns points in whole steps, with the sign of the amount', () => {
  const rate = { consumeAmount: 10, pointIncome: 1 }
  // Steps are cut towards zero: -99 costs 9 points, as many as 99 earns, and not 10.
  expect([calcScore(99, rate), calcScore(-99, rate), calcScore(99)]).toEqual([9, -9, 0])
})
