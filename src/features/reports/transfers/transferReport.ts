/*
 * Defines the report on goods moved between storehouses, with four views over one set of filters:
 * by line, by transfer, by goods and by storehouse. A tap on goods or a storehouse leads to the
 * line view for the same period, with the filters narrowed to that row. A tap on a line or a
 * transfer offers the actions for its order, from which its lines can be opened as well. The sums
 * come from a single path whichever view is shown.
 */
import { storehouseFilter } from '@/domain/company/pickers/filterFields'
import { setting } from '@/domain/company/settings'
import { ORDER_STATE } from '@/domain/documents/types'
import { type Asked, type Column, defineReport } from '@/domain/reporting/report'
import { utcDays } from '@/domain/reporting/rules/times'
import { getUserAccResource } from '@/foundation/core/appContext'
import { lbCurrency } from '@/foundation/core/numbers/money'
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
import type { TransferDimension } from './screens'
import type { TransferFilters, TransferRow } from './types'

type AskedTransfers = Asked<TransferFilters>

const FIELDS = [
  {
    kind: 'chips',
    key: 'status',
    label: '状态',
    options: [
      { value: ORDER_STATE.sold, text: '已调拨' },
      { value: ORDER_STATE.draft, text: '草稿' },
      { value: ORDER_STATE.revoked, text: '已撤销' },
    ],
  },
  ...GOODS_FIELDS,
  // The other end may be another shop's.
  storehouseFilter('outStorehouse', { label: '调出仓库', withStopped: true, ofCompany: true }),
  storehouseFilter('inStorehouse', { label: '调入仓库', withStopped: true, ofCompany: true }),
  storeField,
  handlerField,
  { kind: 'text', key: 'orderNo', label: '调拨单号' },
  { kind: 'text', key: 'specs', label: '规格型号' },
  { kind: 'text', key: 'remark', label: '单据备注' },
] as const

const name = (key: keyof TransferRow, text: string): Column<TransferRow> => ({
  key,
  text,
  sorts: true,
})

const goods = name('goodsName', '商品')
const time: Column<TransferRow> = { ...name('businessTime', '调拨时间'), kind: 'time' }
const way: Column<TransferRow> = {
  key: 'outStorehouseName',
  text: '仓库',
  // Reads from source to destination. A missing name leaves its side empty but keeps the arrow, so
  // the side that is known stays clear.
  show: ({ outStorehouseName, inStorehouseName }) =>
    `${outStorehouseName ?? ''} → ${inStorehouseName ?? ''}`,
}
/**
 * The base for the quantity columns: the line view spreads it with another kind, and the
 * storehouse view with another text. A change here reaches all four views.
 */
const number: Column<TransferRow> = {
  key: 'number',
  text: '数量',
  kind: 'quantity',
  sorts: true,
}

/** What moved is told at cost, to those who may know it. */
const seesAmounts = () =>
  !!setting('storeTransferOrderPrice') && getUserAccResource('goodsManPurchasePrice')

/**
 * Takes the whole record of sums, because the text also depends on `transferCount`: without that
 * count it stays empty. Whoever may not see amounts gets a formatted zero. For the others an
 * unreadable amount turns to 0 through `NaN || 0`, and a negative one, say -5, is raised to 0 by
 * `Math.max`.
 */
function amountText({ transferCount, transferAmountMoney }: Record<string, unknown>): string {
  if (transferCount === undefined) return ''
  return lbCurrency(seesAmounts() ? Math.max(0, Number(transferAmountMoney) || 0) : 0)
}

/**
 * Where both set the same key, `narrower` wins over the filters in force; the rest of them and the
 * period stay as they were asked.
 */
const openLines = ({ period, filters }: AskedTransfers, narrower: Partial<TransferFilters>) =>
  go('eventmenu.transferReportDetail', { period, filters: { ...filters, ...narrower } })

/**
 * The callback gets an order number and narrows the line view to that one transfer, within the
 * period being looked at.
 */
const openTransfer = (row: TransferRow, asked: AskedTransfers) =>
  showOrderActions(row.orderNo, (orderNo) => openLines(asked, { orderNo }))

const pictures = () => withPictures('调拨报表暂时无法查看图片')

/**
 * Typing `key` as `TransferDimension` lets a view be named only after a state in the list of
 * screens. 'GroupByOrder' ends up in the path as `transfersRecordGroupByOrderListJSON.ac`.
 */
const view = (
  key: TransferDimension,
  text: string,
  list: string,
  more: DimensionParts<TransferRow, TransferFilters>,
) => dimension(key, text, `/admin/inner/report/transfers/transfersRecord${list}ListJSON.ac`, more)

export const transferReport = () =>
  defineReport<TransferRow, TransferFilters>({
    ...IN_DIMENSIONS,
    views: [
      view('eventmenu.transferReportDetail', '调拨明细', 'Detail', {
        // A line's quantity stands as it was moved.
        columns: [goods, way, time, { ...number, kind: 'number' }],
        open: openTransfer,
        ...pictures(),
      }),
      view('eventmenu.transferReportByOrder', '按调拨单汇总', 'GroupByOrder', {
        columns: [name('orderNo', '调拨单'), way, time, { key: 'remark', text: '备注' }, number],
        open: openTransfer,
      }),
      view('eventmenu.transferReportByGoods', '按商品汇总', 'GroupByGood', {
        columns: [goods, name('goodsSn', '货号'), number],
        open: (row, asked) => openLines(asked, narrowedTo(row)),
        ...pictures(),
      }),
      view('eventmenu.transferReportByStorehouse', '按仓库汇总', 'GroupByStorehouse', {
        columns: [name('storehouseName', '调出仓库'), { ...number, text: '调出' }],
        // The row sums what left a storehouse, so it narrows by `outStorehouse` and not by where
        // goods arrived. A row without an id opens nothing. A missing name becomes an empty text,
        // since `Named` requires one.
        open: ({ storehouseId, storehouseName }, asked) =>
          storehouseId &&
          openLines(asked, { outStorehouse: { id: storehouseId, name: storehouseName ?? '' } }),
      }),
    ],
    // The status chips have no choice for all states, and the filter is required, so the report
    // has to start with one of them.
    usualFilters: () => ({ status: ORDER_STATE.sold }),
    fields: () => FIELDS,
    bar: ['status'],
    barIfSet: ['goods', 'outStorehouse', 'inStorehouse', 'store'],
    query: ({ filters }) => ({
      ...stockQuery(filters),
      status: filters.status,
      outStoreHouseId: filters.outStorehouse?.id,
      inStoreHouseId: filters.inStorehouse?.id,
      orderNo: filters.orderNo,
      specs: filters.specs,
      remark: filters.remark,
    }),
    sums: {
      path: '/admin/inner/report/transfers/transfersRecordDetailListSum.ac',
      times: utcDays,
      figures: [
        { key: 'transferAllNumber', text: '调拨数量', kind: 'quantity' },
        { key: 'transferAmountMoney', text: '调拨金额', kind: 'amount', show: amountText },
        { key: 'transferCount', text: '调拨单数', kind: 'number' },
        { key: 'goodsTransferCount', text: '商品数', kind: 'number' },
        { key: 'outStoreHouse', text: '调出仓库', kind: 'number' },
        { key: 'inStoreHouse', text: '调入仓库', kind: 'number' },
      ],
    },
    emptyText: '这段时间没有调拨',
  })
