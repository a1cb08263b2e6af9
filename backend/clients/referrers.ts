/*
 * Keeps at most one referrer for a client, so that referrers form chains that climb from one
 * client to the next. The seed and the update endpoint both write through `setReferrer`, which
 * holds the rules of a valid chain. `referrerOf` reads one step up, and `isAbove` climbs the whole
 * chain.
 */
import { readClient } from '../books/clients'
import { CLIENTS } from '../books/seed/fixed'
import { type Area, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import { memberIdOf } from './records/read'

export interface Referrer {
  id: number
  clientName: string
}

/** Who brought this client to the micro-shop, and earns a commission on what she buys there. */
export const referrerOf = (db: Database, clientId: number) =>
  db.get<Referrer>(
    `SELECT clients.id, clientName FROM clientReferrers
     JOIN clients ON clients.id = upstreamClientId WHERE clientId = ?`,
    clientId,
  )

/**
 * Tells whether `clientId` stands somewhere above `other`, which is why the values are bound in
 * the reverse of the parameters' order. If 2 referred 1 and 3 referred 2, asking for 3 above 1
 * collects 2, then 3, and finds it. UNION drops ids already collected, so the climb ends even on a
 * ring.
 */
const isAbove = (db: Database, clientId: number, other: number) =>
  !!db.value(
    `WITH RECURSIVE above(id) AS (
       SELECT upstreamClientId FROM clientReferrers WHERE clientId = ?
       UNION SELECT upstreamClientId FROM clientReferrers JOIN above ON clientId = above.id
     ) SELECT 1 FROM above WHERE id = ?`,
    other,
    clientId,
  )

/** These requests tell the reason in `object`. */
const refuseReferrer = (reason: string) => refuse(reason, { object: reason })

function setReferrer(db: Database, clientId: number, upstreamClientId: number): Referrer {
  const [client, referrer] = [readClient(db, clientId), readClient(db, upstreamClientId)]
  // The chain of a client does not list herself, so `isAbove` would miss this case.
  if (client.id === referrer.id) refuseReferrer('不可以选择同个客户作为推荐人')
  if (!memberIdOf(db, client.id) || !memberIdOf(db, referrer.id)) {
    refuseReferrer('分销上级和下级都需要已经绑定线上微商城会员账号')
  }
  // With 2 above 1 and 3 above 2, making 1 the referrer of 3 would close a ring.
  if (isAbove(db, client.id, referrer.id)) refuseReferrer('该客户的推荐人链中已有当前客户')
  // `clientId` is the primary key, so a second choice replaces the first.
  db.run('INSERT OR REPLACE INTO clientReferrers VALUES (?, ?)', client.id, referrer.id)
  return referrer
}

const PATH = '/admin/inner/distributionMemberUpstream'

export const referrersArea: Area = {
  schema: `
    CREATE TABLE clientReferrers (
      clientId INTEGER PRIMARY KEY REFERENCES clients ON DELETE CASCADE,
      upstreamClientId INTEGER NOT NULL REFERENCES clients ON DELETE CASCADE
    );`,
  seed(db) {
    setReferrer(db, CLIENTS.debtor.id, CLIENTS.member.id)
    setReferrer(db, CLIENTS.regular.id, CLIENTS.debtor.id)
  },
  endpoints: [
    endpoint(`${PATH}/getClientReferrer.ac`, 'clientView', ({ db, input }) => {
      const clientId = input.requiredNumber('clientId')
      const referrer = referrerOf(db, clientId)
      // A client without a referrer gets 0 and an empty name.
      return ok({ clientId, upstreamClientId: referrer?.id ?? 0, name: referrer?.clientName ?? '' })
    }),
    endpoint(`${PATH}/updateClientReferrer.ac`, 'clientEdit', ({ db, input }) => {
      const [clientId, upstreamClientId] = [
        input.requiredNumber('clientId'),
        input.requiredNumber('upstreamClientId'),
      ]
      return ok(setReferrer(db, clientId, upstreamClientId).clientName)
    }),
    endpoint(`${PATH}/deleteClientReferrer.ac`, 'clientEdit', ({ db, input }) => {
      db.run('DELETE FROM clientReferrers WHERE clientId = ?', input.requiredNumber('clientId'))
      return ok()
    }),
  ],
}
