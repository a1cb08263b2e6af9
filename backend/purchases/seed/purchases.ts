import { readDocument, revokeDocument } from '../../books/documents'
import { DAY, FREIGHT_ITEM, LAST_FIXED_GOODS_ID } from '../../books/seed/fixed'
import { STATE } from '../../books/types'
import type { Database } from '../../frame/database'
import { seededRandom } from '../../frame/random'
import { linesAmount, type Priced, seedLine } from '../../sales/seed/bookSale'
import { ACCOUNTS } from '../../session/accounts'
import { SUPPLIERS } from '../../suppliers/seed'
import { bookPurchase, type SeedPurchase } from './bookPurchase'

/** Orders of `SUPPLIERS.regular` that journeys may rely on, by their remarks. They take no fixed goods. */
export const FIXED_PURCHASES = {
  /** 20 × 5 and 10 × 12, freight 6, wipe-zero 1: of the 225, 100 are paid. */
  onCredit: '余款月底结',
  /** 2 pieces with serial numbers and 30 of a batch, paid. */
  tracked: '新品到货',
  /** 2 × 5 go back, and the money is refunded. */
  returned: '外箱受潮退回',
  /** 40 × 5, paid, and none stored in. */
  waiting: '货在路上',
  draft: '等对方报价',
  revoked: '重复下单',
}

export function fixedPurchaseSn(db: Database, name: keyof typeof FIXED_PURCHASES): string {
  const sql = 'SELECT ordersSn FROM documents WHERE remark = ? ORDER BY id'
  return db.value<string>(sql, FIXED_PURCHASES[name]) ?? ''
}

const RANDOM_PURCHASES = 14

const daysAgo = (days: number) => ({
  id: ACCOUNTS.owner.id,
  time: Math.round(Date.now() - days * DAY),
})

/** Goods at their purchase prices, in their main units. */
function goodsKept(db: Database, batchEnable: 0 | 1, serialnoEnable: 0 | 1): Priced[] {
  const sql = `
    SELECT goods.id, goodsUnits.unitId, goodsUnits.factoryPrice + 0 AS price
    FROM goods JOIN goodsUnits ON goodsId = goods.id AND main = 1
    WHERE goods.id > ? AND isOnSale = 1 AND batchEnable = ? AND serialnoEnable = ?
    ORDER BY goods.id LIMIT 120`
  return db.all<Priced>(sql, LAST_FIXED_GOODS_ID, batchEnable, serialnoEnable)
}

function seedRandomPurchases(db: Database, goods: Priced[]): void {
  const random = seededRandom(23)
  const sql = 'SELECT id FROM suppliers WHERE id > ?'
  const suppliers = db.all<{ id: number }>(sql, SUPPLIERS.stopped.id)
  for (let left = RANDOM_PURCHASES; left > 0; left--) {
    const chosen = new Set(Array.from({ length: random.integer(2, 5) }, () => random.pick(goods)))
    const lines = [...chosen].map((item) => seedLine(item, random.integer(1, 4) * 10))
    const paid = random.chance(0.3) ? Math.floor(linesAmount(lines) / 200) * 100 : undefined
    const actor = daysAgo(left * 6 + random.integer(-5, 5) / 100)
    bookPurchase(db, { supplierId: random.pick(suppliers).id, lines, paid }, actor)
  }
}

function trackedLines(db: Database) {
  const [numbered] = goodsKept(db, 0, 1)
  const [batched] = goodsKept(db, 1, 0)
  const batchId = db.value<number>('SELECT id FROM batches WHERE goodsId = ?', batched?.id)
  return [
    ...(numbered ? [{ ...seedLine(numbered, 2), serialNos: ['LF260001', 'LF260002'] }] : []),
    ...(batched ? [{ ...seedLine(batched, 30), batchId }] : []),
  ]
}

export function seedPurchases(db: Database): void {
  const goods = goodsKept(db, 0, 0)
  const [first, second] = goods
  if (!first || !second) return
  seedRandomPurchases(db, goods.slice(2))

  const book = (name: keyof typeof FIXED_PURCHASES, days: number, order: SeedPurchase) =>
    bookPurchase(
      db,
      { ...order, supplierId: SUPPLIERS.regular.id, remark: FIXED_PURCHASES[name] },
      daysAgo(days),
    )
  const atFive = (quantity: number) => seedLine({ ...first, price: 5 }, quantity)

  book('onCredit', 5, {
    lines: [atFive(20), seedLine({ ...second, price: 12 }, 10)],
    ...{ otherCost: 6, accountItemId: FREIGHT_ITEM.id, wipeZero: 1, paid: 100 },
  })
  book('tracked', 4, { lines: trackedLines(db) })
  book('returned', 3, { kind: 'purchaseReturn', lines: [atFive(2)] })
  const twice = book('revoked', 2, { lines: [atFive(40)] })
  revokeDocument(db, readDocument(db, twice), daysAgo(1.99))
  book('waiting', 1, { lines: [atFive(40)], isDeferred: 1 })
  book('draft', 1, { lines: [atFive(10)], state: STATE.draft })
}
