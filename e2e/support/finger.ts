import type { Locator, Page } from '@playwright/test'

/** A finger whose taps carry their own time, so that a slow machine makes no double tap a slow one. */
export async function fingerOn(page: Page) {
  const devTools = await page.context().newCDPSession(page)
  let seconds = 0
  let place = { x: 0, y: 0 }

  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: (typeof place)[]) =>
    devTools.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: seconds })

  async function touch() {
    await send('touchStart', [place])
    await send('touchEnd', [])
  }

  async function middleOf(target: Locator) {
    const box = await target.boundingBox()
    if (!box) throw new Error('There is nothing to tap')
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 }
  }

  return {
    async tap(target: Locator) {
      // Waits until it stands still, as a user does.
      await target.click({ trial: true })
      place = await middleOf(target)
      seconds = Date.now() / 1000
      await touch()
    },
    /** Presses on it, and stays there until `lift`. */
    async hold(target: Locator) {
      place = await middleOf(target)
      seconds = Date.now() / 1000
      await send('touchStart', [place])
    },
    async dragTo(target: Locator) {
      const [start, goal] = [place, await middleOf(target)]
      for (let step = 1; step <= 8; step++) {
        const along = (from: number, to: number) => from + ((to - from) * step) / 8
        place = { x: along(start.x, goal.x), y: along(start.y, goal.y) }
        seconds = Date.now() / 1000
        await send('touchMove', [place])
      }
    },
    lift: () => send('touchEnd', []),
    /** Where the last tap was, so long after it. */
    async tapAgain(afterMs: number) {
      seconds += afterMs / 1000
      await touch()
    },
  }
}
