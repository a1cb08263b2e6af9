import { tabStops } from '@/foundation/platform/keyboard/keyboardControl'

/** Recycled rows stand in the page in another order than they are seen. Tab follows the eye. */
export function tabInRowOrder(event: KeyboardEvent): void {
  const { target, currentTarget: track, shiftKey: isBackward } = event
  if (!(target instanceof Element && track instanceof Element)) return
  const indexOf = (stop: Element) =>
    Number(stop.closest('[data-index]')?.getAttribute('data-index'))
  const inPage = tabStops(track)
  const seen = [...inPage].sort(
    (a, b) => indexOf(a) - indexOf(b) || inPage.indexOf(a) - inPage.indexOf(b),
  )
  const position = seen.findIndex((stop) => stop === target)
  if (position < 0) return
  const next = seen[position + (isBackward ? -1 : 1)]
  if (next) {
    event.preventDefault()
    next.focus()
  } else {
    // From there the browser's own step leads out of the list.
    inPage[isBackward ? 0 : inPage.length - 1]?.focus({ preventScroll: true })
  }
}
