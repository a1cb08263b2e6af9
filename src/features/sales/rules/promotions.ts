import {
  cut,
  type Numeric,
  product,
  quotient,
  sum,
  toNumber,
} from '@/foundation/core/numbers/exact'
import { isFreeGift } from '@/domain/lines/rules/lines'
import type { LinePolicy } from '@/domain/lines/rules/policy'
import type { OrderLine, Refusal } from '@/domain/lines/rules/types'
import type {
  ApplicableCoupon,
  ConsumePointRate,
  CouponQuery,
  OrderHeader,
  PointCashRule,
  SaleOrder,
} from '../types'
import { promotionTypesOf } from './promotionTypes'

/** What the user chose. An empty record is an order without promotions, as after a client change. */
export interface Promotions {
  coupon?: ApplicableCoupon
  /** What points pay; missing while points as cash is off. */
  pointCash?: number
}

/** What bounds the points that an order can use. */
interface PointFunds {
  /** The amount of the lines that points may pay. */
  pointAmount: number
  clientScore: number
  /** Missing where the client may not pay with points. */
  rule?: PointCashRule
  /** The order as it was sold, while it is still the same client's and its lines come to the same. */
  sold?: Pick<SaleOrder, 'promotionAmount' | 'couponPromotionAmount'>
}

interface PointCash {
  point: number
  amount: number
}

const toast = (message: string): Refusal => ({ message, isToast: true })
const ONLY_ONE_ACTIVITY = toast('当前订单仅支持选择一个优惠活动')

const COUPON_NOT_LOOKED_UP = {
  couponCode: '',
  couponName: '优惠券',
  isCanUse: true,
  shortage: 0,
}

const wholeTimes = (amount: Numeric, step: number) => cut(quotient(amount, step), 0)

/** The points that a deduction costs by that rule. Without one nobody can tell. */
const pointsBy = (rule: PointCashRule | undefined, amount: Numeric): number =>
  rule?.point && rule.amount ? wholeTimes(amount, rule.amount) * rule.point : 0

/**
 * The most that points can pay, in whole steps of the rule, on what the coupon leaves. What they have
 * paid of a sold order holds until its lines or its coupon change, whatever the rules are today.
 */
export function maxCouponAsCash(funds: PointFunds, coupon?: ApplicableCoupon): PointCash {
  const most = mostByRule(funds, coupon?.benifitAmount ?? 0)
  const { sold, rule } = funds
  if (!sold || sold.couponPromotionAmount !== (coupon?.benifitAmount ?? 0)) return most
  const { promotionAmount: amount } = sold
  return amount > most.amount ? { point: pointsBy(rule, amount), amount } : most
}

function mostByRule(funds: PointFunds, couponAmount: number): PointCash {
  const { rule } = funds
  if (!rule?.point || !rule.amount) return { point: 0, amount: 0 }
  const payable = sum([funds.pointAmount, -couponAmount])
  const steps = Math.max(
    Math.min(wholeTimes(payable, rule.amount), wholeTimes(funds.clientScore, rule.point)),
    0,
  )
  return { point: steps * rule.point, amount: toNumber(product(steps, rule.amount)) }
}

/** What a sold order did to its client's points. Untold, it took what its deduction costs today. */
export function pointsChangedBy(
  { scoreChange, promotionAmount }: Pick<SaleOrder, 'scoreChange' | 'promotionAmount'>,
  rule?: PointCashRule,
): number {
  return scoreChange ?? (-pointsBy(rule, promotionAmount) || 0)
}

/** The points that a deduction takes. */
export const pointsFor = (amount: Numeric, most: PointCash): number =>
  wholeTimes(product(most.point, amount), most.amount)

/** A typed deduction: whole money, between 0 and the most, with the points that it takes. */
export function editCouponAsCash(typed: Numeric, most: PointCash): PointCash {
  const amount = Math.min(Math.max(cut(typed, 0), 0), most.amount)
  return { amount, point: pointsFor(amount, most) }
}

/** Switches points as cash on with that amount, or off when it is on. */
export function togglePointCash(
  promotions: Promotions,
  amount: number,
  onlyOneActivity: boolean,
): Promotions | Refusal {
  if (promotions.pointCash) return { coupon: promotions.coupon }
  if (onlyOneActivity && promotions.coupon) return ONLY_ONE_ACTIVITY
  if (amount <= 0) return toast('积分抵现金额小于零不能使用积分抵现')
  return { ...promotions, pointCash: amount }
}

/** Chooses a coupon or drops the chosen one. Points go off either way, as their base has changed. */
export function toggleCoupon(
  promotions: Promotions,
  coupon: ApplicableCoupon,
  onlyOneActivity: boolean,
): Promotions | Refusal {
  if (promotions.coupon?.couponId === coupon.couponId) return {}
  if (onlyOneActivity && promotions.pointCash) return ONLY_ONE_ACTIVITY
  return coupon.isCanUse ? { coupon } : toast(`该优惠券适用还差${coupon.shortage}`)
}

/** Chooses the coupon that a typed or scanned code has found. */
export function takeSearchedCoupon(
  promotions: Promotions,
  found: ApplicableCoupon | undefined,
  onlyOneActivity: boolean,
): Promotions | Refusal {
  if (!found) return toast('无对应优惠券')
  if (found.shortage > 0) return toast('未达满减金额')
  if (found.couponId === promotions.coupon?.couponId) return promotions
  return toggleCoupon(promotions, found, onlyOneActivity)
}

/** Once coupons were looked up, the chosen one counts only while the lines reach it. */
export function followCoupons(promotions: Promotions, offered?: ApplicableCoupon[]): Promotions {
  if (!offered) return promotions
  const { couponId } = promotions.coupon ?? {}
  const coupon = offered.find((other) => other.couponId === couponId && other.isCanUse)
  return { ...promotions, coupon }
}

/** After the lines have changed, points that are in use pay as much as they can. */
export function followPointFunds(promotions: Promotions, funds: PointFunds): Promotions {
  if (!promotions.pointCash) return promotions
  const pointCash = maxCouponAsCash(funds, promotions.coupon).amount || undefined
  return { ...promotions, pointCash }
}

/** Points pay no more than they may now, as when a discount has begun since the draft was saved. */
export function capPointCash(promotions: Promotions, funds: PointFunds): Promotions {
  const { amount } = maxCouponAsCash(funds, promotions.coupon)
  return (promotions.pointCash ?? 0) > amount ? followPointFunds(promotions, funds) : promotions
}

/** The header's fields for these promotions, and for the points discount if it is in force. */
export function promotionFields({ coupon, pointCash }: Promotions, promotionDiscount?: number) {
  const figures = {
    promotionDiscount,
    promotionAmount: pointCash ?? 0,
    couponPromotionAmount: coupon?.benifitAmount ?? 0,
    promotionId: coupon?.couponId,
  }
  return { ...figures, promotionTypeArr: promotionTypesOf(figures) } satisfies Partial<OrderHeader>
}

/** The promotions of a saved order. The next coupon look-up fills in the rest of its coupon. */
export function promotionsOfOrder(order: OrderHeader): Promotions {
  const pointCash = order.promotionAmount || undefined
  if (!order.promotionId) return { pointCash }
  const coupon = { couponId: order.promotionId, benifitAmount: order.couponPromotionAmount }
  return { pointCash, coupon: { ...COUPON_NOT_LOOKED_UP, ...coupon } }
}

/** The mini program shows coupon codes without their prefix. */
export const fullCouponCode = (code: string): string => (code.includes('YHQ') ? code : `YHQ${code}`)

/** Gifts bring an order no closer to a coupon's threshold. */
export function couponGoodsList(
  lines: readonly OrderLine[],
  policy: LinePolicy,
): CouponQuery['goodsList'] {
  return lines
    .filter((line) => !isFreeGift(line, policy))
    .map(({ goodsSn, truePrice, quantity }) => ({ goodsSn, tradePrice: truePrice, quantity }))
}

/** The points that an amount earns, or costs when it is returned. */
export function calcScore(money: number, rate?: ConsumePointRate): number {
  return rate ? toNumber(product(wholeTimes(money, rate.consumeAmount), rate.pointIncome)) : 0
}
