import type { Screens } from '@/foundation/platform'

const screen = { load: () => import('./CountReport.vue'), right: 'storeReportView' } as const

/** Each dimension of the report on counts is a state of its own. */
export const countReportScreens = {
  'eventmenu.storeReportDetail': screen,
  'eventmenu.storeReportByStoreOrder': screen,
  'eventmenu.storeReportByGoods': screen,
  'eventmenu.storeReportByStorehouse': screen,
} satisfies Screens

export type CountDimension = keyof typeof countReportScreens
