/*
 * Registers the sales feature as one Room object: its screens, document kinds, prints, interceptor
 * and function tiles. A screen entry joins a state name to a loader and, where given, the right it
 * asks for and whether it needs parameters. Pages and print code sit behind dynamic imports, so
 * loading this module does not load them. Several states share one component and differ in their
 * right or their need for parameters. The tiles point back to screens by state name, so renaming a
 * screen key means changing its tile too.
 */
import arrowUUpLeft from '@phosphor-icons/core/duotone/arrow-u-up-left-duotone.svg?raw'
import notePencil from '@phosphor-icons/core/duotone/note-pencil-duotone.svg?raw'
import receipt from '@phosphor-icons/core/duotone/receipt-duotone.svg?raw'
import { saleBusiness } from '@/foundation/core/constants/menuType'
import { OrderType } from '@/foundation/core/constants/orderType'
import type { Room } from '@/foundation/platform'
import { industryRouter } from '@/foundation/session/industry/industryConfig'
import { rerouteHomeTextileOrders } from './homeTextile/homeTextile'
import { SALE, SALE_RETURN } from './orderKinds'

/**
 * Both sub_ states use this one entry. It names no right, unlike the other sale and return pages.
 */
const subAppOrderPage = {
  load: () => import('./homeTextile/SubAppOrderPage.vue'),
  needsParams: true,
} as const

/**
 * Sales and returns share the list page; only the right tells the two entries apart.
 */
const list = () => import('./saleList/SaleList.vue')

/**
 * Serves three states: the sale detail, the return detail and the success modal after a sale.
 */
const detail = () => import('./saleDetail/SaleDetail.vue')

/**
 * With satisfies the object is checked against Room but keeps its own narrower type. The state of
 * the WHOLESALEORDER tile is a getter, so industryRouter.saleEdit is read at each access and not
 * once at import; spreading that tile into a new object would freeze the value.
 */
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
      // The same editor as for eventmenu.saleEdit, but this state cannot be opened without
      // parameters.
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
    // The map's closure fixes orderType, so the sale and the return share this loader and differ
    // only in what they pass on.
    loadDocument: async (sn) => (await import('./print/salePrint')).loadDocument(sn, orderType),
    loadSample: async () => (await import('./print/salePrint')).loadSample(orderType),
    countPath: '/admin/inner/sale/addPrintCounts.ac',
    remotePrintRight: (orderType === SALE.orderType ? SALE : SALE_RETURN).rights.print,
    hasAutoPrint: true,
    hasGoodsAttributes: true,
  })),
  interceptors: [rerouteHomeTextileOrders],
  // prettier-ignore
  functions: [
    { key: 'WHOLESALEORDER', hashValue: '20', name: '销售开单', hint: '选货、收款', drawing: notePencil, get state() { return industryRouter.saleEdit }, heading: saleBusiness, place: 140 },
    { key: 'SALELIST', hashValue: '21', name: '销售历史', hint: '查单、打印', drawing: receipt, state: 'eventmenu.saleList', heading: saleBusiness, place: 150 },
    { key: 'SALERETURN', hashValue: '22', name: '销售退货', hint: '退货、退款', drawing: arrowUUpLeft, state: 'eventmenu.saleReturnEdit', heading: saleBusiness, place: 160 },
  ],
} satisfies Room
