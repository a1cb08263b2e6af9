import { OrderType } from '@/foundation/core/constants/orderType'
import type { Room } from '@/foundation/platform'
import { rerouteHomeTextileOrders } from './homeTextile/homeTextile'
import { SALE, SALE_RETURN } from './orderKinds'

const subAppOrderPage = {
  load: () => import('./homeTextile/SubAppOrderPage.vue'),
  needsParams: true,
} as const

const list = () => import('./saleList/SaleList.vue')

const detail = () => import('./saleDetail/SaleDetail.vue')

export default {
  screens: {
    'eventmenu.saleEdit': {
      load: () => import('./saleEdit/SaleEdit.vue'),
      right: 'wholesaleOrderEdit',
    },
    'eventmenu.saleEditForRetail': {
      load: () => import('./checkout/RetailCheckout.vue'),
      right: 'wholesaleOrderEdit',
    },
    'eventmenu.saleSuccessModal': { load: detail, right: 'wholesaleOrderView', needsParams: true },
    'eventmenu.salePartialPayment': {
      load: () => import('./saleEdit/SaleEdit.vue'),
      right: 'wholesaleOrderEdit',
      needsParams: true,
    },
    'eventmenu.saleReturnEdit': {
      load: () => import('./returnEdit/ReturnEdit.vue'),
      right: 'wholesaleRejectOrderEdit',
    },
    'eventmenu.sub_saleOrderEdit': subAppOrderPage,
    'eventmenu.sub_saleOrderDetail': subAppOrderPage,
    'eventmenu.saleList': { load: list, right: 'wholesaleOrderView' },
    'eventmenu.saleReturnList': { load: list, right: 'wholesaleRejectOrderView' },
    'eventmenu.saleDetail': { load: detail, right: 'wholesaleOrderView', needsParams: true },
    'eventmenu.saleReturnDetail': {
      load: detail,
      right: 'wholesaleRejectOrderView',
      needsParams: true,
    },
    'eventmenu.orderQuotation': {
      load: () => import('./quotations/quotationList/QuotationList.vue'),
    },
    'eventmenu.orderQuotationEdit': {
      load: () => import('./quotations/quotationEdit/QuotationEdit.vue'),
    },
    'eventmenu.orderQuotationDetail': {
      load: () => import('./quotations/quotationDetail/QuotationDetail.vue'),
      needsParams: true,
    },
  },
  documentKinds: [SALE, SALE_RETURN],
  prints: [OrderType.saleOrder, OrderType.saleReturnOrder].map((orderType) => ({
    orderType,
    loadDocument: async (sn) => (await import('./print/salePrint')).loadDocument(sn, orderType),
    loadSample: async () => (await import('./print/salePrint')).loadSample(orderType),
    countPath: '/admin/inner/sale/addPrintCounts.ac',
    remotePrintRight: (orderType === SALE.orderType ? SALE : SALE_RETURN).rights.print,
    hasAutoPrint: true,
    hasGoodsAttributes: true,
  })),
  interceptors: [rerouteHomeTextileOrders],
} satisfies Room
