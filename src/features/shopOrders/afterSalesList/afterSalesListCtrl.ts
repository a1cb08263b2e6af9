/*
 * Runs the list of after-sales requests with its state tabs, filters and paging. Tab and filters
 * are merged into one query, and usePagedList asks for its pages through getAfterSalesPage. The
 * list starts with the last 90 days and falls back to 30 when the period is cleared, so it does
 * not search without a beginning. It reloads when shop orders become stale and when the user
 * returns to the screen.
 */
import { ref, watch } from 'vue'
import { oneGoodsFilter } from '@/domain/goods/pickers'
import type { NamedGoods } from '@/domain/goods/types/list'
import {
  type ChosenClient,
  clientIdsOf,
  clientsFilter,
} from '@/features/clients/pickers/clientFilter'
import {
  getDayBeginStr,
  getOffsetDayBegin,
  getOffsetDayBeginStr,
} from '@/foundation/core/time/dates'
import { go, useScreen } from '@/foundation/platform'
import { scanCode } from '@/foundation/services'
import {
  type FilterField,
  followTodayIn,
  type OpenPeriod,
  periodUntilToday,
  useFilters,
  usePagedList,
} from '@/foundation/widgets'
import { getAfterSalesPage } from '../afterSalesApi'
import { AFTER_SALES_STATE, type MemberOrdersAfterSales } from '../afterSalesTypes'
import { AFTER_SALES_TYPES } from '../rules/afterSales'

interface Filters {
  period?: OpenPeriod
  afterSalesSn?: string
  ordersSn?: string
  deliverySn?: string
  afterSalesType?: string
  goods?: NamedGoods
  clients?: ChosenClient[]
}

const { waitsForShop, waitsForParcel, waitsForReceipt } = AFTER_SALES_STATE
/**
 * These two share a tab, whose value joins both codes with a comma as "4,5". The chosen tab's
 * value is sent as it stands.
 */
const { refundFailed, refunding, completed, closed } = AFTER_SALES_STATE

/** Each tab with the states that it lists. */
export const TABS = [
  { value: '', text: '全部' },
  { value: String(waitsForShop), text: '待处理' },
  { value: String(waitsForParcel), text: '待退货' },
  { value: String(waitsForReceipt), text: '待收货' },
  { value: [refundFailed, refunding].join(), text: '退款中' },
  { value: String(completed), text: '已完成' },
  { value: String(closed), text: '已关闭' },
]

const PAGE_SIZE = 20

/** From the day that lies so many before today. */
const since = (days: number) => periodUntilToday(getOffsetDayBegin(Date.now(), -days))

/** Both ends are needed, or neither. */
function periodProblem({ begin, end }: OpenPeriod): string | undefined {
  // A period with neither end passes this check; useAfterSalesList then puts a recent period in
  // its place.
  if (begin && !end) return '请选择结束时间'
  return !begin && end ? '请选择开始时间' : undefined
}

const fields = (): FilterField<Filters>[] => [
  {
    kind: 'period',
    key: 'period',
    label: '申请时间',
    openEnded: true,
    check: periodProblem,
    uncounted: true,
  },
  { kind: 'text', key: 'afterSalesSn', label: '售后单号' },
  { kind: 'text', key: 'ordersSn', label: '商城订单号' },
  {
    kind: 'text',
    key: 'deliverySn',
    label: '退货物流单号',
    // Wrapped in a function so that scanCode receives no arguments from the field.
    scan: () => scanCode(),
  },
  { kind: 'chips', key: 'afterSalesType', label: '售后类型', options: AFTER_SALES_TYPES },
  oneGoodsFilter('goods', { isSortable: true }),
  clientsFilter('clients'),
]

function queryOf(filters: Filters) {
  // The end is sent as the beginning of the following day: a period ending on 10 March sends 11
  // March, so the whole of the 10th is covered. An end that is not set stays undefined.
  const { begin, end } = filters.period ?? {}
  return {
    beginTime: begin && getDayBeginStr(begin),
    endTime: end && getOffsetDayBeginStr(end, 1),
    afterSalesSn: filters.afterSalesSn ?? '',
    ordersSn: filters.ordersSn ?? '',
    deliverySn: filters.deliverySn ?? '',
    afterSalesType: filters.afterSalesType,
    goodsSn: filters.goods?.goodsSn,
    clientIdStr: clientIdsOf(filters.clients),
  }
}

export function useAfterSalesList() {
  const screen = useScreen()
  const afterSalesStateStr = ref('')
  // The opening period is longer than the one used after clearing, which is 30 days.
  const filters = useFilters((): Filters => ({ period: since(90) }), fields)
  followTodayIn(filters)
  const coverRecentDays = ({ period }: Filters) =>
    period?.begin || filters.set({ period: since(30) })
  // Sync flush puts the new period in at the moment of the change, before queued watchers and
  // rendering, so these do not meet a period without a beginning. A period that has one is left
  // alone, which also keeps the replacement from being replaced.
  watch(filters.values, coverRecentDays, { flush: 'sync' })
  const list = usePagedList({
    // The page number stays out of the query and is added in load, so turning a page does not
    // count as a new condition.
    query: () => ({
      ...queryOf(filters.values.value),
      afterSalesStateStr: afterSalesStateStr.value,
      pageSize: PAGE_SIZE,
    }),
    load: (page, query) => getAfterSalesPage({ ...query, page }),
    // A blank number becomes undefined, so that rows without one do not all share the empty string
    // as key.
    key: ({ afterSalesSn }: MemberOrdersAfterSales) => afterSalesSn || undefined,
  })
  screen.onStale('shopOrders', list.reload)
  screen.onReturn(list.reload)

  return {
    afterSalesStateStr,
    filters,
    list,
    open: ({ afterSalesSn }: MemberOrdersAfterSales) =>
      go('eventmenu.brdReturnOrderEdit', { afterSalesSn }),
  }
}
