import type { OpenPeriod } from '@/foundation/widgets'
import type { SaleFilters } from './types'

/** With what another screen opens the report. A drill-down of its own gives `period` and `filters`. */
export interface SaleReportParams {
  period?: OpenPeriod
  filters?: Partial<SaleFilters>
  beginTime?: number
  endTime?: number
  client?: Choice
  salerInfo?: Choice
  storeId?: number | null
  storeName?: string
  /** Found as a search would find it. */
  goodsSn?: string
}

interface Choice {
  val: number
  text: string
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.saleReportDetail': SaleReportParams
    'eventmenu.saleReportByGoods': SaleReportParams
    'eventmenu.saleReportByOrder': SaleReportParams
    'eventmenu.saleReportByClient': SaleReportParams
    'eventmenu.saleReportBySaleMan': SaleReportParams
    'eventmenu.saleReportBySalerComStore': SaleReportParams
    'eventmenu.saleReportByStorehouseComStore': SaleReportParams
  }
}
