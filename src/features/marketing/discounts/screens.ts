import type { Screens } from '@/foundation/platform'
import type { DiscountRow } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.marketingTools': object
    'eventmenu.promotionActivity': object
    'eventmenu.promotionEdit': {
      /** The listed discount to open. Without it, one is added. */
      item?: DiscountRow
      /** Goods with which a new one begins. */
      scanGoods?: { spuId: number }
    }
  }
}

/** The menu of marketing tools, and the limited-time discounts. */
export const discountScreens = {
  'eventmenu.marketingTools': { load: () => import('../tools/MarketingTools.vue') },
  'eventmenu.promotionActivity': {
    load: () => import('./list/DiscountList.vue'),
    right: 'viewPromotionActivity',
  },
  'eventmenu.promotionEdit': {
    load: () => import('./edit/DiscountEdit.vue'),
    right: 'viewPromotionActivity',
  },
} satisfies Screens
