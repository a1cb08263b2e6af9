import { getShopPageUrl } from '@/foundation/services/sharing/shopLinks'
import type { Coupon } from '../types'

type Id = Pick<Coupon, 'id'>

/** A coupon's page on the web. */
export const couponPage = ({ id }: Id) => getShopPageUrl('couponDetail', { couponId: id })

/** Where a client finds the coupons that she is told of. Several are nobody's in particular. */
export const couponsPage = (coupons: readonly Id[]) =>
  coupons.length === 1 && coupons[0]
    ? couponPage(coupons[0])
    : getShopPageUrl('receiveCouponPage').replace(/&salerId=.*/, '')
