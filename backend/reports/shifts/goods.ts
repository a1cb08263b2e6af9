/*
 * Lists and sums the goods of a shift, either from the present stock or from the count that was
 * kept at the time. goodsOf builds one statement for both cases; shiftGoodsPage reads a page of
 * it, shiftTotals adds it up, and recordGoods stores its result in shiftGoods. Asking with
 * isRecord reads those stored rows, so recordGoods must have run for that shift and side before.
 */
import type { ExceptionReport, ShiftGoods } from '@/features/reports/shifts/types'
import { askedOrder, groupLines } from '../../books/lineReport'
import { BOOKED_AT } from '../../books/operations'
import { seenStorehouse } from '../../books/scope'
import type { Call } from '../../frame/area'
import type { SqlValue } from '../../frame/database'
import { paging } from '../../frame/replies'
import type { Shift } from './shifts'

/** What a list or a sum of a shift's goods is about. */
export interface ShownGoods {
  storehouseId: number
  /** None while a new shift is being taken over. */
  shift?: Shift
  /**
   * Tells the two counts of a shift apart, in shiftGoods as well as in shiftExceptions.
   */
  isHandOver: boolean
  /** As it was counted then, and not as it is now. */
  isRecord: boolean
}

/**
 * Has the columns of the sales but no rows, so the statement below keeps one shape and the sales
 * come out as 0.
 */
const NOTHING = 'SELECT NULL AS goodsId, 0 AS quantity, 0 AS trueAmount WHERE 0'

/** The warehouse's goods. A hand-over also lists what is sold out, with what the shift has sold. */
function goodsOf(call: Call, { storehouseId, shift, isHandOver, isRecord }: ShownGoods) {
  // BETWEEN includes both ends, hence the - 1: a shift from 1000 to 2000 covers 1000 to 1999, and
  // a sale at 2000 falls outside it. A live count ignores handedAt and has no upper end, so
  // correcting a hand-over takes in the sales made since.
  const sold =
    isHandOver && shift
      ? groupLines(
          {
            kinds: ['sale', 'saleReturn'],
            counts: 'out',
            user: call.user,
            filters: { storehouseId },
            where: `${BOOKED_AT} BETWEEN :takenAt AND :handedAt - 1`,
            values: {
              takenAt: shift.takenAt,
              handedAt: (isRecord && shift.handedAt) || Number.MAX_SAFE_INTEGER,
            },
          },
          'goods',
          ['quantity', 'trueAmount'],
        )
      : { sql: NOTHING, values: {} }
  const counted = isRecord
    ? 'SELECT goodsId, number FROM shiftGoods WHERE shiftId = :shiftId AND isHandOver = :isHandOver'
    : 'SELECT goodsId, number FROM stock WHERE storehouseId = :storehouseId AND number != 0'
  // Each goods item sold is added to the count with 0, which brings back what is sold out: 5 sold
  // and none left gives currentNumber 0 and saleNumber 5, while a stock of 3 stays 3. The variant
  // is what follows originalName and one separator in the name; with an originalName of 5
  // characters it starts at the 7th.
  const sql = `
    WITH sold AS (SELECT goodsId, quantity, trueAmount FROM (${sold.sql})), counted AS (${counted}),
    held AS (
      SELECT goodsId, round(total(number), 6) AS currentNumber
      FROM (SELECT * FROM counted UNION ALL SELECT goodsId, 0 FROM sold) GROUP BY goodsId)
    SELECT held.goodsId, goodsSn, originalName AS goodsName, imgUrl, currentNumber,
      coalesce(substr(name, length(originalName) + 2), '') AS skuProperty,
      coalesce(quantity, 0) AS saleNumber, coalesce(trueAmount, 0) AS saleAmount
    FROM held JOIN goods ON goods.id = held.goodsId LEFT JOIN sold ON sold.goodsId = held.goodsId`
  // The stock query itself needs no shiftId or isHandOver, but recordGoods uses both in the INSERT
  // that it wraps around this statement.
  const values: Record<string, SqlValue> = {
    ...sold.values,
    storehouseId,
    shiftId: shift?.id,
    isHandOver,
  }
  return { sql, values }
}

/**
 * A column's name is put into the SQL as text, so only these are let through.
 */
const SORTED = ['currentNumber', 'saleNumber', 'goodsSn', 'goodsName']

/**
 * Before a shift exists, a report belongs to the user who made it. Afterwards it is found by its
 * shift, whoever reported it.
 */
function exceptionsOf({ db, user }: Call, { storehouseId, shift, isHandOver }: ShownGoods) {
  const sql = `
    SELECT goodsSn, id, type, handleStatus, optimisticLockVersion, actualGoodsSn, actualGoodsName,
      actualSkuProperty, actualNumber
    FROM shiftExceptions WHERE storehouseId = :storehouseId AND isHandOver = :isHandOver
      AND iif(:shiftId IS NULL, shiftId IS NULL AND userId = :userId, shiftId = :shiftId)`
  const values = { storehouseId, isHandOver, shiftId: shift?.id, userId: user.id }
  return new Map(
    db
      .all<ExceptionReport & { goodsSn: string }>(sql, values)
      .map(({ goodsSn, ...report }) => [goodsSn, report]),
  )
}

export function shiftGoodsPage(call: Call, shown: ShownGoods) {
  const { db, input } = call
  const { sql, values } = goodsOf(call, shown)
  const { page, size, offset } = paging(input.number('pageNo'), input.number('pageSize'))
  // Only the first known column counts. The goodsId after it settles ties, without which goods of
  // equal number could appear on two pages or on none.
  const [order] = askedOrder(input).filter(({ column }) => SORTED.includes(column))
  const { column, descending } = order ?? { column: 'currentNumber', descending: true }
  const rows = db.all<ShiftGoods>(
    `SELECT goodsSn, goodsName, skuProperty, imgUrl, currentNumber, saleNumber FROM (${sql})
     ORDER BY ${column} ${descending ? 'DESC' : 'ASC'}, goodsId LIMIT :size OFFSET :offset`,
    { ...values, size, offset },
  )
  const count = db.value<number>(`SELECT count(*) FROM (${sql})`, values) ?? 0
  const exceptions = exceptionsOf(call, shown)
  const records = rows.map((row) => ({
    ...row,
    rotaRecordId: shown.isRecord ? shown.shift?.id : undefined,
    exceptionReport: exceptions.get(row.goodsSn ?? ''),
  }))
  // 41 goods at 20 to a page make 3 pages, and no goods make 0.
  return { records, current: page, pages: Math.ceil(count / size) }
}

/**
 * Adds up all the goods and not just one page. total() gives 0 where there are none.
 */
export function shiftTotals(call: Call, shown: ShownGoods) {
  const { sql, values } = goodsOf(call, shown)
  return call.db.get<Record<string, number>>(
    `SELECT round(total(currentNumber), 6) AS currentNumberTotal,
      round(total(saleNumber), 6) AS saleNumberTotal,
      round(total(saleAmount), 6) AS saleAmountTotal FROM (${sql})`,
    values,
  )
}

/** Keeps what the user has just counted. */
export function recordGoods(call: Call, shift: Shift, isHandOver: boolean): void {
  const { db } = call
  const { storehouseId } = shift
  // A second count replaces the first, but the shift's other side stays as it is.
  db.run('DELETE FROM shiftGoods WHERE shiftId = ? AND isHandOver = ?', shift.id, isHandOver)
  // Must be the live stock: the recorded rows have just been deleted.
  const shown = { storehouseId, shift, isHandOver, isRecord: false }
  const { sql, values } = goodsOf(call, shown)
  db.run(
    `INSERT INTO shiftGoods SELECT :shiftId, :isHandOver, goodsId, currentNumber FROM (${sql})`,
    values,
  )
}

export const askedStorehouseId = (call: Call) =>
  seenStorehouse(call, call.input.requiredNumber('storehouseId'))
