/*
 * Checks that entered work survives a browser that is killed, a local database that does not
 * answer and a page that is lost during a receipt. `startBrowser` starts browser after browser on
 * one profile directory, so what one has stored is there for the next, while the server and its
 * shops stay the same throughout. `hangDatabase` blocks an IndexedDB database from a second page
 * of the same context, and closing that page frees it again.
 */
import { chromium } from '@playwright/test'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { findChromium, PHONE } from '../../tools/browser'
import { App } from '../support/app'
import { button, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { expectKept } from '../support/kept'
import { losePageDuring } from '../support/lostPage'
import { openLedger, receive } from '../support/money'
import { expectDue, SAVE_PATH, signInAndOpenSale, watchSales } from '../support/sale'
import { expect, test } from '../support/test'

/** A browser that keeps its profile, as a phone does, and that can be killed without a warning. */
async function startBrowser(profile: string, { server, shops }: App) {
  const context = await chromium.launchPersistentContext(profile, {
    ...PHONE,
    executablePath: findChromium(),
  })
  // A persistent context usually opens with a page of its own, so a new one is made only if there
  // is none.
  const page = context.pages()[0] ?? (await context.newPage())
  const devTools = await context.newCDPSession(page)
  // Listened for before the crash, since the event could otherwise pass unnoticed.
  const closed = new Promise((ended) => context.once('close', ended))
  async function kill() {
    // The crash can take the connection down before the command is answered, so its rejection is
    // swallowed. `kill` is finished when the context has closed, which leaves the profile free for
    // the next browser.
    devTools.send('Browser.crash').catch(() => undefined)
    await closed
  }
  return { app: new App(page, server, shops), kill }
}

test('an app that is killed right after a change, and then during a sale, loses neither', async ({
  app: server,
}, testInfo) => {
  // Among the results, which the next run clears: a killed browser may still be writing there.
  const profile = testInfo.outputPath('profile')
  const sales = watchSales(server)

  const first = await startBrowser(profile, server)
  await signInAndOpenSale(first.app)
  await scanWithGun(first.app.page, GOODS.chips.barCode)
  // Without this wait the kill could come before the change is stored, and the second browser
  // would have nothing to restore.
  await expectKept(first.app.page, GOODS.chips.name)
  await first.kill()

  const second = await startBrowser(profile, server)
  await second.app.signIn()
  await tap(second.app.screen, '开销售单')
  await second.app.answer('是否恢复', '恢复')
  await expectDue(second.app, '6.50')
  // The request is fetched but never fulfilled, so the server books the sale while the page waits
  // for an answer that does not come.
  await second.app.page.route(`**${SAVE_PATH}*`, (route) => route.fetch(), { times: 1 })
  await tap(second.app.screen, '出售')
  // Killing the browser earlier could stop the request before it is booked, and the third browser
  // would have no sale to report.
  await expect.poll(sales).toHaveLength(1)
  await second.kill()

  const third = await startBrowser(profile, server)
  await third.app.signIn()
  await tap(third.app.screen, '开销售单')
  await third.app.answer(`${sales()[0]?.ordersSn} 已保存成功`)
  await expectDue(third.app, '0.00')
  await third.kill()
})

/** An upgrade that waits for an open connection holds up everybody else, until its page closes. */
async function hangDatabase(app: App, name = 'lastingTexts') {
  const other = await app.page.context().newPage()
  // IndexedDB belongs to an origin, so the blocking page has to be loaded from the app's own
  // address.
  await other.goto(`${app.address}/outside`)
  await other.evaluate(
    (database) =>
      new Promise((goOn) => {
        // The first connection stays open, so the upgrade to version 2 is blocked and later
        // requests to open the database queue behind it. The promise settles on `onblocked`, when
        // the database is certain to hang. It needs a database that is not yet beyond version 1,
        // because opening an older version fails.
        indexedDB.open(database, 1).onsuccess = () => (indexedDB.open(database, 2).onblocked = goOn)
      }),
    name,
  )
  return other
}

test('databases that hang keep the user neither from her order nor from a stock count', async ({
  app,
  page,
}) => {
  await hangDatabase(app)
  await hangDatabase(app, 'codeArrParam')
  await app.startAsKnown('owner')
  await tap(app.screen, '开销售单')
  await expectDue(app, '0.00')
  await scanWithGun(page, GOODS.chips.barCode)
  await expectDue(app, '6.50')
  await app.open('eventmenu.storeEdit')
  await expect(button(app.screen, '开始盘点')).toBeVisible()
})

test('what became of a receipt is told, though the device is slow to remember it', async ({
  app,
  page,
}) => {
  await app.signIn()
  await openLedger(app, CLIENTS.debtor)
  await losePageDuring(app, '/record/receipt.ac', () => receive(app, '100'))

  const other = await hangDatabase(app)
  // Installed before the page is loaded, so that the app's timers run on this clock.
  await page.clock.install()
  await page.goto(app.address)
  await expect(app.screen.locator('.figures')).toHaveAttribute('aria-busy', 'false')
  // Five seconds pass while the database still hangs, and only then is it freed. The news of the
  // receipt must still appear after that delay.
  await page.clock.fastForward(5000)
  await other.close()
  await app.answer('收款」已经成功，请不要重复操作')
})
