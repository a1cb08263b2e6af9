import { AppContext, onSessionEnd } from './appContext'
import { isRecord, localStore } from './keyValueStore'
import { isEX } from './serverConfig'

/** The key under which this device keeps something for the signed-in user. */
export const userKey = (name: string) => `${name}${AppContext.mainUserInfo?.id ?? ''}`

/** The same where a visitor of the demonstration must not pass for the real user with her id. */
export const serverUserKey = (name: string) => userKey(isEX() ? `${name}ex` : name)

/** The same for her company, or for the one that `id` names. */
export const companyKey = (name: string, id?: number | string) =>
  `${name}${id ?? AppContext.mainUserInfo?.cid ?? ''}`

/** Keeps a text on the device for one company: the signed-in one, unless `id` names another. */
export function setLocalStorageWidthUser(key: string, text: string, id?: number | string): boolean {
  return key !== '' && localStore.set(companyKey(key, id), text)
}

export function getLocalStorageWidthUser(key: string, id?: number | string): string | undefined {
  return key === '' ? '' : localStore.get(companyKey(key, id))
}

const MAX_ACCOUNTS = 5

/** Reads, or with a value writes, what this device keeps under `name` for the remembered account. */
export function localStorageByAccount(name: string, ...written: [value?: unknown]): unknown {
  const account = localStore.get('account') ?? ''
  const entries = (localStore.getJson<unknown[]>(name, Array.isArray) ?? []).filter(isRecord)
  const own = entries.find((entry) => String(entry.account) === account)
  if (written.length === 0) return own?.value

  const [value] = written
  if (own) own.value = value
  else entries.push({ account, value })
  localStore.setJson(name, entries.slice(-MAX_ACCOUNTS))
  return value
}

/** What screens remember in memory between visits, such as search conditions. Declared by merging. @public */
export interface PersistCacheValues {}

const remembered = new Map<keyof PersistCacheValues, unknown>()

export const lruPersistCache = {
  get: <Key extends keyof PersistCacheValues>(key: Key) =>
    remembered.get(key) as PersistCacheValues[Key] | undefined,
  put<Key extends keyof PersistCacheValues>(key: Key, value: PersistCacheValues[Key]) {
    remembered.set(key, value)
  },
  remove(key: keyof PersistCacheValues) {
    remembered.delete(key)
  },
  removeAll() {
    remembered.clear()
  },
}

onSessionEnd(lruPersistCache.removeAll)
