/*
 * Loads all 1000 shop goods into the list, then times a tap on the checkbox that ticks them all.
 */
import { expect, FRAME, medians, report, slowDown, tapToPainted, test } from './support'

const ROWS = 1000

test.use({ shopSize: { goods: ROWS } })

test('shop-goods', async ({ app, page }) => {
  await app.signIn()
  await app.open('eventmenu.brdGoodsList')
  // The name changes with the state of the box, so the pattern has to match both.
  const all = app.screen.getByRole('checkbox', { name: /^(全选|取消)$/ })
  await expect(app.screen.locator('.virtual-row').first()).toBeVisible()

  // Later pages arrive ticked, so the count tells when enough are loaded.
  await all.click()
  const list = app.screen.locator('.virtual-list')
  await expect(async () => {
    await list.evaluate((box) => box.scrollTo(0, box.scrollHeight))
    const count = /已选 (\d+)/.exec(await app.screen.locator('.selection-bar').innerText())
    // Without a count in the bar this compares NaN, which fails and makes toPass scroll again.
    expect(Number(count?.[1])).toBeGreaterThanOrEqual(ROWS)
  }).toPass({ intervals: [50], timeout: 60_000 })
  await list.evaluate((box) => box.scrollTo(0, 0))
  // Unticks everything, so that the first sample really ticks. From then on the two samples undo
  // each other, though only the ticking is reported.
  await all.click()
  await app.settle()
  await slowDown(page)

  const { tick } = await medians({
    tick: () => tapToPainted(all),
    untick: () => tapToPainted(all),
  })
  report({
    ratio: tick / FRAME,
    atMost: 2,
    what: `${tick.toFixed(0)} ms from "全选" to painted over ${ROWS} shop goods, in frames`,
  })
})
