import type { Screens } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.salesStatistics': object
  }
}

export const salesStatisticsScreens = {
  'eventmenu.salesStatistics': {
    load: () => import('./SalesStatistics.vue'),
    right: 'saleReportView',
  },
} satisfies Screens
