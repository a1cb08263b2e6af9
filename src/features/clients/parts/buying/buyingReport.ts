/*
 * Defines the report on what one client bought, or on sales without a client, in three views: by
 * goods, by line and by order. The views share one pool of filter fields, of which each view shows
 * the part listed for it in `OFFERED`. Chosen filters, keyword and view are turned into one flat
 * form by `query`, and the rows that return are shown through the view's columns. A tap on a row
 * opens the goods or the order. A new view therefore needs an entry in `VIEWS` and one in
 * `OFFERED` under the same key.
 */
import { getReportAccounts } from '@/domain/accounts/api'
import { accountFilter } from '@/domain/accounts/pickers'
import { shopFilter, staffFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import type { ComStoreOption, Saler } from '@/domain/company/types'
import { openDocument } from '@/domain/documents/kinds'
import { ORDER_STATE } from '@/domain/documents/types'
import { brandFilter, categoryFilter } from '@/domain/goods/pickers'
import type { FilterCategory } from '@/domain/goods/types/list'
import { type Column, defineReport, type ReportView } from '@/domain/reporting/report'
import { beijingDays } from '@/domain/reporting/rules/times'
import { setQuantityDecimal } from '@/foundation/core/numbers/decimal'
import { linePrice } from '@/foundation/core/numbers/money'
import { includeEmoji } from '@/foundation/core/text/texts'
import { dateFormat } from '@/foundation/core/time/dates'
import { checkRight, go } from '@/foundation/platform'
import { presetPeriod, refuseReversed } from '@/foundation/widgets'
import { type BoughtRow, BUYING_REPORTS, REPORT_ORDER_TYPE, WITHOUT_CLIENT } from './types'

interface Named {
  id: number
  name: string
}

/**
 * `state` and `bill` are required because `usualFilters` gives them a value from the start; the
 * others stay absent until they are chosen.
 */
interface BuyingFilters {
  state: number
  bill: number
  category?: FilterCategory | null
  store?: ComStoreOption
  saler?: Saler
  storehouse?: Named
  brand?: Named | null
  handler?: Saler
  account?: Named
  ordersSn?: string
  color?: string
  size?: string
}

type View = ReportView<BoughtRow, BuyingFilters>

const PRESETS = ['thisMonth', 'thisWeek', 'last30Days', 'last7Days'] as const

const STATES = {
  kind: 'chips',
  key: 'state',
  label: '状态',
  options: [
    { value: ORDER_STATE.sold, text: '已出售' },
    { value: ORDER_STATE.draft, text: '草稿' },
    { value: ORDER_STATE.revoked, text: '已撤销' },
  ],
} as const

const BILLS = {
  kind: 'chips',
  key: 'bill',
  label: '单据',
  options: [
    { value: REPORT_ORDER_TYPE.all, text: '全部单据' },
    { value: REPORT_ORDER_TYPE.sale, text: '销售单' },
    { value: REPORT_ORDER_TYPE.retail, text: '零售单' },
    { value: REPORT_ORDER_TYPE.saleReturn, text: '销售退货单' },
  ],
} as const

const ORDER_NUMBER = {
  kind: 'text',
  key: 'ordersSn',
  label: '单据编号',
  // Returns the message to show for a number with emoji, and undefined when the input may stand.
  check: (typed: string) =>
    includeEmoji(typed) ? '保存数据中存在不支持的特殊字符，请检查！' : undefined,
} as const
const COLOUR = { kind: 'text', key: 'color', label: '颜色' } as const
const SIZE = { kind: 'text', key: 'size', label: '尺码' } as const

/**
 * The order here is the order on screen in each view, since the fields are filtered from this list
 * and not sorted by `OFFERED`.
 */
const FIELDS = [
  STATES,
  BILLS,
  categoryFilter('category', { widens: true }),
  shopFilter('store', { ofCompany: true }),
  staffFilter('saler', '销售员'),
  storehouseFilter('storehouse', { withStopped: true }),
  brandFilter('brand'),
  staffFilter('handler', '制单人'),
  accountFilter(getReportAccounts),
  ORDER_NUMBER,
  COLOUR,
  SIZE,
]

/**
 * Keyed by the `key` of a view; a view without an entry would show no fields at all. `category` is
 * absent under `order`, matching the `clears` of that view.
 */
const OFFERED: Record<string, readonly (keyof BuyingFilters)[]> = {
  goods: ['state', 'bill', 'category', 'store', 'saler', 'storehouse', 'brand'],
  detail: [
    ...(['state', 'bill', 'category', 'store', 'saler'] as const),
    ...(['storehouse', 'brand', 'handler', 'ordersSn', 'color', 'size'] as const),
  ],
  order: ['state', 'bill', 'store', 'saler', 'storehouse', 'account'],
}

/**
 * Without the right, the check yields a false value and the page is not opened. Rows without an id
 * pass the code 0 and rely on `goodsSn`.
 */
const openGoods = ({ goodsId, goodsSn }: BoughtRow) =>
  checkRight('goodsManView', { toast: '没有查看权限,请联系管理员处理' }) &&
  go('eventmenu.goodScanMain', { code: goodsId ?? 0, goodsSn: goodsSn ?? '' })

const openOrder = ({ ordersSn }: BoughtRow) => openDocument(ordersSn ?? '')

const name: Column<BoughtRow> = {
  key: 'goodsName',
  text: '商品',
  // An empty name falls through to the goods number as well, which `??` alone would not do.
  show: ({ goodsName, goodsSn }) => goodsName || (goodsSn ?? ''),
}

/** So many of the unit in which it was sold, at that unit's price. */
const soldAs: Column<BoughtRow> = {
  key: 'quantity',
  text: '数量',
  kind: 'number',
  // With `unitQuantity` 2, `lineUnitName` "箱" and `quantity` 24, the text starts with "2箱" and not
  // with 24. Quantity and unit fall back separately to `quantity` and `unitName`. A null price
  // leaves out the multiplication, but a price of 0 is still shown.
  show({ unitQuantity, lineUnitName, truePrice, quantity, unitName }) {
    const sold = `${unitQuantity ?? quantity ?? ''}${lineUnitName ?? unitName ?? ''}`
    return truePrice == null ? sold : `${sold} × ${linePrice(truePrice)}`
  },
}

/**
 * Spread into the two views whose rows are goods. The view by order takes only `search` from it,
 * as its amount lies in `trueTotalAmount` and it shows no picture.
 */
const ofGoods: Pick<View, 'picture' | 'amount' | 'search'> = {
  picture: 'imgUrl',
  amount: 'trueAmount',
  search: { placeholder: '商品名称/货号/条码/单号', scanFailure: '扫描失败！' },
}

const VIEWS: View[] = [
  {
    key: 'goods',
    text: '按商品',
    path: BUYING_REPORTS.goods,
    ...ofGoods,
    columns: [
      name,
      { key: 'goodsSn', text: '货号' },
      {
        key: 'quantity',
        text: '数量',
        kind: 'quantity',
        // Only a missing quantity is left blank; 0 is formatted like any other number.
        show: ({ quantity, unitName }) =>
          quantity == null ? '' : `${setQuantityDecimal(quantity)}${unitName ?? ''}`,
      },
    ],
    open: openGoods,
  },
  {
    key: 'detail',
    text: '按明细',
    path: BUYING_REPORTS.detail,
    ...ofGoods,
    time: 'businessTime',
    columns: [name, { key: 'ordersSn', text: '单号' }, soldAs],
    open: openOrder,
  },
  {
    key: 'order',
    text: '按单据',
    path: BUYING_REPORTS.order,
    search: ofGoods.search,
    amount: 'trueTotalAmount',
    time: 'businessTime',
    clears: ['category'],
    columns: [
      { key: 'ordersSn', text: '单号' },
      {
        key: 'businessTime',
        text: '时间',
        show: ({ businessTime }) => dateFormat(businessTime, 'hh:mm'),
      },
      { key: 'salerName', text: '销售员' },
      {
        key: 'quantity',
        text: '数量',
        kind: 'quantity',
        show: ({ quantity }) => (quantity == null ? '' : `数量 ${setQuantityDecimal(quantity)}`),
      },
    ],
    open: openOrder,
  },
]

/** What one client has bought, or without an id what was sold to no client. */
export const buyingReport = (clientId?: number) =>
  defineReport<BoughtRow, BuyingFilters>({
    look: 'cards',
    viewsIn: 'chips',
    views: VIEWS,
    period: {
      presets: PRESETS,
      maxDays: Infinity,
      untilToday: true,
      check: refuseReversed('起始日期不能比结束日期大，请您重新调整查询日期之后再查询！'),
      // A function, so the 30 days are worked out when the period is asked for and not once when
      // the module loads.
      usual: () => presetPeriod('last30Days'),
    },
    times: beijingDays,
    // Starts with sold documents of all kinds; drafts and revoked ones appear only after a change
    // of `state`.
    usualFilters: () => ({ state: ORDER_STATE.sold, bill: REPORT_ORDER_TYPE.all }),
    fields: (_, view) => FIELDS.filter(({ key }) => OFFERED[view]?.includes(key)),
    bar: ['state', 'bill', 'category'],
    sends: 'form',
    // An id of 0 counts as no client and takes the `WITHOUT_CLIENT` conditions. Unset filters
    // become undefined through the optional chaining. Blanks are removed anywhere in the order
    // number, so "AB 12" is searched as "AB12". Sorting by time, newest first, is sent for the
    // views by line and by order but not for the one by goods, which has no `time` field.
    query: ({ view, filters, keyword }) => ({
      ...(clientId ? { clientId, businessType: -1 } : WITHOUT_CLIENT),
      orderStatus: filters.state,
      orderType: filters.bill,
      categoryId: filters.category?.ids,
      searchKey: keyword,
      storehouseStoreId: filters.store?.val,
      salerId: filters.saler?.val,
      storeHouseId: filters.storehouse?.id,
      blandId: filters.brand?.id,
      handlerId: filters.handler?.val,
      accountId: filters.account?.id,
      ordersSn: filters.ordersSn?.replace(/\s/g, ''),
      color: filters.color,
      size: filters.size,
      ...(view !== 'goods' && { sidx: 'businessTime', sord: 'desc' }),
    }),
    emptyText: '这段时间没有拿货记录',
  })
