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

/** What a warehouse holds of a SKU, and what that has cost. */
interface Holding {
  held: number
  value: number
}

const NONE: Holding = { held: 0, value: 0 }

interface Move {
  moved: number
  costPrice: number
}

function afterMove({ held, value }: Holding, { moved, costPrice }: Move): Holding {
  // What was sold before it came in left at a guess, which is not to change what is left now.
  const startsAnew = held <= 0 && moved > 0
  const left = add(held, moved)
  const worth = multiply(startsAnew ? left : moved, costPrice, 12)
  return { held: left, value: startsAnew ? worth : add(value, worth) }
}

const averageOf = ({ held, value }: Holding) =>
  held > 0 && value >= 0 ? divide(value, held) : undefined

/**
 * What one main unit in that warehouse has cost: the moving average, since every line leaves at the
 * average of its moment. With nothing in stock, the goods' purchase price stands in, and for goods
 * that are made here and have none, what they cost last.
 */
export function costPriceOf(db: Database, goodsId: number, storehouseId: number): number {
  const average = averageOf(db.all<Move>(MOVES, goodsId, storehouseId).reduce(afterMove, NONE))
  if (average !== undefined) return average
  const purchasePrice = Number(db.value(PURCHASE_PRICE, goodsId) ?? 0)
  return purchasePrice || (db.value<number>(LAST_COST, goodsId, storehouseId) ?? 0)
}

/** The line whose cost a line takes over: of a transfer what left, of a return what was sold. */
const SOURCE_LINE = `iif(direction > 0, coalesce(sourceLineId, (
  SELECT min(sold.id) FROM documentLines AS sold
  WHERE sold.documentId = documents.sourceId AND sold.goodsId = documentLines.goodsId)), NULL)`

const HISTORY = `
  SELECT documentLines.id, lineStorehouseId AS storehouseId, direction * quantity AS moved, costPrice,
    ${SOURCE_LINE} AS sourceId, ${kindIs((kind) => kind.setsCost)} AS isBought,
    direction > 0 AND costPrice > 0 AND ${kindIs((kind) => kind.bringsCost)} AS bringsCost
  ${OWNED} ORDER BY ${BOOKED}, documentLines.id`

interface BookedMove extends Move {
  id: number
  storehouseId: number
  sourceId: number | null
  isBought: 0 | 1
  bringsCost: 0 | 1
}

/**
 * Gives every line of a SKU the cost that it would have, had the documents always been as they are now.
 * So stock and profit forget a purchase that was revoked. What left before it came in costs what was
 * bought next.
 */
export function revalue(db: Database, goodsId: number): void {
  const moves = db.all<BookedMove>(HISTORY, goodsId)
  const bought = moves.filter((move) => move.isBought && move.costPrice > 0)
  const purchasePrice = db.value<number>(PURCHASE_PRICE, goodsId)
  const holdings = new Map<number, Holding>()
  const costs = new Map<number | null, number>()
  for (const move of moves) {
    if (move === bought[0]) bought.shift()
    const { id, storehouseId, moved, sourceId } = move
    const holding = holdings.get(storehouseId) ?? NONE
    const guess = () => bought[0]?.costPrice ?? (purchasePrice || move.costPrice)
    const costPrice =
      move.isBought || move.bringsCost
        ? move.costPrice
        : (costs.get(sourceId) ?? averageOf(holding) ?? guess())
    if (costPrice !== move.costPrice) db.update('documentLines', id, { costPrice })
    costs.set(id, costPrice)
    holdings.set(storehouseId, afterMove(holding, { moved, costPrice }))
  }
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
