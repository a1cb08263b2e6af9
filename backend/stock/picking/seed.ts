/*
 * Books a draft sale for the 'web' and 'experience' shops whose lines are batches of one SKU, and
 * switches on the pickingWhiteList setting there. It takes its goods from batchStock, so that has
 * to be filled first: when no goods fit, no sale is booked.
 */
import { add, multiply } from '../../books/amounts'
import { bookDocument } from '../../books/documents'
import { CLIENTS, DAY, LAST_FIXED_GOODS_ID, STOREHOUSES } from '../../books/seed/fixed'
import { DIRECTION, STATE } from '../../books/types'
import type { SeedOptions } from '../../frame/area'
import type { Database } from '../../frame/database'
import { writeSetting } from '../../frame/settings'
import { ACCOUNTS } from '../../session/accounts'

/**
 * The inner query yields the goods with more than one batch of at least 3 in the main storehouse,
 * and as a scalar it gives only the first, the lowest id. 3 is also the largest quantity booked
 * below.
 */
const TWO_BATCHES = `
  SELECT goodsId, batchId, unitId, tradePrice AS price FROM batchStock JOIN goods ON goods.id = goodsId
  WHERE storehouseId = :main AND number >= 3 AND goodsId = (
    SELECT goodsId FROM batchStock WHERE storehouseId = :main AND number >= 3 AND goodsId > :fixed
    GROUP BY goodsId HAVING count(*) > 1 ORDER BY goodsId)
  ORDER BY batchId DESC LIMIT 2`

type Batch = Record<'goodsId' | 'batchId' | 'unitId' | 'price', number>

/** A draft to pick that has two batches of one SKU. */
export function seedPicking(db: Database, { shop }: SeedOptions): void {
  if (shop !== 'web' && shop !== 'experience') return
  writeSetting(db, 'pickingWhiteList', 1)

  const among = { main: STOREHOUSES.main.id, fixed: LAST_FIXED_GOODS_ID }
  // The first batch gets 3 and the second 2: at a price of 10 the amounts are 30 and 20, and the
  // total is 50.
  const lines = db.all<Batch>(TWO_BATCHES, among).map((batch, place) => ({
    ...batch,
    unitQuantity: 3 - place,
    direction: DIRECTION.out,
    truePrice: batch.price,
    trueAmount: multiply(batch.price, 3 - place, 2),
  }))
  if (lines.length === 0) return
  const total = add(...lines.map((line) => line.trueAmount))
  const actor = { id: ACCOUNTS.owner.id, time: Date.now() - 2 * DAY }
  bookDocument(
    db,
    {
      kind: 'sale',
      state: STATE.draft,
      remark: '两个批次分开装',
      lines,
      clientId: CLIENTS.vip.id,
      salerId: actor.id,
      storehouseId: STOREHOUSES.main.id,
      totalAmount: total,
      trueTotalAmount: total,
      needAmount: total,
    },
    actor,
  )
}
