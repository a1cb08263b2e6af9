/*
 * Drives the app through receipts, refunds, deposits, ledgers and settlement accounts, and
 * compares what the screen shows with the backend's books. Many figures rest on one seeded debtor
 * who owes ¥800.00: ¥240.00 on firstOnCredit, ¥360.00 on secondOnCredit and ¥200.00 outside these
 * two orders. Each test starts signed in, usually opens a ledger or an order, fills the receipt
 * window and confirms it. A colleague's payment is imitated by booking straight into app.shops.web
 * while the window is open, so that its figures go stale and have to be checked again before
 * anything is booked.
 */
import { readClient } from '../../backend/books/clients'
import { bookDocument, findDocument, readDocument } from '../../backend/books/documents'
import { ACCOUNT_ITEM, accountBalance, clientMoneyDocument } from '../../backend/books/money'
import { CLIENTS, DAY, SETTLEMENT_ACCOUNTS } from '../../backend/books/seed/fixed'
import { takeReceipt } from '../../backend/finance/quickReceipts'
import { writeSetting } from '../../backend/frame/settings'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import { ACCOUNTS } from '../../backend/session/accounts'
import type { App } from '../support/app'
import { button, tap } from '../support/controls'
import {
  chooseIn,
  receive,
  startReceipt,
  chooseOpenOrders,
  expectFigure,
  moneyField,
  openLedger,
  settleFirstOrder,
} from '../support/money'
import { movesWhile } from '../support/moves'
import { choosePrinter, takePaper } from '../support/printer'
import { expect, test } from '../support/test'

const { debtor, plain, prepaid } = CLIENTS
const { southCash } = SETTLEMENT_ACCOUNTS

/**
 * Looks on the screen only; list items inside a window are sought through app.window instead.
 */
const rows = (app: App) => app.screen.getByRole('listitem')
/**
 * Reads the balance from the books, so that a wrong booking can be told from a wrong display. A
 * debt is positive here: 650 means ¥650.00 owed.
 */
const balanceOf = (app: App, { id }: { id: number }) => readClient(app.shops.web, id).balance

test.beforeEach(({ app }) => app.signIn())

test('one receipt with a discount settles two orders, and ledger, debts and account agree', async ({
  app,
}) => {
  await app.screen.getByRole('button', { name: '客户对账' }).click()
  await rows(app).filter({ hasText: debtor.clientName }).click()
  await expectFigure(app, '期末欠款', '¥800.00')
  await startReceipt(app)
  await chooseOpenOrders(app, 2)
  // The two orders come to 240 + 360 = 600, and the field holds that sum without any typing.
  await expect(moneyField(app, '本次收款')).toHaveValue('¥600.00')
  await moneyField(app, '优惠金额').fill('20')
  // The discount takes the place of money: 600 − 20 = 580 is received, while the orders are still
  // closed for the full 600.
  await expect(moneyField(app, '本次收款')).toHaveValue('¥580.00')
  await chooseIn(app, '结算账户', southCash.name)

  // Visits the order's detail and comes back before confirming. The half-filled receipt has to
  // survive this detour, as the sums below hold only if its orders, discount and account are kept.
  await app.window.getByRole('button', { name: '可核销 ¥240.00' }).click()
  await app.expectState('eventmenu.saleDetail')
  await app.pressBack()
  await tap(app.window, '确认收款')
  // 800 − 580 − 20 = 200, the part of the debt that belongs to neither order.
  await expectFigure(app, '期末欠款', '¥200.00')
  await expect(app.screen.getByRole('group', { name: '总欠款' })).toContainText('¥200.00')

  await app.screen.getByRole('tab', { name: '按单收款情况' }).click()
  await expectFigure(app, '已核销', '¥600.00')
  await rows(app).first().click()
  await tap(app.window, '收款记录')
  // The history counts what was settled, discount included, hence 600. The account at the end of
  // the test holds only the 580 of money.
  await expect(app.screen).toContainText('2 单，合计 ¥600.00')
  await app.pressBack()
  await app.pressBack()
  await expect(rows(app).filter({ hasText: debtor.clientName })).toContainText('¥200.00')

  await app.pressBack()
  await app.screen.getByRole('button', { name: '结算账户' }).click()
  await expect(rows(app).filter({ hasText: southCash.name })).toContainText('¥580.00')
})

test('the fields of a receipt stay under the finger while her notice is asked for', async ({
  app,
}) => {
  await openLedger(app, debtor)
  const moves = await movesWhile(app, () => startReceipt(app))
  // Shows that the notice did come; without it, an empty list of moves would prove nothing.
  await expect(button(app.window, /微信通知/)).toBeVisible()
  expect(moves).toEqual([])
})

test('the orders chosen for one receipt reach no other', async ({ app }) => {
  await openLedger(app, debtor)
  await startReceipt(app)
  await chooseOpenOrders(app, 2)

  // Opens another client's ledger on top of the unfinished receipt, which waits underneath with
  // its two orders.
  await openLedger(app, plain)
  await receive(app, '30')
  // This client owed nothing, so the 30 received becomes credit, which is written as a negative
  // debt.
  await expectFigure(app, '期末欠款', '- ¥30.00')
  await app.pressBack()

  await expect(moneyField(app, '本次收款')).toHaveValue('¥600.00')
  await app.pressBack()
  await app.answer('还未保存', '放弃修改')
  await startReceipt(app)
  await expect(app.window).toContainText('按单收款，可不选')
  // Neither the other client's ¥30.00 nor the abandoned receipt may touch the order, so its whole
  // 240 is still open in the books.
  expect(
    findDocument(app.shops.web, fixedOrderSn(app.shops.web, 'firstOnCredit'))?.receiptRemain,
  ).toBe(240)
})

test('money that a colleague has received meanwhile leaves the open window up to date', async ({
  app,
}) => {
  await openLedger(app, debtor)
  await startReceipt(app)
  await chooseOpenOrders(app, 2)
  await expect(moneyField(app, '本次收款')).toHaveValue('¥600.00')
  // Books the first order's 240 behind the window, which lowers the debt from 800 to 560. The
  // window still holds both orders, so confirming has to stop and ask.
  settleFirstOrder(app)
  await tap(app.window, '确认收款')
  await app.answer('客户的总欠款现为 ¥560.00', '返回核对')
  await expect(app.window).toContainText('¥560.00')
  await expect(app.window).not.toContainText('可核销 ¥240.00')
  // The settled order has dropped out: 600 − 240 = 360. Confirming that leaves 560 − 360 = 200.
  await expect(moneyField(app, '本次收款')).toHaveValue('¥360.00')
  await tap(app.window, '确认收款')
  await expectFigure(app, '期末欠款', '¥200.00')
})

test('a debt that a colleague has received meanwhile is not received again unasked', async ({
  app,
}) => {
  await openLedger(app, debtor)
  await startReceipt(app)
  await tap(app.window, '全部结清')
  await expect(moneyField(app, '本次收款')).toHaveValue('¥800.00')
  // Names no order, so the payment only lowers the balance as a whole. The const assertion keeps
  // kind a literal type instead of a plain string.
  const theirs = { kind: 'receipt', clientId: debtor.id, accountId: southCash.id } as const
  bookDocument(app.shops.web, clientMoneyDocument({ ...theirs, amount: 800 }), ACCOUNTS.owner)

  await tap(app.window, '确认收款')
  await app.answer('客户的当前余额现为 ¥0.00', '返回核对')
  // The 800 was filled in to settle the whole debt, so it is emptied once no debt is left.
  await expect(moneyField(app, '本次收款')).toHaveValue('')
  await expectFigure(app, '期末欠款', '¥0.00')
  expect(balanceOf(app, debtor)).toBe(0)
  // An amount typed on purpose is accepted even without a debt: 0 − 800 leaves her ¥800.00 in
  // credit.
  await moneyField(app, '本次收款').fill('800')
  await tap(app.window, '确认收款')
  await expectFigure(app, '期末欠款', '- ¥800.00')
})

// Both ways add up to the whole debt. By hand it is 799.12 + 0.88 = 800; with one tap 800 is
// filled in first, and the discount then comes off it.
for (const way of ['with one tap', 'by hand']) {
  test(`who pays the whole debt but for a discount, ${way}, has settled her orders`, async ({
    app,
  }) => {
    await openLedger(app, debtor)
    await startReceipt(app)
    if (way === 'by hand') await moneyField(app, '本次收款').fill('799.12')
    else {
      await tap(app.window, '全部结清')
      await expect(moneyField(app, '本次收款')).toHaveValue('¥800.00')
    }
    await moneyField(app, '优惠金额').fill('0.88')
    await expect(app.window).toContainText('收款后余额¥0.00')
    await tap(app.window, '确认收款')
    await expectFigure(app, '期末欠款', '¥0.00')
    // By hand no order is picked, yet a payment that clears the whole balance must close both
    // orders in the books. The balance of 0 alone would not show that.
    for (const name of ['firstOnCredit', 'secondOnCredit'] as const)
      expect(findDocument(app.shops.web, fixedOrderSn(app.shops.web, name))?.receiptRemain).toBe(0)
  })
}

test('of the whole debt, an order is taken off, and what a colleague has received is not received again unasked', async ({
  app,
}) => {
  await openLedger(app, debtor)
  await startReceipt(app)
  await tap(app.window, '全部结清')
  await tap(app.window, `移除${fixedOrderSn(app.shops.web, 'secondOnCredit')}`)
  // 800 − 360 = 440: the first order's 240 stays, together with the 200 that lies outside the
  // orders.
  await expect(moneyField(app, '本次收款')).toHaveValue('¥440.00')
  const theirs = { kind: 'receipt', clientId: debtor.id, accountId: southCash.id } as const
  // Brings the debt down to 600, which is still more than the 440 in the window. The question must
  // come all the same, because the 440 was worked out from the old debt.
  bookDocument(app.shops.web, clientMoneyDocument({ ...theirs, amount: 200 }), ACCOUNTS.owner)
  await tap(app.window, '确认收款')
  await app.answer('客户的总欠款现为 ¥600.00', '返回核对')
})

test('an order that was paid without its number meanwhile is not paid again unasked', async ({
  app,
}) => {
  const ordersSn = fixedOrderSn(app.shops.web, 'secondOnCredit')
  await app.open('eventmenu.saleDetail', { ordersSn })
  await startReceipt(app)
  await expect(moneyField(app, '本次收款')).toHaveValue('¥360.00')
  const theirs = { kind: 'receipt', clientId: debtor.id, accountId: southCash.id } as const
  // Covers the whole debt without naming the order. The window therefore can't wait for the order
  // itself to be paid by number: once the balance is 0, both the amount and the order have to go.
  bookDocument(app.shops.web, clientMoneyDocument({ ...theirs, amount: 800 }), ACCOUNTS.owner)
  await tap(app.window, '确认收款')
  await app.answer('客户的当前余额现为 ¥0.00', '返回核对')
  await expect(moneyField(app, '本次收款')).toHaveValue('')
  await expect(app.window).not.toContainText(ordersSn)
})

test('credit that has paid for a part of an order is closed with it, and pays for no other', async ({
  app,
}) => {
  const { web } = app.shops
  // Books an unpaid sale or return and gives its number, which is what the app needs to open the
  // detail.
  function book(kind: 'sale' | 'saleReturn', packs: number): string {
    const order = { kind, clientId: plain.id, paid: 0, lines: [seedLine(GOODS.chips, packs)] }
    return readDocument(web, bookSale(web, order, ACCOUNTS.owner)).ordersSn
  }
  // The return comes first, so that its credit is there when the sale is paid. At ¥6.50 a pack, 3
  // packs less 2 returned leave 19.50 − 13.00 = 6.50 to receive.
  book('saleReturn', 2)
  await app.open('eventmenu.saleDetail', { ordersSn: book('sale', 3) })
  await startReceipt(app)
  await expect(moneyField(app, '本次收款')).toHaveValue('¥6.50')
  await tap(app.window, '确认收款')
  await expectFigure(app, '期末欠款', '¥0.00')
  book('sale', 4)
  await openLedger(app, plain)
  await startReceipt(app)
  await chooseOpenOrders(app, 1)
  // 4 × 6.50 = 26.00. If the return were still open, its 13.00 would be taken off a second time.
  await expect(moneyField(app, '本次收款')).toHaveValue('¥26.00')
})

test('a quick receipt stands in its client’s ledger by its name, and opens', async ({ app }) => {
  const cash = { amount: 12, payType: 'cash', remark: '', authCode: '' } as const
  const places = { accountId: southCash.id, clientId: plain.id, accountItem: ACCOUNT_ITEM.sales }
  // Goes past the ledger's own receipt window, so the ledger has to list a receipt that was made
  // elsewhere.
  takeReceipt(app.shops.web, { ...cash, ...places }, ACCOUNTS.owner)
  await openLedger(app, plain)
  await rows(app).filter({ hasText: '快速收款' }).click()
  await expect(app.window).toContainText('¥12.00')
})

test('an order that a colleague has settled meanwhile leaves nothing to save', async ({ app }) => {
  const ordersSn = fixedOrderSn(app.shops.web, 'firstOnCredit')
  await app.open('eventmenu.saleDetail', { ordersSn })
  await startReceipt(app)
  await expect(moneyField(app, '本次收款')).toHaveValue('¥240.00')
  settleFirstOrder(app)
  await tap(app.window, '确认收款')
  await app.answer('总欠款现为 ¥560.00', '返回核对')
  // With its only order settled the receipt is empty, and the 560 still owed is not offered
  // instead. Going back therefore closes the window without the question about unsaved changes.
  await expect(moneyField(app, '本次收款')).toHaveValue('')
  await expect(button(app.window, '确认收款')).toBeVisible()
  await app.pressBack()
  await expect(app.window).toBeHidden()
})

test('a receipt settles at most a hundred orders', async ({ app }) => {
  const lines = [seedLine(GOODS.tissue, 1)]
  // One order more than the limit, so that selecting all of them goes over it by exactly one.
  for (let order = 0; order < 101; order++)
    bookSale(app.shops.web, { clientId: plain.id, lines, paid: 0 }, ACCOUNTS.owner)
  await openLedger(app, plain)
  await startReceipt(app)
  await app.window.getByRole('button', { name: '核销单据' }).click()
  // The list loads on as it is scrolled, and each new part moves its end further down. The short
  // timeout makes a failed look cheap, so the block scrolls again until the closing line appears.
  // Selecting all before that could miss orders and stay under the limit.
  await expect(async () => {
    await app.window
      .locator('.virtual-list')
      .evaluate((list) => (list.scrollTop = list.scrollHeight))
    await expect(app.window.getByText('没有更多了')).toBeVisible({ timeout: 200 })
  }).toPass()
  await app.window.getByRole('checkbox', { name: '全选' }).click()
  await tap(app.window, /^确定/)
  await expect(app.toast).toHaveText('应收单据数量不能超过100')

  // Unticking one order brings the choice to 100, which is still allowed.
  await app.window.getByRole('listitem').last().getByRole('checkbox').click()
  await tap(app.window, /^确定/)
  await expect(app.window).toContainText('100 单')
})

test('an order is paid in two parts from its detail, and its history shows both', async ({
  app,
}) => {
  const ordersSn = fixedOrderSn(app.shops.web, 'secondOnCredit')
  await app.open('eventmenu.saleDetail', { ordersSn })
  await startReceipt(app)
  await expect(moneyField(app, '本次收款')).toHaveValue('¥360.00')
  await moneyField(app, '本次收款').fill('100')
  // The order's share follows the amount received, from 360 down to 100.
  await expect(moneyField(app, `${ordersSn}核销金额`)).toHaveValue('¥100.00')
  // One yuan more than is still open on the order.
  await moneyField(app, `${ordersSn}核销金额`).fill('361')
  await tap(app.window, '确认收款')
  await app.answer('核销金额应在 0 与 360 之间')
  // Lies within the order's range, but 150 settled against 100 received is 50 short, with no
  // discount to make up for it.
  await moneyField(app, `${ordersSn}核销金额`).fill('150')
  await tap(app.window, '确认收款')
  await app.answer('本次收款比核销合计少 ¥50.00', '返回修改')
  await moneyField(app, `${ordersSn}核销金额`).fill('100')
  await app.window.getByRole('button', { name: '账目类型' }).click()
  // Waits for the list before counting below, since a list that has not loaded would also hold
  // none of the unwanted items.
  await expect(app.window.getByRole('radio', { name: '其他收入' })).toBeVisible()
  await expect(app.window.getByRole('radio', { name: /零售|充值/ })).toHaveCount(0)
  await app.window.getByRole('radio', { name: '其他收入' }).click()
  await tap(app.window, '确认收款')

  await app.screen.getByRole('tab', { name: '按单收款情况' }).click()
  await rows(app).filter({ hasText: '部分核销' }).click()
  await tap(app.window, '收款')
  // 360 − 100 = 260 is left, and the item chosen for the first part is offered again.
  await expect(moneyField(app, '本次收款')).toHaveValue('¥260.00')
  await expect(app.window).toContainText('其他收入')
  await tap(app.window, '确认收款')

  await rows(app).filter({ hasText: '已核销' }).click()
  await tap(app.window, '收款记录')
  // The later payment comes first. An array is compared item by item, so exactly these two entries
  // may be listed.
  await expect(app.window.getByRole('listitem')).toHaveText([/¥260.00/, /¥100.00/])
})

test('without settling by order, an order is still paid for by its number', async ({
  app,
  page,
}) => {
  // The app was already signed in when this is written, so it is reloaded to start with the new
  // setting.
  writeSetting(app.shops.web, 'receiptWholesaleAvailable', 0)
  await page.reload()
  await app.expectState('eventmenu.main')
  await app.open('eventmenu.saleDetail', { ordersSn: fixedOrderSn(app.shops.web, 'firstOnCredit') })
  await expect(app.screen).toContainText('未核销 ¥240.00')
  await startReceipt(app)
  await expect(moneyField(app, '本次收款')).toHaveValue('¥240.00')
  await expect(button(app.window, /^核销单据/)).toBeDisabled()
  // Two quick clicks must book one receipt: 800 − 240 = 560, while a second booking would leave
  // 320.
  await app.window.getByRole('button', { name: '确认收款' }).dblclick()
  await expectFigure(app, '期末欠款', '¥560.00')
  await app.pressBack()
  await expect(app.screen).toContainText('已核销¥240.00')
  await expect(app.screen).not.toContainText('未核销')
})

test('debts and accounts are listed although their sums are refused', async ({ app, page }) => {
  const json = { statusCode: 0, content: '统计暂不可用' }
  // The lists come from requests that this pattern does not match, so they have to appear beside
  // the message about the refused sums.
  await page.route(/getClientSituation|getAccountBalanceSum/, (route) => route.fulfill({ json }))
  await app.open('eventmenu.clientDebt')
  await expect(app.toast).toHaveText('统计暂不可用')
  await expect(rows(app).filter({ hasText: debtor.clientName })).toContainText('¥800.00')
  await app.open('eventmenu.accountList')
  await expect(rows(app).filter({ hasText: southCash.name })).toBeVisible()
})

test('a deposit with a gift is taken, and part of it paid back', async ({ app, page }) => {
  await openLedger(app, prepaid)
  await expect(app.screen.getByRole('group')).toContainText('¥50.00')
  const refusal = { json: { statusCode: 0 } }
  // The balance query is refused while the form opens and let through before saving, so the form
  // has to recover from a first answer without a balance.
  await page.route('**/banlanceClientGet.ac*', (route) => route.fulfill(refusal))
  await tap(app.screen, '充值记录')
  await tap(app.screen, '充值')
  await page.unroute('**/banlanceClientGet.ac*')
  await tap(app.window, '确认充值')
  await app.answer('充值金额和赠送金额不能同时为空或零')
  await moneyField(app, '充值金额').fill('100000000')
  await moneyField(app, '赠送金额').fill('30')
  await expect(app.toast).toHaveText('输入金额超出限制')
  await moneyField(app, '充值金额').fill('500')
  await chooseIn(app, '结算账户', southCash.name)
  await tap(app.window, '确认充值')
  // 50 + 500 + 30 = 580: the gift counts towards the client's balance just like money.
  await expect(app.screen.getByRole('group', { name: '当前余额' })).toContainText('¥580.00')
  await rows(app).filter({ hasText: '赠送 ¥30.00' }).click()
  await tap(app.screen, '打印充值明细')
  await choosePrinter(app)
  expect((await takePaper(app))[0]).toMatch(/充值明细[^]*赠送金额\s+¥30\.00[^]*当前余额\s+¥580\.00/)
  await app.expectState('eventmenu.financeRecordDetail')
  await app.pressBack()
  await app.pressBack()

  await startReceipt(app)
  await tap(app.window, '改为退款')
  await app.answer('切换后填写的金额为【本次退款】', '切换')
  await moneyField(app, '本次退款').fill('200')
  await chooseIn(app, '结算账户', southCash.name)
  await tap(app.window, '确认退款')
  await expectFigure(app, '期末欠款', '- ¥380.00')
  // The account saw only real money, 500 in and 200 out. The gift of 30 never reached it, though
  // it is part of the client's credit of 580 − 200 = 380.
  expect(accountBalance(app.shops.web, southCash.id)).toBe(300)

  await app.open('eventmenu.clientDepositRecord', {
    oppositeSideId: debtor.id,
    clientName: debtor.clientName,
  })
  await startReceipt(app)
  await app.answer('当前客户有欠款，请返回收款结清后再进行充值')

  // An answer without any balance in it must not keep the form from opening.
  await page.route('**/banlanceClientGet.ac*', (route) => route.fulfill({ json: {} }))
  await app.open('eventmenu.clientDepositRecord', {
    oppositeSideId: prepaid.id,
    clientName: prepaid.clientName,
  })
  await tap(app.screen, '充值')
  await expect(moneyField(app, '充值金额')).toBeVisible()
})

test('a receipt whose answer is lost is booked once, even when the window was closed', async ({
  app,
}) => {
  await openLedger(app, debtor)
  // The receipt is booked, but the app does not hear of it. Sending it as a new one would leave
  // 600 instead of 700.
  await app.loseNextAnswer('/receipt.ac')
  await receive(app, '100')
  await expectFigure(app, '期末欠款', '¥700.00')

  await app.loseNextAnswer('/receipt.ac')
  // Now the question about the outcome is lost as well, so the app can't tell what happened and
  // has to say so.
  await app.loseNextRequest('/outcome.ac')
  await receive(app, '50')
  await app.answer('还不能确认是否已成功')
  await app.pressBack()
  await app.answer('还未保存', '放弃修改')
  await startReceipt(app)
  // The uncertain receipt outlives its window: opening a new one first clears up what became of
  // it, and the debt shown is then 700 − 50 = 650.
  await app.answer('· 收款」已经成功')
  await expect(app.window.getByRole('group', { name: '总欠款' })).toContainText('¥650.00')
  expect(balanceOf(app, debtor)).toBe(650)

  // It closes her orders too, so the second tap finds them settled.
  await app.loseNextAnswer('/receipt.ac')
  await app.loseNextRequest('/outcome.ac')
  await moneyField(app, '本次收款').fill('650')
  await tap(app.window, '确认收款')
  await app.answer('还不能确认是否已成功')
  // Confirms the same receipt again; were it booked a second time, the balance would be −650
  // instead of 0.
  await tap(app.window, '确认收款')
  await expectFigure(app, '期末欠款', '¥0.00')
  expect(balanceOf(app, debtor)).toBe(0)
})

test('a balance that could not be read is not shown as 0, and comes with the retry', async ({
  app,
  page,
}) => {
  // Cuts off the finance requests, so the balance is unknown. A zero would read as a client who
  // owes nothing, which is why a dash is demanded.
  await page.route(/\/finance\//, (route) => route.abort())
  await openLedger(app, debtor)
  await startReceipt(app)
  await expect(app.window.getByRole('group', { name: '总欠款' })).toContainText('—')
  await expect(app.window).not.toContainText('¥0.00')
  await app.pressBack()
  await page.unrouteAll()
  await tap(app.screen, '重试')
  await expect(app.screen.getByRole('group', { name: '总欠款' })).toContainText('¥800.00')
})

test('filters narrow the totals of the ledger, but not its opening debt', async ({ app }) => {
  await openLedger(app, debtor)
  await receive(app, '100')
  await tap(app.screen, /筛选/)
  await tap(app.window, '未结清')
  await tap(app.window, '收款')
  await tap(app.window, '近7天')
  await tap(app.window, '确定')
  await expect(app.screen.getByRole('button', { name: '筛选' })).toHaveText(/筛选\s*1/)
  // Only the new receipt passes the filter, hence −100. The opening debt is 200 + 240 = 440 with
  // or without it; the order of 360 lies inside the seven days and is merely hidden.
  await expectFigure(app, '本期欠款', '- ¥100.00')
  await expectFigure(app, '上期欠款', '¥440.00')
})

test('the period alone goes back to the one asked for, and a whole reset to the last month', async ({
  app,
}) => {
  // Eight days reach back to the second order but not to the first, which makes the opening debt
  // 200 + 240 = 440.
  const [createTimeBegin, createTimeEnd] = [Date.now() - 8 * DAY, Date.now()]
  const client = { oppositeSideId: debtor.id, clientName: debtor.clientName }
  await app.open('eventmenu.clientDebtDetail', { ...client, createTimeBegin, createTimeEnd })
  await expectFigure(app, '上期欠款', '¥440.00')
  async function filter(...taps: string[]) {
    await tap(app.screen, /筛选/)
    for (const name of [...taps, '确定']) await tap(app.window, name)
  }

  // Resetting the time takes back today's date but keeps the filter on refunds. She has none, so
  // the period shows 0 while the opening debt is 440 again.
  await filter('今天', '退款', '重置时间')
  await expectFigure(app, '本期欠款', '¥0.00')
  await expectFigure(app, '上期欠款', '¥440.00')
  await filter('重置')
  // The full reset gives up the refunds and the eight days too. The last month holds both orders,
  // 240 + 360 = 600.
  await expectFigure(app, '本期欠款', '¥600.00')
})

test('a new account gets an opening balance and is offered at once, like a new item', async ({
  app,
}) => {
  // This receipt stays open beneath all that follows. The last steps return to it, where the new
  // account and the new item must be on offer without opening it afresh.
  await openLedger(app, debtor)
  await startReceipt(app)
  await expect(app.window).toContainText('销售收入')

  await app.open('eventmenu.accountList')
  await tap(app.screen, '新增账户')
  await app.screen.getByLabel('名称').fill('现金')
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('账户名称已存在！')
  await app.screen.getByLabel('名称').fill('农商银行')
  await chooseIn(app, '账户类型', '银行账户', app.screen)
  await chooseIn(app, '所属门店', '城南分店', app.screen)
  await tap(app.screen, '保存')
  await app.answer('保存成功')
  await rows(app).filter({ hasText: '农商银行银行账户 · 城南分店' }).click()
  await app.screen.getByRole('button', { name: '期初金额' }).click()
  // Nothing else has touched the new account, so this opening balance is what makes it count as
  // used when its deletion is refused below.
  await moneyField(app, '期初金额').fill('-12.34')
  await tap(app.window, '保存')
  await expect(app.screen).toContainText('当前余额¥- 12.34')
  await tap(app.screen, '编辑账户')
  await tap(app.screen, '删除')
  await app.answer('您确认要删除该结算账户?', '确认')
  await app.answer('不能删除已被使用的结算账户')
  await app.pressBack()
  await app.pressBack()

  await rows(app).filter({ hasText: southCash.name }).click()
  await tap(app.screen, '编辑账户')
  const json = { statusCode: 1410, content: '请先在网店-店铺设置-支付渠道中更换账户' }
  // Answers the first deletion only, so that the second reaches the backend. The app shows its own
  // wording for this refusal and not the text sent here.
  await app.page.route(/accountDelete/, (route) => route.fulfill({ json }), { times: 1 })
  await tap(app.screen, '删除')
  await app.answer('您确认要删除该结算账户?', '确认')
  await app.answer('请先在我的Brindle-支付设置中更换账户', '取消')
  await tap(app.screen, '删除')
  await app.answer('您确认要删除该结算账户?', '确认')
  await app.answer('删除成功')
  // Counted after one account was added and another deleted, so the page has to have followed both
  // changes.
  const seeded = app.shops.web.value<number>('SELECT count(*) FROM accounts')
  await expect(app.screen).toContainText(`共 ${seeded} 个账户`)

  await tap(app.screen, '账目类型')
  await rows(app).filter({ hasText: '销售收入' }).click()
  await expect(app.toast).toHaveText('系统原有账目类型，不可修改。')
  await tap(app.screen, '新增账目类型')
  await app.screen.getByLabel('名称').fill('销售收入')
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('账目类型名称已存在！')
  await app.screen.getByLabel('名称').fill('押金')
  await tap(app.screen, '保存')
  await expect(rows(app).filter({ hasText: '押金' })).toBeVisible()
  await app.pressBack()
  await app.pressBack()

  await chooseIn(app, '结算账户', '农商银行')
  await chooseIn(app, '账目类型', '押金')
})
