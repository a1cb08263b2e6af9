/*
 * Fills the books with purchases: first a run of random ones that a fixed seed makes repeatable,
 * then the named ones that journeys look up by remark. Goods and suppliers are read from the
 * database, so both must be seeded before this runs. Booking moves forward in time, from 84 days
 * ago to yesterday.
 */
import { readDocument, revokeDocument } from '../../books/documents'
import { FREIGHT_ITEM, LAST_FIXED_GOODS_ID } from '../../books/seed/fixed'
import { STATE } from '../../books/types'
import type { Database } from '../../frame/database'
import { momentOf, wallClock } from '../../frame/days'
import { seededRandom } from '../../frame/random'
import { linesAmount, type Priced, seedLine } from '../../sales/seed/bookSale'
import { ACCOUNTS } from '../../session/accounts'
import { SUPPLIERS } from '../../suppliers/seed'
import { bookPurchase, type SeedPurchase } from './bookPurchase'

/** Orders of `SUPPLIERS.regular` that journeys may rely on, by their remarks. They take no fixed goods. */
export const FIXED_PURCHASES = {
  /** 20 × 5 and 10 × 12, freight 6, wipe-zero 1: of the 225, 100 are paid. */
  onCredit: '余款月底结',
  /** 2 pieces with serial numbers, paid. */
  tracked: '新品到货',
  /** 2 × 5 go back, and the money is refunded. */
  returned: '外箱受潮退回',
  /** 40 × 5, paid, and none stored in. */
  waiting: '货在路上',
  draft: '等对方报价',
  revoked: '重复下单',
}

/**
 * The remark is the only key, so two names must not share one: the lowest id would win for both.
 * Gives an empty text when the purchase was not seeded.
 */
export function fixedPurchaseSn(db: Database, name: keyof typeof FIXED_PURCHASES): string {
  const sql = 'SELECT ordersSn FROM documents WHERE remark = ? ORDER BY id'
  return db.value<string>(sql, FIXED_PURCHASES[name]) ?? ''
}

const RANDOM_PURCHASES = 14

const daysAgo = (days: number, minutesAfterNine = 0) => ({
  id: ACCOUNTS.owner.id,
  time: momentOf(
    wallClock().startOf('day').subtract(days, 'day').hour(9).add(minutesAfterNine, 'minute'),
  ),
})

/** Goods without batches at their purchase prices, in their main units. */
function goodsKept(db: Database, serialnoEnable: 0 | 1): Priced[] {
  const sql = `
    SELECT id, unitId, factoryPrice + 0 AS price FROM goods
    WHERE id > ? AND isOnSale = 1 AND batchEnable = 0 AND serialnoEnable = ? ORDER BY id LIMIT 120`
  return db.all<Priced>(sql, LAST_FIXED_GOODS_ID, serialnoEnable)
}

function seedRandomPurchases(db: Database, goods: Priced[]): void {
  const random = seededRandom(23)
  const sql = 'SELECT id FROM suppliers WHERE id > ?'
  const suppliers = db.all<{ id: number }>(sql, SUPPLIERS.stopped.id)
  for (let left = RANDOM_PURCHASES; left > 0; left--) {
    // The set drops goods that were picked twice, so an order may end up with fewer lines than
    // were drawn, but no item fills two lines.
    const chosen = new Set(Array.from({ length: random.integer(2, 5) }, () => random.pick(goods)))
    const lines = [...chosen].map((item) => seedLine(item, random.integer(1, 4) * 10))
    // Part payments are about half the amount, rounded down to a hundred: 750 gives 300, and
    // anything below 200 gives 0, which is wholly on credit. `undefined` pays in full.
    const paid = random.chance(0.3) ? Math.floor(linesAmount(lines) / 200) * 100 : undefined
    const actor = daysAgo(left * 6, random.integer(0, 420))
    bookPurchase(db, { supplierId: random.pick(suppliers).id, lines, paid }, actor)
  }
}

export function seedPurchases(db: Database): void {
  const goods = goodsKept(db, 0)
  // Takes the first item whose price is near enough: for 5 that is between 4 and 6.67, for 12
  // between 9.6 and 16. The ranges do not meet, so `first` and `second` are different goods.
  const costing = (price: number) => goods.find((item) => Math.abs(item.price - price) < price / 4)
  const [first, second, [numbered]] = [costing(5), costing(12), goodsKept(db, 1)]
  // Stops before anything is booked, so a catalogue without fitting goods gets no purchases at
  // all, not even the random ones.
  if (!first || !second || !numbered) return
  seedRandomPurchases(db, goods)

  const book = (name: keyof typeof FIXED_PURCHASES, days: number, order: SeedPurchase) =>
    bookPurchase(
      db,
      { ...order, supplierId: SUPPLIERS.regular.id, remark: FIXED_PURCHASES[name] },
      daysAgo(days, days * 47),
    )
  // Replaces the catalogue price with exactly 5, which keeps the amounts promised in
  // `FIXED_PURCHASES` true whichever item was found.
  const atFive = (quantity: number) => seedLine({ ...first, price: 5 }, quantity)

  book('onCredit', 5, {
    lines: [atFive(20), seedLine({ ...second, price: 12 }, 10)],
    otherCost: 6,
    accountItemId: FREIGHT_ITEM.id,
    wipeZero: 1,
    paid: 100,
  })
  book('tracked', 4, { lines: [{ ...seedLine(numbered, 2), serialNos: ['LF260001', 'LF260002'] }] })
  book('returned', 3, { kind: 'purchaseReturn', lines: [atFive(2)] })
  const twice = book('revoked', 2, { lines: [atFive(40)] })
  // Booked 94 minutes after nine and revoked at 110, so the revocation comes 16 minutes after the
  // purchase.
  revokeDocument(db, readDocument(db, twice), daysAgo(2, 110))
  book('waiting', 1, { lines: [atFive(40)], isDeferred: 1 })
  book('draft', 1, { lines: [atFive(10)], state: STATE.draft })
}
