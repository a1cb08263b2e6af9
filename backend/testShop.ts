import type { Envelope } from '@/foundation/core/http/replies'
import { createStandIn } from './app'
import type { SampleShop } from './frame/area'
import { ACCOUNTS, type AccountName } from './session/accounts'
import { openSession } from './session/sessions'
import { openShop } from './shops'

/** What this back end answers, it answers whole. */
export type Answer<Reply> =
  Reply extends Envelope<infer Payload> ? Reply & { object: Payload } : Reply

/** A new shop in memory, with a way to call it as one of its staff. */
export function testShop(shop: SampleShop = 'web') {
  const db = openShop(':memory:', { shop })
  const app = createStandIn({ web: db, experience: db, retail: db, warehouse: db })

  function as(account: AccountName) {
    const headers = { ZELSessionSID: openSession(db, ACCOUNTS[account].id) }
    return async <Reply = Envelope<unknown>>(
      path: string,
      sent?: object,
    ): Promise<Answer<Reply>> => {
      const body = JSON.stringify(sent)
      const response = await app.request(`/zel${path}`, { method: 'POST', headers, body })
      return response.json()
    }
  }

  return { db, app, asOwner: as('owner'), asSalesperson: as('salesperson') }
}
