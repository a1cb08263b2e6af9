import type { PhoneNumber } from '@/foundation/core/text/phoneNumbers'
import { offered } from '@/foundation/platform'

/** A client who is given coupons. Her number is looked up when it is needed and missing here. */
export interface CouponTaker {
  id: number
  clientName?: string
  cellphone?: PhoneNumber
}

export interface CouponWay {
  /**
   * Offers to tell her by a text message and by the official account. Without it the user is only
   * asked whether to go on.
   */
  announces?: boolean
  /** The user is in the middle of something: a toast says that it is done, and no window. */
  isBrief?: boolean
}

/** The ways to give a client coupons of the shop, which the marketing room brings. */
export interface CouponSending {
  /**
   * Lets the user choose coupons that she does not have yet, and gives them to her. Answers whether
   * she was given any.
   */
  giveCoupons(client: CouponTaker, way?: CouponWay): Promise<boolean>
  /** Shows the coupons that she has, from where she can be given more. Answers the same. */
  showReceivedCoupons(client: CouponTaker, way?: CouponWay): Promise<boolean>
}

export const couponSending = async () => offered('couponSending')[0]?.()
