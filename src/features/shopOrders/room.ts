import type { Room } from '@/foundation/platform'
import { eshopSheets, marketplaceScreens } from './marketplace/screens'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.brdOrderList': {
      /** The tab to start on. */
      orderStatus?: number | ''
    }
    'eventmenu.brdOrderEdit': {
      ordersSn: string
      /** The screen of batch conversion that it was opened from. */
      formPage?: string
    }
  }
}

export default {
  screens: {
    ...marketplaceScreens,
    'eventmenu.brdOrderList': {
      load: () => import('./orderList/ShopOrderList.vue'),
      right: 'shopOrderView',
    },
    'eventmenu.brdOrderEdit': {
      load: () => import('./orderEdit/ShopOrder.vue'),
      right: 'shopOrderView',
      needsParams: true,
    },
  },
  prints: [eshopSheets],
} satisfies Room
