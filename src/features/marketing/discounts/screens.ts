/*
 * Registers three screens whose components load on demand; the discount list and the editor ask
 * for a right, the tools menu for none.
 */
import type { Screens } from '@/foundation/platform'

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
