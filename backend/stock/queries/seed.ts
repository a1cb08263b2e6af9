import { DAY, LAST_FIXED_GOODS_ID, STOREHOUSES } from '../../books/seed/fixed'
import type { Database } from '../../frame/database'

const byStock = (way: 'ASC' | 'DESC', count: number) => `
  SELECT goodsId FROM stock JOIN goods ON goods.id = goodsId
  WHERE goodsId > ${LAST_FIXED_GOODS_ID} AND NOT serialnoEnable
  GROUP BY goodsId ORDER BY sum(number) ${way}, goodsId LIMIT ${count}`

const EXPIRE = `
  UPDATE batches SET produceDate = produceDate - :shift, expireDate = expireDate - :shift
  WHERE id IN (SELECT id FROM batches WHERE goodsId > ${LAST_FIXED_GOODS_ID} ORDER BY id DESC LIMIT 2)`

/** Neighbours in the catalogue lie in one place. */
const SHELVE = `
  INSERT OR IGNORE INTO goodsStorageLocations (goodsId, locationId)
  SELECT skus.id, storageLocations.id FROM skus JOIN storageLocations
    ON storageLocations.id = 1 + (skus.id - ${LAST_FIXED_GOODS_ID} - 1) / 8
  WHERE skus.id > ${LAST_FIXED_GOODS_ID} AND storehouseId = ${STOREHOUSES.main.id}`

/** Some goods are low and some too many, two batches have expired. No stock moves. */
export function seedQueries(db: Database): void {
  db.run(`UPDATE skus SET warnNumberLow = 200 WHERE id IN (${byStock('ASC', 6)})`)
  db.run(`UPDATE skus SET warnNumberTop = 600 WHERE id IN (${byStock('DESC', 2)})`)
  db.run(EXPIRE, { shift: 70 * DAY })
  db.run(SHELVE)
}
