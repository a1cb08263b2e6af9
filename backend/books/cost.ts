import { groupBy } from '@/foundation/core/collections/collections'
import { HOUR } from '@/foundation/core/time/clock'
import type { Database } from '../frame/database'
import { add, divide, multiply } from './amounts'
import { kindIs } from './kinds'
import { BOOKED_AT, OPERATION } from './operations'
import type { StockEntry } from './types'

const OWNED = `
  FROM documentLines CROSS JOIN documents ON documents.id = documentId
  WHERE goodsId = ? AND state = 2 AND ${kindIs((kind) => kind.stock === 'owned')}`

/** Sorts lines as they were booked, which no date tells. One that corrects another has its place. */
const BOOKED = `coalesce(
  (SELECT place FROM takenPlaces WHERE lineId = documentLines.id),
  (SELECT min(id) FROM operationRecords
    WHERE orderSn = ordersSn AND operateId = ${OPERATION.book.operateId}))`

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
 * With nothing in stock, the goods' purchase price stands in, and for goods that are made here and have
 * none, what they cost last.
 */
function costOfNone(db: Database, goodsId: number, storehouseId: number): number {
  const purchasePrice = Number(db.value(PURCHASE_PRICE, goodsId) ?? 0)
  return purchasePrice || (db.value<number>(LAST_COST, goodsId, storehouseId) ?? 0)
}

/**
 * What one main unit that leaves that warehouse has cost: the moving average, since every line leaves at
 * the average of its moment. What is ordered counts already, as it may be sold before it comes.
 */
export function costPriceOf(db: Database, goodsId: number, storehouseId: number): number {
  const moves = db.all<Move>(MOVES, goodsId, storehouseId)
  return averageOf(moves.reduce(afterMove, NONE)) ?? costOfNone(db, goodsId, storehouseId)
}

/** The line whose cost a line takes over: of a transfer what left, of a return what was sold. */
const SOURCE_LINE = `iif(direction > 0, coalesce(sourceLineId, (
  SELECT min(sold.id) FROM documentLines AS sold
  WHERE sold.documentId = documents.sourceId AND sold.goodsId = documentLines.goodsId)), NULL)`

/** Every move of a SKU, with what has passed the door so far. */
const PASSED = `
  SELECT documentLines.id, lineStorehouseId AS storehouseId, direction * quantity AS ordered, costPrice,
    ${SOURCE_LINE} AS sourceId, direction * iif(isDeferred, (
      SELECT outNumber + inNumber FROM orderLines WHERE id = documentLines.id), quantity) AS moved
  ${OWNED} ORDER BY ${BOOKED}, documentLines.id`

interface PassedMove extends Move {
  id: number
  storehouseId: number
  sourceId: number | null
  ordered: number
}

/**
 * Tells what one main unit on hand in a warehouse has cost: goods count from when they come until they
 * have left. What was sold or moved may have taken its cost from goods that are still to come. So while any
 * wait, what leaves does so at the average on hand, and brings that cost along where it comes in or back.
 */
function costsOnHand(db: Database, goodsId: number): (storehouseId: number) => number {
  const moves = db.all<PassedMove>(PASSED, goodsId)
  const isSettled = moves.every(({ moved, ordered }) => moved === ordered)
  const holdings = new Map<number, Holding>()
  const costs = new Map<number | null, number>()
  for (const { id, storehouseId, sourceId, ordered, moved, costPrice } of moves) {
    const holding = holdings.get(storehouseId) ?? NONE
    const onHand = ordered < 0 ? averageOf(holding) : costs.get(sourceId)
    const cost = (isSettled ? undefined : onHand) ?? costPrice
    costs.set(id, cost)
    holdings.set(storehouseId, afterMove(holding, { moved, costPrice: cost }))
  }
  return (storehouseId) =>
    averageOf(holdings.get(storehouseId) ?? NONE) ?? costOfNone(db, goodsId, storehouseId)
}

const SETS_COST = kindIs((kind) => kind.setsCost)

const HISTORY = `
  SELECT documentLines.id, lineStorehouseId AS storehouseId, direction * quantity AS moved, costPrice,
    ${SOURCE_LINE} AS sourceId,
    ${SETS_COST}
      OR direction > 0 AND costPrice > 0 AND ${kindIs((kind) => kind.bringsCost)} AS hasOwnCost,
    costPrice = 0 OR documentLines.id IN (SELECT lineId FROM standInCosts) AS isOpen
  ${OWNED} ORDER BY ${BOOKED}, documentLines.id`

interface BookedMove extends Move {
  id: number
  storehouseId: number
  sourceId: number | null
  /** Its cost is no average: it was paid, or worked out from its components. */
  hasOwnCost: 0 | 1
  /** Its cost is unknown, or stands in for that of the next purchase. */
  isOpen: 0 | 1
}

/** The average that each line of a SKU found in its warehouse, by the line's id. */
type Averages = ReadonlyMap<number, number | undefined>

export function averagesFound(db: Database, goodsId: number): Averages {
  const holdings = new Map<number, Holding>()
  const found = new Map<number, number | undefined>()
  for (const move of db.all<BookedMove>(HISTORY, goodsId)) {
    const holding = holdings.get(move.storehouseId) ?? NONE
    found.set(move.id, averageOf(holding))
    holdings.set(move.storehouseId, afterMove(holding, move))
  }
  return found
}

interface Revoked {
  storehouseId: number
  /** It was in the books from here on. */
  place: number
  end: number
  endTime: number
}

const REVOKED = `
  SELECT DISTINCT lineStorehouseId AS storehouseId, ${BOOKED} AS place, revoked.id AS end,
    operateTime AS endTime
  FROM documentLines CROSS JOIN documents ON documents.id = documentId
  CROSS JOIN operationRecords AS revoked ON orderSn = ordersSn
  WHERE goodsId = ? AND state = 9 AND ${SETS_COST} AND operateId = ${OPERATION.revoke.operateId}
  ORDER BY revoked.id DESC`

const TAKE_PLACE = `
  WITH moves AS (
    SELECT documentLines.id, documentId, direction, ${SETS_COST} AS setsCost, ${BOOKED} AS place,
      ${BOOKED_AT} AS time,
      round(sum(direction * quantity) OVER (ORDER BY ${BOOKED}, documentLines.id), 6) AS held
    ${OWNED} AND lineStorehouseId = ?2)
  INSERT INTO takenPlaces SELECT id, ?3 FROM moves WHERE documentId = (
    SELECT documentId FROM moves
    WHERE setsCost AND abs(time - ?5) < ${24 * HOUR} AND id NOT IN (SELECT lineId FROM takenPlaces)
      AND place > (SELECT min(place) FROM moves
        WHERE direction < 0 AND held < 0 AND place BETWEEN ?3 AND ?4)
    ORDER BY abs(time - ?5), time < ?5 LIMIT 1)`

/**
 * A purchase is corrected by revoking it and entering it anew, in either order and on one day. Where goods
 * had been sold of it, the new one takes its place, or they would cost what the next purchase did.
 */
function takePlaces(db: Database, goodsId: number): void {
  const sql = `DELETE FROM takenPlaces WHERE lineId IN (SELECT documentLines.id ${OWNED})`
  db.run(sql, goodsId)
  for (const { storehouseId, place, end, endTime } of db.all<Revoked>(REVOKED, goodsId)) {
    db.run(TAKE_PLACE, goodsId, storehouseId, place, end, endTime)
  }
}

/**
 * Comes after a purchase of a SKU was booked, corrected or revoked. A known cost stays, unless its line
 * finds another average than `before`. Lines that know none take that of the next purchase.
 */
export function revalue(
  db: Database,
  goodsId: number,
  before: Averages = averagesFound(db, goodsId),
): void {
  takePlaces(db, goodsId)
  const moves = db.all<BookedMove>(HISTORY, goodsId)
  const priced = moves.filter((move) => move.hasOwnCost && move.costPrice > 0)
  const purchasePrice = db.value<number>(PURCHASE_PRICE, goodsId) ?? 0
  const holdings = new Map<number, Holding>()
  const changed = new Map<number, number>()

  function costOf(move: BookedMove, average: number | undefined): number {
    const { id, sourceId, costPrice, hasOwnCost, isOpen } = move
    if (hasOwnCost) return costPrice
    if (sourceId) return changed.get(sourceId) ?? costPrice
    if (!isOpen && average === before.get(id)) return costPrice
    if (average !== undefined) return average
    db.run('INSERT OR IGNORE INTO standInCosts VALUES (?)', id)
    return priced[0]?.costPrice ?? purchasePrice
  }

  for (const move of moves) {
    if (move === priced[0]) priced.shift()
    const { id, storehouseId, moved } = move
    const holding = holdings.get(storehouseId) ?? NONE
    const costPrice = costOf(move, averageOf(holding))
    holdings.set(storehouseId, afterMove(holding, { moved, costPrice }))
    if (costPrice === move.costPrice) continue
    db.update('documentLines', id, { costPrice })
    changed.set(id, costPrice)
  }
}

/** What the stock on hand is worth, each warehouse's at its own average. */
export function stockCostOf(db: Database, held: readonly StockEntry[]): number {
  const worths = [...groupBy(held, ({ goodsId }) => goodsId)].flatMap(([goodsId, entries]) => {
    const costIn = costsOnHand(db, goodsId)
    return entries.map(({ storehouseId, number }) => multiply(number, costIn(storehouseId), 2))
  })
  return add(...worths)
}

/** For one main unit. */
export function lastPurchasePrice(db: Database, goodsId: number): number | undefined {
  const sql = `
    SELECT round(truePrice / rate, 6) FROM documentLines CROSS JOIN documents ON documents.id = documentId
    WHERE goodsId = ? AND +kind = 'purchase' AND state = 2
    ORDER BY businessTime DESC, documentLines.id DESC LIMIT 1`
  return db.value<number>(sql, goodsId)
}
