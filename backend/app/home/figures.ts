/*
 * Works out the figures of the home page from booked documents, account entries and stock. A
 * request's span and the user's scope narrow what is read, and the sales and client figures are
 * read a second time for an earlier span to give growth rates. Purchase costs and profits are left
 * out for users who may not see purchase prices.
 */
import type { ManipulateType } from 'dayjs'
import type { HotSaleRow } from '@/app/home/types'
import { maySeePurchasePrices } from '../../books/catalogue/read'
import { stockCostOf } from '../../books/cost'
import { kindIs } from '../../books/kinds'
import { groupLines, type LineQuery, sumLines } from '../../books/lineReport'
import { stockWithin, within } from '../../books/scope'
import type { StockEntry } from '../../books/types'
import { endpoint, requireRight, type Call } from '../../frame/area'
import { IN_PERIOD, momentOf, readTime, wallClock } from '../../frame/days'
import { ok } from '../../frame/replies'

type Span = { begin: number; end: number }
type Figures = Record<string, number>

/**
 * The outer brackets are needed, because the queries go on with AND, which binds tighter than OR.
 */
const TAKINGS = `(${kindIs((kind) => kind.party === 'client')} OR kind IN ('quickReceipt', 'quickRefund'))`

/**
 * The condition holds placeholders for the period, so a query that uses it must be given the span
 * as its values.
 */
const bookedIn = ({ user }: Call) => `state = 2 AND ${IN_PERIOD} AND ${within(user.scope.view)}`

/**
 * A missing begin means from the start of time, a missing end means up to now.
 */
function askedSpan({ input }: Call, [begin, end] = ['beginTime', 'endTime']): Span {
  return { begin: readTime(input, begin) ?? 0, end: readTime(input, end) ?? Date.now() }
}

/** Sales are net of returns. */
const salesIn = ({ user }: Call, filters: Span): LineQuery => ({
  kinds: ['sale', 'saleReturn'],
  counts: 'out',
  user,
  filters,
})

function salesFigures(call: Call, span: Span): Figures {
  const query = salesIn(call, span)
  const { trueAmount, grossProfit, quantity } = sumLines(
    call.db,
    query,
    'trueAmount',
    'grossProfit',
    'quantity',
  )
  const takings = `
    SELECT round(total(amount), 6) FROM accountFlow WHERE ${TAKINGS} AND ${bookedIn(call)}`
  // Without the right, grossProfit is absent rather than null, so withGrowth makes no rate for it
  // either.
  return {
    saleAmount: trueAmount,
    collectedAmount: call.db.value<number>(takings, span) ?? 0,
    mainQuantity: quantity,
    ...(maySeePurchasePrices(call.user) && { grossProfit }),
  }
}

function clientFigures(call: Call, span: Span): Figures {
  // Counts each client once, however many documents she has. The default condition 1 is true for
  // every row.
  const clientsOf = (kind: string, condition = '1') => `
    SELECT count(DISTINCT clientId) FROM documents
    WHERE kind = '${kind}' AND ${bookedIn(call)} AND ${condition}`
  // The earlier sale may lie before the period. Comparing time and id as a pair settles two sales
  // of the same moment by their ids. The plus sign keeps SQLite from using an index for the test
  // on kind.
  const hasBoughtBefore = `EXISTS (SELECT 1 FROM documents AS earlier
    WHERE earlier.clientId = documents.clientId AND +earlier.kind = 'sale' AND earlier.state = 2
      AND (earlier.businessTime, earlier.id) < (documents.businessTime, documents.id))`
  const sql = `
    SELECT (SELECT count(*) FROM clients WHERE createTime >= :begin AND createTime < :end
        AND ${within(call.user.scope.view)}) AS newClientNumber,
      (${clientsOf('sale')}) AS consumerNumber,
      (${clientsOf('sale', hasBoughtBefore)}) AS reConsumerNumber,
      (${clientsOf('deposit')}) AS rechargeClientNumber`
  return call.db.get<Figures>(sql, span) ?? {}
}

/** By `timeRangeType`: how far back the period lies that this one is compared with. */
const STEPS: Record<number, [number, ManipulateType]> = {
  3: [1, 'week'],
  4: [1, 'month'],
  5: [3, 'month'],
  6: [1, 'year'],
}

/** Each figure with its growth in percent. Against nothing there is no rate. */
function withGrowth(call: Call, read: (call: Call, span: Span) => Figures) {
  const span = askedSpan(call)
  // A type that STEPS doesn't list, or none at all, is compared with the day before.
  const [count, unit] = STEPS[call.input.number('timeRangeType') ?? 1] ?? [1, 'day']
  // Both ends move by calendar units, so a step of one month follows the length of the months
  // instead of a fixed number of days.
  const earlier = (time: number) => momentOf(wallClock(time).subtract(count, unit))
  const figures = read(call, span)
  const before = read(call, { begin: earlier(span.begin), end: earlier(span.end) })
  const rates = Object.entries(figures).map(([name, value]) => {
    const base = before[name]
    // Rounds to two decimals: 100 against 80 is 0.25, then 2500, then 25. The absolute base keeps
    // the sign right when returns outweighed sales: from -50 to 25 is a rise of 150. A base of
    // zero or none gives null.
    const rate = base ? Math.round(((value - base) / Math.abs(base)) * 10_000) / 100 : null
    return [`${name}GrowthRate`, rate]
  })
  return ok({ ...figures, ...Object.fromEntries(rates) })
}

/**
 * The stock is that of now; only the purchases are those of the period. The warnings are those that
 * their list opens with, which has sold-out goods behind a switch.
 */
function goodsOverview(call: Call) {
  const { db, user } = call
  // Either right will do. That is why the endpoint is registered without one and the check happens
  // here.
  if (!user.can('purchase')) requireRight(user, 'storehouse')
  // Shared by the quantity and the cost queries, so both cover the same stock.
  const seen = `FROM stock WHERE number != 0 AND ${stockWithin(user.scope.stock)}`
  // Goods without stock have no row in held, so their number is null and total passes over them in
  // both sums.
  const sql = `
    WITH held AS (SELECT goodsId, round(total(number), 6) AS number ${seen} GROUP BY 1)
    SELECT round(total(number), 6) AS storeTotalNumber,
      total(isOnSale AND number != 0 AND (number < warnNumberLow OR number > warnNumberTop)) AS storeWarnCount
    FROM skus LEFT JOIN held ON held.goodsId = skus.id`
  const purchases: LineQuery = {
    kinds: ['purchase', 'purchaseReturn'],
    counts: 'in',
    user,
    filters: askedSpan(call),
  }
  const { quantity: purchaseNumber } = sumLines(db, purchases, 'quantity')
  const figures: Figures = { ...db.get<Figures>(sql), purchaseNumber }
  if (!maySeePurchasePrices(user)) return ok(figures)
  // Kept apart by storehouse, unlike the sum per goods item above.
  const held = db.all<StockEntry>(`SELECT goodsId, storehouseId, number ${seen}`)
  return ok({ ...figures, storeCostPriceTotal: stockCostOf(db, held) })
}

function hotSales(call: Call) {
  // This request names its period fields differently from the others.
  const span = askedSpan(call, ['createTimeBegin', 'createTimeEnd'])
  const mostFirst = [{ column: 'quantity', descending: true }]
  const { sql, values } = groupLines(salesIn(call, span), 'goods', ['quantity'], mostFirst)
  const rows = call.db.all<HotSaleRow>(`${sql} LIMIT 10`, values)
  // Quantities are net of returns and can be zero or less. As the rows run from most to least,
  // dropping these after the limit loses no better seller.
  return { resultCode: 1, resultObject: { rows: rows.filter(({ quantity = 0 }) => quantity > 0) } }
}

function saleSummary(call: Call) {
  const query = salesIn(call, askedSpan(call))
  // A return lowers the amount but isn't counted as an order: one sale and one return give 1.
  const { orderCount, trueAmount } = sumLines(call.db, query, 'orderCount', 'trueAmount')
  return { saleNumber: orderCount, sumTrueAmount: trueAmount }
}

const OVERVIEW = '/admin/inner/report/overview'

export const figureEndpoints = [
  endpoint(`${OVERVIEW}/salesOverview.ac`, 'sale', (call) => withGrowth(call, salesFigures)),
  endpoint(`${OVERVIEW}/clientOverview.ac`, 'sale', (call) => withGrowth(call, clientFigures)),
  endpoint(`${OVERVIEW}/goodsOverview.ac`, goodsOverview),
  endpoint('/admin/inner/report/sale/saleDetailListSumSimple.ac', 'saleReportView', saleSummary),
  endpoint(
    '/report-zel/sale/goods/getSkuGoodsSaleVolumeList.ac',
    'hotOrUnsaleGoodsSaleVolumeView',
    hotSales,
  ),
]
