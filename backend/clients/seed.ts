/*
 * Fills in the sample data around clients: visits to the debtor, the tags and who holds them, and
 * the general credit period. The clients and staff it refers to must be in the database first.
 * Tags are attached through `setClientTags`, as the tag endpoint does.
 */
import { CLIENT_ITEMS, CLIENTS, DAY } from '../books/seed/fixed'
import type { Database } from '../frame/database'
import { seededRandom } from '../frame/random'
import { ACCOUNTS } from '../session/accounts'
import { setClientTags } from './tags'

/** Of the fixed clients, the member holds `regular`, and the debtor `regular` and `delivery`. */
export const CLIENT_TAGS = {
  regular: { id: 1, name: '老客户' },
  delivery: { id: 2, name: '送货上门' },
  monthly: { id: 3, name: '月结' },
  unused: { id: 4, name: '待回访' },
}

const VISITS_TO_THE_DEBTOR = [
  { daysAgo: 21, visitType: 1, content: '到店看了陈列，薯片走得快，老板想多要两个口味。' },
  { daysAgo: 4, visitType: 2, content: '电话对过账，答应月底前把两张单一起结清。' },
]

export function seedClients(db: Database): void {
  for (const { daysAgo, ...visit } of VISITS_TO_THE_DEBTOR) {
    const who = { clientId: CLIENTS.debtor.id, userId: ACCOUNTS.salesperson.id }
    // Times count back from now, so the visits stay 21 and 4 days old whenever the seed runs.
    db.insert('clientVisits', { ...visit, ...who, visitTime: Date.now() - daysAgo * DAY })
  }

  const { regular, delivery, monthly } = CLIENT_TAGS
  const tag = (clientId: number, tags: { id: number }[]) =>
    setClientTags(
      db,
      clientId,
      tags.map(({ id }) => ({ tagId: id })),
    )

  // The tags must exist before `tag` is called: `setClientTags` skips unknown ids without an
  // error.
  for (const entry of Object.values(CLIENT_TAGS)) db.insert('clientTags', entry)
  tag(CLIENTS.member.id, [regular])
  tag(CLIENTS.debtor.id, [regular, delivery])

  const random = seededRandom(23)
  const sql = 'SELECT id FROM clients WHERE clientItem = ? AND id > ?'
  for (const { id } of db.all<{ id: number }>(sql, CLIENT_ITEMS.wholesale.id, CLIENTS.stopped.id)) {
    // Each tag is drawn on its own, so a client may end up with none or with all three.
    tag(
      id,
      [regular, delivery, monthly].filter(() => random.chance(0.35)),
    )
  }

  const generalRule = { creditPeriodMode: 2, creditPeriodDays: 90 }
  db.insert('generalCreditPeriod', { json: JSON.stringify(generalRule) })
}
