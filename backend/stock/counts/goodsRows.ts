/*
 * Answers the requests that read a stock count: counted lines, totals per category, goods to pick,
 * goods not counted yet, and a paged list of all units. The count and its entries are found first,
 * a search or filter narrows them, and rows are then built from ids. readFacts loads what the rows
 * of a SKU have in common with a few queries for the whole list; goodsRows adds units and
 * quantities for one row per SKU, lineRows for one row per line. findNotCounted also gives the
 * request that counts the rest its goods.
 */
import type {
  CategoryTotal,
  WireCountGoods,
  WireCountLine,
  WireOfflineRow,
} from '@/features/stock/counts/types'
import { groupBy } from '@/foundation/core/collections/collections'
import { findGoodsBySn, readSpecValues, readUnits } from '../../books/catalogue/read'
import { categoryClause, type Clause, holds } from '../../books/catalogue/search'
import { askedStorehouse, seenStorehouse } from '../../books/scope'
import { readBatchStock, readStock } from '../../books/stock'
import type { DocumentRow } from '../../books/types'
import type { Call } from '../../frame/area'
import { type Database, IN_LIST } from '../../frame/database'
import type { Input } from '../../frame/input'
import { ok, optionListPage, paging, refuse, rowsPage, sliceOf } from '../../frame/replies'
import { findGoodsPage } from '../../lines/search'
import { askedCount, type Entry, enteredOf, type Line, mainUnitsOf, readEntries } from './records'

const LINES_PER_PAGE = 50
const GOODS_PER_PAGE = 30
const OFFLINE_ROWS_PER_PAGE = 1000

/**
 * What holds for a SKU whatever was counted of it. The units and the batch depend on the entries
 * and are added later.
 */
type Facts = Omit<WireCountGoods, 'unitList' | 'batch'>

/** Gives the function that finds what every row says of one of these SKUs. */
function readFacts(db: Database, ids: number[], storehouseId: number) {
  const sql = `
    SELECT id, spuId, goodsSn, name, specs, imgUrl AS imagine, categoryId, batchEnable, serialnoEnable,
      (SELECT json_group_array(categoryId) FROM spuCategories WHERE spuId = goods.spuId) AS categoryIds
    FROM goods WHERE id ${IN_LIST}`
  const rows = db.all<Omit<Facts, 'categoryIds'> & { categoryIds: string }>(
    sql,
    JSON.stringify(ids),
  )
  // The query promises no order, so rows are looked up by id and the caller's list sets the order.
  const byId = new Map(rows.map((row) => [row.id, row]))
  const stockOf = readStock(db, ids, storehouseId)
  const specValuesOf = readSpecValues(db, ids)
  // Call it with ids that were given to readFacts. The cast asserts that there is a row, and
  // without one, reading `categoryIds` fails.
  return (id: number): Facts => {
    const row = byId.get(id) as (typeof rows)[number]
    const specValues = specValuesOf(id)
    // `categoryIds` has to come after the spread of the row, as it replaces the JSON text from the
    // query with the parsed list.
    return {
      ...row,
      ...stockOf(id),
      categoryIds: JSON.parse(row.categoryIds),
      skuProperty: specValues.length > 0 ? JSON.stringify(specValues) : undefined,
    }
  }
}

/** A row names a batch only when all its lines are of that one. */
function batchOf(db: Database, lines: Line[], storehouseId: number): WireCountGoods['batch'] {
  const batchId = lines[0]?.batchId
  // A first line without a batch settles it. So does a mix: lines of batches 1 and 2 give no batch
  // for the row.
  if (!batchId || lines.some((line) => line.batchId !== batchId)) return undefined
  const sql = 'SELECT id AS batchId, batchSn, produceDate, expireDate FROM batches WHERE id = ?'
  const batchSnNumber = readBatchStock(db, batchId, storehouseId).number
  return { ...db.get<object>(sql, batchId), batchSnNumber }
}

function goodsRows(db: Database, ids: number[], storehouseId: number, entries: Entry[] = []) {
  const factsOf = readFacts(db, ids, storehouseId)
  const unitsOf = readUnits(db, ids)
  // Keyed by SKU, so this expects one entry per SKU; a second one would replace the first.
  const linesOf = new Map(entries.map(({ goodsId, lines }) => [goodsId, lines]))
  return ids.map((id): WireCountGoods => {
    const lines = linesOf.get(id) ?? []
    const unitList = unitsOf(id).map(({ unitId = 0, unitName, rate, main }) => {
      const own = lines.filter((line) => line.unitId === unitId)
      // Counted in main units: 2 boxes of 10 give 20. Empty text says that nothing was entered for
      // this unit, which differs from a counted 0.
      const number = own.length > 0 ? mainUnitsOf(own) : ('' as const)
      return { unitId, unit: unitName, rate, main, number }
    })
    return { ...factsOf(id), unitList, batch: batchOf(db, lines, storehouseId) }
  })
}

/** The same text comes as name, goods number and barcode, and may stand in any of them. */
function searchClause(input: Input): Clause {
  const barCodes = `SELECT goodsId FROM goodsUnits WHERE ${holds('goodsUnits.barCode')}`
  const texts = ['goodsName', 'goodsSn', 'barCode'].map((field) => input.text(field))
  // A test that is true for every row and brings no values. `searched` takes the lack of values as
  // a sign to skip the query.
  if (!texts.some(Boolean)) return ['1']
  const sql = `(${holds('goods.name')} OR ${holds('goodsSn')} OR goods.id IN (${barCodes}))`
  // The values have the same order as the three marks in the test. A field left empty goes in as
  // null, so that in the OR it cannot match by itself.
  return [sql, ...texts.map((text) => text || null)]
}

export function searched<Found extends { goodsId: number }>({ db, input }: Call, all: Found[]) {
  const [test, ...values] = searchClause(input)
  if (values.length === 0) return all
  const sql = `SELECT id FROM goods WHERE id ${IN_LIST} AND ${test}`
  const ids = JSON.stringify(all.map(({ goodsId }) => goodsId))
  const found = new Set(db.all<{ id: number }>(sql, ids, ...values).map(({ id }) => id))
  // Filters the given list instead of returning the rows found, which keeps the entries in their
  // order.
  return all.filter(({ goodsId }) => found.has(goodsId))
}

function askedEntries(call: Call, numberField: string) {
  const { db, input, user } = call
  const count = askedCount(call, input.text(numberField))
  return { count, entries: readEntries(db, count.id, user.id, input.number('affiliationId')) }
}

/** One row for each unit and batch. */
function lineRows(db: Database, entries: Entry[], storehouseId: number) {
  const ids = entries.map(({ goodsId }) => goodsId)
  const factsOf = readFacts(db, ids, storehouseId)
  const unitsOf = readUnits(db, ids)
  return entries.flatMap(({ goodsId, lines }) =>
    lines.map((line): WireCountLine => {
      const { unitId, rate, unitNumber } = line
      // A unit that the goods no longer have gives an empty name and no `main`, and the line is
      // still listed.
      const { unitName = '', main } = unitsOf(goodsId).find((unit) => unit.unitId === unitId) ?? {}
      const facts = factsOf(goodsId)
      // The facts come first because their `number` is the stock. The counted quantity takes its
      // place, and the stock is given as `beforeNumber`.
      return {
        ...facts,
        unitId,
        unit: unitName,
        unitName,
        rate,
        main,
        unitNumber,
        number: mainUnitsOf([line]),
        beforeNumber: facts.number,
        batch: batchOf(db, [line], storehouseId),
      }
    }),
  )
}

/**
 * Also true for an entry without lines, and for one whose lines all lack a batch.
 */
const isInOneBatch = ({ lines }: Entry) =>
  lines.every(({ batchId }) => batchId === lines[0]?.batchId)

export function listCountedLines(call: Call) {
  const { count, entries } = askedEntries(call, 'storeOrderNo')
  const found = searched(call, entries)
  // Counts SKUs or lines, whichever kind of row the list below consists of. A missing or negative
  // index starts at 0.
  const start = Math.max(0, call.input.number('nextRowIndex') ?? 0)
  const storehouseId = Number(count.storehouseId)
  const pageOf = <Row>(all: Row[]) => all.slice(start, start + LINES_PER_PAGE)
  // All lines found and not just those of the page, as the sums cover the whole count.
  const lines = found.flatMap((entry) => entry.lines)
  // A row of a SKU has room for one batch.
  const isBySku = found.every(isInOneBatch)
  // The kind of row is decided over everything found, not over one page. Otherwise `records` and
  // the row index could change their meaning from one page to the next. Chips in one batch and
  // milk in two make 3 rows, one per line.
  const ids = pageOf(found).map((entry) => entry.goodsId)
  return {
    rows: isBySku
      ? goodsRows(call.db, ids, storehouseId, found)
      : pageOf(lineRows(call.db, found, storehouseId)),
    records: isBySku ? found.length : lines.length,
    sumUnitNumber: enteredOf(lines),
    sumNumber: mainUnitsOf(lines),
  }
}

export function listCategoryTotals(call: Call) {
  const { entries } = askedEntries(call, 'storeOrderNo')
  // Goods without a category are gathered under 0.
  const sql = `SELECT id, coalesce(categoryId, 0) AS categoryId FROM goods WHERE id ${IN_LIST}`
  const ids = JSON.stringify(entries.map((entry) => entry.goodsId))
  const rows = call.db.all<{ id: number; categoryId: number }>(sql, ids)
  const categoryOf = new Map(rows.map((row) => [row.id, row.categoryId]))
  const groups = groupBy(entries, (entry) => categoryOf.get(entry.goodsId) ?? 0)
  const optionList = [...groups].map(([categoryId, own]): CategoryTotal => {
    const lines = own.flatMap((entry) => entry.lines)
    return { categoryId, totalNum: mainUnitsOf(lines), totalUnitNum: enteredOf(lines) }
  })
  return { optionList }
}

export function listUnitsOfGoods({ db, input }: Call) {
  const { id } = findGoodsBySn(db, input.text('goodsSn')) ?? refuse('商品不存在')
  const units = readUnits(db, [id])(id)
  return ok(units.map(({ unitId, unitName, rate, main }) => ({ unitId, unitName, rate, main })))
}

export function listPickerGoods(call: Call) {
  const { db, input, user } = call
  const { entries } = askedEntries(call, 'orderNo')
  const storehouseId = askedStorehouse(call)
  const page = paging(input.number('page'), GOODS_PER_PAGE)
  const context = { user, storehouseId }
  // The search picks the page of goods; the entries do not narrow it and merely fill in what was
  // already counted.
  const { ids, count } = findGoodsPage(db, input, { bySpu: false, context, paging: page })
  const rows = goodsRows(db, ids, storehouseId, entries)
  return { ...optionListPage(rows, count, page), currentPage: page.page }
}

/**
 * A column name cannot be bound as a value, so it goes into the SQL text from this list. Any other
 * name sorts by the SKU's id.
 */
const SORTS = new Map([
  ['goodName', 'goods.name'],
  ['goodsSn', 'goodsSn'],
  ['number', 'held.number'],
])

/** The SKUs that the warehouse holds, or has held and are on sale, and that the count lacks. */
export function findNotCounted(
  call: Call,
  count: DocumentRow,
  storehouseId: number,
  categoryIds = '',
) {
  const { db, input, user } = call
  // Each clause is a test followed by the values for its marks. Tests and values are joined in the
  // same order below, and the marks would get the wrong values if one list changed without the
  // other.
  const clauses: Clause[] = [searchClause(input), [holds('spus.specs'), input.text('specs')]]
  if (categoryIds) clauses.push(categoryClause(categoryIds))
  if (input.text('blandId')) clauses.push(['spus.blandId = ?', input.number('blandId')])
  const direction = input.text('sord') === 'desc' ? 'DESC' : 'ASC'
  // The mark in the subquery comes first, so the storehouse leads the values. A negative stock
  // counts as held too. The id at the end of the sort settles ties, so that pages do not overlap.
  const sql = `
    SELECT goods.id, goods.unitId
    FROM (SELECT goodsId, number FROM stock WHERE storehouseId = ?) AS held
    JOIN goods ON goods.id = held.goodsId JOIN spus ON spus.id = spuId
    WHERE (isOnSale OR held.number != 0) AND ${clauses.map(([test]) => test).join(' AND ')}
    ORDER BY ${SORTS.get(input.text('sidx')) ?? 'goods.id'} ${direction}, goods.id`
  const values = clauses.flatMap(([, ...marks]) => marks)
  // What is counted depends on what this user sees of the entries, so it is filtered after the
  // query. A LIMIT in the SQL would therefore give short pages.
  const counted = new Set(readEntries(db, count.id, user.id).map((entry) => entry.goodsId))
  return db
    .all<{ id: number; unitId: number }>(sql, seenStorehouse(call, storehouseId), ...values)
    .filter(({ id }) => !counted.has(id))
}

function askedNotCounted(call: Call) {
  const count = askedCount(call, call.input.text('orderNo'))
  return findNotCounted(call, count, askedStorehouse(call), call.input.text('categoryId'))
}

/**
 * The body is the bare number, without the usual wrapping of a reply.
 */
export const countNotCounted = (call: Call) => Response.json(askedNotCounted(call).length)

export function listNotCounted(call: Call) {
  const found = askedNotCounted(call)
  const page = paging(call.input.number('page'), GOODS_PER_PAGE)
  // Cut to the page before the rows are built, so facts and units are read for these SKUs alone.
  const ids = sliceOf(found, page).map(({ id }) => id)
  const rows = goodsRows(call.db, ids, askedStorehouse(call)).map(({ name, ...row }) => ({
    ...row,
    goodName: name,
  }))
  return { ...rowsPage(rows, found.length, page), records: found.length }
}

/** Every unit of every SKU. `scrollId` names the last one sent, so a page may end within a SKU. */
export function listAllUnits(call: Call) {
  const { db, input } = call
  // "12-3" continues after position 3 of SKU 12. Empty text becomes 0 and the position defaults to
  // 0, which starts from the beginning.
  const [goodsId = 0, position = 0] = input.text('scrollId').split('-').map(Number)
  // The pair compares by SKU first and then by position: after 12-3 come the later units of 12,
  // then those of the next SKU. The sort has to use the same pair, or pages would skip or repeat
  // rows. In SQLite, CROSS JOIN also keeps `goodsUnits` as the outer loop.
  const sql = `
    SELECT goodsId, own.position, own.unitId, coalesce(units.name, '') AS unitName, rate, main,
      coalesce(own.barCode, '') AS unitBarCode, goods.barCode, isOnSale, originalName AS name
    FROM goodsUnits AS own CROSS JOIN goods ON goods.id = goodsId LEFT JOIN units ON units.id = own.unitId
    WHERE (goodsId, own.position) > (?, ?) ORDER BY goodsId, own.position LIMIT ${OFFLINE_ROWS_PER_PAGE}`
  type Unit = Omit<WireOfflineRow, keyof Facts> & { goodsId: number; position: number }
  // Text that is no number becomes NaN, which is taken as 0 here.
  const units = db.all<Unit>(sql, goodsId || 0, position || 0)
  const ids = [...new Set(units.map((unit) => unit.goodsId))]
  const factsOf = readFacts(db, ids, askedStorehouse(call))
  const last = units.at(-1)
  // The unit's fields come after the facts and win, so `name` is the original name. An empty page
  // sends the given `scrollId` back, which leaves the caller at the end instead of starting over.
  return {
    total: db.value<number>('SELECT count(*) FROM goodsUnits'),
    rows: units.map(({ goodsId, position, ...unit }) => ({ ...factsOf(goodsId), ...unit })),
    scrollId: last ? `${last.goodsId}-${last.position}` : input.text('scrollId'),
  }
}
