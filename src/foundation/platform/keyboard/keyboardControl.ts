import { onBeforeUnmount, onMounted, type Ref, watch } from 'vue'
import { pressBack } from '../backButton'
import { nextPaint } from '../nextPaint'
import type { Visit } from '../visits'

/** What is no button but acts as one, such as a row or a switch. */
const ACTS_AS_BUTTON = '[tabindex="0"][role]:not(button)'
const REACHABLE = 'button, input, textarea, select, a[href], iframe, [tabindex="0"]'
const SHOWN_WINDOWS = '.screen--shown > .window-frame, .screen-stack > .window-frame'

const isShown = (element: HTMLElement) => element.offsetParent !== null

/** What Tab reaches in an element, in the order of the page. */
export function tabStops(within: Element): HTMLElement[] {
  const controls = [...within.querySelectorAll<HTMLElement>(REACHABLE)]
  return controls.filter((control) => isShown(control) && !control.matches(':disabled'))
}

function topWindow(): HTMLElement | undefined {
  return [...document.querySelectorAll<HTMLElement>(SHOWN_WINDOWS)].filter(isShown).pop()
}

/** `inert` on what lies below would do this too, but restyles all of it whenever a window opens. */
function keepTabInWindow(event: KeyboardEvent) {
  const frame = topWindow()
  if (!frame) return
  const stops = tabStops(frame)
  if (event.shiftKey) stops.reverse()
  const focused = document.activeElement
  if (focused !== frame && frame.contains(focused) && focused !== stops[stops.length - 1]) return
  event.preventDefault()
  stops[0]?.focus()
}

/** The keys of the whole app, heard in one place so that a row needs no listener of its own. */
export function onAppKey(event: KeyboardEvent): void {
  const { key, target } = event
  if (event.defaultPrevented || event.isComposing) return
  if (key === 'Tab') keepTabInWindow(event)
  else if (event.repeat) return
  else if (key === 'Escape') void pressBack()
  else if (key === 'Enter' || key === ' ') {
    if (!(target instanceof HTMLElement && target.matches(ACTS_AS_BUTTON))) return
    event.preventDefault()
    target.click()
  }
}

/** On a phone, a field that got the focus back would bring up the keyboard unasked. */
const raisesKeyboard = (element: Element) =>
  element.matches('input:not([readonly]), textarea') && matchMedia('(hover: none)').matches

/** Gives the focus back, unless something else has it by now. */
function refocus(element: Element | null | undefined): void {
  if (!(element instanceof HTMLElement) || raisesKeyboard(element)) return
  const isFree = document.activeElement === document.body
  if (isFree && !element.closest('[aria-hidden="true"]')) element.focus({ preventScroll: true })
}

/**
 * A screen that opens takes the focus under its title, which a screen reader then reads out. One that
 * is shown again gives it back to what had it. A field that has focused itself meanwhile keeps it.
 */
export function useScreenFocus(
  frame: Readonly<Ref<HTMLElement | null>>,
  screen: { readonly shown: boolean; readonly visit: Visit },
) {
  async function takeFocus() {
    await nextPaint()
    if (!screen.shown || !frame.value) return
    const title = frame.value.querySelector('h1')?.textContent?.trim()
    if (title) frame.value.setAttribute('aria-label', title)
    refocus(screen.visit.focused)
    refocus(topWindow() ?? frame.value)
  }
  watch(
    () => screen.shown,
    (shown) => shown && takeFocus(),
    { immediate: true, flush: 'post' },
  )
}

/**
 * A window takes the focus and gives it back to its opener. Both wait for the paint: focusing lays
 * the page out, and the Enter that closed a window must not press the opener again.
 */
export function useWindowFocus(frame: Readonly<Ref<HTMLElement | null>>, opener: Element | null) {
  onMounted(async () => {
    await nextPaint()
    const isOnTop = frame.value?.getAttribute('aria-hidden') !== 'true'
    if (!isOnTop || frame.value?.contains(document.activeElement)) return
    frame.value?.focus({ preventScroll: true })
  })

  onBeforeUnmount(async () => {
    if (!opener) return
    await nextPaint()
    refocus(opener)
  })
}
