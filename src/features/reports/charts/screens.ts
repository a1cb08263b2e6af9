/*
 * Ties the chart screens to components that are loaded on demand, two of them with a right named
 * beside them.
 */
import type { Screens } from '@/foundation/platform'

export const chartScreens = {
  'eventmenu.saleVolumeChart': { load: () => import('./SaleVolumeChart.vue') },
  'eventmenu.statisticalChartProfit': {
    load: () => import('./ProfitChart.vue'),
    right: 'goodsManPurchasePrice',
  },
  'eventmenu.turnOverRateChart': {
    load: () => import('./TurnOverRateChart.vue'),
    right: 'goodsStoredView',
  },
} satisfies Screens
