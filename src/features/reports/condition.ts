import { lruPersistCache, type PersistCacheValues } from '@/foundation/core/lruPersistCache'
import { isRecord } from '@/foundation/core/keyValueStore'

type ConditionKey = {
  [Key in keyof PersistCacheValues]: PersistCacheValues[Key] extends string ? Key : never
}[keyof PersistCacheValues]

/** What a caller has left for the report that it opens. It counts for that one visit. */
export function takeCondition(key: ConditionKey): object | undefined {
  const text = lruPersistCache.get(key)
  lruPersistCache.remove(key)
  if (!text) return undefined
  const condition: unknown = JSON.parse(text)
  return isRecord(condition) ? condition : undefined
}
