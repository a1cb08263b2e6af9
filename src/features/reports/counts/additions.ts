/*
 * Merges four count screens into the platform's `ScreenParams`. All share one parameter type built
 * on `CountFilters`, so they can be opened alike.
 */
import type { StockReportParams } from '../types'
import type { CountFilters } from './types'

type CountReportParams = StockReportParams<CountFilters>

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.storeReportDetail': CountReportParams
    'eventmenu.storeReportByStoreOrder': CountReportParams
    'eventmenu.storeReportByGoods': CountReportParams
    'eventmenu.storeReportByStorehouse': CountReportParams
  }
}
