/*
 * Defines a table of what was sold in a period, by goods or by client. The view decides everything
 * else: `fields` offers one of two sets of filters, and `query` sends only what that view's
 * address is asked with. The period starts as this month and is held to a year by `withinOneYear`.
 * A row of the client view opens that client's own statistics for the same period.
 */
import { shopFilter, staffFilter } from '@/domain/company/pickers/filterFields'
import type { ComStoreOption, Saler } from '@/domain/company/types'
import { type Asked, defineReport } from '@/domain/reporting/report'
import { localDays } from '@/domain/reporting/rules/times'
import { keywordQuery } from '@/features/clients/searchApi'
import { CLIENT_FIELDS, CREATED_FILTER, NO_SALER } from '@/features/clients/pickers/clientFields'
import { clientFilter, clientItemFilter } from '@/features/clients/pickers/clientFilter'
import { ANY_CLIENT, type ClientFilters, filterQuery } from '@/features/clients/rules/listQuery'
import { platformIsWwx } from '@/foundation/core/device'
import type { Sent } from '@/foundation/core/http/sent'
import { lastTimeFilter } from '@/foundation/core/time/durations'
import { go } from '@/foundation/platform'
import { presetPeriod, refuseReversed } from '@/foundation/widgets'
import { withinOneYear } from './yearLimit'

/** What was sold of a goods item, or to a client. */
type SoldRow = Sent<{
  goodsSn: string
  goodsName: string
  saleGoodsCount: number
  clientId: number
  clientName: string
  lastBusinessTime: number
  orderCount: number
  quantity: number
  trueAmount: number
}>

/** The client list's own fields narrow the clients. */
interface StatisticsFilters extends ClientFilters {
  store?: ComStoreOption
  /**
   * Kept apart from `saler`, which is the field of the client view. The goods view asks by this
   * one.
   */
  seller?: Saler
  client?: { val: number; text: string }
}

/** What the list of clients can also be narrowed by, but these statistics cannot, or by other rules. */
const LEFT_OUT: readonly string[] = ['showDebtType', 'viewShopState', 'created', 'saler']

const scanFailure = '扫描失败！'

/**
 * The keys given here are the ones `query` reads for the goods view.
 */
const GOODS_FIELDS = [shopFilter('store', { ofCompany: true }), staffFilter('seller', '销售员')]

/**
 * `LEFT_OUT` drops the client list's own `saler`, because a field with other options stands here
 * under the same key. The filter for the creation date is added last, with a check against
 * reversed dates.
 */
const FIELDS_OF_CLIENTS = [
  clientFilter('client'),
  clientItemFilter('clientItem'),
  staffFilter('saler', '销售员', { first: [NO_SALER], isSearchParam: false }),
  ...CLIENT_FIELDS.filter(({ key }) => !LEFT_OUT.includes(key)),
  { ...CREATED_FILTER, check: refuseReversed('客户建立时间开始时间不能大于结束时间！') },
]

function query({ view, filters, keyword }: Asked<StatisticsFilters>): object {
  if (view === 'client') {
    // Later spreads win, so a `clientId` coming from `filterQuery` or `keywordQuery` would replace
    // the picked client's.
    return {
      clientId: filters.client?.val,
      ...filterQuery(filters),
      ...keywordQuery(keyword),
      resource: platformIsWwx() ? 'wwx' : undefined,
    }
  }
  // Number 0 of the public store cannot be asked for under the first name.
  const store = filters.store?.val
  // The comparison is strict so that no store at all is not taken for number 0. Store 5 sends
  // `storeId: 5`, store 0 sends `storehouseStoreId: 0`, and no store leaves `storeId` undefined.
  return {
    searchKey: keyword,
    ...(store === 0 ? { storehouseStoreId: store } : { storeId: store }),
    salerId: filters.seller?.val,
  }
}

/**
 * The row may hold null where the detail screen's params take undefined, hence the conversion.
 */
const openClient = ({ clientId, clientName }: SoldRow, { period }: Asked<StatisticsFilters>) =>
  go('eventmenu.clientSalesStatisticsDetail', {
    item: { clientId: clientId ?? undefined, clientName: clientName ?? undefined },
    period,
  })

export const salesStatistics = defineReport<SoldRow, StatisticsFilters>({
  look: 'table',
  views: [
    {
      key: 'goods',
      text: '按商品',
      path: '/admin/inner/report/sale/saleGroupByGoodListJSON.ac',
      columns: [
        { key: 'goodsName', text: '商品', sorts: true },
        { key: 'saleGoodsCount', text: '售出数量', kind: 'quantity', sorts: true },
        { key: 'quantity', text: '减退货后', kind: 'quantity', sorts: true },
        { key: 'trueAmount', text: '销售额', kind: 'amount', sorts: true },
        { key: 'goodsSn', text: '货号', sorts: true },
      ],
      search: { placeholder: '商品名称/货号/条码', scanFailure },
    },
    {
      key: 'client',
      text: '按客户',
      path: '/admin/inner/report/sale/saleStatisticsByClientListJSON.ac',
      columns: [
        { key: 'clientName', text: '客户', sorts: true },
        {
          key: 'lastBusinessTime',
          text: '最近购买',
          sorts: true,
          // Without a last purchase the cell stays empty, as there is no time to reckon from.
          show: ({ lastBusinessTime: time }) => (time ? lastTimeFilter(time) : ''),
        },
        { key: 'trueAmount', text: '销售额', kind: 'amount', sorts: true },
        { key: 'quantity', text: '数量', kind: 'quantity', sorts: true },
        { key: 'orderCount', text: '单数', kind: 'number', sorts: true },
      ],
      search: { placeholder: '客户名称/手机号/会员卡号', scanFailure },
      open: openClient,
    },
  ],
  period: {
    presets: ['thisMonth', 'thisWeek', 'thisYear', 'last30Days', 'last7Days'],
    untilToday: true,
    refuse: withinOneYear,
    // Worked out when asked. This report is a constant of the module, so a fixed value would go
    // stale once the month ends.
    usual: () => presetPeriod('thisMonth'),
  },
  times: localDays,
  // Each call makes a new `tags` array, so changing one set of filters cannot alter the next.
  usualFilters: () => ({ tags: [], enabled: 0, ...ANY_CLIENT }),
  // Splits as `query` does: whatever is not `client` counts as goods.
  fields: (_, view) => (view === 'client' ? FIELDS_OF_CLIENTS : GOODS_FIELDS),
  movedBy: ['clients'],
  sends: 'form',
  query,
  emptyText: '暂无相关数据',
})
