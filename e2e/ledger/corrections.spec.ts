/*
 * These browser tests correct receipts, refunds and opening debts, and check that balances and
 * open orders still add up. A test usually books money through the ledger, reopens the entry,
 * changes it and saves. Colleagues are played by writing to the shop's database while the screen
 * is open, so the next save meets data newer than what it shows. Results are read from the screen,
 * from the database or from both.
 */
import { readClient } from '../../backend/books/clients'
import { findDocument, readDocument, replaceDocument } from '../../backend/books/documents'
import { accountBalance, setOpeningDebt } from '../../backend/books/money'
import { CLIENTS, SETTLEMENT_ACCOUNTS } from '../../backend/books/seed/fixed'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly } from '../../backend/session/rights'
import type { App } from '../support/app'
import { tap } from '../support/controls'
import { choosePictures } from '../support/devices'
import {
  askedOfDebtor,
  chooseIn,
  receive,
  startReceipt,
  chooseOpenOrders,
  expectFigure,
  moneyField,
  openLedger,
  settleFirstOrder,
} from '../support/money'
import { choosePrinter, takePaper } from '../support/printer'
import { expect, test } from '../support/test'

/**
 * The debtor starts with 800 owed: an opening debt of 200 and two open orders of 240 and 360. The
 * plain client starts at 0. The sums below rest on these figures.
 */
const { debtor, plain } = CLIENTS
const { southCash } = SETTLEMENT_ACCOUNTS

const rows = (app: App) => app.screen.getByRole('listitem')
/**
 * Read from the books, not the screen. Positive is what the client owes, negative is what the shop
 * owes her or holds for her.
 */
const balanceOf = (app: App, { id }: { id: number }) => readClient(app.shops.web, id).balance

test.beforeEach(({ app }) => app.signIn())

// The receipt goes from 500 to 50, so the debt is 800 - 50 = 750 and not 800 - 500 - 50. The
// account it is moved to must hold the 50 too.
test('a wrong receipt is corrected and printed', async ({ app, page }) => {
  await openLedger(app, debtor)
  await receive(app, '500')
  await rows(app).filter({ hasText: '[现金收款]' }).click()
  await app.screen.getByLabel('本次收款').fill('50')
  await chooseIn(app, '结算账户', southCash.name, app.screen)
  await app.screen.getByRole('button', { name: '图片' }).click()
  await app.screen.getByRole('button', { name: '添加图片' }).click()
  await choosePictures(page, () => tap(app.window, '从相册中选择'))
  await expect(app.screen.locator('img')).toHaveCount(1)
  await app.pressBack()
  await tap(app.screen, '打印收款单')
  // Printing is refused while there are unsaved changes, so the paper cannot differ from the
  // books.
  await expect(app.toast).toHaveText('请先保存修改，再打印')
  await tap(app.screen, '更新收款单')
  await expect(app.toast).toHaveText('更新收款单成功')
  await expect(app.screen).toContainText('¥750.00')
  await expect(app.screen).toContainText('1张')

  await tap(app.screen, '打印收款单')
  await choosePrinter(app)
  const [paper] = await takePaper(app)
  // [^]* also matches line breaks, which lets one pattern span the two figures on the printed
  // paper.
  expect(paper).toMatch(/本次收款\s+¥50\.00[^]*当前欠款\s+¥750\.00/)
  await app.expectState('eventmenu.financeRecordDetail')
  await app.pressBack()
  await expectFigure(app, '期末欠款', '¥750.00')
  expect(accountBalance(app.shops.web, southCash.id)).toBe(50)
})

test('a refund that has paid back a return is corrected as a refund', async ({ app }) => {
  // Five at 10 make a return of 50 with nothing paid out, so the balance is -50 until the refund
  // brings it to 0.
  const lines = [seedLine({ ...GOODS.chips, price: 10 }, 5)]
  const onCredit = { clientId: plain.id, paid: 0, lines }
  bookSale(app.shops.web, { kind: 'saleReturn', ...onCredit }, ACCOUNTS.owner)
  await openLedger(app, plain)
  await startReceipt(app)
  await tap(app.window, '改为退款')
  await app.answer('切换后填写的金额为【本次退款】', '切换')
  await moneyField(app, '本次退款').fill('50')
  await tap(app.window, '确认退款')
  await expectFigure(app, '期末欠款', '¥0.00')

  await rows(app).filter({ hasText: '退款' }).first().click()
  await app.screen.getByLabel('本次退款').fill('40')
  await tap(app.screen, /^更新/)
  // The refund is still linked to the return for 50 while its amount is now 40, hence the
  // question. Saving anyway leaves 10 owed to her, a balance of -10.
  await app.answer('核销金额大于实际金额', '继续保存')
  await expect(app.toast).toHaveText('更新收款单成功')
  expect(balanceOf(app, plain)).toBe(-10)
})

test('a correction keeps its amount while orders are removed and linked', async ({ app }) => {
  // The const assertion keeps the two names as literals, where a plain array would widen them to
  // string.
  const [first, second] = (['firstOnCredit', 'secondOnCredit'] as const).map((name) =>
    fixedOrderSn(app.shops.web, name),
  )
  await openLedger(app, debtor)
  await startReceipt(app)
  await chooseOpenOrders(app, 2)
  await moneyField(app, '本次收款').fill('300')
  await tap(app.window, '确认收款')
  await rows(app).filter({ hasText: '[现金收款]' }).click()
  await expect(app.screen).toContainText(/SK\d+.*已保存/)

  // Removing an order frees the money linked to it but must not lower the receipt, which stays at
  // 300 even with no order left.
  await tap(app.screen, `移除${second}`)
  await expect(app.screen.getByLabel('本次收款')).toHaveValue('¥300.00')
  await tap(app.screen, `移除${first}`)
  await app.screen.getByRole('button', { name: '核销单据' }).click()
  // With both links removed, each order is offered with its full amount open again, though the
  // correction has not been saved yet.
  await expect(app.window.getByRole('listitem')).toHaveText([
    /¥240.00.*¥240.00/,
    /¥360.00.*¥360.00/,
  ])
  await app.window.getByRole('listitem').last().getByRole('checkbox').click()
  await tap(app.window, /^确定/)
  await expect(app.screen.getByLabel('本次收款')).toHaveValue('¥300.00')
  await tap(app.screen, '更新收款单')
  await expect(app.toast).toHaveText('更新收款单成功')
  // The 300 now goes to the second order alone: the first stays open at 240, the second at 360 -
  // 300 = 60, and the balance is 800 - 300 = 500. The default value covers destructured names that
  // may be typed as undefined.
  const rests = [first, second].map((sn = '') => findDocument(app.shops.web, sn)?.receiptRemain)
  expect([...rests, balanceOf(app, debtor)]).toEqual([240, 60, 500])
})

test('a correction shows what is still open after a colleague has received the same money', async ({
  app,
}) => {
  await openLedger(app, debtor)
  await receive(app, '300')
  await rows(app).filter({ hasText: '[现金收款]' }).click()
  await app.screen.getByRole('button', { name: '核销单据' }).click()
  await expect(app.window.getByRole('listitem')).toHaveCount(2)
  await app.window.getByRole('checkbox', { name: '全选' }).click()
  await tap(app.window, /^确定/)
  // The money has paid her opening debt, and what it was more than that of the older order.
  await expect(app.screen).toContainText('可核销 ¥140.00')
  // The colleague's receipt arrives after the links were chosen, so the amounts on the screen are
  // out of date when the save is tapped.
  settleFirstOrder(app)

  await tap(app.screen, '更新收款单')
  await expect(app.toast).toContainText('核销金额不能大于未核销金额')
  // The refused save also refreshes the open amounts. That is why the same tap succeeds the second
  // time with nothing changed by hand.
  await expect(app.screen).not.toContainText('可核销 ¥140.00')
  await tap(app.screen, '更新收款单')
  await expect(app.toast).toHaveText('更新收款单成功')
  expect(askedOfDebtor(app)).toEqual([0, 100])
})

test('what was collected beyond an order that was made smaller has lowered her debt', async ({
  app,
}) => {
  const db = app.shops.web
  settleFirstOrder(app)
  const first = readDocument(db, fixedOrderSn(db, 'firstOnCredit'))
  // The order shrinks from 240 to 212 after 240 was collected for it, so 28 is left over.
  replaceDocument(db, first, { ...first, needAmount: 212 }, ACCOUNTS.owner)
  await openLedger(app, debtor)
  await rows(app).filter({ hasText: '[现金收款]' }).click()
  await expect(app.screen).toContainText('可核销 ¥240.00')
  await app.screen.getByLabel('备注').fill('已改单')
  await tap(app.screen, '更新收款单')
  await expect(app.toast).toHaveText('更新收款单成功')
  await app.pressBack()

  await startReceipt(app)
  await chooseOpenOrders(app, 1)
  await expect(moneyField(app, '本次收款')).toHaveValue('¥360.00')
  await tap(app.window, '确认收款')
  // The second order is paid in full, and the 28 left over reduces the opening debt: 200 - 28 =
  // 172.
  await expectFigure(app, '期末欠款', '¥172.00')
  expect(askedOfDebtor(app)).toEqual([0, 0])
})

test('a correction goes on with what was typed when a colleague has changed the receipt', async ({
  app,
}) => {
  await openLedger(app, debtor)
  await receive(app, '70')
  await rows(app).filter({ hasText: '[现金收款]' }).click()
  await app.screen.getByLabel('本次收款').fill('75.5')
  // Raising the lock version along with the remark makes the version held by the open screen
  // stale, so its save is refused.
  app.shops.web.run(
    `UPDATE documents SET remark = '同事改的', optimisticLockVersion = optimisticLockVersion + 1
     WHERE clientId = ? AND kind = 'receipt'`,
    debtor.id,
  )
  await tap(app.screen, '更新收款单')
  await expect(app.toast).toHaveText('数据已被其他账号修改')
  // After the refusal the untouched remark takes the colleague's text, while the typed amount
  // stays. The next save goes through and leaves 800 - 75.5 = 724.5.
  await expect(app.screen.getByLabel('备注')).toHaveValue('同事改的')
  await expect(app.screen.getByLabel('本次收款')).toHaveValue('¥75.50')
  await tap(app.screen, '更新收款单')
  await expect(app.toast).toHaveText('更新收款单成功')
  await expect(app.screen).toContainText('已保存')
  expect(balanceOf(app, debtor)).toBe(724.5)
})

test('a correction keeps its amount, and its order takes what a colleague has left of it', async ({
  app,
}) => {
  const db = app.shops.web
  const ordersSn = fixedOrderSn(db, 'firstOnCredit')
  await app.open('eventmenu.saleDetail', { ordersSn })
  await receive(app, '100')
  await rows(app).filter({ hasText: '[现金收款]' }).click()
  await app.screen.getByLabel('本次收款').fill('150')
  // The amount linked to the order follows the amount received, as long as the order has room: 240
  // is enough for 150.
  await expect(app.screen.getByLabel(`${ordersSn}核销金额`)).toHaveValue('¥150.00')
  // 140 is all that the saved receipt of 100 had left open, so the order can no longer take the
  // 150.
  settleFirstOrder(app, 140)
  await tap(app.screen, '更新收款单')
  await expect(app.toast).toContainText('核销金额不能大于未核销金额')
  await expect(app.screen.getByLabel(`${ordersSn}核销金额`)).toHaveValue('¥100.00')
  await tap(app.screen, '更新收款单')
  await expect(app.toast).toHaveText('更新收款单成功')
  // The receipt remains 150, of which the order takes 100 and the other 50 lowers the debt in
  // general: 800 - 150 - 140 = 510.
  expect([findDocument(db, ordersSn)?.receiptRemain, balanceOf(app, debtor)]).toEqual([0, 510])
})

test('a receipt that was booked to the wrong client moves to the right one', async ({ app }) => {
  await openLedger(app, debtor)
  await startReceipt(app)
  await chooseOpenOrders(app, 2)
  await tap(app.window, '确认收款')
  await rows(app).filter({ hasText: '[现金收款]' }).click()
  await app.screen.getByRole('button', { name: debtor.clientName }).click()
  await app.window.getByRole('searchbox').fill(plain.clientName)
  await app.window.getByText(plain.clientName, { exact: true }).click()
  await tap(app.screen, '更新收款单')
  await expect(app.toast).toHaveText('更新收款单成功')
  // The receipt was for both orders, 240 + 360 = 600. Moving it gives the debtor her 800 back and
  // leaves the plain client with 600 in credit.
  expect([balanceOf(app, debtor), balanceOf(app, plain)]).toEqual([800, -600])

  // It is read and corrected on as hers.
  await app.settle()
  await app.screen.getByLabel('备注').fill('记错客户')
  await tap(app.screen, '更新收款单')
  await expect(app.screen).toContainText('已保存')
  await expect(app.toast).toHaveText('更新收款单成功')
})

test('a receipt that is corrected to the whole debt settles all orders, and goes on doing so', async ({
  app,
}) => {
  const db = app.shops.web
  async function chooseClient(from: { clientName: string }, to: { clientName: string }) {
    await app.screen.getByRole('button', { name: from.clientName }).click()
    await app.window.getByRole('searchbox').fill(to.clientName)
    await app.window.getByText(to.clientName, { exact: true }).click()
  }
  async function saveRemark(remark: string) {
    await app.screen.getByLabel('备注').fill(remark)
    await tap(app.screen, '更新收款单')
    const sql = `SELECT remark FROM documents WHERE clientId = ? AND kind = 'receipt'`
    // Polls the books for this particular remark, because 已保存 may still be on the screen from an
    // earlier save.
    await expect.poll(() => db.value(sql, debtor.id)).toBe(remark)
    await expect(app.screen).toContainText('已保存')
  }
  // She has paid 40 before.
  setOpeningDebt(db, { clientId: debtor.id, needAmount: -40 }, ACCOUNTS.owner)
  await openLedger(app, debtor)
  await receive(app, '30')
  await rows(app).filter({ hasText: '[现金收款]' }).click()
  // The orders come to 600 and 40 was paid before, so 560 is the whole debt and has to settle both
  // orders.
  await app.screen.getByLabel('本次收款').fill('560')
  await saveRemark('少记了')
  expect(askedOfDebtor(app)).toEqual([0, 0])

  // Changing the client and changing back must end with the same orders settled as before.
  await chooseClient(debtor, plain)
  await chooseClient(plain, debtor)
  await saveRemark('客户没错')
  expect(askedOfDebtor(app)).toEqual([0, 0])

  const order = { clientId: debtor.id, paid: 0, lines: [seedLine(GOODS.chips, 2)] }
  bookSale(db, order, ACCOUNTS.owner)
  await app.pressBack()
  await rows(app).filter({ hasText: '[现金收款]' }).click()
  await saveRemark('又买了')
  expect(askedOfDebtor(app)).toEqual([0, 0])
})

test('a negative opening debt keeps its sign when it is saved again', async ({ app }) => {
  await app.open('eventmenu.clientDebt')
  await app.screen.getByRole('searchbox').fill(plain.cellphone)
  await expect(rows(app)).toHaveCount(1)
  await tap(app.screen, '期初欠款')
  await moneyField(app, '期初欠款').fill('-200')
  await tap(app.window, '保存')
  await expectFigure(app, '客户预存', '¥200.00')

  await tap(app.screen, '期初欠款')
  // The stored -200 has to come back into the field with its sign. Saving just a new remark would
  // otherwise turn the credit into a debt.
  await expect(moneyField(app, '期初欠款')).toHaveValue(/-\s?¥?200/)
  await moneyField(app, '备注').fill('旧账')
  await tap(app.window, '保存')
  await rows(app).click()
  await expect(rows(app)).toHaveText([/期初欠款.*旧账.*- ¥200.00/])
})

test('an opening debt that a colleague has changed meanwhile is not undone unasked', async ({
  app,
}) => {
  const changeIt = (needAmount: number, remark: string) =>
    setOpeningDebt(app.shops.web, { clientId: debtor.id, needAmount, remark }, ACCOUNTS.owner)
  await app.open('eventmenu.clientDebt')
  await app.screen.getByRole('searchbox').fill(debtor.cellphone)
  await expect(rows(app)).toHaveCount(1)
  await tap(app.screen, '期初欠款')
  await expect(moneyField(app, '期初欠款')).toHaveValue('¥200.00')
  // The colleague changes the amount and passes the remark back as it was, so the two edits touch
  // different fields. Both must survive: the new remark, and 500 + 240 + 360 = 1100.
  changeIt(500, await moneyField(app, '备注').inputValue())
  await moneyField(app, '备注').fill('已核对')
  await tap(app.window, '保存')
  await expectFigure(app, '应收合计', '¥1,100.00')

  await tap(app.screen, '期初欠款')
  await expect(moneyField(app, '备注')).toHaveValue('已核对')
  await moneyField(app, '期初欠款').fill('450')
  // Now both have changed the amount itself, so the save has to ask.
  changeIt(300, '已核对')
  await tap(app.window, '保存')
  await app.answer('同事刚刚也改过', '取消')
  // Cancelling keeps the colleague's 300, which with the orders makes 900. Saving on puts 450 in
  // its place and gives 1050.
  expect(balanceOf(app, debtor)).toBe(900)
  await tap(app.window, '保存')
  await app.answer('同事刚刚也改过', '继续保存')
  await expectFigure(app, '应收合计', '¥1,050.00')
})

test('an opening debt is dated back, and a receipt corrected, only by those who may', async ({
  app,
  page,
}) => {
  await openLedger(app, debtor)
  await receive(app, '100')
  await expectFigure(app, '期末欠款', '¥700.00')
  const rights = ['clientFinanceManView', 'clientFinanceManReceipt', 'clientFinanceManEdit']
  // The rights are narrowed only after the receipt has been booked with the old ones. Signing in
  // again below starts a session under the new rights.
  grantOnly(app.shops.web, ACCOUNTS.owner.id, rights)
  // She works in a store that has none of the company's accounts.
  await page.route(/allAccount\.ac\?filterComStore=1/, (route) =>
    route.fulfill({ json: { rows: [] } }),
  )
  await app.signIn()

  await app.open('eventmenu.clientDebt')
  await app.screen.getByRole('searchbox').fill(debtor.clientName)
  await expect(rows(app)).toHaveCount(1)
  await tap(app.screen, '期初欠款')
  await moneyField(app, '期初欠款').fill('1')
  await tap(app.window, '保存')
  await app.answer('您不具备数据补录权限,无法调整今日之前的欠款')

  await openLedger(app, debtor)
  await rows(app).filter({ hasText: '[现金收款]' }).click()
  await app.screen.getByLabel('本次收款').fill('50')
  await tap(app.screen, '更新收款单')
  await app.answer('不允许修改或更新其他门店结算账户的收款单')
  // The refused correction must leave the books as they were: 800 less the first 100.
  expect(balanceOf(app, debtor)).toBe(700)
})
