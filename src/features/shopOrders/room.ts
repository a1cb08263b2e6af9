import type { Room } from '@/foundation/platform'
import { eshopSheets, marketplaceScreens } from './marketplace/screens'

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
