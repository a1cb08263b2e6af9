/*
 * Checks the main screens and windows for serious accessibility barriers, then works the app
 * through the keyboard, a field's label and a cut connection. Apart from the registration test,
 * each test signs in or starts a sale before it opens a screen by its state name. In the barrier
 * tests the scan follows the step that brings up a view, often after a wait for some text or
 * element, so that it judges that view and not the one before. The later tests follow the focus
 * from control to control, so their key presses depend on the order in which they stand.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { expectNoBarriers } from '../support/barriers'
import { button, field, tap } from '../support/controls'
import { openLedger } from '../support/money'
import { openFixedOrder, openOrderList } from '../support/orders'
import { expectDue, lineOf, startMemberSale } from '../support/sale'
import { expect, test } from '../support/test'

test('registration and sign-in have no serious barriers', async ({ app }) => {
  await app.startAsKnown()
  await expectNoBarriers(app, 'registration')
  await app.goToSignIn()
  await expectNoBarriers(app, 'sign-in')
})

test('home and goods have no serious barriers', async ({ app }) => {
  await app.signIn()
  await expectNoBarriers(app, 'home')
  await app.open('eventmenu.storeTab')
  await expectNoBarriers(app, 'goods list')
  await app.open('eventmenu.goodScanMain', { code: GOODS.water.id })
  await expectNoBarriers(app, 'goods detail')
  await app.open('eventmenu.goodEdit', { id: GOODS.water.id })
  await expectNoBarriers(app, 'goods editor')
})

test('selling has no serious barriers', async ({ app }) => {
  await startMemberSale(app)
  // Waiting for the total means that the editor is scanned with its goods and price drawn.
  await expect(button(app.screen, /^应收 ?¥81.70/)).toBeVisible()
  await expectNoBarriers(app, 'sale editor')
  await tap(app.screen, /优惠\/收款/)
  await expect(app.window).toContainText('抹零')
  await expectNoBarriers(app, 'settlement')
  // The settlement window has to go first, because 添加商品 is tapped on the screen beneath it.
  await app.pressBack()
  await tap(app.screen, '添加商品')
  await expect(app.window.getByRole('listitem').first()).toBeVisible()
  await expectNoBarriers(app, 'picker')
})

test('orders, clients and money have no serious barriers', async ({ app }) => {
  await app.signIn()
  await openOrderList(app)
  await expectNoBarriers(app, 'order list')
  await openFixedOrder(app, 'firstOnCredit')
  await expectNoBarriers(app, 'order detail')
  await app.open('eventmenu.clientList')
  await expectNoBarriers(app, 'client list')
  await app.open('eventmenu.clientDetail', { id: CLIENTS.debtor.id })
  await expectNoBarriers(app, 'client detail')
  await openLedger(app, CLIENTS.debtor)
  await expectNoBarriers(app, 'ledger')
  await tap(app.screen, '收款')
  await expect(app.window).toBeVisible()
  await expectNoBarriers(app, 'money window')
})

test('Tab walks a long list in order, Enter opens a row, and Escape leads back', async ({
  app,
}) => {
  const { keyboard } = app.page
  await app.signIn()
  await app.open('eventmenu.storeTab')
  await app.screen.getByRole('listitem').first().getByRole('button').first().focus()
  // Each row has two stops, the row's own button and then 分享. The focus starts in the first row,
  // whose index is 0, so the second Tab of round 1 lands in row 1, and round 25 ends in row 25.
  for (let row = 1; row <= 25; row++) {
    await keyboard.press('Tab')
    await expect(app.screen.locator(':focus')).toHaveAccessibleName(/分享/)
    await keyboard.press('Tab')
    await expect(app.screen.locator(`[data-index="${row}"] :focus`)).toBeVisible()
  }
  // This holds the element itself. A locator would be looked up afresh after the return and could
  // not show that the very same row has the focus again.
  const row = await app.screen.locator(':focus').elementHandle()
  await keyboard.press('Enter')
  await app.expectState('eventmenu.goodScanMain')
  const opened = app.page.locator('.screen--shown')
  await expect(opened).toBeFocused()
  await expect(opened).toHaveAccessibleName('商品详情')
  await keyboard.press('Escape')
  await app.expectState('eventmenu.storeTab')
  // The focus may come back a little later than the state, hence the poll. A missing handle gives
  // undefined, which fails the check.
  await expect.poll(() => row?.evaluate((element) => element === document.activeElement)).toBe(true)
})

test("a window holds the focus and gives it back, and Back takes a line's figure", async ({
  app,
}) => {
  const { keyboard } = app.page
  await startMemberSale(app)
  const quantity = button(lineOf(app, /矿泉水/), '数量')
  await quantity.press('Enter')
  await expect(app.window).toBeFocused()
  // The window itself has the focus here, so going backwards must wrap round to its last button,
  // and Tab from there to its first. Focus that leaked to the screen behind would fail one of the
  // two.
  await keyboard.press('Shift+Tab')
  await expect(button(app.window, '确定')).toBeFocused()
  await keyboard.press('Tab')
  await expect(button(app.window, '关闭')).toBeFocused()
  // A digit typed on the keyboard goes into the open keypad, and Escape keeps it: the amount due
  // becomes 163.40, twice the 81.70 that a member sale starts with in the selling test.
  await keyboard.press('4')
  await keyboard.press('Escape')
  await expectDue(app, '163.40')
  await expect(quantity).toBeFocused()

  // Unlike Back, these two buttons drop what was typed: the 9 is lost and the quantity stays at
  // the 4 taken above.
  for (const way of ['取消', '关闭']) {
    await quantity.click()
    await tap(app.window, '9')
    await tap(app.window, way)
    await expect(quantity).toHaveText('4')
  }
})

test('arrow keys turn the wheels of a date, and Tab goes from one to the next', async ({ app }) => {
  const { keyboard } = app.page
  // Months count from 0 in Date.UTC, so this is 31 March 1985. The day matters, since April has no
  // 31st.
  app.shops.web.update('clients', CLIENTS.plain.id, { birthday: Date.UTC(1985, 2, 31, 4) })
  await app.signIn()
  await app.open('eventmenu.clientEdit', { id: CLIENTS.plain.id })
  await button(app.screen, /^生日/).press('Enter')
  await expect(app.window).toBeFocused()
  await keyboard.press('Tab')
  // Two steps up take 1985 to 1983, and one down takes March to April. The day must then fall from
  // 31 to 30, so that one step up gives 29. Had it stayed at 31, the last wheel would show 30.
  for (const [keys, turned] of [
    [['ArrowUp', 'ArrowUp'], '1983年'],
    [['ArrowDown'], '04月'],
    [['ArrowUp'], '29日'],
  ] as const) {
    await keyboard.press('Tab')
    for (const key of keys) await keyboard.press(key)
    await expect(app.window.locator(':focus')).toHaveText(turned)
  }
  await keyboard.press('Tab')
  await expect(button(app.window, '取消')).toBeFocused()
  await tap(app.window, '确认')
  await expect(button(app.screen, /^生日/)).toContainText('1983-04-29')
})

test('a failure that stands in the page is not told again', async ({ app }) => {
  await app.signIn()
  // Requests are cut only after signing in, which needs them itself, so what fails is the loading
  // of the editor.
  await app.page.route(/\.ac/, (route) => route.abort())
  await app.open('eventmenu.goodEdit', { id: GOODS.water.id })
  await expect(app.screen).toContainText('网络连接失败')
  await expect(app.toast).toBeHidden({ timeout: 1500 })
})

test('a tap on the label reaches a money field, which cuts what is pasted', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.clientEdit', { id: CLIENTS.plain.id })
  const limit = field(app.screen, '欠款额度')
  await app.screen.getByText('欠款额度', { exact: true }).click()
  // The text goes to whatever has the focus, without key presses, as a paste does. It reaches the
  // field only if the click on the label focused it. The third decimal is cut, not rounded, which
  // would give 1234.57.
  await app.page.keyboard.insertText('1234.567')
  await expect(limit).toHaveValue('1234.56')
  await limit.blur()
  await expect(limit).toHaveValue('¥1,234.56')
  // The field shows the formatted amount only while it is left alone; filling it focuses it again
  // and brings back the plain figure.
  await limit.fill('7')
  await expect(limit).toHaveValue('7')
})
