/*
 * Turns two-finger touches into zoom values: the start of a pinch fixes the zoom per pixel of
 * finger distance, and later moves multiply the current distance by it.
 */
import type { Ref } from 'vue'

function spanOf({ touches }: TouchEvent): number | undefined {
  const [one, other] = [touches.item(0), touches.item(1)]
  if (!one || !other) return undefined
  return Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY)
}

/** The listeners with which two fingers zoom. One finger is left to scroll. */
export function usePinch(zoom: Readonly<Ref<number>>, zoomTo: (zoom: number) => void) {
  let zoomPerPixel = 0

  return {
    touchstart(event: TouchEvent) {
      const span = spanOf(event)
      if (span) zoomPerPixel = zoom.value / span
    },
    touchmove(event: TouchEvent) {
      const span = spanOf(event)
      if (!span) return
      if (event.cancelable) event.preventDefault()
      // Begun at zoom 1 with fingers 100 px apart, 150 px gives 1.5.
      zoomTo(span * zoomPerPixel)
    },
  }
}
