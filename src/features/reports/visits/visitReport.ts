/*
 * Defines the report on visits to clients as a single view of cards, each drawn by `VisitRow`. The
 * search keyword and the filters go out together in one JSON query, and a tap on a card opens the
 * client's detail at its access records. The query turns chosen objects into bare ids, and the
 * client's creation period into its two ends.
 */
import { shopFilter, staffFilter } from '@/domain/company/pickers/filterFields'
import type { ComStoreOption, Saler } from '@/domain/company/types'
import { defineReport } from '@/domain/reporting/report'
import { milliseconds } from '@/domain/reporting/rules/times'
import { CLIENT_DETAIL_TAB_KEY } from '@/features/clients/clientDetailTabs'
import { clientTagsFilter, sourceFilter } from '@/features/clients/pickers/clientFields'
import { VISIT_TYPES } from '@/features/clients/visits/types'
import { AppContext } from '@/foundation/core/appContext'
import { go } from '@/foundation/platform'
import type { OpenPeriod } from '@/foundation/widgets'
import { clientItemsFilter } from '../filters/clientFields'
import type { VisitedRow } from './types'
import VisitRow from './VisitRow.vue'

interface Named {
  id: number
  name: string
}

interface VisitFilters {
  visitor?: Saler
  visitType?: number
  source?: number
  store?: ComStoreOption
  saler?: Saler
  tags?: readonly Named[]
  categories?: readonly Named[]
  created?: OpenPeriod
}

/**
 * Returns the message to show, or undefined when the period will do. `!begin !== !end` is true
 * just when one end is missing, so both or neither must be set. From 200 to 100 is refused, while
 * equal ends pass.
 */
function problemOf({ begin, end }: OpenPeriod): string | undefined {
  if (!begin !== !end) return '开始时间与结束时间必须同时填写！'
  return begin && end && begin > end ? '开始时间不能大于结束时间！' : undefined
}

/**
 * A filter that is not set gives an empty list, not undefined as the single choices do. The
 * default covers undefined only, so null must not be passed.
 */
const idsOf = (chosen: readonly Named[] = []) => chosen.map(({ id }) => id)

/** What staff wrote down after they had called on clients. */
export const visitReport = defineReport<VisitedRow, VisitFilters>({
  look: 'cards',
  card: VisitRow,
  views: [
    {
      key: 'visits',
      text: '',
      path: '/admin/inner/client/visit/queryReportList.ac',
      columns: [{ key: 'clientName', text: '客户' }],
      search: { placeholder: '名称/手机号/会员卡号' },
      // The client's detail is found by this id, so a row without one does not react.
      open: ({ clientId }) =>
        clientId &&
        go(AppContext.clientDetailState, {
          id: clientId,
          tabKey: CLIENT_DETAIL_TAB_KEY.clientAccessRecords,
        }),
    },
  ],
  period: { steps: ['day', 'week', 'month', 'year', 'range'], usual: 'month' },
  times: milliseconds,
  usualFilters: () => ({}),
  fields: () => [
    {
      ...staffFilter('visitor', '回访人员', { ofCompany: true, placeholder: '搜索访问人员' }),
      unset: '回访人员',
    },
    {
      kind: 'chips',
      key: 'visitType',
      label: '回访类型',
      options: [{ value: undefined, text: '全部' }, ...VISIT_TYPES],
    },
    sourceFilter('source'),
    shopFilter('store', { ofCompany: true }),
    staffFilter('saler', '所属销售员'),
    clientTagsFilter('tags'),
    clientItemsFilter('categories'),
    {
      kind: 'period',
      key: 'created',
      label: '客户创建时间',
      check: problemOf,
      openEnded: true,
      untilToday: true,
      presets: [],
    },
  ],
  bar: ['visitor'],
  sends: 'json',
  // Two staff members are sent under similar names: `visitUserId` is who made the visit, `userId`
  // the salesperson the client belongs to.
  query: ({ filters, keyword }) => ({
    searchKey: keyword,
    visitUserId: filters.visitor?.val,
    visitType: filters.visitType,
    registerSource: filters.source,
    storeId: filters.store?.val,
    userId: filters.saler?.val,
    clientTagIds: idsOf(filters.tags),
    clientItems: idsOf(filters.categories),
    createTimeBegin: filters.created?.begin,
    createTimeEnd: filters.created?.end,
  }),
  movedBy: ['clientVisits', 'clients'],
  emptyText: '这段时间没有回访',
})
