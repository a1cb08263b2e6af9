/*
 * Names a navigation state for each dimension of the purchase report and registers the screens
 * behind them. The five dimensions share one `screen`, so one component serves them all. Their
 * names stand both in `PURCHASE_STATES` and as keys of `purchaseReportScreens` and must agree.
 */
import type { Screens } from '@/foundation/platform'

/** Each dimension of the purchase report is a state of its own. */
export const PURCHASE_STATES = {
  detail: 'eventmenu.purchaseReportDetail',
  goods: 'eventmenu.purchaseReportByGoods',
  order: 'eventmenu.purchaseReportByOrder',
  supplier: 'eventmenu.purchaseReportBySupplier',
  handler: 'eventmenu.purchaseReportByMan',
} as const

export type PurchaseDimension = keyof typeof PURCHASE_STATES

const right = 'purchaseReportView'

const screen = { load: () => import('./PurchaseReport.vue'), right } as const

export const purchaseReportScreens = {
  'eventmenu.purchaseReportDetail': screen,
  'eventmenu.purchaseReportByGoods': screen,
  'eventmenu.purchaseReportByOrder': screen,
  'eventmenu.purchaseReportBySupplier': screen,
  'eventmenu.purchaseReportByMan': screen,
  'eventmenu.purchaseVsSaleList': { load: () => import('./PurchaseVsSale.vue'), right },
} satisfies Screens
