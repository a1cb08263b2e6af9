/*
 * Defines the sale report: the same sales seen through seven dimensions, with shared filters, sums
 * and export. `saleReport` builds the views with `viewsOf`, and each view carries its columns, its
 * address and what happens when a row is opened. Opening a row shows a menu, and a choice there
 * can lead through `openNarrowed` to another dimension, which keeps the period and filters in
 * force and adds one for that row. Since each dimension is a state of its own, changing views also
 * means going to another state.
 */
import { h } from 'vue'
import { ORDER_STATE } from '@/domain/documents/types'
import { type Asked, type Column, defineReport, type ReportView } from '@/domain/reporting/report'
import { beijingMinutes, utcMinutes } from '@/domain/reporting/rules/times'
import { REPORT_ORDER_TYPE } from '@/features/clients/parts/buying/types'
import { AppContext } from '@/foundation/core/appContext'
import type { Sent } from '@/foundation/core/http/sent'
import { go, fromHere } from '@/foundation/platform'
import SlotBanner from '@/foundation/services/slots/SlotBanner.vue'
import { showActions } from '@/foundation/widgets'
import { showOrderActions } from '../orderActions'
import { seesCosts } from '../seesCosts'
import { ANY_DAYS, withPictures } from '../stockReports'
import { chooseExportedColumns } from './exportColumns'
import { saleFields, saleQuery } from './saleFilters'
import { SALE_STATES, type SaleDimension } from './screens'
import type { SaleFilters } from './types'
import { workbookName } from './workbookName'

/** What a row names depends on its dimension. */
export type SaleRow = Sent<{
  goodsId: number
  goodsSn: string
  goodsName: string
  imgUrl: string
  unitName: string
  ordersSn: string
  businessTime: number
  clientId: number
  clientName: string
  salerId: number
  salerName: string
  storeId: number
  storeName: string
  handlerName: string
  storehouseName: string
  truePrice: number
  quantity: number
  trueAmount: number
  grossProfit: number
  grossProfitRate: number
}>

export type SaleView = ReportView<SaleRow, SaleFilters>
type AskedSales = Asked<SaleFilters>

/**
 * `seesCosts` is passed, not called, so loading the module does not fix the answer for the two
 * profit columns.
 */
const FIGURES: Column<SaleRow>[] = [
  { key: 'trueAmount', text: '销售额', kind: 'amount', sorts: true },
  { key: 'quantity', text: '数量', kind: 'quantity', sorts: true },
  { key: 'grossProfit', text: '毛利', kind: 'amount', sorts: true, available: seesCosts },
  { key: 'grossProfitRate', text: '毛利率', kind: 'percent', sorts: true, available: seesCosts },
]

/** A line's quantity stands as it was sold. */
const OF_LINE = FIGURES.map((column) =>
  column.key === 'quantity' ? { ...column, kind: 'number' as const } : column,
)

/**
 * The plain sortable text column. Callers spread it and add what differs, such as `shown: false`
 * or a `kind`.
 */
const name = (key: keyof SaleRow, text: string): Column<SaleRow> => ({ key, text, sorts: true })
/**
 * Sales without a client show the app's general name for such clients, whether the name is missing
 * or empty.
 */
const client: Column<SaleRow> = {
  ...name('clientName', '客户'),
  show: ({ clientName }) => clientName || AppContext.noClientName,
}
const time: Column<SaleRow> = { ...name('businessTime', '业务时间'), kind: 'time' }

/** Opens a more detailed dimension on the same sales, narrowed to those of one row. */
const openNarrowed = (
  dimension: SaleDimension,
  { period, filters }: AskedSales,
  narrower: Partial<SaleFilters>,
) => go(SALE_STATES[dimension], { period, filters: { ...filters, ...narrower } })

/**
 * The menu hands a number back through the callback, and the lines of that order open with the
 * other filters still in force.
 */
const openOrder = ({ ordersSn }: SaleRow, asked: AskedSales) =>
  showOrderActions(ordersSn, (number) => openNarrowed('detail', asked, { ordersSn: number }))

/** What a row stands for, as a filter. Whoever has no number is told apart by number 0. */
export function filterOfRow(
  { clientId, clientName, salerId, salerName, storeId, storeName }: SaleRow,
  dimension: string,
): Partial<SaleFilters> {
  // `??` keeps a real 0 and replaces only a missing number, while `||` also replaces an empty
  // name. A row with `storeId` null and `storeName` '' gives `{ val: 0, text: '公共' }`.
  const store = { val: storeId ?? 0, text: storeName || '公共' }
  // Both store dimensions name their shop in the same two fields of the row, so only the dimension
  // tells which filter it belongs to.
  if (dimension === 'store') return { store }
  if (dimension === 'salerStore') return { salerStore: store }
  // Whatever is not a store or a salesperson is taken for a client. A new summary that uses
  // `openSummary` needs a branch of its own, or its rows would narrow by client.
  return dimension === 'saler'
    ? { saler: { val: salerId ?? 0, text: salerName || '未归属' } }
    : { client: { val: clientId ?? 0, text: clientName || AppContext.noClientName } }
}

/**
 * Shared by the client, salesperson and both store summaries.
 */
const openSummary = (row: SaleRow, asked: AskedSales) => {
  const openAs = (text: string, dimension: SaleDimension) => ({
    text,
    // Two dimensions meet here: `dimension` is where the choice leads, `asked.view` is the one the
    // row came from. From a row of the `saler` view, 按商品汇总 opens `goods` with a `saler` filter.
    run: () => openNarrowed(dimension, asked, filterOfRow(row, asked.view)),
  })
  return showActions([
    openAs('销售明细', 'detail'),
    openAs('按商品汇总', 'goods'),
    openAs('按单据汇总', 'order'),
  ])
}

/**
 * A row without a goods number cannot be narrowed by it, so no menu opens.
 */
const openGoods = ({ goodsSn, goodsName }: SaleRow, asked: AskedSales) =>
  goodsSn &&
  showActions([
    {
      text: '按客户汇总',
      // The number stands in for a missing name, but not for an empty one.
      run: () => openNarrowed('client', asked, { goods: { goodsSn, name: goodsName ?? goodsSn } }),
    },
  ])

/**
 * Fills in what the views have in common. `more` is spread before `path`, so a view may replace
 * `amount` but not its address. The path 'saleDetail' becomes
 * `/admin/inner/report/sale/saleDetailListJSON.ac`.
 */
const view = (
  key: SaleDimension,
  text: string,
  path: string,
  columns: Column<SaleRow>[],
  more: Partial<SaleView>,
): SaleView => ({
  key,
  text,
  columns,
  amount: 'trueAmount',
  ...more,
  path: `/admin/inner/report/sale/${path}ListJSON.ac`,
  // Choosing another view replaces the current state with that view's own and takes the period and
  // filters along.
  enter: ({ period, filters }) => fromHere().replace(SALE_STATES[key], { period, filters }),
})

/**
 * The `as const` tuples fill the first three parameters of `view`. Without it the spread would be
 * a plain array of strings, which TypeScript refuses there.
 */
const viewsOf = (): SaleView[] => [
  view(
    ...(['detail', '销售明细', 'saleDetail'] as const),
    [
      name('goodsName', '商品'),
      client,
      time,
      { ...name('ordersSn', '单号'), shown: false },
      { ...name('goodsSn', '货号'), shown: false },
      { key: 'unitName', text: '单位', shown: false },
      { ...name('salerName', '销售员'), shown: false },
      { ...name('handlerName', '制单人'), shown: false },
      { ...name('storehouseName', '仓库'), shown: false },
      ...OF_LINE,
    ],
    { open: openOrder, ...withPictures() },
  ),
  view(
    ...(['goods', '按商品汇总', 'saleGroupByGood'] as const),
    [
      name('goodsName', '商品'),
      name('goodsSn', '货号'),
      { key: 'unitName', text: '单位', shown: false },
      ...FIGURES,
    ],
    { rowKey: 'goodsSn', open: openGoods, ...withPictures() },
  ),
  view(
    ...(['order', '按单据汇总', 'saleGroupByOrder'] as const),
    [
      name('ordersSn', '单号'),
      client,
      time,
      { ...name('salerName', '销售员'), shown: false },
      { ...name('handlerName', '制单人'), shown: false },
      ...FIGURES,
    ],
    { rowKey: 'ordersSn', open: openOrder },
  ),
  view(...(['client', '按客户汇总', 'saleGroupByClient'] as const), [client, ...FIGURES], {
    rowKey: 'clientId',
    open: openSummary,
  }),
  view(
    ...(['saler', '按销售员汇总', 'saleGroupBySaler'] as const),
    [
      { ...name('salerName', '销售员'), show: ({ salerName }) => salerName || '未归属' },
      ...FIGURES,
    ],
    { rowKey: 'salerId', open: openSummary },
  ),
  view(
    ...(['salerStore', '按销售员所属门店汇总', 'saleGroupBySalerComStore'] as const),
    [name('storeName', '门店'), ...FIGURES],
    { open: openSummary },
  ),
  view(
    ...(['store', '按仓库所属门店汇总', 'saleGroupByStorehouseComStore'] as const),
    [name('storeName', '门店'), ...FIGURES],
    { open: openSummary },
  ),
]

/**
 * The views are built once per call and kept, because `workbook` looks up the label of the current
 * one among them.
 */
export function saleReport() {
  const views = viewsOf()
  return defineReport<SaleRow, SaleFilters>({
    look: 'cards',
    viewsIn: 'sheet',
    end: () => h(SlotBanner, { site: 'saleReportBanner' }),
    views,
    period: {
      ...ANY_DAYS,
      toTheMinute: true,
      openEnded: false,
    },
    times: beijingMinutes,
    usualFilters: () => ({
      state: ORDER_STATE.sold,
      businessType: -1,
      orderType: REPORT_ORDER_TYPE.all,
    }),
    fields: saleFields,
    bar: ['state'],
    barIfSet: ['client', 'goods', 'saler', 'storehouse', 'store', 'salerStore'],
    sends: 'form',
    // List and sums share this query, and `forSums` tells them apart. Their times differ as well:
    // the list uses `beijingMinutes`, the sums `utcMinutes`, so a change to one does not carry
    // over to the other.
    query: ({ filters }, forSums) => saleQuery(filters, forSums),
    sortsBySeveral: true,
    sums: {
      path: '/admin/inner/report/sale/saleDetailListSum.ac',
      times: utcMinutes,
      figures: [
        { key: 'sumTrueAmount', text: '销售额', kind: 'amount' },
        { key: 'sumQuantity', text: '数量', kind: 'quantity' },
        { key: 'sumGrossProfit', text: '毛利', kind: 'amount', available: seesCosts },
        {
          key: 'avgGrossProfitRate',
          text: '平均毛利率',
          kind: 'percent',
          available: seesCosts,
        },
      ],
    },
    // A view key that is not found leaves the label empty rather than failing.
    workbook: (asked) =>
      workbookName(asked, views.find(({ key }) => key === asked.view)?.text ?? ''),
    exportedColumns: chooseExportedColumns,
    emptyText: '这段时间没有销售',
  })
}
