import type { Database } from '../frame/database'
import { add, divide, multiply } from './amounts'
import { kindIs } from './kinds'
import { OPERATION } from './operations'
import type { StockEntry } from './types'

const OWNED = `
  FROM documentLines CROSS JOIN documents ON documents.id = documentId
  WHERE goodsId = ? AND state = 2 AND ${kindIs((kind) => kind.stock === 'owned')}`

/** Sorts lines as they were booked, which no date tells. */
const BOOKED = `(SELECT min(id) FROM operationRecords
  WHERE orderSn = ordersSn AND operateId = ${OPERATION.book.operateId})`

const MOVES = `
  SELECT direction * quantity AS moved, costPrice ${OWNED} AND lineStorehouseId = ?
  ORDER BY ${BOOKED}, documentLines.id`

const PURCHASE_PRICE = 'SELECT factoryPrice FROM goodsUnits WHERE goodsId = ? AND main = 1'

/** In that warehouse, or else in another. */
const LAST_COST = `
  SELECT costPrice ${OWNED} AND costPrice > 0
  ORDER BY lineStorehouseId = ? DESC, ${BOOKED} DESC, documentLines.id DESC LIMIT 1`

/**
 * What one main unit in that warehouse has cost: the moving average, since every line leaves at the
 * average of its moment. With nothing in stock, the goods' purchase price stands in, and for goods
 * that are made here and have none, what they cost last.
 */
export function costPriceOf(db: Database, goodsId: number, storehouseId: number): number {
  let [held, value] = [0, 0]
  const moves = db.all<{ moved: number; costPrice: number }>(MOVES, goodsId, storehouseId)
  for (const { moved, costPrice } of moves) {
    // What was sold before it came in left at a guess, which is not to change what is left now.
    const startsAnew = held <= 0 && moved > 0
    held = add(held, moved)
    const worth = multiply(startsAnew ? held : moved, costPrice, 12)
    value = startsAnew ? worth : add(value, worth)
  }
  if (held > 0 && value >= 0) return divide(value, held)
  const purchasePrice = Number(db.value(PURCHASE_PRICE, goodsId) ?? 0)
  return purchasePrice || (db.value<number>(LAST_COST, goodsId, storehouseId) ?? 0)
}

/** What stock is worth, each warehouse's at its own average. */
export const stockCostOf = (db: Database, held: readonly StockEntry[]) =>
  held.reduce((sum, { goodsId, storehouseId, number }) => {
    return add(sum, multiply(number, costPriceOf(db, goodsId, storehouseId), 2))
  }, 0)

/** For one main unit. */
export function lastPurchasePrice(db: Database, goodsId: number): number | undefined {
  const sql = `
    SELECT round(truePrice / rate, 6) FROM documentLines CROSS JOIN documents ON documents.id = documentId
    WHERE goodsId = ? AND +kind = 'purchase' AND state = 2
    ORDER BY businessTime DESC, documentLines.id DESC LIMIT 1`
  return db.value<number>(sql, goodsId)
}
