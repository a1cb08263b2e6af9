import type { CopiedCoupon, Coupon, CouponStatus, CrowdClient } from './types'

/** For whom the marketing centre has led here: one client of a crowd, or a whole crowd. */
export interface CouponAudience {
  isFromClientMasketingCenter?: CrowdClient
  onClientList?: CrowdClient[]
  /** What the crowd is called. */
  crowdName?: string
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.brdCouponList': CouponAudience
    'eventmenu.brdCouponEdit': CouponAudience & {
      copyCouponData?: CopiedCoupon
      /** Hears of the new coupon once the editor has been left. */
      onSaved?(status: CouponStatus): unknown
    }
    'eventmenu.brdCouponDetail': CouponAudience & {
      id: number
      /** As the list has it. */
      coupon?: Coupon
      /** The tab that it was opened from. */
      status: CouponStatus
      onSaved?(status: CouponStatus): unknown
    }
    'eventmenu.couponPoster': { id: number; coupon?: Coupon }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A coupon was made, ended or given to clients. */
    coupons: undefined
  }
}
