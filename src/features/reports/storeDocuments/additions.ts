/*
 * Adds the parameters of the six store-out and store-in report screens to the platform's
 * `ScreenParams`. It holds types only, and its imports make it a module, so the declaration
 * extends the existing interface.
 */
import type { OpenPeriod } from '@/foundation/widgets'
import type { PassageFilters } from './types'

interface PassageReportParams {
  period?: OpenPeriod
  filters?: Partial<PassageFilters>
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.outStoreReportDetail': PassageReportParams
    'eventmenu.outStoreReportByGoods': PassageReportParams
    'eventmenu.outStoreReportByClient': PassageReportParams
    'eventmenu.inStoreReportDetail': PassageReportParams
    'eventmenu.inStoreReportByGoods': PassageReportParams
    'eventmenu.inStoreReportBySupplier': PassageReportParams
  }
}
