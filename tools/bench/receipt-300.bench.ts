/*
 * Times how long a booked sale of 300 lines takes from the tap on its preview button to the
 * painted receipt. The sale is booked before the sign-in, and the slowdown starts once the print
 * screen is open.
 */
import { STATE } from '../../backend/books/types'
import { bookLongSale } from '../../e2e/support/sale'
import { medians, report, slowDown, tapToPainted, test } from './support'

const LINES = 300

test.use({ shopSize: { goods: 500 } })

test('receipt-300', async ({ app, page }) => {
  const sn = bookLongSale(app, LINES, STATE.booked)
  await app.signIn()
  await app.open('eventmenu.bluetoothPrintList', { job: { orderType: 1, sn } })
  await slowDown(page)

  const preview = app.screen.getByRole('button', { name: '打印预览' })
  const { shown } = await medians({
    async shown() {
      // Otherwise backEndTime would add up the requests of earlier rounds too.
      await page.evaluate(() => performance.clearResourceTimings())
      const sinceTap = await tapToPainted(preview, { selector: 'article', text: '应收金额' })
      // tapToPainted throws if its outcome is already there, so the receipt must go before the
      // next round.
      await app.pressBack()
      return sinceTap - (await page.evaluate(backEndTime))
    },
  })

  report({
    ratio: shown / 100,
    atMost: 3,
    what: `${shown.toFixed(0)} ms to lay out and show a receipt of ${LINES} lines, less the back end's time, in tenths of a second`,
  })
})

/** How long the page waited for the order's print data. */
function backEndTime(): number {
  const entries = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
  const asked = entries.filter(({ name }) => name.includes('GetForMobilePrint.ac'))
  // Without a matching request the sum is 0 and nothing is deducted.
  return asked.reduce((sum, entry) => sum + entry.responseStart - entry.requestStart, 0)
}
