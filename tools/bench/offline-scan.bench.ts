/*
 * Times a scan during a stock count without network, with 100,000 barcodes on the shelves and
 * 2,000 goods already counted. The count screen is opened before the network goes, and the page is
 * slowed down after the first 2,000 scans have shown up in the totals.
 */
import { expect } from '@playwright/test'
import { tap } from '../../e2e/support/controls'
import { addShelfGoods, asHandheld, goOffline, shelfCode, totals } from '../../e2e/support/counts'
import { scanWithGun } from '../../e2e/support/devices'
import { FRAME, medians, report, scanToPainted, slowDown, test } from './support'

const [BARCODES, BUFFERED] = [100_000, 2000]
const MINUTES = 60_000

test('offline-scan', async ({ app, page }) => {
  test.setTimeout(10 * MINUTES)
  addShelfGoods(app, BARCODES)
  await asHandheld(app)
  await app.signIn()
  await app.open('eventmenu.storeEdit')
  await goOffline(app, 5 * MINUTES)
  await tap(app.screen, '开始盘点')
  await expect(app.window).toContainText('还没有盘点商品')
  await scanWithGun(page, ...Array.from({ length: BUFFERED }, (_, index) => shelfCode(index + 1)))
  await expect(totals(app)).toContainText(`已盘 ${BUFFERED} 种`, { timeout: 4 * MINUTES })
  await slowDown(page)

  const { scan } = await medians({
    scan(round) {
      // Strides of 997 down from the end: round 1 scans goods 99,003. That stays clear of the
      // first 2,000, so each round brings a new row.
      const index = BARCODES - round * 997
      const outcome = { selector: '.count-row', text: `货架商品${index}号` }
      return scanToPainted(app.window, shelfCode(index), outcome)
    },
  })

  report({
    ratio: scan / FRAME,
    atMost: 2,
    what: `${scan.toFixed(0)} ms from a code to its row, with 100,000 barcodes and 2,000 goods on the device, in frames`,
  })
})
