import { followsMainUnit } from '../books/catalogue/schema'
import { type Database, IN_LIST } from '../frame/database'

/** As the cloud counts them. */
export const DISCOUNT_STATUS = { revoked: 0, waiting: 2, running: 3, ended: 4 } as const

const STATUS = `CASE WHEN isRevoked THEN ${DISCOUNT_STATUS.revoked}
  WHEN validBegin > unixepoch('subsec') * 1000 THEN ${DISCOUNT_STATUS.waiting}
  WHEN validEnd <= unixepoch('subsec') * 1000 THEN ${DISCOUNT_STATUS.ended}
  ELSE ${DISCOUNT_STATUS.running} END`

export const discountsSchema = `
  CREATE TABLE activities (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    activityName TEXT NOT NULL,
    validBegin INTEGER NOT NULL,
    validEnd INTEGER NOT NULL,
    synWechatShop INTEGER NOT NULL DEFAULT 0,
    synOfflineStore INTEGER NOT NULL DEFAULT 1,
    isRevoked INTEGER NOT NULL DEFAULT 0,
    updaterName TEXT NOT NULL DEFAULT '',
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0
  );
  -- All SKUs of a goods item share the discount of a unit. 100 is the full price.
  CREATE TABLE activityGoods (
    activityId INTEGER NOT NULL REFERENCES activities ON DELETE CASCADE,
    spuId INTEGER NOT NULL REFERENCES spus ON DELETE CASCADE,
    unitId INTEGER NOT NULL,
    position INTEGER NOT NULL DEFAULT 0,
    activityDiscount REAL NOT NULL,
    PRIMARY KEY (activityId, spuId, unitId)
  );
  ${followsMainUnit('activityGoods', 'spuId = (SELECT spuId FROM skus WHERE id = new.goodsId)')}
  CREATE VIEW activityRows AS SELECT *, ${STATUS} AS status FROM activities;
`

/** Those that hold at the counter. Only the first, which is the latest, prices an order. */
export function runningActivities(db: Database) {
  const sql = 'SELECT id FROM activityRows WHERE status = ? AND synOfflineStore ORDER BY id DESC'
  return db.all<{ id: number }>(sql, DISCOUNT_STATUS.running)
}

/**
 * What an activity takes off at the counter, while it runs there. Units at their full price are left
 * out, so that the client's own discount holds for them.
 */
export function activityPrices(db: Database, activityId: number | undefined, goodsIds: number[]) {
  const sql = `
    SELECT skus.id AS goodsId, unitId, activityDiscount
    FROM activityGoods JOIN skus USING (spuId) JOIN activityRows ON activityRows.id = activityId
    WHERE activityId = ? AND activityDiscount != 100 AND skus.id ${IN_LIST}
      AND status = ${DISCOUNT_STATUS.running} AND synOfflineStore`
  return db.all<{ goodsId: number; unitId: number; activityDiscount: number }>(
    sql,
    activityId,
    JSON.stringify(goodsIds),
  )
}

/** The percentage that the buyers' own shop asks of that unit now, where a discount holds there too. */
export function shopDiscountOf(db: Database, goodsId: number, unitId: number) {
  const sql = `
    SELECT activityDiscount FROM activityGoods
    JOIN skus USING (spuId) JOIN activityRows ON activityRows.id = activityId
    WHERE skus.id = ? AND unitId = ? AND activityDiscount != 100
      AND status = ${DISCOUNT_STATUS.running} AND synWechatShop
    ORDER BY activityId DESC`
  return db.value<number>(sql, goodsId, unitId)
}
