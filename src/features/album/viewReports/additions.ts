/*
 * Declares that each of the four album view reports can be opened with a search to begin from, or
 * without one.
 */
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
