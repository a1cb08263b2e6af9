import { expect } from '@playwright/test'
import type { App } from '../../../e2e/support/app'
import { FRAME, medians, report, slowDown } from './measure'
import { fling } from './timing'

const MAX_ROWS_IN_PAGE = 40

/** Flings the paged list on the screen, which has about `count` rows, and reports its frames. */
export async function measureLongList(app: App, count: number, name: string): Promise<void> {
  const rows = app.screen.getByRole('listitem')
  await expect(rows.first()).toBeVisible()

  // Most of the list is in memory, and further pages keep arriving during the flings.
  await app.screen.locator('.virtual-list').evaluate(async (list, depth) => {
    const rowHeight = list.querySelector('[role=listitem]')?.clientHeight ?? 0
    while (list.scrollTop < depth * rowHeight) {
      list.scrollTop = list.scrollHeight
      await new Promise(requestAnimationFrame)
    }
  }, count * 0.85)
  await slowDown(app.page)

  const { frame } = await medians({ frame: () => fling(rows.first()) }, 5)
  expect(await rows.count()).toBeLessThan(MAX_ROWS_IN_PAGE)

  report({
    ratio: frame / FRAME,
    atMost: 1.5,
    what: `95 of 100 frames within ${frame.toFixed(1)} ms while flinging ${count} ${name}, in frames`,
  })
}
