import { groupBy } from '@/foundation/core/collections/collections'
import { DAY } from '@/foundation/core/time/clock'
import type { Database } from '../frame/database'
import { add, divide, multiply } from './amounts'
import { kindIs } from './kinds'
import { STATE, type StockEntry } from './types'

/** What a warehouse holds of a SKU, and what that has cost. */
interface Holding {
  held: number
  value: number
}

const NONE: Holding = { held: 0, value: 0 }

function afterMove({ held, value }: Holding, moved: number, cost: number): Holding {
  // What was sold before it came in left at a guess, which is not to change what is left now.
  const startsAnew = held <= 0 && moved > 0
  const left = add(held, moved)
  const worth = multiply(startsAnew ? left : moved, cost, 12)
  return { held: left, value: startsAnew ? worth : add(value, worth) }
}

const averageOf = ({ held, value }: Holding) =>
  held > 0 && value >= 0 ? divide(value, held) : undefined

const linesBy = (quantity: string) => `
  SELECT documentLines.id, lineStorehouseId AS storehouseId, costPrice, guessedCost,
    direction * ${quantity} AS moved,
    CASE WHEN direction > 0 AND ${kindIs((kind) => kind.setsCost)}
      THEN round(trueAmount / quantity, 6) END AS paidCost,
    CASE WHEN direction > 0 THEN (
      SELECT min(id) FROM documentLines AS gone
      WHERE documentId = coalesce(sourceId, documents.id) AND goodsId = documentLines.goodsId
        AND direction < 0) END AS departureId
  FROM documentLines CROSS JOIN documents ON documents.id = documentId
  WHERE goodsId = ? AND state = 2 AND ${kindIs((kind) => kind.stock === 'owned')}
  ORDER BY place, documentLines.id`

const BOOKED = linesBy('quantity')

/** With what has passed the warehouse's door alone: the rest is still there, or has yet to come. */
const ON_HAND = linesBy(`iif(isDeferred,
  (SELECT outNumber + inNumber FROM orderLines WHERE id = documentLines.id), quantity)`)

interface Line {
  id: number
  storehouseId: number
  moved: number
  costPrice: number
  guessedCost: number
  paidCost: number | null
  /** The line with which the same goods had left: of the sale that they come back from, or of a transfer. */
  departureId: number | null
}

/**
 * Goes through a SKU's lines in the order of booking. Each costs what was paid for it; or what it cost when
 * it left; or the average in its warehouse; or, with nothing there, what was guessed when it was entered; or
 * what the goods cost last; or what is paid for them first.
 */
function replay(db: Database, goodsId: number, sql = BOOKED) {
  const lines = db.all<Line>(sql, goodsId)
  const holdings = new Map<number, Holding>()
  const costs = new Map<number | null, number>()
  let lastCost = lines.find(({ paidCost }) => paidCost)?.paidCost ?? 0
  // What is yet to be booked has no guess of its own: the goods' purchase price is it.
  const costIn = (storehouseId: number, guess?: number) =>
    averageOf(holdings.get(storehouseId) ?? NONE) ??
    ((guess ?? purchasePriceOf(db, goodsId)) || lastCost)

  for (const { id, storehouseId, moved, guessedCost, paidCost, departureId } of lines) {
    const cost = paidCost ?? costs.get(departureId) ?? costIn(storehouseId, guessedCost)
    costs.set(id, cost)
    holdings.set(storehouseId, afterMove(holdings.get(storehouseId) ?? NONE, moved, cost))
    lastCost = cost || lastCost
  }
  return { lines, costs, costIn }
}

/** For one main unit, as the goods' record has it. */
export const purchasePriceOf = (db: Database, goodsId: number): number =>
  db.value('SELECT factoryPrice FROM goodsUnits WHERE goodsId = ? AND main = 1', goodsId) ?? 0

/** What one main unit that leaves that warehouse costs. What is ordered counts already, as it may be sold. */
export const costPriceOf = (db: Database, goodsId: number, storehouseId: number): number =>
  replay(db, goodsId).costIn(storehouseId)

const goodsOf = (document: string) => `(
  SELECT group_concat(goodsId || ' ' || quantity, ',' ORDER BY goodsId, quantity)
  FROM documentLines WHERE documentId = ${document}.id)`

/** The places that purchases of one day with the same goods as this one have left by being revoked. */
const LEFT_PLACE = `
  SELECT gone.place FROM documents AS own CROSS JOIN documents AS gone
  WHERE own.id = ? AND own.kind = 'purchase' AND own.state = ${STATE.booked}
    AND gone.kind = own.kind AND gone.state = ${STATE.revoked} AND gone.place < own.place
    AND abs(gone.updateTime - own.updateTime) < ${DAY} AND ${goodsOf('gone')} = ${goodsOf('own')}
    AND gone.place NOT IN (SELECT place FROM documents WHERE state = ${STATE.booked} AND place)
  ORDER BY gone.place`

/** A purchase that is entered again, on the day on which it was revoked, takes its place. No other ever moves. */
function keepPlace(db: Database, documentId: number): void {
  const place = db.value<number>(LEFT_PLACE, documentId)
  if (place) db.update('documents', documentId, { place })
}

export function goodsIn(db: Database, documentId: number): number[] {
  const sql = 'SELECT DISTINCT goodsId FROM documentLines WHERE documentId = ?'
  return db.all<{ goodsId: number }>(sql, documentId).map(({ goodsId }) => goodsId)
}

/** Comes after a document was booked, changed or revoked, with the goods that it held `before`. */
export function updateCosts(db: Database, documentId: number, before: number[] = []): void {
  keepPlace(db, documentId)
  for (const goodsId of new Set([...before, ...goodsIn(db, documentId)])) {
    const { lines, costs } = replay(db, goodsId)
    for (const { id, costPrice } of lines) {
      if (costs.get(id) !== costPrice) db.update('documentLines', id, { costPrice: costs.get(id) })
    }
  }
}

/** What the stock on hand is worth, each warehouse's at its own average. */
export function stockCostOf(db: Database, held: readonly StockEntry[]): number {
  const worths = [...groupBy(held, ({ goodsId }) => goodsId)].flatMap(([goodsId, entries]) => {
    const { costIn } = replay(db, goodsId, ON_HAND)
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
