/*
 * Derives an order's promotion marks from its amounts, in a fixed order: points discount, points
 * as cash, coupon.
 */
import { PROMOTION_TYPE, type PromotionType } from '../types'

interface PromotionFigures {
  /**
   * The percentage paid, so 100 takes nothing off; null, undefined and 0 also give no mark.
   */
  promotionDiscount?: number | null
  promotionAmount: number
  couponPromotionAmount: number
}

/** The marks of the promotions that take something off. */
export function promotionTypesOf(figures: PromotionFigures): PromotionType[] {
  const { promotionDiscount, promotionAmount, couponPromotionAmount } = figures
  return [
    ...(promotionDiscount && promotionDiscount !== 100 ? [PROMOTION_TYPE.pointDiscount] : []),
    ...(promotionAmount ? [PROMOTION_TYPE.pointCash] : []),
    ...(couponPromotionAmount ? [PROMOTION_TYPE.coupon] : []),
  ]
}
