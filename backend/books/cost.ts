import type { Database } from '../frame/database'
import { add, multiply } from './amounts'
import { kindIs } from './kinds'
import type { StockEntry } from './types'

const AVERAGE = `
  SELECT round(total(direction * quantity * costPrice) / total(direction * quantity), 6) AS average
  FROM documentLines CROSS JOIN documents ON documents.id = documentId
  WHERE goodsId = ? AND lineStorehouseId = ? AND state = 2 AND ${kindIs((kind) => kind.stock === 'owned')}
  HAVING round(total(direction * quantity), 6) > 0 AND average >= 0`

const PURCHASE_PRICE = 'SELECT factoryPrice FROM goodsUnits WHERE goodsId = ? AND main = 1'

/**
 * What one main unit in that warehouse has cost: the moving average, since every line leaves at the
 * average of its moment. With nothing in stock, the goods' purchase price stands in.
 */
export function costPriceOf(db: Database, goodsId: number, storehouseId: number): number {
  return (
    db.value<number>(AVERAGE, goodsId, storehouseId) ??
    Number(db.value(PURCHASE_PRICE, goodsId) ?? 0)
  )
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
