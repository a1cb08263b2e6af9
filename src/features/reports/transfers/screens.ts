import type { Screens } from '@/foundation/platform'
import type { StockReportParams } from '../stockReports'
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

const screen = { load: () => import('./TransferReport.vue'), right: 'tranfersReportView' } as const

/** Each dimension of the report on transfers is a state of its own. */
export const transferReportScreens = {
  'eventmenu.transferReportDetail': screen,
  'eventmenu.transferReportByOrder': screen,
  'eventmenu.transferReportByGoods': screen,
  'eventmenu.transferReportByStorehouse': screen,
} satisfies Screens

export type TransferDimension = keyof typeof transferReportScreens
