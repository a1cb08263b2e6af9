/*
 * Declares what shop orders and marketplace orders add to the platform: their screens with the
 * rights these ask for, the printing of express sheets, a source of sold lines, and two entries
 * among the functions. Screens are given as dynamic imports, so the code of each is fetched when
 * it is first loaded and not with this module. The entries refer to screens by their keys, so a
 * renamed key must be changed in both places. The closing satisfies checks the shape without
 * widening the types of the values.
 */
import basket from '@phosphor-icons/core/duotone/basket-duotone.svg?raw'
import clipboardText from '@phosphor-icons/core/duotone/clipboard-text-duotone.svg?raw'
import type { PrintKind } from '@/domain/printing/kinds'
import { brdShopType } from '@/foundation/core/constants/menuType'
import { OrderType } from '@/foundation/core/constants/orderType'
import type { Room } from '@/foundation/platform'

/** The express sheets of marketplace orders. Each job brings its receivers along. */
const eshopSheets: PrintKind = {
  orderType: OrderType.ehsopLogisticsOrder,
  // The marketplace calls are imported only once sheets are counted, which keeps them out of what
  // loads at the start.
  countSheets: async (ids) => (await import('./marketplace/api')).markPrinted(ids),
}

export default {
  screens: {
    'eventmenu.ecommerce': { load: () => import('./marketplace/entrance/MarketplaceEntrance.vue') },
    'eventmenu.eshopList': { load: () => import('./marketplace/shopList/EshopList.vue') },
    'eventmenu.eshopInfo': { load: () => import('./marketplace/shopEdit/EshopEdit.vue') },
    'eventmenu.taoBaoOrderList': {
      load: () => import('./marketplace/orderList/EshopOrderList.vue'),
    },
    'eventmenu.eshopOrderEdit': {
      // Both entries under functions name screens without needsParams, since nothing is handed
      // over by them.
      load: () => import('./marketplace/orderEdit/EshopOrder.vue'),
      needsParams: true,
    },
    'eventmenu.brdOrderList': {
      // It opens without params too: the list then falls back to the tab of all orders.
      load: () => import('./orderList/ShopOrderList.vue'),
      right: 'shopOrderView',
    },
    'eventmenu.brdOrderEdit': {
      load: () => import('./orderEdit/ShopOrder.vue'),
      right: 'shopOrderView',
      needsParams: true,
    },
    'eventmenu.batchProcessOrderBase': {
      // This is the right that the order list checks before it comes here; viewing orders is not
      // enough.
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
