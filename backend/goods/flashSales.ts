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

export const flashSaleTables: Area = { schema, resets: [{ businessRecord: ['flashSales'] }] }
