/*
 * Seeds months of believable trade: sales at random times, some followed by a revocation, a return
 * or a payment, and then a credit history for the largest debtors. One Trade is passed through it
 * all, so the random sequence and the shrinking shelf carry on from sale to sale. Sales are made
 * in order of time, and the credit history comes last because it picks its clients by the balances
 * that the sales leave.
 */
import { add, multiply } from '../../books/amounts'
import { bookDocument, readDocument, revokeDocument } from '../../books/documents'
import { clientMoneyDocument } from '../../books/money'
import {
  BOOKS_AGE_IN_DAYS,
  CLIENTS,
  FREIGHT_ITEM,
  LAST_FIXED_GOODS_ID,
  SETTLEMENT_ACCOUNTS,
  STOREHOUSES,
} from '../../books/seed/fixed'
import {
  type Actor,
  type DocumentRow,
  type NewLine,
  type Settlement,
  STATE,
} from '../../books/types'
import type { Database } from '../../frame/database'
import { momentOf, wallClock } from '../../frame/days'
import { type Random, seededRandom } from '../../frame/random'
import { ACCOUNTS } from '../../session/accounts'
import { bookSale, linesAmount, type Priced, seedLine } from './bookSale'

const MINUTE = 60_000
const OPENING_HOURS = { from: 8, until: 20 }
const REGULAR_DEBTORS = 4
/**
 * Shops take this, a half or a quarter of it: 12, 6 or 3. It is also the least that goods must
 * have left to stay on the shelf.
 */
const LARGEST_QUANTITY = 12
const { cash, wechat, alipay, bank } = SETTLEMENT_ACCOUNTS

interface Buyer {
  id: number
  discount: number
  /** Shops buy more, and often on credit. */
  isShop: 0 | 1
}

interface Trade {
  db: Database
  random: Random
  /** What is left to sell, so that no stock falls below 0. */
  shelf: (Priced & { number: number })[]
  buyers: Buyer[]
}

function openTrade(db: Database): Trade {
  // Goods with batches or serial numbers are left out, as the seed lines name neither.
  const shelfSql = `
    SELECT id, unitId, tradePrice AS price, number FROM stock JOIN goods ON id = goodsId
    WHERE storehouseId = ? AND id > ? AND isOnSale AND NOT batchEnable AND NOT serialnoEnable`
  // Skips the fixed clients by their count, which holds as long as their ids run from 1 without
  // gaps.
  const buyersSql = `SELECT id, discount, contacts != '' AS isShop FROM clients WHERE id > ?`
  return {
    db,
    random: seededRandom(23),
    shelf: db.all(shelfSql, STOREHOUSES.main.id, LAST_FIXED_GOODS_ID),
    buyers: db.all(buyersSql, Object.keys(CLIENTS).length),
  }
}

/** A moment of that day's opening hours, as far as they have passed. Before them, of the night. */
function tradingTime(random: Random, daysAgo: number): number {
  const now = Date.now()
  const day = wallClock(now).startOf('day').subtract(daysAgo, 'day')
  const opening = momentOf(day.hour(OPENING_HOURS.from))
  // Before opening time, today's sales are counted from midnight, or they would lie in the future.
  const from = opening < now ? opening : momentOf(day)
  const until = Math.min(momentOf(day.hour(OPENING_HOURS.until)), now)
  // The fraction is at most 720/721, so the time stays short of the end. There is one draw
  // whatever the hour, which keeps the later draws the same.
  return from + Math.floor(((until - from) * random.integer(0, 720)) / 721)
}

/** Over the past months, more often lately. Each day has as many at whatever hour the shop is made. */
function tradingTimes(random: Random, count: number): number[] {
  // The power bends the spread towards today. Halfway through the count, 0.5 ** 1.6 is about 0.33,
  // so half the sales fall in the latest third of the time.
  const daysAgo = (index: number) => Math.floor((BOOKS_AGE_IN_DAYS - 1) * (index / count) ** 1.6)
  const times = Array.from({ length: count }, (_, index) => tradingTime(random, daysAgo(index)))
  return times.sort((a, b) => a - b)
}

function pickLines({ random, shelf }: Trade, buyer: Buyer | undefined): NewLine[] {
  // The shelf must not be empty, which the callers check. Goods picked twice are merged below, so
  // there may be fewer lines than drawn.
  const picked = Array.from({ length: random.integer(1, buyer?.isShop ? 7 : 4) }, () =>
    random.pick(shelf),
  )
  return [...new Set(picked)].map((goods) => {
    const quantity = buyer?.isShop
      ? LARGEST_QUANTITY / random.pick([1, 2, 4])
      : random.integer(1, 3)
    goods.number -= quantity
    // Goods that stay can still fill a line of the largest size. From 24, a sale of 12 leaves 12
    // and they stay, but from 20 it leaves 8 and they go.
    if (goods.number < LARGEST_QUANTITY) shelf.splice(shelf.indexOf(goods), 1)
    return seedLine(goods, quantity, buyer?.discount)
  })
}

/** What becomes of an order some time after the sale. */
function followUp({ db, random }: Trade, id: number, actor: Actor): void {
  const order = readDocument(db, id)
  const { clientId, receiptRemain, lines } = order
  // A revoked order ends here, with neither a return nor a payment to follow.
  if (random.chance(0.03)) return revokeDocument(db, order, actor)
  // Goods of a deferred order may not have left yet, so none of them come back.
  if (random.chance(0.04) && !order.isDeferred) {
    const returned = lines
      .slice(0, 1)
      .map(({ goodsId, unitId, price, discount }) =>
        seedLine({ id: goodsId, unitId, price }, 1, discount),
      )
    bookSale(db, { kind: 'saleReturn', sourceId: id, clientId, lines: returned }, actor)
  }
  if (clientId && receiptRemain > 0 && random.chance(0.55)) {
    // The receipt settles all that the order still owes.
    const settlements = [{ orderId: id, amount: receiptRemain }]
    const money = { clientId, accountId: bank.id, amount: receiptRemain, settlements }
    bookDocument(db, clientMoneyDocument({ kind: 'receipt', ...money }), actor)
  }
}

function tradeOnce(trade: Trade, time: number, isRecent: boolean): void {
  const { db, random } = trade
  const buyer = random.chance(0.7) ? random.pick(trade.buyers) : undefined
  // Stock can run out before the count is reached. The remaining sales are then dropped.
  if (trade.shelf.length === 0) return
  const lines = pickLines(trade, buyer)
  const actor = { id: random.pick([ACCOUNTS.owner.id, ACCOUNTS.salesperson.id]), time }
  const order = { lines, clientId: buyer?.id, accountId: random.pick([cash, wechat, alipay]).id }
  // Only recent orders may still be drafts, and nothing follows on them.
  if (isRecent && random.chance(0.08)) {
    bookSale(db, { ...order, state: STATE.draft }, actor)
    return
  }

  const amount = linesAmount(lines)
  // Shops have the fraction wiped off, so 82.80 becomes 82. They may also pay nothing yet, bear 20
  // of freight or, if recent, have the goods sent out later.
  const shopTerms = buyer?.isShop && {
    wipeZero: add(amount, -Math.floor(amount)),
    paid: random.chance(0.45) ? 0 : undefined,
    ...(random.chance(0.15) && { otherCost: 20, accountItemId: FREIGHT_ITEM.id }),
    ...(isRecent && random.chance(0.15) && { isDeferred: 1 as const }),
  }
  const id = bookSale(db, { ...order, ...(shopTerms || {}) }, actor)
  // What follows comes 90 minutes later, but not after now.
  followUp(trade, id, { ...actor, time: Math.min(time + 90 * MINUTE, Date.now()) })
}

/** Pays that much of the client's orders up to then, the oldest first. */
function payOff(
  db: Database,
  clientId: number,
  amount: number,
  actor: Actor & { time: number },
): void {
  // In SQLite the plus sign keeps an index on kind from being used for this condition.
  const sql = `
    SELECT * FROM documentAmounts WHERE clientId = ? AND +kind = 'sale' AND receiptRemain > 0
      AND businessTime <= ? ORDER BY businessTime`
  const settlements: Settlement[] = []
  let left = amount
  for (const { id, receiptRemain } of db.all<DocumentRow>(sql, clientId, actor.time)) {
    // 500 against orders that owe 300 and 400 gives them 300 and 200. Later orders then get a
    // share of 0 and no settlement. What no order takes up stays in the receipt's amount.
    const share = Math.min(left, receiptRemain)
    if (share > 0) settlements.push({ orderId: id, amount: share })
    left = add(left, -share)
  }
  const money = { clientId, accountId: bank.id, amount, settlements, remark: '先付一部分' }
  bookDocument(db, clientMoneyDocument({ kind: 'receipt', ...money }), actor)
}

/** Those who owe most have bought on credit for weeks, and paid round sums in between. */
function addCreditHistory(trade: Trade): void {
  const { db, random } = trade
  const sql =
    'SELECT id FROM clientBooks WHERE id > ? AND balance > 0 ORDER BY balance DESC LIMIT ?'
  const debtors = db.all<{ id: number }>(sql, Object.keys(CLIENTS).length, REGULAR_DEBTORS)
  const on = (daysAgo: number) => ({ id: ACCOUNTS.owner.id, time: tradingTime(random, daysAgo) })
  for (const [place, { id: clientId }] of debtors.entries()) {
    const buyer = trade.buyers.find(({ id }) => id === clientId)
    // The place shifts each debtor by a day: the first buys 52, 38, 24 and 10 days ago, the second
    // 53, 39, 25 and 11.
    for (const daysAgo of [52, 38, 24, 10].map((days) => days + place)) {
      if (trade.shelf.length === 0) return
      const lines = pickLines(trade, buyer)
      bookSale(db, { clientId, lines, paid: 0 }, on(daysAgo))
      // About 80 percent of the amount in whole tens: 436 gives 34.88, rounded to 35, so 350. A
      // very small amount gives 0 and no payment.
      const roundSum = multiply(linesAmount(lines), 0.08, 0) * 10
      // Paid six days after the purchase. As the oldest orders go first, the money may settle
      // earlier ones than this.
      if (roundSum > 0) payOff(db, clientId, roundSum, on(daysAgo - 6))
    }
  }
}

/** Several months of trade. It leaves the fixed goods and clients alone. */
export function seedRandomSales(db: Database, count = 150): void {
  const trade = openTrade(db)
  for (const [index, time] of tradingTimes(trade.random, count).entries()) {
    // The times are sorted, so the last 45 are the latest sales. With 150 they start at index 105.
    tradeOnce(trade, time, index >= count - 45)
  }
  addCreditHistory(trade)
}
