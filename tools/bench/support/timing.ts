import type { Locator } from '@playwright/test'
import { percentile } from './measure'

// Times are taken inside the page: the way to the browser and back would be measured too.

/** The element, by CSS selector, whose appearance shows that the work is done. */
interface Outcome {
  selector: string
  /** It must hold this text. */
  text?: string
}

/** Without a text to type or a code to scan, the element is tapped. */
function actUntilPainted(
  target: Locator,
  act: { typed?: string; code?: string; outcome?: Outcome },
) {
  return target.evaluate(async (element, { typed, code, outcome }) => {
    const nextFrame = () => new Promise(requestAnimationFrame)
    // A message sent from a frame's callback arrives once that frame has been painted.
    const { port1, port2 } = new MessageChannel()
    const painted = () =>
      new Promise((resolve) => {
        port1.onmessage = resolve
        port2.postMessage(null)
      })
    const isReached = ({ selector, text = '' }: Outcome) =>
      [...document.querySelectorAll(selector)].some((found) => found.textContent.includes(text))

    if (outcome && isReached(outcome)) throw new Error('The outcome is there before the action')
    await nextFrame()
    await painted()
    const startedAt = performance.now()
    if (typed !== undefined && element instanceof HTMLInputElement) {
      element.value = typed
      element.dispatchEvent(new Event('input', { bubbles: true }))
    } else if (code !== undefined) {
      for (const key of [...code, 'Enter']) {
        element.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
      }
    } else {
      element.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
    }
    do {
      await nextFrame()
      if (performance.now() - startedAt > 60_000) throw new Error('The outcome never came')
    } while (outcome && !isReached(outcome))
    await painted()
    return performance.now() - startedAt
  }, act)
}

/** Milliseconds from a tap to the painted frame that shows its outcome, or else to the next one. */
export const tapToPainted = (button: Locator, outcome?: Outcome) =>
  actUntilPainted(button, { outcome })

/** The same for a text that is put into a field at one stroke. */
export const typeToPainted = (field: Locator, typed: string, outcome?: Outcome) =>
  actUntilPainted(field, { typed, outcome })

/** The same for a code from a scanner that poses as a keyboard. */
export const scanToPainted = (place: Locator, code: string, outcome: Outcome) =>
  actUntilPainted(place, { code, outcome })

/**
 * Flings the list that holds `inList` downwards, and back up when it reaches an end.
 * Answers the 95th percentile of the milliseconds between frames.
 */
export async function fling(inList: Locator, { frames = 240, pixelsPerFrame = 60 } = {}) {
  const frameTimes = await inList.evaluate(
    async (element, { frames, pixelsPerFrame }) => {
      const scrolls = (box: Element) =>
        box.scrollHeight > box.clientHeight && /auto|scroll/.test(getComputedStyle(box).overflowY)
      let list: Element | null = element
      while (list && !scrolls(list)) list = list.parentElement
      if (!list) throw new Error('Nothing scrolls around this element')

      const times: number[] = []
      let step = pixelsPerFrame
      let last = await new Promise(requestAnimationFrame)
      while (times.length < frames) {
        const before = list.scrollTop
        list.scrollTop = before + step
        if (list.scrollTop === before) step = -step
        const now = await new Promise(requestAnimationFrame)
        times.push(now - last)
        last = now
      }
      return times
    },
    { frames, pixelsPerFrame },
  )
  return percentile(frameTimes, 0.95)
}
