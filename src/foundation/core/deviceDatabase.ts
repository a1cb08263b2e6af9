import type { IDBPDatabase } from 'idb'

export const hasDeviceDatabase = () => typeof indexedDB !== 'undefined'

/** After some starts a web view lets its databases hang. Who can do without one waits no longer. */
export const DATABASE_PATIENCE_MS = 4000

/** Gives the function that opens a database of one store, once. After a failure it tries anew. */
export function deviceDatabase(name: string, store: string, keyPath: string | string[]) {
  let opened: Promise<IDBPDatabase> | undefined
  const forget = () => void (opened = undefined)

  async function open() {
    const { openDB } = await import('idb')
    return openDB(name, undefined, {
      upgrade: (db) => void db.createObjectStore(store, { keyPath }),
      terminated: forget,
    })
  }

  return () => {
    if (!opened) (opened = open()).catch(forget)
    return opened as Promise<IDBPDatabase>
  }
}
