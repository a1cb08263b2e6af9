/*
 * Registers the sales statistics screen, loaded on demand, with its right.
 */
import type { Screens } from '@/foundation/platform'

export const salesStatisticsScreens = {
  'eventmenu.salesStatistics': {
    load: () => import('./SalesStatistics.vue'),
    right: 'saleReportView',
  },
} satisfies Screens
