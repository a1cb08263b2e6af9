/*
 * Answers the requests that read counts: the list, a single count with its sub-orders, the last
 * committed one, and the detail rows with gain and loss. What was counted comes from the entries
 * of the sub-orders, while the quantity in the books is worked back from the document's own lines;
 * listDetailRows joins the two by SKU. As long as the document has no such lines, the book side
 * reads as 0.
 */
import type { DetailRow } from '@/features/stock/counts/types'
import { groupBy } from '@/foundation/core/collections/collections'
import { add, multiply, pricePrecisionOf } from '../../books/amounts'
import { findGoods, maySeePurchasePrices } from '../../books/catalogue/read'
import { findDocument } from '../../books/documents'
import { within } from '../../books/scope'
import type { DocumentRow } from '../../books/types'
import type { Call } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, paging, refuse, rowsPage, sliceOf } from '../../frame/replies'
import { searched } from './goodsRows'
import {
  askedCount,
  type Entry,
  headerOf,
  type Line,
  mainUnitsOf,
  readEntries,
  readSubOrders,
} from './records'

/** Bookings of serial numbers are of the same kind, but count nothing. */
const IS_LISTED = `kind = 'count' AND documents.id NOT IN unsavedCounts AND (state = 1 OR EXISTS (
  SELECT 1 FROM documentLines WHERE documentId = documents.id AND countedNumber IS NOT NULL))`

export function listCounts({ db, input, user }: Call) {
  // The text is read as time in UTC+8, so 08:00 means 00:00 UTC. Text that does not parse gives
  // NaN, which becomes null and leaves that end of the period open.
  const time = (field: string) => Date.parse(`${input.text(field).replace(' ', 'T')}+08:00`) || null
  // Each coalesce falls back to a condition that holds for the row itself, such as createTime <
  // createTime + 1. The begin of the period is included, its end is not.
  const sql = `
    SELECT id FROM documents
    WHERE ${IS_LISTED} AND ${within(user.scope.view)} AND instr(ordersSn, upper(?))
      AND storehouseId = coalesce(?, storehouseId) AND handlerId = coalesce(?, handlerId)
      AND createTime >= coalesce(?, 0) AND createTime < coalesce(?, createTime + 1)
    ORDER BY createTime DESC, id DESC`
  const found = db.all<{ id: number }>(
    sql,
    input.text('orderNo'),
    input.number('storehouseId'),
    input.number('submitUser'),
    time('createTimeBegin'),
    time('createTimeEnd'),
  )
  const page = paging(input.number('page'))
  // The ids of all matches are needed for the total, but headers are read only for the page shown.
  const rows = sliceOf(found, page).map(({ id }) => headerOf(db, id))
  return rowsPage(rows, found.length, page)
}

/**
 * Goes by updateTime, so a count begun earlier can still be the last; at equal times the higher id
 * wins. Without any it returns nothing, which getLastCount turns into a refusal.
 */
export function lastCommitted({ db, user }: Call) {
  return db.get<{ orderNo: string; updateTime: number }>(`
    SELECT ordersSn AS orderNo, updateTime FROM documents
    WHERE ${IS_LISTED} AND state = 2 AND ${within(user.scope.view)}
    ORDER BY updateTime DESC, id DESC LIMIT 1`)
}

export const getLastCount = (call: Call) => ok(lastCommitted(call) ?? refuse('没有可撤销的盘点单'))

/**
 * A number that is not a count gets a reply with statusCode 0, so it is tested before askedCount,
 * which would refuse. A count outside the user's scope is still refused there.
 */
export function getCount(call: Call) {
  const { db, input, user } = call
  const orderNo = input.text('orderNo')
  if (findDocument(db, orderNo)?.kind !== 'count') {
    return { statusCode: 0, content: '此单据不存在', order: null }
  }
  const { id } = askedCount(call, orderNo)
  return { statusCode: 1, order: headerOf(db, id), extraData: readSubOrders(db, id, user.id) }
}

interface Outcome {
  goodsId: number
  unitId: number
  countedNumber: number
  difference: number
  costPrice: number
}

/**
 * Adds up an SKU's lines with their sign: quantities 5 and 2 with directions 1 and -1 give a
 * difference of 3. Rounding to 6 places removes the noise of floating-point sums.
 */
function readOutcomes(db: Database, countId: number) {
  const sql = `
    SELECT goodsId, unitId, countedNumber, costPrice, round(total(direction * quantity), 6) AS difference
    FROM documentLines WHERE documentId = ? AND countedNumber IS NOT NULL
    GROUP BY goodsId ORDER BY min(showOrder)`
  return db.all<Outcome>(sql, countId)
}

/** Each SKU with one line for each unit and batch. A count from the goods' page has no sub-orders. */
export function countedEntries(
  db: Database,
  count: DocumentRow,
  userId: number,
  subOrderId?: number,
): Entry[] {
  // Lines of 3 and 2 in unit 7 without a batch share the key "7 null" and become one line of 5. A
  // group has at least one line, so reduce needs no start value.
  const merged = (lines: Line[]) =>
    [...groupBy(lines, (line) => `${line.unitId} ${line.batchId}`).values()].map((same) =>
      same.reduce((a, b) => ({ ...a, unitNumber: add(a.unitNumber, b.unitNumber) })),
    )
  // Asks for sub-orders, not entries, so a count in which nothing was entered yet gives an empty
  // list and does not fall through to the document's lines.
  if (db.value('SELECT 1 FROM countSubOrders WHERE documentId = ?', count.id)) {
    const entries = readEntries(db, count.id, userId, subOrderId)
    return entries.map((entry) => ({ ...entry, lines: merged(entry.lines) }))
  }
  return readOutcomes(db, count.id).map(({ goodsId, unitId, countedNumber }) => ({
    goodsId,
    lines: [{ unitId, rate: 1, unitNumber: countedNumber, batchId: null }],
    serialNos: [],
  }))
}

export function listDetailRows(call: Call) {
  const { db, input, user } = call
  const count = askedCount(call, input.text('storeOrderNo'))
  // The search comes before the sums, so the totals cover the matches on all pages, not just the
  // page shown.
  const entries = searched(call, countedEntries(db, count, user.id, input.number('affiliationId')))
  const outcomes = new Map(readOutcomes(db, count.id).map((outcome) => [outcome.goodsId, outcome]))
  const results = entries.map((entry) => {
    const { countedNumber = 0, difference = 0, costPrice = 0 } = outcomes.get(entry.goodsId) ?? {}
    // With 48 counted and a difference of -2, the books held 48 + 2 = 50, and the gain is 48 - 50
    // = -2.
    const before = add(countedNumber, -difference)
    return { ...entry, before, costPrice, gain: add(mainUnitsOf(entry.lines), -before) }
  })
  const seesCost = maySeePurchasePrices(user)
  // An SKU counted in two units takes two rows, and each shows the SKU's whole quantity in the
  // books.
  const all = results.flatMap((result) => result.lines.map((line) => ({ ...result, line })))
  const page = paging(input.number('page'), 50)
  const rows = sliceOf(all, page).map(({ goodsId, before, costPrice, line }): DetailRow => {
    const goods = findGoods(db, goodsId) ?? refuse('商品不存在')
    return {
      goodsSn: goods.goodsSn,
      goodsName: goods.name,
      specs: goods.specs,
      mainUnitName: goods.unit,
      unit: db.value<string>('SELECT name FROM units WHERE id = ?', line.unitId) ?? '',
      unitNumber: line.unitNumber,
      batchSn: db.value<string>('SELECT batchSn FROM batches WHERE id = ?', line.batchId) ?? '',
      quantity: mainUnitsOf([line]),
      number: before,
      factoryPrice: seesCost ? costPrice : undefined,
    }
  })
  const places = pricePrecisionOf(db)
  // Runs over results, not over rows, or the gain of an SKU with two lines would be added twice.
  const sumOf = (figure: (result: (typeof results)[number]) => number) =>
    results.reduce((total, result) => add(total, figure(result)), 0)
  return {
    ...rowsPage(rows, all.length, page),
    sumNumber: sumOf(({ lines }) => mainUnitsOf(lines)),
    sumProfitNumber: sumOf(({ gain }) => gain),
    sumProfitAmount: seesCost
      ? sumOf(({ gain, costPrice }) => multiply(gain, costPrice, places))
      : undefined,
  }
}
