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
    'eventmenu.batchProcessOrderBase': {
      /** 1 converts orders one by one, 2 merges those of each buyer. */
      processType?: number | string
      /** What the order list was narrowed to. */
      query?: object
    }
    'eventmenu.brdReturnOrderList': object
    'eventmenu.brdReturnOrderEdit': { afterSalesSn: string }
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
    'eventmenu.batchProcessOrderBase': {
      load: () => import('./conversion/BatchProcessing.vue'),
      right: 'shopOrderEdit',
    },
    'eventmenu.brdReturnOrderList': {
      load: () => import('./afterSalesList/AfterSalesList.vue'),
      right: 'shopOrderView',
    },
    'eventmenu.brdReturnOrderEdit': {
      load: () => import('./afterSales/AfterSales.vue'),
      right: 'shopOrderView',
      needsParams: true,
    },
  },
  prints: [eshopSheets],
} satisfies Room
