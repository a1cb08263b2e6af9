import { onScopeDispose, shallowRef } from 'vue'

/** A finger that moves further than this is scrolling. */
const SLACK_PIXELS = 10
const ENDINGS = ['touchend', 'touchcancel', 'mouseup', 'dragstart']
const MOVES = ['touchmove', 'mousemove']
const LISTENING = { capture: true, passive: true }

function pointOf(event: Event) {
  const point = event instanceof MouseEvent ? event : (event as TouchEvent).touches[0]
  return { x: point?.clientX ?? 0, y: point?.clientY ?? 0 }
}

/** The tap that ends a touch would land on whatever the long press has opened under the finger. */
function preventTapOnLift(touched: EventTarget | null) {
  const ends = ['touchend', 'touchcancel']
  function onEnd(event: Event) {
    if (event.cancelable) event.preventDefault()
    for (const name of ends) touched?.removeEventListener(name, onEnd)
  }
  for (const name of ends) touched?.addEventListener(name, onEnd)
}

/**
 * Runs `hold` when a finger or the mouse has rested on something for `duration` milliseconds.
 * Call `press` on `touchstart` and `mousedown`, and `swallowClick` on `click.capture`.
 */
export function useLongPress<Target>(
  hold: (target: Target) => unknown,
  duration = 600,
  countingFrom = duration / 2,
) {
  /** What has been held for a while, so that it can show that something is coming. */
  const counting = shallowRef<Target>()
  let timers: number[] = []
  let start = { x: 0, y: 0 }
  let wasHeld = false

  function onMove(event: Event) {
    const { x, y } = pointOf(event)
    if (Math.hypot(x - start.x, y - start.y) > SLACK_PIXELS) reset()
  }

  function reset() {
    timers.forEach((timer) => clearTimeout(timer))
    counting.value = undefined
    for (const name of ENDINGS) window.removeEventListener(name, reset, LISTENING)
    for (const name of MOVES) window.removeEventListener(name, onMove, LISTENING)
  }
  onScopeDispose(reset)

  function press(event: Event, target: Target) {
    reset()
    wasHeld = false
    start = pointOf(event)
    for (const name of ENDINGS) window.addEventListener(name, reset, LISTENING)
    for (const name of MOVES) window.addEventListener(name, onMove, LISTENING)
    timers = [
      window.setTimeout(() => (counting.value = target), countingFrom),
      window.setTimeout(() => {
        reset()
        wasHeld = true
        if (event.type === 'touchstart') preventTapOnLift(event.target)
        hold(target)
      }, duration),
    ]
  }

  /** Letting go after a long press is no tap. */
  function swallowClick(event: Event) {
    if (wasHeld) event.stopPropagation()
    wasHeld = false
  }

  return { counting, press, swallowClick }
}
