/*
 * Times a goods search in an open sale, from the moment its request leaves to the painted rows,
 * without the back end's share. The test takes the whole time since typing, then has the page work
 * out from its own resource timings which part to deduct.
 */
import { goodsSnOf } from '../../backend/books/catalogue/seed/fixedGoods'
import { FRAME, medians, report, test, typeToPainted } from './support'

test.use({ shopSize: { goods: 10_000 } })

test('search', async ({ app, page }) => {
  await app.signIn()
  await app.open('eventmenu.saleEdit')
  await app.screen.getByRole('button', { name: '添加商品' }).click()
  await app.settle()
  await page.evaluate(() => addEventListener('input', () => performance.mark('typed'), true))

  // Each search brings a full page of goods that the order has not seen yet.
  let firstId = 100
  const { search } = await medians({
    async search() {
      // The 22 rounds use the ids 200 to 2300. A repeated number could still be on the screen, and
      // typeToPainted throws if its outcome is there before the typing.
      const goodsSn = goodsSnOf((firstId += 100))
      await page.evaluate(() => performance.clearResourceTimings())
      const sinceTyped = await typeToPainted(
        app.window.getByRole('searchbox'),
        goodsSn.slice(0, -2),
        {
          selector: '.goods-row',
          text: goodsSn.slice(0, -2),
        },
      )
      const notOurs = await page.evaluate(() => {
        // Clearing the resource timings leaves the marks of earlier rounds in place, so the last
        // one counts.
        const typedAt = performance.getEntriesByName('typed').at(-1)?.startTime ?? NaN
        const asked = (path: RegExp) =>
          performance
            .getEntriesByType('resource')
            .filter((entry) => entry instanceof PerformanceResourceTiming)
            .filter(({ name }) => path.test(name))
        const backEndTime = (entry: PerformanceResourceTiming) =>
          entry.responseStart - entry.requestStart
        const [search] = asked(/searchGoods\.ac/)
        if (!search) throw new Error('Nothing was asked')
        // Units and prices follow the search side by side, so only the slowest of them is waited for.
        const details = asked(/goodsExactSelect|getClientWithPrices|ActivityPriceList/)
        // The 0 keeps the maximum finite when no details were asked for.
        const waited = backEndTime(search) + Math.max(0, ...details.map(backEndTime))
        // If 230 ms pass in all, the request leaves after 150 and the back end takes 30 + 20, then
        // 200 are deducted and 30 remain, or 1.8 frames.
        return search.startTime - typedAt + waited
      })
      return sinceTyped - notOurs
    },
  })

  report({
    ratio: search / FRAME,
    atMost: 2,
    what: `${search.toFixed(0)} ms from the request to painted rows among 10,000 goods, less the back end's time, in frames`,
  })
})
