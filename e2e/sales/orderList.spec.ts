/*
 * Drives the list of orders: its filters, tabs, paging, search by scanner, batch printing and the
 * history of returns, and from there the detail of an order. Most tests work on the seeded orders
 * and open them through the shared helpers, which need a signed-in user first. Where the request
 * itself matters, a test starts to listen before the tap that sends it and reads the body
 * afterwards. Failures are armed for a single request, so that the retry after it gets through.
 */
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly } from '../../backend/session/rights'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { FIXED_ORDERS, fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import type { App } from '../support/app'
import { tap } from '../support/controls'
import { scanWithGun, showToCamera } from '../support/devices'
import { settleFirstOrder } from '../support/money'
import {
  chooseFromMenu,
  expectPrinted,
  openFixedOrder,
  openOrderList,
  orderHead,
} from '../support/orders'
import { choosePrinter, takePaper } from '../support/printer'
import { expect, test } from '../support/test'

const rows = (app: App) => app.screen.getByRole('listitem')

test('a list whose rows bring next to nothing is shown, and asked for up to one day', async ({
  app,
  page,
}) => {
  await app.signIn()
  const bare = { ordersSn: 'XS1', state: 1, trueTotalAmount: 5, remark: null }
  // The route must be in place before the list is opened. The row lacks most of what an order has,
  // and its remark is null; the list still has to show state, number and amount.
  await page.route(/wholesaleOrdersListJSON/, (route) => route.fulfill({ json: { rows: [bare] } }))
  await openOrderList(app)
  // An array asks for exactly as many rows as it has entries, here one. `[^]` also matches line
  // breaks, which `.` does not.
  await expect(rows(app)).toHaveText([/草稿[^]*XS1[^]*¥5.00/])

  await tap(app.screen, '全部时间')
  await app.window.getByRole('button', { name: /结束/ }).click()
  await tap(app.window, '确认')
  // Not awaited yet: the listener has to exist before the tap that sends the request, or the
  // request could be missed.
  const asked = page.waitForRequest(/wholesaleOrdersListJSON/)
  await tap(app.window, '确定')
  const sent = Object.keys((await asked).postDataJSON())
  // Only the end of the period was confirmed, so only that may be sent. An empty or invented start
  // would show up here as a second name.
  expect(sent.filter((name) => name.startsWith('createTime'))).toEqual(['createTimeEnd'])
})

test('three orders are printed in a batch, of which one fails', async ({ app }) => {
  await app.signIn()
  await openOrderList(app)
  await tap(app.screen, '筛选')
  await app.window.getByRole('switch', { name: '显示打印次数' }).click()
  await tap(app.window, '确定')
  await chooseFromMenu(app, '批量打印')
  await tap(app.screen, '批量打印')
  await expect(app.toast).toContainText('请选择需要打印的单据！')

  // `all()` does not wait for rows to appear, so this check makes sure that the list is loaded
  // before three of them are picked.
  await expect(rows(app).first()).toContainText('未打印')
  for (const row of (await rows(app).all()).slice(0, 3)) await row.click()
  await tap(app.screen, '批量打印')
  await app.answer('已选择单据数：3', '确定打印')
  // Armed before the printer is chosen, since that choice sets the printing going. One of three
  // requests is lost, which gives two sheets and one failure.
  await app.loseNextRequest('/wholesaleOrdersGetForMobilePrint.ac')
  await choosePrinter(app)
  await app.answer('成功「2」条，失败「1」条')
  await takePaper(app, 2)
  await expect(rows(app).filter({ hasText: '打印 1 次' })).toHaveCount(2)
  // The batch goes on after its first order has failed, and that order must not be counted as
  // printed.
  await expect(rows(app).first()).toContainText('未打印')
})

test('an order is found by its scanned number, and a client by her card', async ({ app, page }) => {
  await app.signIn()
  await openOrderList(app)
  // The number without its last character must find nothing; a scan has to match a whole number,
  // not the beginning of one.
  await scanWithGun(page, fixedOrderSn(app.shops.web, 'revoked').slice(0, -1))
  await expect(app.toast).toContainText('未找到指定单据，请重新扫码！')
  await scanWithGun(page, fixedOrderSn(app.shops.web, 'revoked'))
  await expect(orderHead(app)).toContainText('已撤销')

  await app.pressBack()
  await chooseFromMenu(app, '扫码枪找单')
  // The same search by way of the menu, where the number is typed into a field and Enter takes the
  // place of the gun.
  await app.window.getByPlaceholder('条码').fill(fixedOrderSn(app.shops.web, 'waiting'))
  await page.keyboard.press('Enter')
  await expect(orderHead(app)).toContainText('待出库')

  await app.pressBack()
  await tap(app.screen, '筛选')
  await tap(app.window, '扫码')
  // In the filter a scan means a client's card, not an order.
  await showToCamera(page, CLIENTS.member.serialCardNumber)
  await expect(app.window).toContainText(CLIENTS.member.clientName)
  await tap(app.window, '确定')
  await tap(app.screen, '清除条件')
  await expect(rows(app).first()).toBeVisible()
  await app.screen.getByRole('searchbox').fill('福满多')
  // The search field does not look for clients, so a client's name brings a hint at the filter
  // that does.
  await expect(app.screen).toContainText('按客户查找请点“全部客户”')
})

test('the list opens on its last tab, and asks for a failed page again', async ({ app, page }) => {
  await app.signIn()
  await openOrderList(app)
  await app.screen.getByRole('tab', { name: '已撤销' }).click()
  await expect(rows(app).first()).toContainText('已撤销')
  await app.pressBack()
  await openOrderList(app)
  // The list was left on the tab of revoked orders and is opened anew, so the tab has to be
  // remembered beyond the page.
  await expect(rows(app).first()).toContainText('已撤销')

  // Runs up to its `await` at once when called, so the listener is set before the caller's next
  // step.
  const sent = async () => (await page.waitForRequest(/wholesaleOrdersListJSON/)).postData()
  const firstPage = sent()
  await app.screen.getByRole('tab', { name: '全部' }).click()
  // The whole body is compared: the tab '全部' sends a page number and no condition on the state.
  expect(await firstPage).toBe('page=1')
  await expect(rows(app).first()).toContainText('草稿')
  await app.loseNextRequest('/wholesaleOrdersListJSON.ac')
  // Scrolling to the end asks for the second page, and that request is the one that gets lost.
  await app.screen.locator('.virtual-list').evaluate((list) => list.scrollTo(0, list.scrollHeight))
  await expect(app.screen).toContainText('加载失败，点击重试')
  // Called only after the failure is on the screen, so it catches the retry and not the lost
  // request. The retry has to ask for page 2 again, without skipping it.
  const nextPage = sent()
  await tap(app.screen, '加载失败，点击重试')
  expect(await nextPage).toBe('page=2')
})

test('a return is listed, printed from server-built commands and revoked', async ({ app }) => {
  await app.signIn()
  await openOrderList(app)
  await chooseFromMenu(app, '退货历史')
  await app.screen.getByText(FIXED_ORDERS.returned).click()
  await expect(app.screen).toContainText('应退金额¥18.90')
  await tap(app.screen, '打印')
  await choosePrinter(app)
  await takePaper(app)
  await expectPrinted(app, 1)

  await chooseFromMenu(app, '撤销单据')
  await app.answer('撤销后不可恢复', '确认')
  await expect(orderHead(app)).toContainText('已撤销')
  await app.pressBack()
  // Back in the history, the list must have taken in the revocation and dropped the return.
  await expect(app.screen).not.toContainText(FIXED_ORDERS.returned)
})

test('who may only look at orders changes a remark, and reads what came in, but nothing of debts', async ({
  app,
}) => {
  const rights = ['wholesaleOrderView']
  grantOnly(app.shops.web, ACCOUNTS.salesperson.id, rights)
  // With 100.00 settled the order still has a remainder to pay. The salesperson, who has only the
  // right to view orders, may see the 100.00 but not that remainder.
  settleFirstOrder(app, 100)
  await app.signIn('salesperson')
  await openFixedOrder(app, 'firstOnCredit')
  await tap(app.screen, /^备注/)
  await app.dialog.getByRole('textbox').fill('送到后门')
  // Opening and filling the field must not bring a message about missing rights.
  await expect(app.toast).toBeHidden()
  await app.answer('修改备注')
  await expect(app.screen).toContainText('备注送到后门')
  await expect(app.screen).toContainText('已核销¥100.00')
  await expect(app.screen).not.toContainText('本单欠款')
})
