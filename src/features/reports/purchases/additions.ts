import type { OpenPeriod } from '@/foundation/widgets'
import type { PurchaseFilters } from './types'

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
