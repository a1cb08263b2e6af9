/*
 * Books sample transfers out of the main storehouse, backdated by some days; one is revoked and
 * one stays a draft. It needs stock to be seeded already, since it picks its goods from there.
 */
import { multiply } from '../../books/amounts'
import { costPriceOf } from '../../books/cost'
import { readDocument, revokeDocument } from '../../books/documents'
import { DAY, LAST_FIXED_GOODS_ID, STOREHOUSES } from '../../books/seed/fixed'
import type { Database } from '../../frame/database'
import { ACCOUNTS } from '../../session/accounts'
import { bookTransfer } from './book'

const { main, backRoom, south } = STOREHOUSES

/**
 * `remark` and `isDraft` go to bookTransfer as they stand; the other fields are used up in the
 * loop.
 */
const SAMPLES = [
  { to: south, daysAgo: 9, remark: '城南店补货' },
  { to: backRoom, daysAgo: 6, remark: '调错仓库', isRevoked: true },
  { to: backRoom, daysAgo: 2, remark: '门市周末备货' },
  { to: south, daysAgo: 1, remark: '等城南店报数', isDraft: true },
]

/**
 * Goods with batches or serial numbers are left out because the sample lines name neither. The
 * limit of 12 gives four samples three goods each, and 500 in stock is far above the largest line
 * of 30.
 */
const PLENTY = `
  SELECT goodsId FROM stock JOIN goods ON goods.id = goodsId
  WHERE storehouseId = ? AND goodsId > ? AND stock.number >= 500
    AND isOnSale AND NOT batchEnable AND NOT serialnoEnable ORDER BY goodsId LIMIT 12`

export function seedTransfers(db: Database): void {
  const goods = db.all<{ goodsId: number }>(PLENTY, main.id, LAST_FIXED_GOODS_ID)
  for (const { to, daysAgo, isRevoked, ...sample } of SAMPLES) {
    // splice removes what it takes, so no goods appear in two samples. The quantities are 10, 20
    // and 30 by position.
    const lines = goods.splice(0, 3).map(({ goodsId }, index) => {
      const [unitQuantity, price] = [10 * (index + 1), costPriceOf(db, goodsId, main.id)]
      const trueAmount = multiply(price, unitQuantity, 2)
      return { goodsId, unitQuantity, price, truePrice: price, trueAmount }
    })
    // Once the goods have run out, later samples would be empty too.
    if (lines.length === 0) return
    const actor = { id: ACCOUNTS.owner.id, time: Date.now() - daysAgo * DAY }
    const way = { outStorehouseId: main.id, inStorehouseId: to.id }
    const id = bookTransfer(db, { ...sample, ...way, lines }, actor)
    if (isRevoked) revokeDocument(db, readDocument(db, id), actor)
  }
}
