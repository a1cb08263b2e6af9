/*
 * Defines a table that sets purchased and sold quantities and amounts of goods side by side, for a
 * period and, if wanted, a single goods item. The list comes from one path; the totals have none
 * and are added up from the rows by `tradedTotals`.
 */
import { oneGoodsFilter } from '@/domain/goods/pickers'
import type { NamedGoods } from '@/domain/goods/types/list'
import { defineReport } from '@/domain/reporting/report'
import { utcDays } from '@/domain/reporting/rules/times'
import { AppContext } from '@/foundation/core/appContext'
import type { Sent } from '@/foundation/core/http/sent'
import { setQuantityDecimal } from '@/foundation/core/numbers/decimal'
import { sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { presetPeriod } from '@/foundation/widgets'

type TradedRow = Sent<{
  goodsId: number
  goodsSn: string
  goodsName: string
  purchaseQuantity: number
  purchaseAmount: number
  saleQuantity: number
  saleAmount: number
}>

interface TradedFilters {
  goods?: NamedGoods
}

/**
 * A quantity of null or undefined counts as 0. The others are cut before they are added, not
 * after, since a sum of uncut quantities could differ from the sum of those on screen.
 */
const cut = (quantity?: number | null) => (quantity == null ? 0 : setQuantityDecimal(quantity))

/** Of the rows as they are shown, so that whoever adds them up comes to the same. */
export const tradedTotals = (rows: readonly TradedRow[]) => ({
  purchaseQuantity: toNumber(sumBy(rows, (row) => cut(row.purchaseQuantity))),
  purchaseAmount: toNumber(sumBy(rows, (row) => row.purchaseAmount ?? 0)),
  saleQuantity: toNumber(sumBy(rows, (row) => cut(row.saleQuantity))),
  saleAmount: toNumber(sumBy(rows, (row) => row.saleAmount ?? 0)),
})

/**
 * Serves both as columns and as figures of the totals, so its keys must exist in `TradedRow` and
 * in what `tradedTotals` returns.
 */
const FIGURES = [
  { key: 'purchaseQuantity', text: '采购数量', kind: 'quantity' },
  { key: 'purchaseAmount', text: '采购额', kind: 'amount' },
  { key: 'saleQuantity', text: '销售数量', kind: 'quantity' },
  { key: 'saleAmount', text: '销售额', kind: 'amount' },
] as const

/** What was bought of each goods item beside what was sold of it. */
export const purchaseVsSale = defineReport<TradedRow, TradedFilters>({
  look: 'table',
  views: [
    {
      key: 'goods',
      text: '按商品',
      path: '/admin/inner/report/purchaseVsSale/purchaseVsSaleListJSON.ac',
      columns: [
        { key: 'goodsName', text: '商品' },
        {
          key: 'goodsSn',
          text: '货号',
          // A function, because the configuration is to be read when the columns are needed, not
          // when this module is loaded.
          available: () => AppContext.industryConfig.showGoodsSn,
        },
        ...FIGURES,
      ],
    },
  ],
  period: {
    presets: ['today', 'yesterday', 'last7Days', 'last30Days'],
    optional: true,
    openEnded: true,
    maxDays: Infinity,
    // Worked out at each call, so that "today" does not stay the day on which the module was
    // loaded.
    usual: () => presetPeriod('today'),
  },
  times: utcDays,
  usualFilters: () => ({}),
  fields: () => [oneGoodsFilter('goods')],
  bar: ['goods'],
  sends: 'json',
  isWhole: true,
  // Without a chosen item `goodsSn` is undefined and does not narrow the list.
  query: ({ filters }) => ({ goodsSn: filters.goods?.goodsSn }),
  sums: { figures: FIGURES, add: tradedTotals },
  emptyText: '这段时间没有进货，也没有销售',
})
