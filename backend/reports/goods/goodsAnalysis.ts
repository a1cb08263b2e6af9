/*
 * Works out which goods sell well or poorly and how long their stock lasts, which goods are bought
 * together, which clients are due to buy again, and what share of the profit each item earns. A
 * handler turns the call's input into a LineQuery, lets the line report build the SQL and its
 * named values, wraps that SQL in a query of its own and has it read as a page. Values of the
 * request travel beside the SQL under their names, so a name used in the text needs an entry in
 * the values. The endpoints at the end tie each path to a right and a handler.
 */
import { readSpecValues } from '../../books/catalogue/read'
import {
  askedOrder,
  countedLines,
  groupLines,
  type LineFilters,
  type LineQuery,
  orderBy,
  sumLines,
  TABLE_GROUPS,
} from '../../books/lineReport'
import { stockWithin } from '../../books/scope'
import { type Call, endpoint } from '../../frame/area'
import type { SqlValue } from '../../frame/database'
import { dayOf, daysSince, momentOf, readTime, wallClock } from '../../frame/days'
import { readPage } from '../../frame/pages'
import { ok } from '../../frame/replies'
import { chosenGoods, GOODS_TIMES, listOfIds, searchedGoods, untilEnd } from './goodsFilters'

/**
 * Milliseconds, like the times here. A day on which the clocks change is an hour longer or
 * shorter, which the rounding in readSelling absorbs.
 */
const DAY = 86_400_000

/** "all.纸": the field, a point and the text. */
function searchedText(text: string): LineFilters {
  // Only the first point separates, and later ones are put back: "goodsSn.A.12" gives the field
  // goodsSn and the text "A.12". A text without a point has no words and ends as an empty
  // goodsKey.
  const [field = '', ...words] = text.split('.')
  // These are the boxes whose filter is known by name. Along with skuProperty, which keeps its own
  // name, they search one field each, and a field such as "all" falls through to goodsKey.
  const name = { goodsName: 'goodsName', goodsSn: 'goodsSnPart', barCode: 'barCode' }[field]
  return { [name ?? (field === 'skuProperty' ? field : 'goodsKey')]: words.join('.') }
}

/**
 * The order matters, because chosenGoods takes the names by position: created from, created until,
 * updated from, updated until.
 */
const TIMES = ['createStartTime', 'createEndTime', 'updateStartTime', 'updateEndTime'] as const

/** What the four tabs of the goods analysis ask for. */
const askedSales = ({ input, user }: Call): LineQuery => ({
  kinds: ['sale', 'saleReturn'],
  counts: 'out',
  user,
  filters: {
    begin: readTime(input, 'createTimeBegin'),
    end: untilEnd(readTime(input, 'createTimeEnd')),
    storeId: input.number('storeId'),
    categoryIds: listOfIds(input, 'categoryIdList'),
    goodsRemark: input.text('remark'),
    ...chosenGoods(input, TIMES),
    ...searchedText(input.text('searchKey')),
  },
})

const goodsGroup = ({ input }: Call) => (input.flag('isQueryByGoods') ? 'goods' : 'spu')

/**
 * What differs between the lists that readSelling serves. The direction goes only into the order
 * by saleNumber; hidesUnsold drops rows whose saleNumber is exactly 0, so goods with more returns
 * than sales stay.
 */
interface Selling {
  query: LineQuery
  group: 'goods' | 'spu'
  direction?: 'DESC' | 'ASC'
  hidesUnsold: boolean
}

/** Goods with what was sold of them, what is there, and for how many days that lasts. */
function readSelling(call: Call, { query, group, direction = 'DESC', hidesUnsold }: Selling) {
  const { input, user } = call
  // withUnmoved asks for goods without sales in the period too. The list of poor sellers needs
  // them, and hidesUnsold takes them out again where they are unwanted.
  const sold = groupLines({ ...query, withUnmoved: true }, TABLE_GROUPS[group], [
    'quantity',
    'trueAmount',
  ])
  // A missing end becomes Infinity so that the minimum below falls on tomorrow.
  const { begin, end = Infinity, storeId, storehouseId } = query.filters ?? {}
  // Nothing has been sold yet on the days to come.
  const tomorrow = momentOf(wallClock().startOf('day').add(1, 'day'))
  // A week that began on Monday counts as 3 days on its Wednesday, since the period is cut at
  // Thursday 0:00. The minimum of 1 keeps the figure positive for a period that lies wholly in the
  // future.
  const days = Math.max(1, Math.round((Math.min(Number(end), tomorrow) - Number(begin ?? 0)) / DAY))
  const id = group === 'goods' ? 'goodsId' : 'spuId'
  // Stock is summed over the storehouses in the user's scope, per goods item or per spu to match
  // the sold rows. The left join keeps goods without stock, with 0. With 30 in store and 12 sold
  // in 3 days, supportSaleDays is 30 * 3 / 12 = 7.5. Goods without a positive quantity have NULL
  // there, so setting either bound of supportSaleDays leaves them out.
  const sql = `
    WITH held AS (
      SELECT ${id === 'goodsId' ? id : 'skus.spuId'} AS heldId, round(total(number), 6) AS storeNumber,
        round(total(availableNumber), 6) AS availableNumber
      FROM stock JOIN skus ON skus.id = goodsId
      WHERE ${stockWithin(user.scope.stock)} AND (:storeId IS NULL OR storehouseId IN (
        SELECT id FROM storehouses WHERE storehouses.storeId = :storeId))
        AND (:storehouseId IS NULL OR storehouseId = :storehouseId)
      GROUP BY 1)
    SELECT * FROM (
      SELECT sold.*, quantity AS saleNumber, trueAmount AS saleAmount,
        coalesce(storeNumber, 0) AS storeNumber, coalesce(availableNumber, 0) AS availableNumber,
        iif(quantity > 0, round(coalesce(storeNumber, 0) * ${days} / quantity, 1), NULL) AS supportSaleDays
      FROM (${sold.sql}) AS sold LEFT JOIN held ON heldId = ${id})
    WHERE (NOT :hidesUnsold OR saleNumber != 0) AND (NOT :hidesSoldOut OR storeNumber != 0)
      AND (:from IS NULL OR supportSaleDays >= :from) AND (:until IS NULL OR supportSaleDays <= :until)
    ${orderBy(askedOrder(input), COLUMNS, `saleNumber ${direction}`, 'storeNumber DESC', 'goodsId')}`
  // The names after the spread win over equal names from the line report, so a new one here must
  // not be one that its SQL already uses.
  const values: Record<string, SqlValue> = {
    ...sold.values,
    storeId,
    storehouseId,
    hidesUnsold,
    hidesSoldOut: input.flag('isNotShowNoStoreNumber'),
    from: input.number('supportSaleDaysStart'),
    until: input.number('supportSaleDaysEnd'),
  }
  return ok(readPage(call, sql, values))
}

/**
 * The direction is fixed when the endpoint is registered; the function that comes back handles the
 * calls.
 */
const sellingGoods = (direction: 'DESC' | 'ASC') => (call: Call) =>
  readSelling(call, {
    query: askedSales(call),
    group: goodsGroup(call),
    direction,
    hidesUnsold: call.input.flag('isNotShowNoSaleNumber'),
  })

/** What was sold lately, in one list. Both ends of its period are the starts of their days. */
const recentlySold = (group: 'goods' | 'spu') => (call: Call) => {
  const { input, user } = call
  // The last day arrives as its start, so a day is added to take it in: from 1 to 7 May the end
  // becomes 8 May 0:00, and readSelling counts 7 days. A missing end stays missing.
  const end = input.number('endTime')
  const filters: LineFilters = {
    begin: input.number('beginTime'),
    end: end && end + DAY,
    storeId: input.number('storeId'),
    storehouseId: input.number('storehouseId'),
    categoryIds: listOfIds(input, 'categoryIdList'),
    goodsKey: input.text('searchKey'),
    ...chosenGoods(input, GOODS_TIMES),
  }
  const query: LineQuery = { kinds: ['sale', 'saleReturn'], counts: 'out', user, filters }
  // The flag works the other way round here: unsold goods are hidden unless isNoSale is set.
  return readSelling(call, { query, group, hidesUnsold: !input.flag('isNoSale') })
}

/**
 * Columns of the outer SELECT in readSelling that orderBy is told of. A new sortable column has to
 * be added in both places.
 */
const COLUMNS = [
  ...['goodsName', 'sn', 'saleNumber', 'saleAmount', 'storeNumber'],
  ...['availableNumber', 'supportSaleDays'],
]

/**
 * Both members are pieces of SQL, and name takes an expression, not a value. Its argument must not
 * be a bare id, which inside the subquery would mean the id of goods or spus itself.
 */
const GOODS_NAMES = {
  goods: { id: 'skus.id', name: (id: string) => `(SELECT name FROM goods WHERE id = ${id})` },
  spu: { id: 'spus.id', name: (id: string) => `(SELECT name FROM spus WHERE id = ${id})` },
}

/** Pairs of goods that stood in one order, as a share of the orders with the first. */
function relatedSales(call: Call) {
  const { id, name } = GOODS_NAMES[goodsGroup(call)]
  // Returns are left out, so a pair needs two goods sold in one document.
  const query: LineQuery = { ...askedSales(call), kinds: ['sale'] }
  const { begin, end, storeId } = query.filters ?? {}
  const asked = countedLines(query)
  // The partner may be any goods of the same period and store. With the full filters, a search for
  // one item would find no partners outside that search.
  const any = countedLines({ ...query, filters: { begin, end, storeId } })
  // DISTINCT lets goods on two lines of an order count once. If A is in 4 orders and B in 3 of
  // those, the row from A to B has relatedNumber 3 and relatedRate 75. The row from B to A is
  // divided by the orders with B, so its rate can differ.
  const pairs = `
    WITH asked AS (SELECT DISTINCT documents.id AS orderId, ${id} AS soldId FROM ${asked.from}),
      others AS (SELECT DISTINCT documents.id AS orderId, ${id} AS soldId FROM ${any.from})
    SELECT ${name('asked.soldId')} AS goodsName, ${name('others.soldId')} AS relatedGoodsName,
      count(*) AS relatedNumber, round(100.0 * count(*) / (
        SELECT count(*) FROM asked AS whole WHERE whole.soldId = asked.soldId), 2) AS relatedRate
    FROM asked JOIN others ON others.orderId = asked.orderId AND others.soldId != asked.soldId
    GROUP BY asked.soldId, others.soldId`
  const known = ['goodsName', 'relatedGoodsName', 'relatedNumber', 'relatedRate']
  const sql = `SELECT * FROM (${pairs})
    ${orderBy(askedOrder(call.input), known, 'relatedNumber DESC', 'goodsName', 'relatedGoodsName')}`
  // Both halves share one set of names; begin, end and storeId agree because the second query
  // copies them from the first.
  return ok(readPage(call, sql, { ...asked.values, ...any.values }))
}

/** What clients have bought more than once, and how often: who is due to buy again. */
function replenishing(call: Call) {
  const { id, name } = GOODS_NAMES[goodsGroup(call)]
  const { from, values } = countedLines({ ...askedSales(call), kinds: ['sale'] })
  // Four orders from 1 to 31 March give a cycle of 30 / 3 = 10 days; restDays above that means the
  // client is late. HAVING leaves at least two orders, so the divisor is never 0. The text after
  // FROM must already end in a condition, because another is joined to it with AND.
  const sql = `
    SELECT (SELECT clientName FROM clients WHERE id = clientId) AS clientName,
      ${name('soldId')} AS goodsName, orderNumber, saleNumber, lastTime,
      round(1.0 * (${dayOf('lastTime')} - ${dayOf('firstTime')}) / (orderNumber - 1), 1) AS cycleDays,
      ${daysSince('lastTime')} AS restDays
    FROM (SELECT clientId, ${id} AS soldId, count(DISTINCT documents.id) AS orderNumber,
        round(total(line.quantity), 6) AS saleNumber, min(businessTime) AS firstTime,
        max(businessTime) AS lastTime
      FROM ${from} AND clientId IS NOT NULL GROUP BY 1, 2 HAVING orderNumber > 1)`
  return { sql, values }
}

function clientReplenishing(call: Call) {
  const { sql, values } = replenishing(call)
  const known = [
    ...['clientName', 'goodsName', 'orderNumber', 'saleNumber', 'lastTime'],
    ...['cycleDays', 'restDays'],
  ]
  const order = orderBy(
    askedOrder(call.input),
    known,
    'orderNumber DESC',
    'clientName',
    'goodsName',
  )
  return ok(readPage(call, `${sql} ${order}`, values))
}

function replenishingSums(call: Call) {
  const { sql, values } = replenishing(call)
  // Takes in the whole list and not one page of it. With no rows it still yields one row of zeros,
  // since total gives 0 where sum would give NULL.
  const sums = `SELECT count(DISTINCT clientName) AS clientNumber, count(DISTINCT goodsName) AS goodsNumber,
    round(total(saleNumber), 6) AS saleNumber FROM (${sql})`
  return ok(call.db.get(sums, values))
}

/** Each goods item's share of what all that were asked for have earned. */
function contribution(call: Call) {
  const { db, input, user } = call
  const query: LineQuery = {
    kinds: ['sale', 'saleReturn'],
    counts: 'out',
    user,
    filters: {
      begin: readTime(input, 'beginTime'),
      end: untilEnd(readTime(input, 'endTime')),
      storeId: input.number('storeId'),
      categoryIds: listOfIds(input, 'categoryIds'),
      goodsRemark: input.text('goodsRemark'),
      ...chosenGoods(input, GOODS_TIMES),
      ...searchedGoods(input),
    },
  }
  const measures = ['quantity', 'trueAmount', 'cost', 'grossProfit', 'grossProfitRate'] as const
  // Only 1 asks for single goods; any other value, or none, groups by spu.
  const group = input.number('dimensions') === 1 ? 'goods' : 'spu'
  const { sql, values } = groupLines(query, TABLE_GROUPS[group], measures)
  // The whole comes from the same query without pages, so a share stays the same on whichever page
  // it appears. Earning 25 of 200 gives 12.5, and goods sold at a loss have a negative share.
  const { grossProfit } = sumLines(db, query, 'grossProfit')
  const known = ['goodsName', 'sn', ...measures, 'contributionRate']
  // When the whole is 0, nullif turns it into NULL and the rate is NULL as well.
  const withShares = `
    SELECT *, round(100.0 * grossProfit / nullif(:whole, 0), 2) AS contributionRate FROM (${sql})
    ${orderBy(askedOrder(input), known, 'grossProfit DESC', 'trueAmount DESC', 'goodsId')}`
  const page = readPage<{ goodsId: number }>(call, withShares, { ...values, whole: grossProfit })
  // Spec values belong to single goods, so rows of a spu go out without skuProperty.
  if (group === 'spu') return ok(page)
  const specValuesOf = readSpecValues(
    db,
    page.rows.map(({ goodsId }) => goodsId),
  )
  // skuProperty goes out as JSON text within the row, not as an object.
  const rows = page.rows.map((row) => ({
    ...row,
    skuProperty: JSON.stringify(specValuesOf(row.goodsId)),
  }))
  return ok({ ...page, rows })
}

const SALES = '/admin/inner/report/sale'
const CLOUD = '/report-zel/sale'
const RIGHT = 'hotOrUnsaleGoodsSaleVolumeView'
const REPLENISH = 'clientReplenishAnalysisView'

export const goodsAnalysisEndpoints = [
  endpoint(`${SALES}/queryHotSellGoodsList.ac`, RIGHT, sellingGoods('DESC')),
  endpoint(`${SALES}/queryPoorlySellGoodsList.ac`, RIGHT, sellingGoods('ASC')),
  endpoint(`${SALES}/getSaleStatusByGoods.ac`, RIGHT, recentlySold('goods')),
  endpoint('/report/sale/goods/getGoodsSaleVolumeList.ac', RIGHT, recentlySold('spu')),
  endpoint(`${CLOUD}/queryGoodsRelationSaleReport.ac`, 'relatedSalesAnalysisView', relatedSales),
  endpoint(`${CLOUD}/queryClientReplenishReport.ac`, REPLENISH, clientReplenishing),
  endpoint(`${CLOUD}/queryClientReplenishReportSum.ac`, REPLENISH, replenishingSums),
  endpoint(
    '/admin/inner/report/profit/getProfitContributionReport.ac',
    'saleReportView',
    contribution,
  ),
]
