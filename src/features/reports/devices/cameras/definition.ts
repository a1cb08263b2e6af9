import { ref } from 'vue'
import { userKey } from '@/foundation/core/accountStore'
import { localStore } from '@/foundation/core/keyValueStore'
import { useScreen } from '@/foundation/platform'
import { showActions } from '@/foundation/widgets'
import { type Definition, DEFINITIONS } from './rules'

/** How sharp the live picture is, as the user last chose it on this device. */
export function useDefinition() {
  const key = userKey('monitorLiveType')
  const read = (): Definition => (localStore.get(key) === 'hd.live' ? 'hd.live' : 'live')
  const liveType = ref(read())
  // The other screen that offers the choice may have changed it meanwhile.
  useScreen().onEnter(() => (liveType.value = read()))

  function choose(value: Definition) {
    if (value === liveType.value) return
    liveType.value = value
    localStore.set(key, value)
  }

  const showSheet = (options?: Parameters<typeof showActions>[1]) =>
    showActions(
      DEFINITIONS.map(({ value, text }) => ({
        text: value === liveType.value ? `${text}(当前选择)` : text,
        run: () => choose(value),
      })),
      options,
    )

  return { liveType, showSheet }
}
