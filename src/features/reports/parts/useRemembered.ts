import { shallowRef, watch } from 'vue'
import { userKey } from '@/foundation/core/accountStore'
import { isRecord, localStore } from '@/foundation/core/keyValueStore'

/** A choice that this device keeps for the user. `revive` makes sense of what was kept. */
export function useRemembered<Choice>(
  name: string,
  revive: (kept: Record<string, unknown>) => Choice,
) {
  const key = userKey(name)
  const choice = shallowRef(revive(localStore.getJson(key, isRecord) ?? {}))
  watch(choice, (chosen) => localStore.setJson(key, chosen))
  return choice
}
