/*
 * Turns the rows of one stock query into bookings, each a sale dated a week before that of the row
 * above it. Goods and stock must be in the database first, since fewer matching rows mean fewer
 * sales.
 */
import { DAY, STOREHOUSES } from '../../books/seed/fixed'
import type { Database } from '../../frame/database'
import { ACCOUNTS } from '../../session/accounts'
import { bookSale, type Priced, seedLine } from './bookSale'

const WEEKS = 12
const QUANTITY = 3

/** The second shop sells a little each week, from its own warehouse. Of every fourth sale something comes back. */
export function seedSouthSales(db: Database): void {
  const sql = `
    SELECT id, unitId, tradePrice AS price FROM stock JOIN goods ON id = goodsId
    WHERE storehouseId = ? AND number > 4 * ? AND isOnSale AND NOT batchEnable AND NOT serialnoEnable
    ORDER BY id LIMIT ?`
  const storehouseId = STOREHOUSES.south.id
  for (const [week, goods] of db.all<Priced>(sql, storehouseId, QUANTITY, WEEKS).entries()) {
    // Week 0 is sold 9 days ago and week 11 is 86 days ago. The returns of weeks 0, 4 and 8 come a
    // day after their sales, so 8, 36 and 64 days ago.
    const on = (daysAgo: number) => ({ id: ACCOUNTS.owner.id, time: Date.now() - daysAgo * DAY })
    const sold = bookSale(
      db,
      { storehouseId, lines: [seedLine(goods, QUANTITY)] },
      on(7 * week + 9),
    )
    if (week % 4 > 0) continue
    const lines = [seedLine(goods, 1)]
    bookSale(db, { kind: 'saleReturn', sourceId: sold, storehouseId, lines }, on(7 * week + 8))
  }
}
