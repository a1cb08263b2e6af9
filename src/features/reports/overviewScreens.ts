import type { Screens } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    /** `tabIndex` "1" opens the details. */
    'eventmenu.businessStatistical': { tabIndex?: string }
    'eventmenu.operateDetail': object
    'eventmenu.customerAnalysis': { tabKey?: string }
    'eventmenu.returnVisitRecord': object
    'eventmenu.revenueReport': object
    /** With a document's number, its trades; without `tradeSn` the newest is shown at once. */
    'eventmenu.paymentRecord': { ordersSn?: string; tradeSn?: string }
  }
}

/** The figures of the business as a whole. */
export const overviewScreens = {
  'eventmenu.businessStatistical': { load: () => import('./overview/BusinessStatistical.vue') },
  'eventmenu.operateDetail': {
    load: () => import('./operating/OperateDetail.vue'),
    right: 'businessDetailReportView',
  },
  'eventmenu.customerAnalysis': {
    load: () => import('./clientAnalysis/CustomerAnalysis.vue'),
    right: 'clientProfileView',
  },
  'eventmenu.returnVisitRecord': {
    load: () => import('./visits/ReturnVisits.vue'),
    right: 'clientView',
  },
  'eventmenu.revenueReport': {
    load: () => import('./revenue/RevenueReport.vue'),
    right: 'saleReportView',
  },
  'eventmenu.paymentRecord': {
    load: () => import('./payments/PaymentRecord.vue'),
    right: 'clientFinanceManView',
  },
} satisfies Screens
