import type { Screens } from '@/foundation/platform'

const screen = { load: () => import('./TransferReport.vue'), right: 'tranfersReportView' } as const

/** Each dimension of the report on transfers is a state of its own. */
export const transferReportScreens = {
  'eventmenu.transferReportDetail': screen,
  'eventmenu.transferReportByOrder': screen,
  'eventmenu.transferReportByGoods': screen,
  'eventmenu.transferReportByStorehouse': screen,
} satisfies Screens

export type TransferDimension = keyof typeof transferReportScreens
