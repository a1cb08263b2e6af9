import type { Screens } from '@/foundation/platform'
import type { OpenPeriod } from '@/foundation/widgets'
import type { SaleFilters } from './saleFilters'

interface Choice {
  val: number
  text: string
}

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

/** Each dimension of the sale report is a state of its own. */
export const SALE_STATES = {
  detail: 'eventmenu.saleReportDetail',
  goods: 'eventmenu.saleReportByGoods',
  order: 'eventmenu.saleReportByOrder',
  client: 'eventmenu.saleReportByClient',
  saler: 'eventmenu.saleReportBySaleMan',
  salerStore: 'eventmenu.saleReportBySalerComStore',
  store: 'eventmenu.saleReportByStorehouseComStore',
} as const

export type SaleDimension = keyof typeof SALE_STATES

const screen = { load: () => import('./SaleReport.vue'), right: 'saleReportView' } as const

export const saleReportScreens = {
  'eventmenu.saleReportDetail': screen,
  'eventmenu.saleReportByGoods': screen,
  'eventmenu.saleReportByOrder': screen,
  'eventmenu.saleReportByClient': screen,
  'eventmenu.saleReportBySaleMan': screen,
  'eventmenu.saleReportBySalerComStore': screen,
  'eventmenu.saleReportByStorehouseComStore': screen,
} satisfies Screens
