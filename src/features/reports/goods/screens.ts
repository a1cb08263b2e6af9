import type { Screens } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    /** The overview names the kind of its period, and hands over its ends. */
    'eventmenu.unmarketableOrHotGoods': {
      tabKey?: string
      selectPeriod?: { key: string; name: string }
      beginTime?: number
      endTime?: number
    }
    'eventmenu.goodsAnalyse': object
    'eventmenu.profitContribution': object
  }
}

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
