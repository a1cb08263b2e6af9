import type { ScreenName } from '@/platform/screens'
import { expect, heapSize, report, slowDown, test } from './support'

/** They take turns. At most ten, so that the first 20 visits have loaded the code of each. */
const VISITS: [ScreenName, object?][] = [
  ['gestureLock', { type: 'set' }],
  ['eventmenu.goodEdit'],
  ['eventmenu.goodsCategory'],
  ['eventmenu.scaner'],
  ['eventmenu.saleEdit'],
]

const megabytes = (bytes: number) => `${(bytes / 2 ** 20).toFixed(1)} MB`

test('memory', async ({ app, page }) => {
  await app.signIn()
  await slowDown(page)

  async function heapAfter(visits: number) {
    for (let round = 0; round < visits / VISITS.length; round++) {
      for (const visit of VISITS) {
        await page.evaluate(([state, params]) => window.corvio.go(state, params), visit)
        await page.waitForFunction(() => !document.querySelector('.busy, .van-skeleton'))
        const left = await page.evaluate(async () => {
          const state = window.corvio.currentState()
          await window.corvio.pressBack()
          return [state, window.corvio.currentState()]
        })
        expect(left).toEqual([visit[0], 'eventmenu.main'])
      }
    }
    return heapSize(page)
  }

  const early = await heapAfter(20)
  const late = await heapAfter(180)

  report({
    ratio: late / early,
    atMost: 1.2,
    what: `heap of ${megabytes(late)} after 200 visits, ${megabytes(early)} after 20`,
  })
})
