import { shallowRef, type Component } from 'vue'
import { offered } from '@/foundation/platform'

/** Whom the order is for. `clientId` 0 is an anonymous buyer. */
export interface AssistedOrder {
  clientId: number
}

/** Nothing until it has been loaded. An order can do without it. */
export function useOrderAssistant() {
  const assistant = shallowRef<Component<AssistedOrder>>()
  offered('orderAssistant')[0]?.().then(
    (loaded) => (assistant.value = loaded.default),
    () => undefined,
  )
  return assistant
}
