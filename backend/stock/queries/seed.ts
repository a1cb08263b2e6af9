/*
 * Gives the seeded goods the stock situations that the stock lists can filter on. Warning limits
 * go to the goods with the least and the most stock, two foods get batches if the setting for
 * batches is on, and goods are laid into storage locations. The limits come first because they
 * rank goods by the stock of that moment: the foods' batches, booked afterwards, have no part in
 * the ranking.
 */
import { BOOKS_AGE_IN_DAYS, DAY, LAST_FIXED_GOODS_ID, STOREHOUSES } from '../../books/seed/fixed'
import { bookOpeningStock } from '../../books/stock'
import type { Database } from '../../frame/database'
import { momentOf, wallClock } from '../../frame/days'
import { readSetting } from '../../frame/settings'
import { ACCOUNTS } from '../../session/accounts'

/**
 * Starts from stock, so goods without a stock row are never ranked. The goodsId after the sum
 * settles ties, which keeps the choice the same on each run.
 */
const byStock = (way: 'ASC' | 'DESC', count: number) => `
  SELECT goodsId FROM stock JOIN goods ON goods.id = goodsId
  WHERE goodsId > ${LAST_FIXED_GOODS_ID} AND NOT serialnoEnable
  GROUP BY goodsId ORDER BY sum(number) ${way}, goodsId LIMIT ${count}`

/**
 * The names are matched against the parent category, so goods qualify through a direct child of
 * one of the three.
 */
const FOOD_WITHOUT_STOCK = `
  SELECT goods.id, spuId FROM goods JOIN categories ON categories.id = categoryId
  WHERE goods.id > ${LAST_FIXED_GOODS_ID} AND goods.id NOT IN (SELECT goodsId FROM documentLines)
    AND pid IN (SELECT id FROM categories WHERE name IN ('酒水饮料', '休闲食品', '粮油调味'))
  ORDER BY goods.id LIMIT 2`

const SHELF_DAYS = 180
/**
 * Against a shelf life of 180 days, the batch made 190 days ago expired 10 days ago, and the one
 * made 20 days ago has 160 days left, well outside the 30 days of warning.
 */
const BATCHES = [
  { ageInDays: 190, cameDaysAgo: BOOKS_AGE_IN_DAYS, number: 12 },
  { ageInDays: 20, cameDaysAgo: 12, number: 60 },
]

/** Two kinds of food that had no stock come in batches, the older of which has expired. */
function seedBatches(db: Database): void {
  const food = db.all<{ id: number; spuId: number }>(FOOD_WITHOUT_STOCK)
  // Both values are in hours: 180 days become 4320 and 30 days become 720.
  const life = { shelfLife: SHELF_DAYS * 24, expiredWarning: 30 * 24 }
  for (const { spuId } of food) db.update('spus', spuId, { batchEnable: 1, ...life })
  for (const { ageInDays, cameDaysAgo, number } of BATCHES) {
    const day = wallClock().startOf('day').subtract(ageInDays, 'day')
    const dates = { produceDate: momentOf(day), expireDate: momentOf(day) + SHELF_DAYS * DAY }
    const entries = food.map(({ id: goodsId }) => ({
      goodsId,
      storehouseId: STOREHOUSES.main.id,
      number,
      batchId: db.insert('batches', { goodsId, batchSn: `PC${day.format('YYMMDD')}`, ...dates }),
    }))
    bookOpeningStock(db, entries, { id: ACCOUNTS.owner.id, time: Date.now() - cameDaysAgo * DAY })
  }
}

/** Neighbours in the catalogue lie in one place. */
const SHELVE = `
  INSERT OR IGNORE INTO goodsStorageLocations (goodsId, locationId)
  SELECT skus.id, storageLocations.id FROM skus JOIN storageLocations
    ON storageLocations.id = 1 + (skus.id - ${LAST_FIXED_GOODS_ID} - 1) / 8
  WHERE skus.id > ${LAST_FIXED_GOODS_ID} AND storehouseId = ${STOREHOUSES.main.id}`

/** Some goods are low and some too many, and some lie in locations. */
export function seedQueries(db: Database): void {
  db.run(`UPDATE skus SET warnNumberLow = 200 WHERE id IN (${byStock('ASC', 6)})`)
  db.run(`UPDATE skus SET warnNumberTop = 600 WHERE id IN (${byStock('DESC', 2)})`)
  if (Number(readSetting(db, 'goodsBatchEnable'))) seedBatches(db)
  db.run(SHELVE)
}
