/*
 * Reconciles the goods of finished shifts: what was taken over, what else moved, what was sold and
 * what was handed over, per SKU. A request's filters become one SQL statement with its values in
 * reconciled, which joins the counts kept at both ends of the shifts with the sales that
 * soldDuring finds in the books. The page and the sums both wrap that same statement, so they
 * agree on which goods and shifts they cover. The period asked for picks shifts by their
 * beginning; a picked shift then counts whole, even where it runs past the end of the period.
 */
import { categoryClause } from '../../books/catalogue/search'
import { askedOrder, groupLines, type Measure, ofStorehouse } from '../../books/lineReport'
import { BOOKED_AT } from '../../books/operations'
import { stockWithin } from '../../books/scope'
import { type Call, endpoint } from '../../frame/area'
import type { SqlValue } from '../../frame/database'
import { readTime } from '../../frame/days'
import { paging } from '../../frame/replies'
import { done } from './shifts'

/** Shifts that were handed over, by the time at which they began. */
const DONE = `handedAt IS NOT NULL AND takenAt >= :shiftsBegin AND takenAt < :shiftsEnd
  AND (:asked IS NULL OR shifts.storehouseId = :asked)`

/**
 * EXISTS keeps a sales line single even if two shifts of one warehouse overlap, where a join would
 * count it twice. The window leaves out the moment of hand-over: a shift from 1000 to 2000 takes
 * what was booked from 1000 to 1999, and a sale at 2000 falls to a shift that begins then.
 */
function soldDuring({ user }: Call) {
  const where = `EXISTS (SELECT 1 FROM shifts WHERE ${DONE} AND storehouseId = lineStorehouseId
    AND ${BOOKED_AT} BETWEEN takenAt AND handedAt - 1)`
  const measures: Measure[] = ['quantity', 'trueAmount']
  const kinds = ['sale', 'saleReturn'] as const
  const query = { kinds, counts: 'out', user, ofStore: ofStorehouse, where } as const
  const { sql, values } = groupLines(query, 'goods', measures)
  return { sql: `SELECT goodsId, quantity, trueAmount FROM (${sql})`, values }
}

/** Whatever else has moved the stock, such as an earlier sale that was revoked: so the four quantities add up. */
const STORED = `round(
  coalesce(handed.quantity, 0) - coalesce(taken.quantity, 0) + coalesce(sold.quantity, 0), 6)`

/**
 * Quantities are added up over all shifts that match, so goods counted in two shifts show the sum
 * of both take-overs. The left joins keep goods that occur in just one of the three sources, with
 * 0 for the others. With 10 taken over, 3 sold and 12 handed over, the stored-in number is 12 - 10
 * + 3 = 5. Stock amounts use the goods' tradePrice, while the sales amount comes from the booked
 * lines.
 */
function reconciled(call: Call) {
  const { input, user } = call
  const counted = (isHandOver: 0 | 1) => `
    SELECT goodsId, round(total(number), 6) AS quantity FROM shiftGoods JOIN shifts ON shifts.id = shiftId
    WHERE isHandOver = ${isHandOver} AND ${DONE} AND ${stockWithin(user.scope.stock, 'shifts.storehouseId')}
    GROUP BY goodsId`
  const sold = soldDuring(call)
  const category = input.text('categoryId')
  // Without a category the condition is a plain 1, which lets all goods through. With one, its
  // question mark becomes a named parameter below, as the rest of the statement binds by name.
  const [inCategory] = category ? categoryClause(category) : ['1']
  const sql = `
    WITH taken AS (${counted(0)}), handed AS (${counted(1)}), sold AS (${sold.sql})
    SELECT goods.id AS goodsId, goodsSn, originalName AS goodsName, imgUrl,
      coalesce(substr(goods.name, length(originalName) + 2), '') AS skuProperty,
      coalesce(taken.quantity, 0) AS takeStoredNumber,
      ${STORED} AS inStoredNumber,
      coalesce(sold.quantity, 0) AS saleNumber,
      coalesce(handed.quantity, 0) AS handStoredNumber,
      coalesce(taken.quantity, 0) * tradePrice AS takeStoredAmount,
      ${STORED} * tradePrice AS inStoredAmount,
      coalesce(sold.trueAmount, 0) AS saleAmount,
      coalesce(handed.quantity, 0) * tradePrice AS handStoredAmount
    FROM goods JOIN spus ON spus.id = spuId
    LEFT JOIN taken ON taken.goodsId = goods.id LEFT JOIN handed ON handed.goodsId = goods.id
    LEFT JOIN sold ON sold.goodsId = goods.id
    WHERE coalesce(taken.goodsId, handed.goodsId, sold.goodsId) IS NOT NULL
      AND ${inCategory.replace('?', ':categoryIds')}
      AND (instr(lower(goods.name || ' ' || goodsSn), lower(:words)) OR barCode = :words)`
  // A missing begin or end opens the period on that side. The sales values are spread in first,
  // because their SQL is embedded in the statement and needs its own parameters.
  const values: Record<string, SqlValue> = {
    ...sold.values,
    shiftsBegin: readTime(input, 'beginCreateTime') ?? 0,
    shiftsEnd: readTime(input, 'endCreateTime') ?? Number.MAX_SAFE_INTEGER,
    asked: input.number('storehouseId'),
    categoryIds: JSON.stringify(category.split(',').map(Number)),
    words: input.text('searchKey'),
  }
  return { sql, values }
}

/**
 * The columns a caller may sort by. Others are dropped before the name is written into the ORDER
 * BY text.
 */
const SORTED = ['goodsSn', 'takeStoredNumber', 'inStoredNumber', 'saleNumber', 'handStoredNumber']

function listPage(call: Call) {
  const { db, input } = call
  const { sql, values } = reconciled(call)
  const { page, size, offset } = paging(input.number('page'))
  const order = askedOrder(input)
    .filter(({ column }) => SORTED.includes(column))
    .map(({ column, descending }) => `${column} ${descending ? 'DESC' : 'ASC'}`)
  // Sales amount and then the id follow the order asked for, so that rows with equal numbers keep
  // one order and none is repeated or skipped between pages.
  const records = db.all(
    `${sql} ORDER BY ${[...order, 'saleAmount DESC', 'goods.id'].join()} LIMIT :size OFFSET :offset`,
    { ...values, size, offset },
  )
  // Counts the statement without its limit; 41 rows at 20 a page make 3 pages.
  const count = db.value<number>(`SELECT count(*) FROM (${sql})`, values) ?? 0
  return done({ records, current: page, pages: Math.ceil(count / size) })
}

function sums(call: Call) {
  const { sql, values } = reconciled(call)
  // The short name serves twice: sale reads saleAmount and returns saleAmountTotal. With no rows
  // total gives 0, not null.
  const total = (name: string) => `round(total(${name}Amount), 2) AS ${name}AmountTotal`
  const columns = ['takeStored', 'inStored', 'sale', 'handStored'].map(total)
  return done(
    call.db.get(`SELECT count(*) AS goodsSkuTotal, ${columns.join()} FROM (${sql})`, values),
  )
}

export const reconciliationEndpoints = [
  endpoint('/rota-zel/rota/getTrainAccountingPageData.ac', 'sale', listPage),
  endpoint('/rota-zel/rota/getTrainAccountingSummaryData.ac', 'sale', sums),
]
