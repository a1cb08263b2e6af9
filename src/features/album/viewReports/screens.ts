import type { Screens } from '@/foundation/platform'
import type { ViewSearch } from './types'

interface ViewReportParams {
  searchParams?: ViewSearch
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.ablumReportListByTime': ViewReportParams
    'eventmenu.ablumReportListByClient': ViewReportParams
    'eventmenu.ablumReportListByPost': ViewReportParams
    'eventmenu.ablumReportListBySkimDetail': ViewReportParams
  }
}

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
