import { onScopeDispose, ref, shallowRef } from 'vue'
import { RequestError } from '@/foundation/core/http'
import { messageOf, reportFailure } from './failures'

/**
 * Loads one record at once, and again on `reload`. The old record stays while the next is on its
 * way, and an overtaken reply is dropped.
 */
export function useLoad<Data>(request: () => Promise<Data>) {
  const data = shallowRef<Data>()
  const loading = ref(false)
  /** Why the latest load failed. */
  const failure = ref<string>()

  let latest = 0
  onScopeDispose(() => latest++)

  async function reload(): Promise<void> {
    const attempt = ++latest
    loading.value = true
    failure.value = undefined
    try {
      const loaded = await request()
      if (attempt === latest) data.value = loaded
    } catch (error) {
      if (attempt !== latest) return
      failure.value = messageOf(error)
      // Without a record the screen shows the failure in its place; with one, it would go unseen.
      if (data.value !== undefined || !(error instanceof RequestError)) reportFailure(error)
    } finally {
      if (attempt === latest) loading.value = false
    }
  }

  void reload()
  return { data, loading, failure, reload }
}
