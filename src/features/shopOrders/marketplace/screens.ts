/*
 * Registers the marketplace's screens and its kind of printed sheet, with the components and the
 * api imported only when first needed.
 */
import { OrderType } from '@/foundation/core/constants/orderType'
import type { PrintKind } from '@/domain/printing/kinds'
import type { Screens } from '@/foundation/platform'

export const marketplaceScreens = {
  'eventmenu.ecommerce': { load: () => import('./entrance/MarketplaceEntrance.vue') },
  'eventmenu.eshopList': { load: () => import('./shopList/EshopList.vue') },
  'eventmenu.eshopInfo': { load: () => import('./shopEdit/EshopEdit.vue') },
  'eventmenu.taoBaoOrderList': { load: () => import('./orderList/EshopOrderList.vue') },
  'eventmenu.eshopOrderEdit': {
    // Opened with the id of an order, as the list does, so it cannot stand without parameters.
    load: () => import('./orderEdit/EshopOrder.vue'),
    needsParams: true,
  },
} satisfies Screens

/** The express sheets of marketplace orders. Each job brings its receivers along. */
export const eshopSheets: PrintKind = {
  orderType: OrderType.ehsopLogisticsOrder,
  // The ids are those of orders, since sheetOf puts the order's id into the receiver's orderSn.
  countSheets: async (ids) => (await import('./api')).markPrinted(ids),
}
