import { computed, type ComputedRef } from 'vue'
import { useScreen } from '@/foundation/platform'

/** A figure over all SKUs. It rests while a window covers the form, so typing there stays quick. */
export function useSummary<Summary>(summarise: () => Summary): ComputedRef<Summary> {
  const { isOnTop } = useScreen()
  return computed((last) => (isOnTop.value || last === undefined ? summarise() : last))
}
