import type { Locator, Page } from '@playwright/test'

/** A finger whose taps carry their own time, so that a slow machine makes no double tap a slow one. */
export async function fingerOn(page: Page) {
  const devTools = await page.context().newCDPSession(page)
  let seconds = 0
  let place = { x: 0, y: 0 }

  async function touch() {
    const send = (type: 'touchStart' | 'touchEnd', touchPoints: (typeof place)[]) =>
      devTools.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp: seconds })
    await send('touchStart', [place])
    await send('touchEnd', [])
  }

  return {
    async tap(target: Locator) {
      const box = await target.boundingBox()
      if (!box) throw new Error('There is nothing to tap')
      place = { x: box.x + box.width / 2, y: box.y + box.height / 2 }
      seconds = Date.now() / 1000
      await touch()
    },
    /** Where the last tap was, so long after it. */
    async tapAgain(afterMs: number) {
      seconds += afterMs / 1000
      await touch()
    },
  }
}
