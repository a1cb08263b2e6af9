import { OrderType } from '@/foundation/core/constants/orderType'
import type { Room } from '@/foundation/platform'
import { rerouteHomeTextileOrders, type SubAppEntry } from './homeTextile/homeTextile'
import { SALE, SALE_RETURN } from './orderKinds'
import type { CopyOrder, SaleClient } from './types'

export interface SaleEditParams {
  /** A saved draft, or with `isOrderEdit` a sold order. */
  ordersSn?: string
  isOrderEdit?: boolean
  orderIndustryType?: number
  /** What a new order starts with. */
  copyOrder?: CopyOrder
  saleClient?: SaleClient
  goodsId?: number
  /** From "eventmenu.searchResult" the editor shows the line of those goods at once. */
  formPage?: string
}

export interface ReturnEditParams extends Omit<SaleEditParams, 'isOrderEdit' | 'saleClient'> {
  /** Also, with "saleDetail" the copied sale's serial numbers come along. */
  formPage?: string
  /** A store-out whose goods come back. */
  outOrderSn?: string
  /** The client has her money back already. */
  isRefunded?: boolean
}

interface ListParams {
  /** The tab to start on. */
  queryState?: number
}

interface QuotationListParams {
  /** This quotation has just been made of an order's lines, and is shown over the list. */
  isSaleQuotation?: boolean
  priceOrderId?: number
}

export interface QuotationEditParams {
  /** Without one, a new quotation begins. */
  priceOrderId?: number
  /** The stored one is only what the new one starts with. */
  isCopy?: boolean
}

interface DetailParams {
  ordersSn: string
  orderIndustryType?: number
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.saleEdit': SaleEditParams
    'eventmenu.saleEditForRetail': Omit<SaleEditParams, 'isOrderEdit'>
    'eventmenu.saleSuccessModal': DetailParams
    /** A draft of which one of two online payments has been collected. */
    'eventmenu.salePartialPayment': SaleEditParams
    'eventmenu.saleReturnEdit': ReturnEditParams
    'eventmenu.sub_saleOrderEdit': SubAppEntry
    'eventmenu.sub_saleOrderDetail': SubAppEntry
    'eventmenu.saleList': ListParams
    'eventmenu.saleReturnList': ListParams
    'eventmenu.saleDetail': DetailParams
    'eventmenu.saleReturnDetail': DetailParams
    'eventmenu.orderQuotation': QuotationListParams
    'eventmenu.orderQuotationEdit': QuotationEditParams
    'eventmenu.orderQuotationDetail': { priceOrderId: number }
  }
}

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
