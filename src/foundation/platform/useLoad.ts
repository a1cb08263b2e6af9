import { onScopeDispose, ref, shallowRef, watch, type WatchSource } from 'vue'
import { RequestError } from '@/foundation/core/http'
import { messageOf, reportFailure } from './failures'

interface LoadOptions {
  /** What is asked for, such as a period. The record is loaded anew when it changes. */
  query?: WatchSource<unknown>
}

/**
 * Loads one record at once, and again on `reload`. The old record stays while the next is on its
 * way, and an overtaken reply is dropped.
 */
export function useLoad<Data>(request: () => Promise<Data>, { query }: LoadOptions = {}) {
  const data = shallowRef<Data>()
  const loading = ref(false)
  /** Why the latest load failed. */
  const failure = ref<string>()

  /** The record answers a former query. */
  let isOutdated = false
  let latest = 0
  onScopeDispose(() => latest++)

  async function reload(): Promise<void> {
    const attempt = ++latest
    loading.value = true
    failure.value = undefined
    try {
      const loaded = await request()
      if (attempt !== latest) return
      data.value = loaded
      isOutdated = false
    } catch (error) {
      if (attempt !== latest) return
      // It would pass for the answer to the new query.
      if (isOutdated) data.value = undefined
      failure.value = messageOf(error)
      // Without a record the screen shows the failure in its place; with one, it would go unseen.
      if (data.value !== undefined || !(error instanceof RequestError)) reportFailure(error)
    } finally {
      if (attempt === latest) loading.value = false
    }
  }

  if (query) {
    watch(query, () => {
      isOutdated = true
      return reload()
    })
  }
  void reload()
  return { data, loading, failure, reload }
}
