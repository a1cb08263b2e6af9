/*
 * Defines the report on stock counts in four dimensions: by line, by count, by goods and by
 * warehouse. All share the filters, the query and the sums, and differ in their list path, columns
 * and what a tap does. Taps on the goods and warehouse sums open the lines with a narrower filter,
 * while a counted row first shows the actions for its order.
 */
import { storehouseFilter } from '@/domain/company/pickers/filterFields'
import { type Asked, type Column, defineReport } from '@/domain/reporting/report'
import { utcDays } from '@/domain/reporting/rules/times'
import { setQuantityDecimal } from '@/foundation/core/numbers/decimal'
import { go } from '@/foundation/platform'
import { showOrderActions } from '../orderActions'
import {
  dimension,
  type DimensionParts,
  GOODS_FIELDS,
  handlerField,
  IN_DIMENSIONS,
  narrowedTo,
  stockQuery,
  storeField,
  withPictures,
} from '../stockReports'
import type { CountDimension } from './screens'
import { type CountFilters, type CountRow, PROFIT_STATUS } from './types'
import { writeOff } from './writeOff'

type AskedCounts = Asked<CountFilters>

/**
 * The option without a value stands for no restriction: `profitStatus` then stays undefined in the
 * query.
 */
const GAINS = {
  kind: 'chips',
  key: 'profitStatus',
  label: '盈亏',
  options: [
    { value: undefined, text: '全部盈亏' },
    { value: PROFIT_STATUS.surplus, text: '盘盈' },
    { value: PROFIT_STATUS.missing, text: '盘亏' },
    { value: PROFIT_STATUS.even, text: '无盈亏' },
  ],
} as const

const FIELDS = [
  GAINS,
  ...GOODS_FIELDS,
  storehouseFilter('storehouse', { withStopped: true, ofCompany: true }),
  storeField,
  handlerField,
  { kind: 'text', key: 'ordersSn', label: '盘点单号' },
  { kind: 'text', key: 'specs', label: '规格型号' },
  { kind: 'text', key: 'goodsRemark', label: '商品备注' },
] as const

/** A counted line's figures stand as they came; sums are cut. */
const figures = (kind: 'number' | 'quantity'): Column<CountRow>[] => [
  {
    key: 'profitNumber',
    text: '盈亏',
    kind,
    sorts: true,
    // Null and undefined show nothing, but 0 is a result and shows as "盈亏 0". A surplus gets a
    // plus sign, as in "盈亏 +5"; a shortage brings its own minus, as in "盈亏 -3". For sums the sign
    // is chosen after `setQuantityDecimal`, so it fits the figure that is shown.
    show({ profitNumber }) {
      if (profitNumber == null) return ''
      const shown = kind === 'number' ? profitNumber : setQuantityDecimal(profitNumber)
      return `盈亏 ${shown > 0 ? '+' : ''}${shown}`
    },
  },
  { key: 'beforeNumber', text: '账面', kind, sorts: true },
  { key: 'number', text: '实盘', kind, sorts: true },
]

/**
 * The time column spreads this and adds its own `kind`.
 */
const name = (key: keyof CountRow, text: string): Column<CountRow> => ({ key, text, sorts: true })
const COUNT = [
  name('storehouseName', '仓库'),
  { ...name('businessTime', '盘点时间'), kind: 'time' },
] as const

/**
 * `narrower` is spread last, so it wins over a filter of the same key. The period and the other
 * filters go along, which keeps the lines within what the sum was made of.
 */
const openLines = ({ period, filters }: AskedCounts, narrower: CountFilters) =>
  go('eventmenu.storeReportDetail', { period, filters: { ...filters, ...narrower } })

/**
 * The lines are opened only if the callback is called, narrowed to the `ordersSn` that it hands
 * over.
 */
const openCount = ({ orderNo }: CountRow, asked: AskedCounts) =>
  showOrderActions(orderNo, (ordersSn) => openLines(asked, { ordersSn }))

/**
 * `list` is the part of the path that differs: "GroupByGood" gives
 * ".../storeRecordGroupByGoodListJSON.ac". `key` must be one of the states in
 * `countReportScreens`.
 */
const view = (
  key: CountDimension,
  text: string,
  list: string,
  more: DimensionParts<CountRow, CountFilters>,
) => dimension(key, text, `/admin/inner/report/store/storeRecord${list}ListJSON.ac`, more)

export const countReport = () =>
  defineReport<CountRow, CountFilters>({
    ...IN_DIMENSIONS,
    views: [
      view('eventmenu.storeReportDetail', '盘点明细', 'Detail', {
        columns: [
          name('goodsName', '商品'),
          name('goodsSn', '货号'),
          ...COUNT,
          ...figures('number'),
        ],
        open: openCount,
        ...withPictures(),
      }),
      view('eventmenu.storeReportByStoreOrder', '按盘点单汇总', 'GroupByOrder', {
        columns: [
          name('orderNo', '盘点单'),
          ...COUNT,
          { key: 'remark', text: '备注' },
          ...figures('quantity'),
        ],
        rowKey: 'orderNo',
        open: openCount,
        action: writeOff,
      }),
      view('eventmenu.storeReportByGoods', '按商品汇总', 'GroupByGood', {
        columns: [name('goodsName', '商品'), name('goodsSn', '货号'), ...figures('quantity')],
        open: (row, asked) => openLines(asked, narrowedTo(row)),
        ...withPictures(),
      }),
      view('eventmenu.storeReportByStorehouse', '按仓库汇总', 'GroupByStorehouse', {
        columns: [name('storehouseName', '仓库'), ...figures('quantity')],
        // A row without a warehouse id opens nothing. A missing name becomes an empty string, as
        // the filter takes id and name together.
        open: ({ storehouseId, storehouseName }, asked) =>
          storehouseId &&
          openLines(asked, { storehouse: { id: storehouseId, name: storehouseName ?? '' } }),
      }),
    ],
    usualFilters: () => ({}),
    fields: () => FIELDS,
    bar: ['profitStatus'],
    barIfSet: ['goods', 'storehouse', 'store'],
    // What `stockQuery` makes of the shared filters comes first, so the count's own keys win if
    // both set one.
    query: ({ filters }) => ({
      ...stockQuery(filters),
      profitStatus: filters.profitStatus,
      storeHouseId: filters.storehouse?.id,
      ordersSn: filters.ordersSn,
      specs: filters.specs,
      goodsRemark: filters.goodsRemark,
    }),
    sums: {
      path: '/admin/inner/report/store/storeRecordDetailListSum.ac',
      times: utcDays,
      figures: [
        { key: 'sumprofitNumber', text: '盈亏数量', kind: 'quantity' },
        { key: 'sumProfitAmount', text: '盈亏金额', kind: 'amount' },
        { key: 'goodsCount', text: '商品数', kind: 'number' },
        { key: 'storeHouseCount', text: '仓库数', kind: 'number' },
      ],
    },
    emptyText: '这段时间没有盘点',
  })
