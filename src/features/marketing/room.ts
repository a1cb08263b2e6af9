import type { Room } from '@/foundation/platform'
import { cardScreens } from './cardScreens'
import { couponScreens } from './couponScreens'
import { crowdScreens } from './crowdScreens'
import { discountScreens } from './discountScreens'
import { flashSaleScreens } from './flashSaleScreens'
import { resellerScreens } from './resellerScreens'

export default {
  couponSending: [async () => (await import('./coupons/sending/giveCoupons')).couponSending],
  orderAssistant: [() => import('./activityCard/OrderAssistant.vue')],
  memberCardSharing: [() => import('./card/sharing')],
  screens: {
    ...cardScreens,
    ...couponScreens,
    ...crowdScreens,
    ...discountScreens,
    ...flashSaleScreens,
    ...resellerScreens,
  },
} satisfies Room
