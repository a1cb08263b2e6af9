import { onSessionEnd } from '../appContext'
import { isRecord } from '../keyValueStore'
import { StatusCode } from './replies'
import { isRefused } from './requestError'

const CAPACITY = 30

/** Replies as JSON text, by address. A `Map` keeps its order, so the least recently used is first. */
const replies = new Map<string, Promise<string>>()

/** Readers of one address share one request, and each gets a copy of its own. */
export async function readThroughCache<Body>(address: string, load: () => Promise<Body>) {
  const reply = replies.get(address) ?? load().then((body) => JSON.stringify(body))
  replies.delete(address)
  replies.set(address, reply)
  for (const stale of [...replies.keys()].slice(0, -CAPACITY)) replies.delete(stale)

  const forget = () => replies.get(address) === reply && replies.delete(address)
  try {
    const body: unknown = JSON.parse(await reply)
    // A kept "no" would make every later try fail without asking.
    if (isRecord(body) && body.statusCode === StatusCode.failure) forget()
    return body as Body
  } catch (error) {
    forget()
    throw error
  }
}

export const lruCache = {
  /** Drops the reply of an address, together with those that only add a query to it. */
  remove(address: string) {
    for (const key of [...replies.keys()]) {
      if (key.startsWith(address) && /^([?&]|$)/.test(key.slice(address.length)))
        replies.delete(key)
    }
  },
  removeAll: () => replies.clear(),
}

/** What was refused may have been chosen from a list that a colleague has changed since. */
export function forgetListsIfRefused(error: unknown): void {
  if (isRefused(error)) lruCache.removeAll()
}

onSessionEnd(lruCache.removeAll)
