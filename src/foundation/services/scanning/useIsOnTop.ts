import { computed, inject } from 'vue'
import { currentVisit, visitKey } from '@/foundation/platform/visits'
import { dialogs, windowKey } from '@/foundation/platform/windows/windows'

/** Whether nothing lies over the screen or window in which the calling component stands. */
export function useIsOnTop() {
  const visit = inject(visitKey, undefined)
  const ownWindow = inject(windowKey, undefined)
  const isShown = computed(() => visit === currentVisit())
  const isOnTop = computed(() => {
    const layers = [...(visit?.windows ?? []), ...dialogs]
    return isShown.value && layers[layers.length - 1] === ownWindow
  })
  return { isShown, isOnTop }
}
