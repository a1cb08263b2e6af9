import { stockWithin } from '../books/scope'
import type { Database } from '../frame/database'
import type { OrderContext } from './offers'

interface UnitMatch {
  goodsId: number
  unitId: number
}

const UNITS_ON_SALE = `
  SELECT goodsId, unitId FROM goodsUnits
  JOIN skus ON skus.id = goodsId JOIN spus ON spus.id = spuId WHERE isOnSale = 1`

/** In their rank: a goods number that happens to be another's barcode must not hide that one. */
const CODE_KINDS = ['barCode = ?', 'main = 1 AND spuBarCode = ?', 'main = 1 AND goodsSn = ?']

/** The units on sale that a code stands for. */
export function unitsOfCode(db: Database, code: string): UnitMatch[] {
  for (const test of code ? CODE_KINDS : []) {
    const order = 'ORDER BY spuId, skus.position, goodsUnits.position'
    const units = db.all<UnitMatch>(`${UNITS_ON_SALE} AND ${test} ${order}`, code)
    if (units.length > 0) return units
  }
  return []
}

/** Where a serial number is in stock, the given warehouse first. */
export function holdersOfSerialNo(
  db: Database,
  serialNo: string,
  { storehouseId, user }: OrderContext,
) {
  const sql = `
    SELECT goodsId, storehouseId FROM serialNoStock JOIN skus ON skus.id = goodsId
    WHERE serialNo = ? AND isOnSale = 1 AND ${stockWithin(user.scope.stock)}
    ORDER BY storehouseId IS NOT ?, goodsId`
  return db.all<{ goodsId: number; storehouseId: number }>(sql, serialNo, storehouseId)
}
