import type { Room } from '@/foundation/platform'
import { cardScreens } from './cardScreens'
import { crowdScreens } from './crowdScreens'
import { discountScreens } from './discountScreens'

export default {
  couponSending: [async () => (await import('./coupons/sending/giveCoupons')).couponSending],
  screens: {
    ...cardScreens,
    ...crowdScreens,
    ...discountScreens,
  },
} satisfies Room
