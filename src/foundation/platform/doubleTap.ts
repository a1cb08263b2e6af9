import { onScopeDispose, watch } from 'vue'
import { currentVisit } from './visits'
import { dialogs } from './windows/windows'

export const DOUBLE_TAP_MS = 350

/** A finger never meets the same spot twice, but the middles of two buttons lie further apart. */
const SAME_PLACE_PX = 32

/** iOS 12 knows no pointers, and no mouse either. */
const FINGER_DOWN = 'PointerEvent' in window ? 'pointerdown' : 'touchstart'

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

interface Tap {
  x: number
  y: number
  time: number
  /** The button or row that was tapped. What it shows may be drawn anew. */
  control: Element
  /** The row of a long list that it belongs to. Its elements pass on to other rows. */
  row?: string | null
  /** Its switch or tick, if it has one, and how that stood before. */
  toggle: Element | null
  state?: string | null
}

function controlOf({ target }: Event): Element {
  if (!(target instanceof Element)) return document.body
  return target.closest('button, a, label, li, [role]:not(.screen)') ?? target
}

const rowOf = (control: Element) => control.closest('[data-key]')?.getAttribute('data-key')

const stateOf = (toggle: Element | null) =>
  toggle?.getAttribute('aria-checked') ?? toggle?.getAttribute('aria-pressed')

function toggleIn(control: Element) {
  const toggles = '[aria-checked], [aria-pressed]'
  const toggle = control.matches(toggles) ? control : control.querySelector(toggles)
  return { toggle, state: stateOf(toggle) }
}

let changedAt = -Infinity

/** Something of the phone's own comes up over the app, such as its dialler. */
export function noteCover(): void {
  changedAt = performance.now()
}

/** The tap that answers one of the phone's own dialogs is not heard here, but its second half may be. */
export const nativeDialogs = { answeredAt: -Infinity }

/**
 * Drops the second half of a double tap when the first has changed what lies under the finger, so
 * that both do what one tap does. It may have
 * - brought up or uncovered a window or a screen, which the user has not read yet,
 * - removed a row, in whose place the next one lies now. Where rows are keyed by their position, the
 *   key holds their number too, so that the next row has elements of its own,
 * - turned a switch or a tick, which the second would turn back.
 * Keys and steppers stay what they are, and hear each tap. One tap is dropped too when its row shows
 * another record by the time the finger lifts.
 */
export function useDoubleTapGuard(): void {
  watch(topLayer, noteCover, { flush: 'post' })

  /** The last tap that was let through. */
  let last: Tap | undefined
  /** What the finger came down on. A list may have changed by the time it lifts. */
  let pressed: { row?: string | null } | undefined
  const onFingerDown = (event: Event) => (pressed = { row: rowOf(controlOf(event)) })
  let isTouch = false
  const onTouch = () => (isTouch = true)

  function isSecondHalf(event: MouseEvent): boolean {
    // Web views count the taps of a mouse, but not all of them those of a finger.
    if (!(isTouch || event.detail > 1)) return false
    const time = timeOf(event)
    if (time - nativeDialogs.answeredAt <= DOUBLE_TAP_MS) return true
    if (!last) return false
    if (Math.hypot(event.clientX - last.x, event.clientY - last.y) >= SAME_PLACE_PX) return false
    if (changedAt > last.time && time - changedAt <= DOUBLE_TAP_MS) return true
    if (time - last.time > DOUBLE_TAP_MS) return false
    const hasTurned = stateOf(last.toggle) !== last.state && controlOf(event) === last.control
    const isGone = !last.control.isConnected || rowOf(last.control) !== last.row
    return hasTurned || isGone
  }

  function onPress(event: MouseEvent) {
    // A field would take the focus, and bring up the keyboard.
    if (isSecondHalf(event)) event.preventDefault()
  }

  function onClick(event: MouseEvent) {
    const control = controlOf(event)
    // The spinner holds a tap off, which then counts for nothing. The next may be on time.
    if (control.matches('[role="progressbar"]')) return
    if (event.detail === 0) {
      // A key and a script click without a place. So does a row that hands its tap on to its switch.
      if (last) last = { ...last, ...toggleIn(control) }
      return
    }
    const isMeantForOther = pressed && pressed.row !== rowOf(control)
    pressed = undefined
    if (isMeantForOther || isSecondHalf(event)) {
      event.preventDefault()
      event.stopImmediatePropagation()
    } else {
      const { clientX: x, clientY: y } = event
      last = { x, y, time: timeOf(event), control, row: rowOf(control), ...toggleIn(control) }
    }
    isTouch = false
  }

  // On the window, so that nothing in the page hears of the tap before.
  window.addEventListener('touchstart', onTouch, { capture: true, passive: true })
  window.addEventListener(FINGER_DOWN, onFingerDown, { capture: true, passive: true })
  window.addEventListener('mousedown', onPress, true)
  window.addEventListener('click', onClick, true)
  onScopeDispose(() => {
    window.removeEventListener('touchstart', onTouch, true)
    window.removeEventListener(FINGER_DOWN, onFingerDown, true)
    window.removeEventListener('mousedown', onPress, true)
    window.removeEventListener('click', onClick, true)
  })
}
