import type { Room } from '@/foundation/platform'
import { cardScreens } from './card/screens'
import { couponScreens } from './coupons/screens'
import { crowdScreens } from './crowds/screens'
import { discountScreens } from './discounts/screens'
import { flashSaleScreens } from './flashSales/screens'
import { resellerScreens } from './resellers/screens'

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
