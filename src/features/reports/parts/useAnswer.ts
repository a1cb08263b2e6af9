import { watch } from 'vue'
import { useLoad, useScreen } from '@/foundation/platform'
import type { StaleMarks } from '@/foundation/platform/events'

/**
 * The figures that answer one question. They are read anew when something has moved them, and when the
 * same question is asked once more: whoever taps "今天" again wants to know how things stand by now.
 * For another question the component begins anew, with the query as its key.
 */
export function useAnswer<Query, Data>(
  query: () => Query,
  request: (query: Query) => Promise<Data>,
  movedBy: readonly (keyof StaleMarks)[],
) {
  const load = useLoad(() => request(query()))
  useScreen().onStale(movedBy, load.reload)
  watch(query, load.reload)
  return load
}
