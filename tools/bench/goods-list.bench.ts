import { expect, fling, FRAME, medians, report, slowDown, test } from './support'

const GOODS = 10000
const MAX_ROWS_IN_PAGE = 40

test.use({ shopSize: { goods: GOODS } })

test('goods-list', async ({ app, page }) => {
  await app.signIn()
  await app.open('eventmenu.storeTab')
  const rows = app.screen.getByRole('listitem')
  const scroller = app.screen.locator('.virtual-list')
  await expect(rows.first()).toBeVisible()

  // Most of the catalogue is in memory, and further pages keep arriving during the flings.
  await scroller.evaluate(async (list, depth) => {
    const rowHeight = list.querySelector('[role=listitem]')?.clientHeight ?? 0
    while (list.scrollTop < depth * rowHeight) {
      list.scrollTop = list.scrollHeight
      await new Promise(requestAnimationFrame)
    }
  }, GOODS * 0.85)
  await slowDown(page)

  const { frame } = await medians({ frame: () => fling(rows.first()) }, 5)
  expect(await rows.count()).toBeLessThan(MAX_ROWS_IN_PAGE)

  report({
    ratio: frame / FRAME,
    atMost: 1.5,
    what: `95 of 100 frames within ${frame.toFixed(1)} ms while flinging ${GOODS} goods, in frames`,
  })
})
