/*
 * Books three sample assembly orders in the main storehouse, 8, 7 and 1 days back, all for one kit
 * made of up to two other goods. The goods come from a stock query, and the kit's cost follows
 * from the components' costs. The sample marked as revoked is booked like the others, then read
 * back and revoked.
 */
import { ASSEMBLY_TYPE } from '@/features/stock/assembly/types'
import { add, divide, multiply } from '../../books/amounts'
import { costPriceOf } from '../../books/cost'
import { readDocument, revokeDocument } from '../../books/documents'
import { DAY, LAST_FIXED_GOODS_ID, STOREHOUSES } from '../../books/seed/fixed'
import type { Database } from '../../frame/database'
import { ACCOUNTS } from '../../session/accounts'
import { bookAssembly } from './book'

const SAMPLES = [
  { daysAgo: 8, remark: '数量录错', isRevoked: true },
  { daysAgo: 7, remark: '节日礼包' },
  { daysAgo: 1, remark: '等包装盒到货', isDraft: true },
]

/**
 * The highest ids come first: the first row becomes the kit, the rest its components. The lines
 * built here carry no batch or serial number, so goods that need one are left out.
 */
const STOCKED = `
  SELECT goodsId FROM stock JOIN goods ON goods.id = goodsId
  WHERE storehouseId = ? AND goodsId > ? AND stock.number >= 100
    AND isOnSale AND NOT batchEnable AND NOT serialnoEnable ORDER BY goodsId DESC LIMIT 3`

export function seedAssemblies(db: Database): void {
  const storehouseId = STOREHOUSES.main.id
  const [kitGoods, ...others] = db.all<{ goodsId: number }>(
    STOCKED,
    storehouseId,
    LAST_FIXED_GOODS_ID,
  )
  // A single match would give a kit without components, so nothing is booked then.
  if (!kitGoods || others.length === 0) return
  const components = others.map(({ goodsId }) => ({
    goodsId,
    unitQuantity: 10,
    unitCost: divide(costPriceOf(db, goodsId, storehouseId), 1, 4),
  }))
  const total = add(...components.map((part) => multiply(part.unitCost, part.unitQuantity)))
  // Components that cost 2 and 3 give a total of 10 × 2 + 10 × 3 = 50, which over 10 kits is 5
  // each.
  const kit = { ...kitGoods, unitQuantity: 10, unitCost: divide(total, 10, 4) }
  const order = { ordersType: ASSEMBLY_TYPE.assemble, storehouseId, kit, components }
  for (const { daysAgo, isRevoked, ...sample } of SAMPLES) {
    const actor = { id: ACCOUNTS.owner.id, time: Date.now() - daysAgo * DAY }
    const id = bookAssembly(db, { ...order, ...sample }, actor)
    if (isRevoked) revokeDocument(db, readDocument(db, id), actor)
  }
}
