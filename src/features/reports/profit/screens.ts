import type { Screens } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.profitAnalysis': { beginTime?: number; endTime?: number }
  }
}

export const profitScreens = {
  'eventmenu.profitAnalysis': {
    load: () => import('./ProfitAnalysis.vue'),
    right: 'saleReportView',
  },
} satisfies Screens
