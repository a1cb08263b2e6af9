/*
 * Registers the profit report, loaded on demand, under the right `saleReportView`.
 */
import type { Screens } from '@/foundation/platform'

export const profitScreens = {
  'eventmenu.profitAnalysis': {
    load: () => import('./ProfitAnalysis.vue'),
    right: 'saleReportView',
  },
} satisfies Screens
