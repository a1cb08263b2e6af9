/*
 * Maps the name of each coupon screen to its lazily imported component and the right it asks for,
 * where editing asks for another right than looking, and two screens cannot open without params.
 */
import type { Screens } from '@/foundation/platform'

const right = 'marketingManagementView'

export const couponScreens = {
  'eventmenu.brdCouponList': { load: () => import('./list/CouponList.vue'), right },
  'eventmenu.brdCouponEdit': {
    load: () => import('./edit/CouponEdit.vue'),
    right: 'marketingManagementEdit',
  },
  'eventmenu.brdCouponDetail': {
    load: () => import('./detail/CouponDetail.vue'),
    right,
    needsParams: true,
  },
  'eventmenu.couponPoster': {
    load: () => import('./share/CouponPosters.vue'),
    right,
    needsParams: true,
  },
} satisfies Screens
