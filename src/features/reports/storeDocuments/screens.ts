import type { Screens } from '@/foundation/platform'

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
