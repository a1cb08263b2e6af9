/*
 * Defines the purchase report: five views of the same purchases, from single lines up to totals by
 * goods, order, supplier or purchaser. The helper `view` builds each of them from a dimension, a
 * title, a path and columns. Tapping a row leads on through `openOrder` or `openOrders`, and both
 * end in `openNarrowed`, which goes to another dimension with the current period and filters plus
 * the narrower one. Filters and their query come from `purchaseFilters`, the state names from
 * `screens`.
 */
import { ORDER_STATE } from '@/domain/documents/types'
import { type Asked, type Column, defineReport, type ReportView } from '@/domain/reporting/report'
import { beijingDays, utcDays } from '@/domain/reporting/rules/times'
import type { Sent } from '@/foundation/core/http/sent'
import { go, fromHere } from '@/foundation/platform'
import { showOrderActions } from '../orderActions'
import { ANY_DAYS, withPictures } from '../stockReports'
import { PURCHASE_FIELDS, purchaseQuery } from './purchaseFilters'
import { PURCHASE_STATES, type PurchaseDimension } from './screens'
import type { PurchaseFilters } from './types'

/** What a row names depends on its dimension. */
type PurchaseRow = Sent<{
  goodsId: number
  goodsSn: string
  goodsName: string
  imgUrl: string
  ordersSn: string
  businessTime: number
  supplierId: number
  supplierName: string
  handlerId: number
  handlerName: string
  quantity: number
  trueAmount: number
}>

type View = ReportView<PurchaseRow, PurchaseFilters>
type AskedPurchases = Asked<PurchaseFilters>

/**
 * Shared by all five views. The detail view needs another kind for the quantity and so maps to a
 * copy of that column, which leaves this list as it is for the others.
 */
const FIGURES: Column<PurchaseRow>[] = [
  { key: 'trueAmount', text: '采购额', kind: 'amount', sorts: true },
  { key: 'quantity', text: '数量', kind: 'quantity', sorts: true },
]

const name = (key: keyof PurchaseRow, text: string): Column<PurchaseRow> => ({
  key,
  text,
  sorts: true,
})
/**
 * The supplier view spreads this column and adds a `show` of its own for rows without a supplier
 * name.
 */
const supplier = name('supplierName', '供应商')
const time: Column<PurchaseRow> = { ...name('businessTime', '业务时间'), kind: 'time' }

/** Opens a more detailed dimension on the same purchases, narrowed to those of one row. */
const openNarrowed = (
  dimension: PurchaseDimension,
  { period, filters }: AskedPurchases,
  narrower: Partial<PurchaseFilters>,
) => go(PURCHASE_STATES[dimension], { period, filters: { ...filters, ...narrower } })

/**
 * The narrowing waits until `showOrderActions` calls back with a number. That number replaces an
 * `ordersSn` already among the filters, as `openNarrowed` spreads the narrower ones last.
 */
const openOrder = ({ ordersSn }: PurchaseRow, asked: AskedPurchases) =>
  showOrderActions(ordersSn, (number) => openNarrowed('detail', asked, { ordersSn: number }))

/** Nothing leads on from purchases without a supplier: no filter tells them apart. */
function openOrders(
  { supplierId, supplierName, handlerId, handlerName }: PurchaseRow,
  asked: AskedPurchases,
) {
  // Rows by supplier and by purchaser both come here, and a supplier id goes first. A row with no
  // `supplierId` and `handlerId` 7 opens the orders with `handler.val` 7.
  if (supplierId) {
    // The row tells no discount, so the choice is completed with 100; `purchaseQuery` reads only
    // its `id`.
    const chosen = { id: supplierId, text: supplierName ?? '', discount: 100 }
    return openNarrowed('order', asked, { supplier: chosen })
  }
  if (!handlerId) return undefined
  return openNarrowed('order', asked, { handler: { val: handlerId, text: handlerName ?? '' } })
}

/**
 * `more` can replace `amount` but not `path` or `enter`, which are written after it. For
 * 'purchaseDetail' the path ends in `purchase/purchaseDetailListJSON.ac`.
 */
const view = (
  key: PurchaseDimension,
  text: string,
  path: string,
  columns: Column<PurchaseRow>[],
  more: Partial<View>,
): View => ({
  key,
  text,
  columns,
  amount: 'trueAmount',
  ...more,
  path: `/admin/inner/report/purchase/${path}ListJSON.ac`,
  // Every view is a state of its own, so a change of view takes period and filters along;
  // otherwise the new state would start without them.
  enter: ({ period, filters }) => fromHere().replace(PURCHASE_STATES[key], { period, filters }),
})

export const purchaseReport = () =>
  defineReport<PurchaseRow, PurchaseFilters>({
    look: 'cards',
    viewsIn: 'sheet',
    views: [
      view(
        ...(['detail', '采购明细', 'purchaseDetail'] as const),
        [
          name('goodsName', '商品'),
          supplier,
          time,
          // A line's quantity stands as it was bought.
          ...FIGURES.map((column) =>
            column.key === 'quantity' ? { ...column, kind: 'number' as const } : column,
          ),
        ],
        { open: openOrder, ...withPictures() },
      ),
      view(
        ...(['goods', '按商品汇总', 'purchaseGroupByGood'] as const),
        [name('goodsName', '商品'), name('goodsSn', '货号'), ...FIGURES],
        withPictures(),
      ),
      view(
        ...(['order', '按单据汇总', 'purchaseGroupByOrder'] as const),
        [name('ordersSn', '单号'), supplier, time, ...FIGURES],
        { open: openOrder },
      ),
      view(
        ...(['supplier', '按供应商汇总', 'purchaseGroupBySupplier'] as const),
        [{ ...supplier, show: (row) => row.supplierName || '无供应商' }, ...FIGURES],
        { open: openOrders },
      ),
      view(
        ...(['handler', '按采购员汇总', 'purchaseGroupByHandler'] as const),
        [name('handlerName', '采购员'), ...FIGURES],
        { open: openOrders },
      ),
    ],
    period: ANY_DAYS,
    times: beijingDays,
    usualFilters: () => ({ state: ORDER_STATE.sold, itemType: 0 }),
    fields: () => PURCHASE_FIELDS,
    bar: ['state'],
    barIfSet: ['supplier', 'handler', 'storehouse', 'store'],
    sends: 'form',
    // The period is not in this query. Its conversion is set by `times`, which differs between the
    // list and `sums`.
    query: ({ filters }) => purchaseQuery(filters),
    sums: {
      path: '/admin/inner/report/purchase/purchaseDetailListSum.ac',
      times: utcDays,
      figures: [
        { key: 'sumTrueAmount', text: '采购额', kind: 'amount' },
        { key: 'sumQuantity', text: '数量', kind: 'quantity' },
        { key: 'sumOrdersCount', text: '单数', kind: 'number' },
      ],
    },
    emptyText: '这段时间没有采购',
  })
