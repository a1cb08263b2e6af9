import { transferGMTStringtoBJTime } from '@/foundation/core/time/dates'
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
  key?: (row: ViewRow) => number | string | undefined
  /** What a tapped row narrows the next report to. */
  narrow?: (row: ViewRow) => ViewSearch
}

const DAY = 24 * 60 * 60 * 1000

/** The shop's day, also on a phone in another zone. */
export const dayOf = ({ viewTime }: ViewRow) => transferGMTStringtoBJTime(viewTime)?.slice(0, 10)

function wholeDay(row: ViewRow): ViewSearch {
  const beginTime = Date.parse(`${dayOf(row)}T00:00:00+08:00`)
  return beginTime ? { beginTime, endTime: beginTime + DAY - 1 } : {}
}

/** The same views, seen from four sides. */
export const SIDES: Record<ViewSide, Side> = {
  time: {
    state: 'eventmenu.ablumReportListByTime',
    title: '相册浏览 · 按日期',
    entry: '按日期汇总',
    leadsTo: ['detail', 'client', 'post'],
    key: ({ viewTime }) => viewTime,
    narrow: wholeDay,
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
