import type { IDBPDatabase } from 'idb'
import { DATABASE_PATIENCE_MS, deviceDatabase, hasDeviceDatabase } from './deviceDatabase'
import { localStore } from './keyValueStore'
import { sleep } from './time/clock'

const STORE = 'texts'

interface KeptText {
  name: string
  text: string
  /** When it was written, in milliseconds. */
  at: number
}

const openTexts = deviceDatabase('lastingTexts', STORE, 'name')
let isSilent = !hasDeviceDatabase()
/** Ends with the answer that came too late, if one is still to come. */
let silence: Promise<unknown> | undefined

const SILENT: unique symbol = Symbol('silent')

/** Gives nothing where the device has no database, or while it does not answer. */
async function inDatabase<Result>(work: (db: IDBPDatabase) => Promise<Result>) {
  if (isSilent) return undefined
  const answering = openTexts()
    .then(async (db) => ({ result: await work(db) }))
    // It is full, damaged, or switched off in a private window.
    .catch(() => undefined)
  const answer = await Promise.race([
    answering,
    sleep(DATABASE_PATIENCE_MS).then((): typeof SILENT => SILENT),
  ])
  if (answer !== SILENT) return answer
  isSilent = true
  silence = answering.then(() => {
    isSilent = false
    silence = undefined
  })
  return undefined
}

/** Ends when the change is on the disk, where a killed app or an empty battery cannot take it. */
function change(put: KeptText | undefined, name: string) {
  return inDatabase(async (db) => {
    const transaction = db.transaction(STORE, 'readwrite', { durability: 'strict' })
    const changing = put ? transaction.store.put(put) : transaction.store.delete(name)
    // A page that is going would take back what is not committed. Old web views do it by themselves.
    if ('commit' in IDBTransaction.prototype) transaction.commit()
    await Promise.all([changing, transaction.done])
  })
}

/** In `localStore` the time stands before the text. What an older version has left there has none. */
const toLocal = (text: string) => `${Date.now()}|${text}`

function readLocal(name: string): KeptText {
  const [, at = '0', text = ''] = /^(?:(\d+)\|)?([^]*)$/.exec(localStore.get(name) ?? '') ?? []
  return { name, text, at: Number(at) }
}

/** What is on its way to the database: the newest text under each name. */
const underWay = new Map<string, { text: string }>()
const keepLocally = (name: string, text: string) => localStore.set(name, toLocal(text))

/** The page may be gone before the database has answered. */
let isPageGoing = false

function followPage(event: Event): void {
  isPageGoing = event.type === 'pagehide' || document.visibilityState === 'hidden'
  if (isPageGoing) underWay.forEach(({ text }, name) => keepLocally(name, text))
}

function watchPage(): void {
  // Adding the same listener again does nothing.
  for (const type of ['pagehide', 'pageshow']) window.addEventListener(type, followPage)
  document.addEventListener('visibilitychange', followPage)
}

/** Tells whether the text was kept. */
async function set(name: string, text: string): Promise<boolean> {
  watchPage()
  const own = { text }
  underWay.set(name, own)
  if (isPageGoing) keepLocally(name, text)
  const isKept = await change({ name, text, at: Date.now() }, name)
  // A newer write decides what stays outside the database.
  if (underWay.get(name) !== own) return true
  underWay.delete(name)
  if (!isKept) return keepLocally(name, text)
  localStore.remove(name)
  return true
}

async function remove(name: string): Promise<void> {
  underWay.delete(name)
  localStore.remove(name)
  await change(undefined, name)
}

/** All texts whose names begin so, by name. */
async function find(prefix: string): Promise<Map<string, string>> {
  const range = () => IDBKeyRange.bound(prefix, `${prefix}\uffff`)
  const inside = await inDatabase((db): Promise<KeptText[]> => db.getAll(STORE, range()))
  const found = new Map(inside?.result.map((kept) => [kept.name, kept]))
  // An older version, a page's last moment or a failed database has left these outside.
  for (const name of localStore.keys().filter((key) => key.startsWith(prefix))) {
    const left = readLocal(name)
    if (left.at < (found.get(name)?.at ?? 0)) {
      localStore.remove(name)
    } else {
      found.set(name, left)
      await set(name, left.text)
    }
  }
  return new Map([...found.values()].map(({ name, text }) => [name, text]))
}

/**
 * Kept across runs of the app like `localStore`, whose changes reach the disk up to a minute late: a
 * phone that kills the app takes them along. Without a database `localStore` does what it can.
 */
export const lastingStore = { find, set, remove, endOfSilence: () => silence }
