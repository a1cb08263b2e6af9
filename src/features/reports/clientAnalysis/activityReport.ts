/*
 * Defines the table of clients and their purchases as one configuration for `defineReport`. The
 * filter fields write under the keys of `ActivityFilters`, and `query` turns these, the typed
 * keyword and the kind of period into the body that is sent as JSON. A tap on a row leads to that
 * client's sales statistics with the same period.
 */
import { shopFilter, staffFilter } from '@/domain/company/pickers/filterFields'
import type { ComStoreOption, Saler } from '@/domain/company/types'
import { defineReport } from '@/domain/reporting/report'
import { milliseconds } from '@/domain/reporting/rules/times'
import { sourceFilter } from '@/features/clients/pickers/clientFields'
import {
  clientItemFilter,
  clientsFilter,
  type ChosenClient,
} from '@/features/clients/pickers/clientFilter'
import type { Sent } from '@/foundation/core/http/sent'
import { go } from '@/foundation/platform'
import type { OpenPeriod } from '@/foundation/widgets'
import { dateRange, enabledFilter } from '../filters/goodsFilter'
import { PERIOD_CODES, PERIOD_KINDS } from '../parts/periodKinds'

type ActivityRow = Sent<{
  clientId: number
  clientName: string
  cellphone: string
  clientItemName: string
  salerName: string
  orderNumber: number
  saleQuantity: number
  saleAmount: number
  averageAmount: number
  rejectAmount: number
  lastTime: number
  restDays: number
  createTime: number
}>

/**
 * Each key is also the key of a field in `fields`, and `query` reads it by that name, so the three
 * must change together. `created` limits when the client was created and is independent of the
 * period of the purchases.
 */
interface ActivityFilters {
  clientItem?: { id: number; name: string }
  source?: number
  store?: ComStoreOption
  enabled?: 0 | 1
  saler?: Saler
  clients?: ChosenClient[]
  created?: OpenPeriod
  noSales?: boolean
}

/** What each client bought in a period. Every one of them is there with `noSales`. */
export const activityReport = defineReport<ActivityRow, ActivityFilters>({
  look: 'table',
  views: [
    {
      key: 'activeAnalysis',
      text: '',
      layoutKey: 'activeAnalysis',
      path: '/admin/inner/report/sale/queryClientActiveReport.ac',
      search: { placeholder: '名称/手机号/会员卡号' },
      columns: [
        { key: 'clientName', text: '客户', sorts: true },
        { key: 'orderNumber', text: '购买次数', kind: 'number', sorts: true },
        { key: 'saleAmount', text: '消费金额', kind: 'amount', sorts: true },
        { key: 'lastTime', text: '最近购买', kind: 'day', sorts: true },
        { key: 'restDays', text: '距今(天)', kind: 'number', sorts: true },
        { key: 'saleQuantity', text: '购买数量', kind: 'quantity', sorts: true },
        { key: 'averageAmount', text: '每单金额', kind: 'amount', sorts: true },
        { key: 'rejectAmount', text: '退货金额', kind: 'amount', sorts: true },
        { key: 'cellphone', text: '手机号' },
        { key: 'clientItemName', text: '客户分类', sorts: true },
        { key: 'salerName', text: '所属销售员', sorts: true },
        { key: 'createTime', text: '创建时间', kind: 'day', sorts: true },
      ],
      open({ clientId, clientName }, { period: { begin, end } }) {
        // A row without a client, or a period open at either side, leads nowhere. An id of 0
        // counts as no client too.
        if (!clientId || !begin || !end) return undefined
        const item = { clientId, clientName: clientName ?? '' }
        return go('eventmenu.clientSalesStatisticsDetail', { item, period: { begin, end } })
      },
    },
  ],
  period: { steps: PERIOD_KINDS, usual: 'month' },
  times: milliseconds,
  // A new object on each call, so that no two users of the report share one set of filters.
  usualFilters: () => ({}),
  fields: () => [
    clientItemFilter('clientItem'),
    clientsFilter('clients'),
    staffFilter('saler', '所属销售员'),
    shopFilter('store', { ofCompany: true }),
    sourceFilter('source'),
    enabledFilter('enabled', '客户状态'),
    dateRange('created', '客户创建时间'),
    { kind: 'switch', key: 'noSales', label: '显示无销售的客户' },
  ],
  bar: ['store'],
  sends: 'json',
  // One keyword goes into three fields, for name, phone number and card number. An unset filter is
  // still sent, mostly as null, but the store as an empty string and the clients as an empty list.
  // `noSales` becomes 1 or 0. A period without a kind is sent with the code of `range`.
  query: ({ filters, keyword, period }) => ({
    clientName: keyword,
    cellphone: keyword,
    serialCardNumber: keyword,
    periodType: PERIOD_CODES[period.kind ?? 'range'],
    clientItem: filters.clientItem?.id ?? null,
    registerSource: filters.source ?? null,
    storeId: filters.store?.val ?? '',
    status: filters.enabled ?? null,
    createTimeBegin: filters.created?.begin ?? null,
    createTimeEnd: filters.created?.end ?? null,
    noSales: filters.noSales ? 1 : 0,
    clientIds: filters.clients?.map(({ val }) => val) ?? [],
    userId: filters.saler?.val ?? null,
  }),
  movedBy: ['clients'],
  remembers: { name: 'activeAnalysisDateControl', periodOnly: true },
  emptyText: '这段时间没有客户购买',
})
