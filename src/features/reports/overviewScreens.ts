/*
 * Maps the names of the overview screens to their components and to the right that each one names,
 * if it does. The components sit behind dynamic imports, so their code is fetched only once `load`
 * is called. `satisfies` checks the entries yet keeps the exact keys.
 */
import type { Screens } from '@/foundation/platform'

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
