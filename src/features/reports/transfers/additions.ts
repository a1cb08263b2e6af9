/*
 * Merges into the platform's `ScreenParams` that all four transfer states take the same
 * parameters: those of a stock report, with the transfer filters.
 */
import type { StockReportParams } from '../types'
import type { TransferFilters } from './types'

type TransferReportParams = StockReportParams<TransferFilters>

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.transferReportDetail': TransferReportParams
    'eventmenu.transferReportByOrder': TransferReportParams
    'eventmenu.transferReportByGoods': TransferReportParams
    'eventmenu.transferReportByStorehouse': TransferReportParams
  }
}
