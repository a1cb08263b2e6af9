import { computed, type ComputedRef } from 'vue'
import { useIsOnTop } from './scanning/useIsOnTop'

/** A figure over many records. It rests while a window covers it, so a tap there draws nothing unseen. */
export function useSummary<Summary>(summarise: () => Summary): ComputedRef<Summary> {
  const { isOnTop } = useIsOnTop()
  return computed((last) => (isOnTop.value || last === undefined ? summarise() : last))
}
