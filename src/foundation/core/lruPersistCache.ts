import { onSessionEnd } from './appContext'

/** What screens remember in memory between visits, such as search conditions. Declared by merging. @public */
export interface PersistCacheValues {}

const kept = new Map<keyof PersistCacheValues, unknown>()

export const lruPersistCache = {
  get: <Key extends keyof PersistCacheValues>(key: Key) =>
    kept.get(key) as PersistCacheValues[Key] | undefined,
  put<Key extends keyof PersistCacheValues>(key: Key, value: PersistCacheValues[Key]) {
    kept.set(key, value)
  },
  remove(key: keyof PersistCacheValues) {
    kept.delete(key)
  },
  removeAll() {
    kept.clear()
  },
}

onSessionEnd(lruPersistCache.removeAll)
