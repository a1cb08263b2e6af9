/*
 * Ties the goods summary screen to its loader and right.
 */
import type { Screens } from '@/foundation/platform'

export const goodsSummaryScreens = {
  'eventmenu.goodsSummaryReport': {
    load: () => import('./GoodsSummary.vue'),
    right: 'goodsStoredView',
  },
} satisfies Screens
