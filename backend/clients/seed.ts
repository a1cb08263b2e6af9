import { CLIENT_ITEMS, CLIENTS } from '../books/seed/fixed'
import type { Database } from '../frame/database'
import { seededRandom } from '../frame/random'
import { setClientTags } from './tags'

/** Of the fixed clients, the member holds `regular`, and the debtor `regular` and `delivery`. */
export const CLIENT_TAGS = {
  regular: { id: 1, name: '老客户' },
  delivery: { id: 2, name: '送货上门' },
  monthly: { id: 3, name: '月结' },
  unused: { id: 4, name: '待回访' },
}

export function seedClients(db: Database): void {
  const { regular, delivery, monthly } = CLIENT_TAGS
  const tag = (clientId: number, tags: { id: number }[]) =>
    setClientTags(
      db,
      clientId,
      tags.map(({ id }) => ({ tagId: id })),
    )

  for (const entry of Object.values(CLIENT_TAGS)) db.insert('clientTags', entry)
  tag(CLIENTS.member.id, [regular])
  tag(CLIENTS.debtor.id, [regular, delivery])

  const random = seededRandom(23)
  const sql = 'SELECT id FROM clients WHERE clientItem = ? AND id > ?'
  for (const { id } of db.all<{ id: number }>(sql, CLIENT_ITEMS.wholesale.id, CLIENTS.stopped.id)) {
    tag(
      id,
      [regular, delivery, monthly].filter(() => random.chance(0.35)),
    )
  }

  const generalRule = { creditPeriodMode: 2, creditPeriodDays: 90 }
  db.insert('generalCreditPeriod', { json: JSON.stringify(generalRule) })
}
