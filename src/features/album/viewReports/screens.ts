/*
 * Registers four screen names for one lazily loaded component behind one right; the name alone
 * tells the reports apart.
 */
import type { Screens } from '@/foundation/platform'

const viewReport = {
  load: () => import('./ViewReport.vue'),
  right: 'shopPostReportView',
} as const

export const viewReportScreens = {
  'eventmenu.ablumReportListByTime': viewReport,
  'eventmenu.ablumReportListByClient': viewReport,
  'eventmenu.ablumReportListByPost': viewReport,
  'eventmenu.ablumReportListBySkimDetail': viewReport,
} satisfies Screens
