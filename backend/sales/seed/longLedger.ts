/*
 * Gives one wholesale client a long ledger of sales and receipts, spread evenly over 27 days up to
 * now. A seeded generator makes each choice, so the same number of entries gives the same mix.
 */
import { bookDocument } from '../../books/documents'
import { clientMoneyDocument } from '../../books/money'
import { CLIENT_ITEMS, DAY, SETTLEMENT_ACCOUNTS } from '../../books/seed/fixed'
import type { Database } from '../../frame/database'
import { seededRandom } from '../../frame/random'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { bookSale, seedLine } from './bookSale'
import { ACCOUNTS } from '../../session/accounts'

/** Only a shop with `ledgerEntries` has her. All her entries lie in the last four weeks. */
export const BUSY_CLIENT = { id: 9000, clientName: '万客隆批发部' }

export function seedLongLedger(db: Database, entries: number): void {
  // The draws follow one sequence, so one more or one fewer changes all that come after.
  const random = seededRandom(13)
  const clientId = BUSY_CLIENT.id
  const start = Date.now() - 27 * DAY
  db.insert('clients', { ...BUSY_CLIENT, clientItem: CLIENT_ITEMS.wholesale.id, createTime: start })
  for (let entry = 0; entry < entries; entry++) {
    // Times rise evenly and stay before now: of 100 entries, number 50 falls 13.5 days after the
    // start.
    const actor = { id: ACCOUNTS.owner.id, time: start + Math.floor((entry * 27 * DAY) / entries) }
    if (random.chance(0.75)) {
      const lines = [seedLine(GOODS.tissue, random.integer(1, 9))]
      // Left undefined, paid makes bookSale take the full amount.
      bookSale(db, { clientId, lines, paid: random.chance(0.7) ? 0 : undefined }, actor)
    } else {
      const money = {
        clientId,
        accountId: SETTLEMENT_ACCOUNTS.bank.id,
        amount: random.integer(50, 300),
      }
      bookDocument(db, clientMoneyDocument({ kind: 'receipt', ...money }), actor)
    }
  }
}
