/*
 * Ties screen names to a right and a loader; the dynamic imports fetch a component only when its
 * loader is called.
 */
import type { Screens } from '@/foundation/platform'

export const goodsReportScreens = {
  'eventmenu.unmarketableOrHotGoods': {
    load: () => import('./GoodsAnalysis.vue'),
    right: 'hotOrUnsaleGoodsSaleVolumeView',
  },
  'eventmenu.goodsAnalyse': {
    load: () => import('./RecentSales.vue'),
    right: 'hotOrUnsaleGoodsSaleVolumeView',
  },
  'eventmenu.profitContribution': {
    load: () => import('./ProfitContribution.vue'),
    right: 'saleReportView',
  },
} satisfies Screens
