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
 * way, under the spinner where it answers a former query. An overtaken reply is dropped.
 */
export function useLoad<Data>(request: () => Promise<Data>, { query }: LoadOptions = {}) {
  const data = shallowRef<Data>()
  const loading = ref(false)
  /** Why the latest load failed. */
  const failure = ref<string>()

  /** The record answers a former query. */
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
      // It would pass for the answer to the new query.
      if (isOutdated.value) data.value = undefined
      failure.value = messageOf(error)
      // Without a record the screen shows the failure in its place; with one, it would go unseen.
      if (data.value !== undefined || !(error instanceof RequestError)) reportFailure(error)
    } finally {
      if (attempt === latest) loading.value = false
    }
  }

  if (query) {
    useSpinner(() => isOutdated.value && loading.value && data.value !== undefined)
    watch(query, () => {
      isOutdated.value = true
      return reload()
    })
  }
  void reload()
  return { data, loading, failure, reload }
}
