/*
 * Sends payments and notices to a running app from outside and checks that they reach the user
 * without disturbing the work in hand. The tests first wait until the app is listening, then send,
 * and then look at the dialog and at the screen beneath it. Where a notice has to wait, a sign
 * that it has arrived is awaited first, so that its absence from the screen means something.
 */
import type { Route } from '@playwright/test'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { sendPush } from '../../backend/session/push'
import { field, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { actOutside, expectListening } from '../support/outside'
import { addByTap, lineOf, signInAndOpenSale } from '../support/sale'
import { expect, test } from '../support/test'

test('a payment is spoken, and its notice costs neither an order nor a scan', async ({
  app,
  page,
}) => {
  const played: string[] = []
  // Gives the page a function that reports back to the test. The replaced play method passes it
  // the name of each sound file and plays nothing.
  await page.exposeFunction('hear', (address: string) => played.push(address))
  await page.addInitScript(
    'HTMLMediaElement.prototype.play = function () { return hear(this.src.match(/(\\w+)\\.mp3/)[1]) }',
  )
  await signInAndOpenSale(app)
  await addByTap(app, GOODS.chips.name)
  await expectListening(app)

  await actOutside(app, 'paymentPush/pay', { amount: '12.50' })
  await expect(app.dialog).toContainText('收款到账')
  // The scan comes while the notice covers the order. The code must still end up in the order, as
  // the last line of the test checks.
  await scanWithGun(page, GOODS.candle.barCode)
  await app.answer('收款到账 12.50 元', '查看')
  await app.expectState('eventmenu.paymentRecord')
  await expect(app.window).toContainText('¥12.50')
  await tap(app.window, /^确定/)
  // The amount is spoken clip by clip: 12.50 is read as ten, two, point, five, yuan, without the
  // final zero.
  await expect
    .poll(() => played.join(' '), { timeout: 10_000 })
    .toBe('get shi2 er4 dian3 wu3 yuan2')
  await app.pressBack()
  await expect(lineOf(app, GOODS.chips.name)).toBeVisible()
  await expect(lineOf(app, GOODS.candle.name)).toBeVisible()
})

test('a notice waits for the save that is under way', async ({ app, page }) => {
  await app.signIn()
  await app.open('eventmenu.clientEdit')
  await field(app.screen, '名称').fill('王阿姨')
  await expectListening(app)
  const held: Route[] = []
  // The handler keeps the request without answering it, so the save hangs until it is released
  // below. Only the first match is held.
  await page.route(/saveKey=/, (route) => void held.push(route), { times: 1 })
  await tap(app.screen, '保存')
  await expect.poll(() => held.length).toBe(1)

  // This request is the sign that the push has arrived. Without waiting for it, the notice might
  // be hidden only because it was still on its way.
  const heard = page.waitForResponse(/getUnreadMsgCount/)
  sendPush(app.shops.web, { alert: '看看商品', path: 'eventmenu.goodList' })
  await heard
  await expect(page.getByText('看看商品')).toBeHidden()
  await held[0]?.continue()
  await app.expectState('eventmenu.main')
  await app.answer('看看商品', '取消')
})

test('a push passes no right, and an activity waits for home', async ({ app }) => {
  await app.signIn('salesperson')
  await app.open('eventmenu.clientList')
  await expectListening(app)

  // The activity is sent first but stays back while the client list is open; it comes up only near
  // the end, after the message centre has been left.
  await actOutside(app, 'push/activity')
  sendPush(app.shops.web, { alert: '<i>看看角色</i>', path: 'eventmenu.pubroleList' })
  await app.answer('<i>看看角色</i>', '查看')
  await app.answer('权限不足')
  await app.expectState('eventmenu.clientList')
  // A path that the app does not know leads to the message centre instead of nowhere.
  sendPush(app.shops.web, { alert: '来自更新的版本', path: 'eventmenu.unknown' })
  await app.answer('来自更新的版本', '查看')
  await app.expectState('eventmenu.messageCenter')

  await app.pressBack()
  await tap(app.window, '老用户回馈')
  await expect(app.screen.getByRole('heading', { name: '老用户回馈' })).toBeVisible()
})

test('seven tabs of one browser leave connections to work with', async ({ app, page }) => {
  test.slow()
  await app.signIn()
  // Counting starts at 2 because the signed-in page is the first tab.
  for (let tabs = 2; tabs <= 7; tabs++) {
    const listening = page.context().waitForEvent('response', (sent) => /ticket=/.test(sent.url()))
    // A tab that is opened from the app is signed in as that is.
    await page.evaluate((address) => void open(address), app.address)
    await listening
  }
  // Browsers commonly allow six HTTP/1.1 connections to one host, shared by its tabs. If each of
  // seven tabs held one for good, none would be left for ordinary requests.
  await expectListening(app, 3)

  await page.evaluate(() => dispatchEvent(new Event('focus')))
  // The push is sent again on each round, since the focused tab may not be listening yet when the
  // first one goes out.
  await expect
    .poll(
      () => sendPush(app.shops.web, { alert: '又听见了' }) && page.getByText('又听见了').count(),
    )
    .toBeGreaterThan(0)
})
