import { onScopeDispose, watch } from 'vue'
import { currentVisit } from './visits'
import { dialogs } from './windows/windows'

export const DOUBLE_TAP_MS = 350

/** A finger never meets the same spot twice, but the middles of two buttons lie further apart. */
const SAME_PLACE_PX = 32

/** A busy page hears of a tap late, but never so late. */
const LONGEST_WAIT_MS = 10_000

/** When the finger met the screen. Some web views have another clock for that than for the page. */
function timeOf({ timeStamp }: Event): number {
  const now = performance.now()
  return Math.abs(now - timeStamp) < LONGEST_WAIT_MS ? timeStamp : now
}

/** What a tap meets first: a dialog, a window or the screen itself. */
function topLayer() {
  const layers = [currentVisit(), ...(currentVisit()?.windows ?? []), ...dialogs]
  return layers[layers.length - 1]
}

/**
 * Drops the second half of a double tap when the first has brought up or uncovered something else
 * under the finger: the user has not read it yet. One place does this for every screen and window.
 */
export function useDoubleTapGuard(): void {
  let changedAt = -Infinity
  watch(topLayer, () => (changedAt = performance.now()), { flush: 'post' })

  /** The last tap that was let through. */
  let last = { x: -Infinity, y: -Infinity, time: -Infinity }
  let isTouch = false
  const onTouch = () => (isTouch = true)

  function onClick(event: MouseEvent) {
    // A key and a script click without a place.
    if (event.detail === 0) return
    const { clientX: x, clientY: y } = event
    const isSamePlace = Math.hypot(x - last.x, y - last.y) < SAME_PLACE_PX
    // Web views count the taps of a mouse, but not all of them those of a finger.
    const mayBeSecond = isTouch || event.detail > 1
    const time = timeOf(event)
    const hasChanged = changedAt > last.time && time - changedAt <= DOUBLE_TAP_MS
    isTouch = false
    if (mayBeSecond && isSamePlace && hasChanged) {
      event.preventDefault()
      event.stopImmediatePropagation()
    } else {
      last = { x, y, time }
    }
  }

  // On the window, so that nothing in the page hears of the tap before.
  window.addEventListener('touchstart', onTouch, { capture: true, passive: true })
  window.addEventListener('click', onClick, true)
  onScopeDispose(() => {
    window.removeEventListener('touchstart', onTouch, true)
    window.removeEventListener('click', onClick, true)
  })
}
