/*
 * Puts the commodity endpoints together with their schema and seed into one area. The seed only
 * updates rows, so the commodities and their SKUs must be there when it runs. It picks them by the
 * divisibility of their ids, which gives the same mix each time.
 */
import type { Area } from '../../frame/area'
import type { Database } from '../../frame/database'
import { batchEndpoints } from './batches'
import { pictureEndpoints } from './pictures'
import { queryEndpoints } from './query'
import { recordEndpoints } from './record'
import { commoditiesSchema } from './schema'
import { videoEndpoints } from './videos'

/** Beside those on sale there are goods that were taken off, and many that were never in the shop. */
function seed(db: Database): void {
  db.run('UPDATE commodities SET deliveryFeeTempletId = 1')
  const nth = (of: number) => `SELECT id FROM commodities WHERE id % ${of} = 0`
  // Every fifth commodity goes off sale, except those of goods with specs, which the NOT EXISTS
  // keeps.
  db.run(`UPDATE skus SET wechatShopOnsaleStatus = 0
    WHERE id IN (SELECT goodsId FROM commodities WHERE id IN (${nth(5)})) AND NOT EXISTS (
      SELECT 1 FROM spus WHERE spus.id = spuId AND skuEnable)`)
  // The labels overlap: an id divisible by 28 becomes both hot and new.
  db.run(`UPDATE commodities SET isHot = 1 WHERE id IN (${nth(4)})`)
  db.run(`UPDATE commodities SET isNew = 1 WHERE id IN (${nth(7)})`)
}

export const commoditiesArea: Area = {
  schema: commoditiesSchema,
  seed,
  endpoints: [
    ...queryEndpoints,
    ...batchEndpoints,
    ...recordEndpoints,
    ...pictureEndpoints,
    ...videoEndpoints,
  ],
}
