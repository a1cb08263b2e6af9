import basket from '@phosphor-icons/core/duotone/basket-duotone.svg?raw'
import clipboardText from '@phosphor-icons/core/duotone/clipboard-text-duotone.svg?raw'
import { brdShopType } from '@/foundation/core/constants/menuType'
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
  shopOrderLines: [() => import('./soldLines')],
  // prettier-ignore
  functions: [
    { key: 'BRDORDER', hashValue: '35', name: '商城订单', hint: '转单、发货', drawing: clipboardText, state: 'eventmenu.brdOrderList', heading: brdShopType, place: 260 },
    { key: 'ECOMMERCE', hashValue: '38', name: '电商订单', hint: '淘宝、1688', drawing: basket, state: 'eventmenu.ecommerce', heading: brdShopType, place: 290 },
  ],
} satisfies Room
