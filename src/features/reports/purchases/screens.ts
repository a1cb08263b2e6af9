import type { Screens } from '@/foundation/platform'
import type { OpenPeriod } from '@/foundation/widgets'
import type { PurchaseFilters } from './purchaseFilters'

/** A drill-down of the report's own gives `period` and `filters`. */
export interface PurchaseReportParams {
  period?: OpenPeriod
  filters?: Partial<PurchaseFilters>
  beginTime?: number
  endTime?: number
  storeId?: number | null
  storeName?: string
  /** Found as a search would find it. */
  goodsSn?: string
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.purchaseReportDetail': PurchaseReportParams
    'eventmenu.purchaseReportByGoods': PurchaseReportParams
    'eventmenu.purchaseReportByOrder': PurchaseReportParams
    'eventmenu.purchaseReportBySupplier': PurchaseReportParams
    'eventmenu.purchaseReportByMan': PurchaseReportParams
    'eventmenu.purchaseVsSaleList': object
  }
}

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
