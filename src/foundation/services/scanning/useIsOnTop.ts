/*
 * Tells from the current visit, its windows and the dialogs how far the calling component is
 * covered. Each computed value is stricter than the one before.
 */
import { computed, inject } from 'vue'
import { currentVisit, visitKey } from '@/foundation/platform/visits'
import { dialogs, windowKey } from '@/foundation/platform/windows/windows'

/** Whether nothing but notices lies over the screen or window of the calling component. */
export function useIsOnTop() {
  const visit = inject(visitKey, undefined)
  const ownWindow = inject(windowKey, undefined)
  const isShown = computed(() => visit === currentVisit())
  const isOnTop = computed(() => {
    const layers = [...(visit?.windows ?? []), ...dialogs.filter(({ isNotice }) => !isNotice)]
    // Without layers the last one is undefined, which equals `ownWindow` for a caller outside any
    // window.
    return isShown.value && layers[layers.length - 1] === ownWindow
  })
  const isBare = computed(() => isOnTop.value && !dialogs.some(({ isNotice }) => isNotice))
  return { isShown, isOnTop, isBare }
}
