import { type Database, IN_LIST } from '../frame/database'
import type { Area } from '../frame/area'

/** `state` is 1 before a flash sale is online, 2 from then on, and 5 once it was stopped. */
const schema = `
  CREATE TABLE flashSales (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL,
    beginTime INTEGER NOT NULL,
    endTime INTEGER NOT NULL,
    restrictionQuantity REAL NOT NULL DEFAULT 0,
    state INTEGER NOT NULL DEFAULT 1,
    spuId INTEGER NOT NULL REFERENCES spus ON DELETE CASCADE,
    goodsSn TEXT NOT NULL,
    searchMode INTEGER,
    goodsRows TEXT NOT NULL,
    autoOffline INTEGER NOT NULL DEFAULT 0,
    deliveryFeeTempletId INTEGER NOT NULL DEFAULT 0,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0,
    createTime INTEGER NOT NULL,
    updateTime INTEGER NOT NULL,
    creatorName TEXT NOT NULL,
    lastEditorName TEXT NOT NULL
  );
  CREATE VIEW flashSaleSpus AS
  SELECT DISTINCT spuId FROM flashSales WHERE state = 2 AND endTime > unixepoch('subsec') * 1000;
`

/** Those of these goods items that are in a flash sale, which holds them in the shop. */
export const heldByFlashSale = (db: Database, spuIds: number[]) =>
  db
    .all<{ spuId: number }>(
      `SELECT spuId FROM flashSaleSpus WHERE spuId ${IN_LIST}`,
      JSON.stringify(spuIds),
    )
    .map(({ spuId }) => spuId)

interface FlashOffer {
  goodsSn: string
  flashPrice: number
  /** All that there is at that price, and how many one buyer may have. 0 is any number. */
  quantity: number
  restrictionQuantity: number
  beginTime: number
  endTime: number
}

const FLASH_OFFER = `
  SELECT offer.value ->> 'goodsSn' AS goodsSn, offer.value ->> 'flashPrice' AS flashPrice,
    offer.value ->> 'quantity' AS quantity, restrictionQuantity, beginTime, endTime
  FROM flashSales, json_each(goodsRows) AS offer
  WHERE state = 2 AND unixepoch('subsec') * 1000 BETWEEN beginTime AND endTime
    AND offer.value ->> 'goodsSn' = (SELECT goodsSn FROM skus WHERE id = ?)
    AND coalesce(offer.value ->> 'unitId', 0) = ?`

/** What the flash sale that is running now makes of that unit, if it is in one. */
export const flashOfferOf = (db: Database, goodsId: number, unitId: number) =>
  db.get<FlashOffer>(FLASH_OFFER, goodsId, unitId)

export const flashSaleTables: Area = { schema, resets: [{ businessRecord: ['flashSales'] }] }
