/*
 * Maps states of the reports to the screens that show them, with the right a screen asks for, if
 * it names one. Each `load` wraps a dynamic import, so a screen's code is fetched when the
 * function is called and not with this map. `needsParams` marks the screens that cannot be opened
 * bare. `satisfies` checks the entries against `Screens` yet keeps the exact state names in the
 * type.
 */
import type { Screens } from '@/foundation/platform'

/** One state each. A report whose dimensions are states of their own brings them itself. */
export const ownScreens = {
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
    // Asks `clientView`, not the `clientProfileView` of the client analysis, so one of the two can
    // be open to somebody without the other.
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
  'eventmenu.profitAnalysis': {
    load: () => import('./profit/ProfitAnalysis.vue'),
    right: 'saleReportView',
  },
  // One shift hands its goods to the next.
  'eventmenu.changeShifts': {
    // Both shift screens ask for `sale` itself, not for a report right, so whoever may sell can
    // reach them.
    load: () => import('./shifts/changeShifts/ChangeShifts.vue'),
    right: 'sale',
  },
  'eventmenu.trainReconciliation': {
    load: () => import('./shifts/reconciliation/TrainReconciliation.vue'),
    right: 'sale',
  },
  'eventmenu.saleVolumeChart': { load: () => import('./charts/SaleVolumeChart.vue') },
  'eventmenu.statisticalChartProfit': {
    // The same right that `seesCosts` asks for, so this chart and the profit columns of the
    // reports go together.
    load: () => import('./charts/ProfitChart.vue'),
    right: 'goodsManPurchasePrice',
  },
  'eventmenu.turnOverRateChart': {
    load: () => import('./charts/TurnOverRateChart.vue'),
    right: 'goodsStoredView',
  },
  // Who comes into the shop: counters at the door, and cameras.
  'eventmenu.passengerVolume': {
    // The counter and camera screens share one right, which the operating detail asks for too.
    load: () => import('./devices/passengers/PassengerVolume.vue'),
    right: 'businessDetailReportView',
  },
  'eventmenu.pvList': {
    load: () => import('./devices/passengers/CounterList.vue'),
    right: 'businessDetailReportView',
  },
  'eventmenu.pvRecord': {
    // The counter whose records are shown has to come with the params.
    load: () => import('./devices/passengers/CounterRecords.vue'),
    right: 'businessDetailReportView',
    needsParams: true,
  },
  'eventmenu.pvEdit': {
    load: () => import('./devices/passengers/CounterEdit.vue'),
    right: 'businessDetailReportView',
  },
  'eventmenu.monitorMain': {
    load: () => import('./devices/cameras/MonitorMain.vue'),
    right: 'businessDetailReportView',
  },
  'eventmenu.monitorList': {
    load: () => import('./devices/cameras/MonitorList.vue'),
    right: 'businessDetailReportView',
  },
  'eventmenu.monitorEdit': {
    load: () => import('./devices/cameras/MonitorEdit.vue'),
    right: 'businessDetailReportView',
  },
  'eventmenu.monitorLive': {
    // As with the counter records, there is nothing to show without params.
    load: () => import('./devices/cameras/MonitorLive.vue'),
    right: 'businessDetailReportView',
    needsParams: true,
  },
  'eventmenu.clientSalesStatisticsDetail': {
    // Opened from a client row of the sales statistics, which hands over the client and the
    // period. Both ask for the same right, so whoever sees the rows can open them.
    load: () => import('./clientSales/ClientSales.vue'),
    right: 'saleReportView',
  },
  'eventmenu.unmarketableOrHotGoods': {
    load: () => import('./goods/GoodsAnalysis.vue'),
    right: 'hotOrUnsaleGoodsSaleVolumeView',
  },
  'eventmenu.goodsAnalyse': {
    // Shares its right with the goods analysis above.
    load: () => import('./goods/RecentSales.vue'),
    right: 'hotOrUnsaleGoodsSaleVolumeView',
  },
  'eventmenu.profitContribution': {
    load: () => import('./goods/ProfitContribution.vue'),
    right: 'saleReportView',
  },
  'eventmenu.salesStatistics': {
    load: () => import('./salesStatistics/SalesStatistics.vue'),
    right: 'saleReportView',
  },
  'eventmenu.goodsSummaryReport': {
    // Goes by the right to see stock, like the turnover chart, and not by `saleReportView`.
    load: () => import('./goodsSummary/GoodsSummary.vue'),
    right: 'goodsStoredView',
  },
} satisfies Screens
