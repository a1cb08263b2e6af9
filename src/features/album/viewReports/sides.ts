import type { ScreenName } from '@/foundation/platform'
import type { ViewRow, ViewSearch, ViewSide } from './types'

interface Side {
  state: ScreenName
  title: string
  /** How the other reports' menus name it. */
  entry: string
  /** The others, in the order of its menu. */
  leadsTo: readonly ViewSide[]
  /** What its rows are about. Single views are told apart by their place. */
  key?: (row: ViewRow) => number | undefined
  /** What a tapped row narrows the next report to. */
  narrow?: (row: ViewRow) => ViewSearch
}

const DAY = 24 * 60 * 60 * 1000

/** The same views, seen from four sides. */
export const SIDES: Record<ViewSide, Side> = {
  time: {
    state: 'eventmenu.ablumReportListByTime',
    title: '相册浏览 · 按日期',
    entry: '按日期汇总',
    leadsTo: ['detail', 'client', 'post'],
    key: ({ viewTime }) => viewTime,
    narrow: ({ viewTime }) =>
      viewTime ? { beginTime: viewTime, endTime: viewTime + DAY - 1 } : {},
  },
  client: {
    state: 'eventmenu.ablumReportListByClient',
    title: '相册浏览 · 按客户',
    entry: '按客户汇总',
    leadsTo: ['detail', 'time', 'post'],
    key: ({ clientId }) => clientId,
    narrow: ({ clientId, clientName }) => ({ clientId, clientName }),
  },
  post: {
    state: 'eventmenu.ablumReportListByPost',
    title: '相册浏览 · 按动态',
    entry: '按动态汇总',
    leadsTo: ['detail', 'time', 'client'],
    key: ({ shopPostId }) => shopPostId,
    narrow: ({ shopPostId, content }) => ({ shopPostId, shopPostContent: content }),
  },
  detail: {
    state: 'eventmenu.ablumReportListBySkimDetail',
    title: '相册浏览 · 明细',
    entry: '明细数据',
    leadsTo: ['time', 'client', 'post'],
  },
}

export const sideOf = (state: string) =>
  (Object.keys(SIDES) as ViewSide[]).find((side) => SIDES[side].state === state) ?? 'time'
