/*
 * Names the client sales screen, loaded on demand, and its right.
 */
import type { Screens } from '@/foundation/platform'

export const clientSalesScreens = {
  'eventmenu.clientSalesStatisticsDetail': {
    load: () => import('./ClientSales.vue'),
    right: 'saleReportView',
  },
} satisfies Screens
