import type { Screens } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.goodsSummaryReport': object
  }
}

export const goodsSummaryScreens = {
  'eventmenu.goodsSummaryReport': {
    load: () => import('./GoodsSummary.vue'),
    right: 'goodsStoredView',
  },
} satisfies Screens
