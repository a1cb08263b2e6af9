import type { Screens } from '@/foundation/platform'
import type { OpenPeriod } from '@/foundation/widgets'
import type { PassageFilters } from './passageReport'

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

const load = () => import('./PassageReport.vue')
const out = { load, right: 'outStoreReportView' } as const
const into = { load, right: 'inStoreReportView' } as const

/** Each dimension of the reports on store-outs and store-ins is a state of its own. */
export const passageReportScreens = {
  'eventmenu.outStoreReportDetail': out,
  'eventmenu.outStoreReportByGoods': out,
  'eventmenu.outStoreReportByClient': out,
  'eventmenu.inStoreReportDetail': into,
  'eventmenu.inStoreReportByGoods': into,
  'eventmenu.inStoreReportBySupplier': into,
} satisfies Screens

export type PassageDimension = keyof typeof passageReportScreens
