/*
 * Ties each dimension of the sale report to a state name, and each of those states to one shared
 * screen. The dimension type comes from the keys of `SALE_STATES`, so a new dimension needs an
 * entry there and another in `saleReportScreens`.
 */
import type { Screens } from '@/foundation/platform'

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

/**
 * One object serves them all, so a change of right applies to every dimension.
 */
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
