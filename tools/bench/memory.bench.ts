import type { ScreenName } from '@/foundation/platform/screens'
import { fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import { findChromium } from '../browser'
import { expect, heapSize, report, test } from './support'

/** They take turns. Their number divides 20, so that both heaps are taken after whole rounds. */
const visitsWith = (ordersSn: string): [ScreenName, object?][] => [
  ['eventmenu.storeTab'],
  ['eventmenu.goodEdit'],
  ['eventmenu.saleEdit'],
  ['eventmenu.saleList', { queryState: 0 }],
  ['eventmenu.saleDetail', { ordersSn }],
]

const megabytes = (bytes: number) => `${(bytes / 2 ** 20).toFixed(1)} MB`

// The engine goes on compiling hot functions for hundreds of visits, and keeps their machine code
// on the heap. Without its compilers, whatever grows is the app's.
test.use({ launchOptions: { executablePath: findChromium(), args: ['--js-flags=--jitless'] } })

test('memory', async ({ app, page }) => {
  await app.signIn()
  const round = visitsWith(fixedOrderSn(app.shops.web, 'partlyOut'))

  // An editor that stays open loads its windows ahead. That code comes once, and is no growth.
  await app.open('eventmenu.saleEdit')
  await app.loadWindows()
  await app.settle()
  await app.pressBack()

  async function heapAfter(visits: number) {
    for (let done = 0; done < visits; done += round.length) {
      for (const visit of round) {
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
    what: `heap of ${megabytes(late)} after 200 visits, ${megabytes(early)} after 20, without compiled code`,
  })
})
