import type { Screens } from '@/foundation/platform'

/** Many goods at once, sent to customers at prices of their own. */
export const batchShareScreens = {
  'eventmenu.wechatSelfOrderPageView': {
    load: () => import('./introduction/BatchShareIntroduction.vue'),
  },
  'eventmenu.wechatSelectGoodsList': {
    load: () => import('./selection/GoodsSelection.vue'),
    right: 'commodityManView',
  },
  'eventmenu.modifyPriceSharing': {
    load: () => import('./prices/PriceSharing.vue'),
    right: 'commodityManView',
  },
} satisfies Screens
