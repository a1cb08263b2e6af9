/*
 * Builds and runs the goods search as one SQL statement assembled from the request. Filters,
 * keywords and sort order are each made as a clause: a piece of SQL followed by the values for its
 * placeholders. The page query joins the SQL pieces and then lays the values out in the same
 * order, so the two must stay in step. It gives back only ids and a total; the rows themselves are
 * read elsewhere.
 */
import { stockWithin } from '../books/scope'
import type { User } from '../frame/area'
import type { Input } from '../frame/input'
import type { Paging } from '../frame/replies'
import { type Database, IN_LIST } from '../frame/database'
import { categoryClause, type Clause, holds } from '../books/catalogue/search'
import type { OrderContext } from './offers'
import { imageClauses } from './searchImages'

/**
 * The keys are the names that a request may list in its dimensions. Each test must have exactly
 * one placeholder, because keywordClauses binds the word once per test.
 */
const DIMENSIONS: Record<string, string[]> = {
  name: [
    holds('spus.name'),
    `spus.skuEnable AND EXISTS (SELECT 1 FROM skuSpecValues JOIN specValues ON specValues.id = propertyValueId
      WHERE goodsId = skus.id AND ${holds('specValues.name')})`,
  ],
  number: [holds('goodsSn')],
  code: [
    holds('spuBarCode'),
    `skus.id IN (SELECT goodsId FROM goodsUnits WHERE ${holds('barCode')})`,
  ],
  specs: [holds('spus.specs')],
  remark: [holds('spus.remark')],
}

/** Each word must stand in one of the fields, so "T恤 红色" finds the red ones. */
export function keywordClauses(input: Input): Clause[] {
  const asked = input.text('dimensions').split(',')
  const known = Object.entries(DIMENSIONS)
  const chosen = known.filter(([key]) => asked.includes(key))
  // Names that are not known are ignored, and if none is left, all fields are searched.
  const tests = (chosen.length > 0 ? chosen : known).flatMap(([, sql]) => sql)
  const words = input.text('searchKey').split(/\s+/).filter(Boolean)
  // For two words within the dimension "name", which has two tests, this gives two clauses, each
  // joining both tests with OR and binding its own word twice. A blank search key gives no clause
  // at all.
  return words.map((word) => [tests.join(' OR '), ...tests.map(() => word)])
}

/**
 * A correlated sum over the stock moves of one SKU, with one placeholder for the storehouse; null
 * there means any storehouse. total() gives 0 rather than null for a SKU without moves, so the
 * comparisons still work, and rounding to six places removes the residue of sums such as 0.1 + 0.2
 * - 0.3. Any field but availableNumber falls back to number, so the request's own text does not
 * enter the SQL.
 */
const stockOf = (field: string, { scope }: User) =>
  `(SELECT round(total(${field === 'availableNumber' ? field : 'number'}), 6) FROM stockMoves
    WHERE goodsId = skus.id AND storehouseId = coalesce(?, storehouseId)
      AND ${stockWithin(scope.stock)})`

const ON_SALE: Clause = ['isOnSale = 1']

function filterClauses(input: Input, { storehouseId, user }: OrderContext): Clause[] {
  const byText = (field: string, sql: string): Clause[] =>
    input.text(field) ? [[sql, input.text(field)]] : []
  // Tests the text, not the number, so a bound of 0 that was asked for still counts.
  const byNumber = (field: string, sql: string): Clause[] =>
    input.text(field) ? [[sql, input.number(field)]] : []
  const byStock = (flag: string, test: string): Clause[] =>
    input.flag(flag) ? [[`${stockOf(input.text('stockField'), user)} ${test}`, storehouseId]] : []
  // An empty list means that the filter was not asked for, so it adds nothing instead of matching
  // nothing. The whole list is bound as one JSON value.
  const byList = (
    field: string,
    column: string,
    values: unknown[] = input.list(field),
  ): Clause[] => (values.length > 0 ? [[`${column} ${IN_LIST}`, JSON.stringify(values)]] : [])
  const categoryIds = input.text('categoryIdsStr')
  // Only for searches without the image flag: imageClauses brings its own rules for category and
  // sale state. Either way at least one clause results, so the WHERE of the page query is never
  // empty.
  const ofAnyLook = [ON_SALE, ...(categoryIds ? [categoryClause(categoryIds)] : [])]
  return [
    ...(input.flag('isOnlyShowImageGoods') ? imageClauses(input) : ofAnyLook),
    ...byList('spuIds', 'spus.id', input.list('spuIds').map(Number)),
    ...byList('goodsSns', 'goodsSn'),
    ...byText('specs', holds('spus.specs')),
    ...byText('remark', holds('spus.remark')),
    ...byNumber('blandId', 'blandId = ?'),
    ...byList('blandIdsStr', 'blandId', input.text('blandIdsStr').match(/\d+/g)?.map(Number) ?? []),
    ...byNumber('minSalesPrice', 'salePrice >= ?'),
    ...byNumber('maxSalesPrice', 'salePrice <= ?'),
    ...byNumber('tradePriceBegin', 'salePrice >= ?'),
    ...byNumber('tradePriceEnd', 'salePrice <= ?'),
    ...keywordClauses(input),
    ...byStock('zeroNumber', '<> 0'),
    ...byStock('existsNumber', '> 0'),
  ]
}

/**
 * Fields of a SKU stand inside an aggregate because the query may group several SKUs into one
 * goods item.
 */
const ORDERS = new Map([
  ['name', 'spus.name'],
  ['goodsSn', 'min(goodsSn)'],
  ['tradePrice', 'max(salePrice)'],
  ['skuMaxTradePrice', 'max(salePrice)'],
  ['skuMaxFactoryPrice', 'max(factoryPrice)'],
  ['updateTime', 'spus.updateTime'],
])

function orderClause(input: Input, { storehouseId, user }: OrderContext): Clause {
  const field = input.text('sidx')
  const direction = input.text('sord') === 'desc' ? 'DESC' : 'ASC'
  if (['number', 'availableNumber'].includes(field)) {
    return [`sum(${stockOf(field, user)}) ${direction}`, storehouseId]
  }
  const column = ORDERS.get(field)
  return [column ? `${column} ${direction}` : 'spus.showOrder']
}

/** One page of goods, usually those on sale, as the id of each SKU or of the first SKU of each goods item. */
export function findGoodsPage(
  db: Database,
  input: Input,
  {
    bySpu,
    context,
    paging,
    among,
  }: { bySpu: boolean; context: OrderContext; paging: Paging; among?: number[] },
) {
  const filters = filterClauses(input, context)
  if (among) filters.push(['skus.id IN (SELECT value FROM json_each(?))', JSON.stringify(among)])
  const order = orderClause(input, context)
  // The window count runs after grouping but before LIMIT, so with 45 matching groups and a page
  // size of 20 each row carries 45.
  const sql = `
    SELECT min(skus.id) AS id, count(*) OVER () AS count
    FROM skus JOIN spus ON spus.id = skus.spuId
    JOIN goodsUnits ON goodsUnits.goodsId = skus.id AND main = 1
    WHERE ${filters.map(([test]) => `(${test})`).join(' AND ')}
    GROUP BY ${bySpu ? 'spus.id' : 'skus.id'}
    ORDER BY ${order[0]}, spus.id, min(skus.position) LIMIT ? OFFSET ?`
  // The values must follow the placeholders: first the filters, then the storehouse that a sort by
  // stock needs, and last the page size and offset.
  const values = [...filters, order].flatMap(([, ...marks]) => marks)
  const rows = db.all<{ id: number; count: number }>(sql, ...values, paging.size, paging.offset)
  return { ids: rows.map((row) => row.id), count: rows[0]?.count ?? 0 }
}
