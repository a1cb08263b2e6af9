import type { Screens } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.profitAnalysis': object
  }
}

export const profitScreens = {
  'eventmenu.profitAnalysis': {
    load: () => import('./ProfitAnalysis.vue'),
    right: 'saleReportView',
  },
} satisfies Screens
