import { type Ref, watch } from 'vue'
import { useLoad } from '@/foundation/platform'

/** What is loaded for a record each time that arrives. The screen does without it meanwhile. */
export function useBesides<Main, Data>(
  main: Readonly<Ref<Main | undefined>>,
  request: (main: Main) => Promise<Data> | false,
) {
  const besides = useLoad(async () => (main.value && request(main.value)) || undefined)
  watch(main, besides.reload)
  return besides
}
