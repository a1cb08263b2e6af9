import { vi } from 'vitest'
import { ACCOUNTS } from './session/accounts'
import { openSession } from './session/sessions'
import { testShop } from './testShop'

/** Lets the app's own requests reach a shop in memory, as its owner, in an `….whole.test.ts`. */
export function connectShop() {
  const { db, app } = testShop()
  const ZELSessionSID = openSession(db, ACCOUNTS.owner.id)
  vi.stubGlobal('fetch', (address: string, { method, body, headers }: RequestInit) => {
    const sent = { ...Object.fromEntries(new Headers(headers)), ZELSessionSID }
    return app.request(new URL(address, location.href).href, { method, body, headers: sent })
  })
  return db
}
