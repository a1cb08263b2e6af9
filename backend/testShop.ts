import { existsSync, renameSync } from 'node:fs'
import path from 'node:path'
import { inject } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import { createStandIn } from './app'
import type { SampleShop } from './frame/area'
import { Database } from './frame/database'
import { ACCOUNTS, type AccountName } from './session/accounts'
import { openSession } from './session/sessions'
import { openShop } from './shops'

/** What this back end answers, it answers whole. */
export type Answer<Reply> =
  Reply extends Envelope<infer Payload> ? Reply & { object: Payload } : Reply

/** The first test that needs a shop makes it for the whole run. */
function sampleFile(shop: SampleShop): string {
  const file = path.join(inject('runFolder'), `${shop}.db`)
  if (!existsSync(file)) {
    const own = `${file}-${process.pid}`
    openShop(own, { shop }).close()
    renameSync(own, file)
  }
  return file
}

/** Copying a shop takes a tenth of the time that making one does. */
function copyOf(file: string): Database {
  const db = new Database(':memory:')
  db.run('ATTACH ? AS sample', file)
  const parts = db.all<{ type: string; name: string; sql: string }>(
    "SELECT type, name, sql FROM sample.sqlite_schema WHERE sql <> '' AND name NOT LIKE 'sqlite_%'",
  )
  const tables = parts.filter(({ type }) => type === 'table')
  // The last ids come first: a table that is filled before them starts a count of its own.
  const names = ['sqlite_sequence', ...tables.map(({ name }) => name)]
  const script = [
    ...tables.map(({ sql }) => sql),
    ...names.map((name) => `INSERT INTO main.${name} SELECT * FROM sample.${name}`),
    ...parts.filter(({ type }) => type !== 'table').map(({ sql }) => sql),
  ]
  db.exec('PRAGMA foreign_keys = OFF')
  db.transaction(() => db.exec(script.join(';')))
  db.exec('DETACH sample; PRAGMA foreign_keys = ON')
  return db
}

/** A new shop in memory, with a way to call it as one of its staff. */
export function testShop(shop: SampleShop = 'web') {
  const db = copyOf(sampleFile(shop))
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

  return { db, app, as, asOwner: as('owner'), asSalesperson: as('salesperson') }
}
