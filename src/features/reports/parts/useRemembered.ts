import { shallowRef, watch } from 'vue'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'

/** A choice that this device keeps for the user. `revive` makes sense of what was kept. */
export function useRemembered<Choice extends object>(
  name: string,
  revive: (kept: Record<string, unknown>) => Choice,
) {
  const last = remembered(name, { for: 'user', as: isRecord })
  const choice = shallowRef(revive(last.value ?? {}))
  watch(choice, (chosen) => (last.value = { ...chosen }))
  return choice
}
