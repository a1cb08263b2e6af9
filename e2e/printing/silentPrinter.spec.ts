/*
 * Puts a fake phone under the app and lets its Bluetooth printer refuse or never answer, to show
 * that the app stays usable. Each test sets the answer to an action before the step that triggers
 * it, then counts the calls that reached the phone. The page's clock is under the test's control,
 * so waiting periods are skipped by fast-forwarding.
 */
import {
  type FakeAnswer,
  installFakePhone,
  type FakePhoneOptions,
} from '@/foundation/plugins/phone/fakePhone'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import type { App } from '../support/app'
import { tap } from '../support/controls'
import { choosePrinter } from '../support/printer'
import { addByTap, expectSold, openNewSale } from '../support/sale'
import { expect, test } from '../support/test'

/**
 * The id of the listed printer must equal the one stored as bluePrinter1 before each test.
 */
const PHONE: FakePhoneOptions = {
  services: ['BluetoothPrinter'],
  answers: { 'BluetoothPrinter.list': { result: [{ id: 'AA:BB', name: '柜台' }] } },
}

/** How the printer answers an action from now on. */
const answerTo = ({ page }: App, action: string, answer: FakeAnswer) =>
  page.evaluate(([name, told]) => (window.fakePhone.answers[`BluetoothPrinter.${name}`] = told), [
    action,
    answer,
  ] as const)

/**
 * Counts calls since the page was loaded, not since the last check, so later expectations include
 * earlier calls.
 */
const expectCalls = ({ page }: App, action: string, times: number) =>
  expect
    .poll(() =>
      page.evaluate((name) => window.fakePhone.callsOf(`BluetoothPrinter.${name}`).length, action),
    )
    .toBe(times)

test.beforeEach(async ({ app, page }) => {
  // Clock, phone and stored settings must be in place before signing in loads the page, as init
  // scripts run ahead of the page's own.
  await page.clock.install()
  await page.addInitScript(installFakePhone, PHONE)
  await page.addInitScript(() => {
    localStorage.TZAutoPrinted1 = 'true'
    localStorage.bluePrinter1 = 'AA:BB'
  })
  await app.signIn()
})

test('a printer that never answers after a sale keeps nobody from the next one', async ({
  app,
  page,
}) => {
  await answerTo(app, 'open', 'never')
  await openNewSale(app)
  await addByTap(app, GOODS.chips.name)
  await tap(app.screen, '出售')
  await expectSold(app)
  // Nobody has tapped print here: the stored automatic printing opens the printer after the sale.
  await expectCalls(app, 'open', 1)
  await page.clock.fastForward(10_000)

  await answerTo(app, 'open', { result: null })
  await answerTo(app, 'print', 'never')
  // The first print never answers, so the second call proves that the button does not wait for it.
  for (const times of [1, 2]) {
    await tap(app.screen, '打印')
    await expectCalls(app, 'print', times)
  }
  await tap(app.screen, '再开一单')
  await app.expectState('eventmenu.saleEdit')
})

test('home leaves the printer to other phones, also where she goes on at once', async ({
  app,
  page,
}) => {
  await page.evaluate(() => (localStorage.isBLEPrinted = '1'))
  await app.open('eventmenu.saleList')
  await app.pressBack()
  await app.expectState('eventmenu.main')
  // Leaves home again before the clock moves on; the printer must still be closed, once.
  await app.open('eventmenu.saleList')
  await page.clock.fastForward(1000)
  await expectCalls(app, 'close', 1)
})

test('a batch can be put away, and begins anew where its printer has kept silent', async ({
  app,
  page,
}) => {
  const sn = (['firstOnCredit', 'secondOnCredit'] as const).map((name) =>
    fixedOrderSn(app.shops.web, name),
  )
  await app.open('eventmenu.bluetoothPrintList', { job: { orderType: 1, sn } })
  await answerTo(app, 'open', { error: '' })
  // The message about the busy printer has to appear even though closing never answers.
  await answerTo(app, 'close', 'never')
  await choosePrinter(app, '柜台')
  await app.answer('打印设备可能被占用')

  await answerTo(app, 'open', { result: null })
  await answerTo(app, 'print', 'never')
  await choosePrinter(app, '柜台')
  await expectCalls(app, 'print', 1)
  await page.getByRole('button', { name: '关闭' }).click()
  await choosePrinter(app, '柜台')
  await page.clock.fastForward(10_000)
  await expectCalls(app, 'open', 2)

  await answerTo(app, 'print', { result: null })
  await choosePrinter(app, '柜台')
  await app.answer('成功「2」条')
  // One silent call from before plus one for each of the two orders makes 3, so the last batch
  // began with its first order again.
  await expectCalls(app, 'print', 3)
})
