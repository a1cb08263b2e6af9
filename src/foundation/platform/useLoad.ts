import { onScopeDispose, ref, shallowRef, watch, type WatchSource } from 'vue'
import { RequestError } from '@/foundation/core/http'
import { useSpinner } from './busy'
import { messageOf, reportFailure } from './failures'

interface LoadOptions {
  /** What is asked for, such as a period. The record is loaded anew when it changes. */
  query?: WatchSource<unknown>
}

/**
 * Loads one record at once, and again on `reload`. The old record stays while the next is on its
 * way. An overtaken reply is dropped.
 */
export function useLoad<Data>(request: () => Promise<Data>, { query }: LoadOptions = {}) {
  const data = shallowRef<Data>()
  const loading = ref(false)
  /** Why the latest load failed. */
  const failure = ref<string>()

  /** The record answers a former query, or has changed since. */
  const isOutdated = ref(false)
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
      isOutdated.value = false
    } catch (error) {
      if (attempt !== latest) return
      // It would pass for the new one.
      if (isOutdated.value) data.value = undefined
      failure.value = messageOf(error)
      // Without a record the screen shows the failure in its place; with one, it would go unseen.
      if (data.value !== undefined || !(error instanceof RequestError)) reportFailure(error)
    } finally {
      if (attempt === latest) loading.value = false
    }
  }

  /**
   * For a record that is no longer as it is shown, such as one whose state was just changed: nothing can
   * be done with the old one while the next is on its way, nor if that never comes.
   */
  function renew(): Promise<void> {
    isOutdated.value = true
    return reload()
  }

  useSpinner(() => isOutdated.value && loading.value && data.value !== undefined)
  if (query) watch(query, renew)
  void reload()
  return { data, loading, failure, reload, renew }
}
