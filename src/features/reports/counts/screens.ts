import type { Screens } from '@/foundation/platform'
import type { StockReportParams } from '../stockReports'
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

const screen = { load: () => import('./CountReport.vue'), right: 'storeReportView' } as const

/** Each dimension of the report on counts is a state of its own. */
export const countReportScreens = {
  'eventmenu.storeReportDetail': screen,
  'eventmenu.storeReportByStoreOrder': screen,
  'eventmenu.storeReportByGoods': screen,
  'eventmenu.storeReportByStorehouse': screen,
} satisfies Screens

export type CountDimension = keyof typeof countReportScreens
