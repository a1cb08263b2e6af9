/*
 * Drives what happens to an order after it has been sold: printing, changing, copying, storing
 * out, revoking, remarks and notes, and collecting what is owed. A test opens a seeded order,
 * sells one, or books one straight into the shop's database, and then acts on its detail. Several
 * change the database or rewrite an answer while the page is open, to play a colleague or a
 * sparing cloud. The results are read from the screen, from the printed paper and from the
 * database.
 */
import { readDocument, revokeDocument } from '../../backend/books/documents'
import { ACCOUNTS } from '../../backend/session/accounts'
import { CLIENTS, MILK_BATCHES } from '../../backend/books/seed/fixed'
import { writeSetting } from '../../backend/frame/settings'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { FIXED_ORDERS, fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import { grantOnly } from '../../backend/session/rights'
import type { App } from '../support/app'
import { tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import {
  chooseFromMenu,
  expectPrinted,
  openFixedOrder,
  openOrderList,
  orderHead,
} from '../support/orders'
import { moneyField } from '../support/money'
import { expectListening } from '../support/outside'
import { choosePrinter, takePaper } from '../support/printer'
import {
  chooseClient,
  expectDue,
  lineOf,
  openNewSale,
  signInAndOpenSale,
  watchSales,
} from '../support/sale'
import { expect, test } from '../support/test'

const { chips, tissue, water, candle, milk } = GOODS
const rows = (app: App) => app.screen.getByRole('listitem')

async function sell(app: App) {
  await tap(app.screen, '出售')
  // Waits for the detail, because the steps that follow, such as printing, need the order that the
  // sale has just made.
  await app.expectState('eventmenu.saleDetail')
}

async function scanIn(app: App, goods: { barCode: string; name: string }) {
  await scanWithGun(app.page, goods.barCode)
  // The line has to be there before the next step, or '出售' could be tapped on an empty order.
  await expect(lineOf(app, goods.name)).toBeVisible()
}

test('a sale is printed on a chosen printer; the order of yesterday is found, corrected and printed without choosing', async ({
  app,
}) => {
  await signInAndOpenSale(app)
  await scanIn(app, tissue)
  await sell(app)
  await tap(app.screen, '打印')
  await choosePrinter(app)
  // The receipt is checked for the price of one tissue, 18.90, with the label and the amount in
  // one line.
  expect((await takePaper(app))[0]).toMatch(/应收\S* +¥18.90/)
  await expectPrinted(app, 1)

  await app.pressBack()
  await openOrderList(app)
  await tap(app.screen, '全部时间')
  await app.window.getByText('昨天').click()
  await tap(app.screen, '全部客户')
  await app.window.getByRole('searchbox').fill(CLIENTS.regular.clientName)
  await app.window.getByText(CLIENTS.regular.clientName).click()
  await expect(rows(app)).toHaveText([/¥82.80/])

  await rows(app).click()
  await tap(app.screen, '改单')
  // Down and up again by one piece: 82.80 - 18.90 = 63.90 and back, then 101.70 with one more. The
  // total has to follow in both directions.
  await tap(lineOf(app, tissue.name), '减少')
  await expectDue(app, '63.90')
  await tap(lineOf(app, tissue.name), '增加')
  await expectDue(app, '82.80')
  await tap(lineOf(app, tissue.name), '增加')
  await expectDue(app, '101.70')
  await tap(app.screen, '保存修改')
  // The order carries yesterday's date, so saving asks whether to go on in spite of the
  // difference.
  await app.answer('与设备当前日期', '继续')
  await expect(orderHead(app)).toContainText('¥101.70')
  // What was paid stays as it was, so the debt is the tissue that was added: 101.70 - 82.80 =
  // 18.90.
  await expect(orderHead(app)).toContainText('欠款 ¥18.90')
  // The printer chosen for the first receipt is used without asking. A double click must still
  // give one sheet.
  await app.screen.getByRole('button', { name: '打印' }).dblclick()
  expect((await takePaper(app))[0]).toMatch(/应收\S* +¥101.70/)
  await expectPrinted(app, 1)

  await app.pressBack()
  // The list behind the detail must show the new amount without being filtered anew.
  await expect(rows(app)).toHaveText([/¥101.70/])
})

test('"开单后立刻打印" prints from the detail, and asks for the printer only once', async ({
  app,
}) => {
  await app.signIn()
  await app.open('eventmenu.printSettingDetail', { typeId: 1 })
  await app.screen.getByRole('switch', { name: '开单后立刻打印' }).click()
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.main')

  await openNewSale(app)
  await scanIn(app, tissue)
  // `sell` is not used here, as the first sale after switching the setting on stops to ask for a
  // printer. The second sale below goes through `sell` and prints without that question.
  await tap(app.screen, '出售')
  await choosePrinter(app)
  await takePaper(app)
  await expectPrinted(app, 1)

  await tap(app.screen, '再开一单')
  await expectDue(app, '0.00')
  await scanIn(app, chips)
  await sell(app)
  expect((await takePaper(app))[0]).toContain(chips.name)
  await expectPrinted(app, 1)
})

test('payments that the cloud does not send are not shown as unpaid, its trade stands for them, and a change warns', async ({
  app,
  page,
}) => {
  const salePayTrade = { tradeSn: 'T1', payType: 'wxpayScanPay', tradeStatus: 'success' }
  await page.route(/wholesaleOrdersGet/, async (route) => {
    // Taking `saleCombinedPays` out by name keeps it from `rest`, so the altered answer lacks it,
    // while `alreadyPaid` is there but null. The pattern also matches addresses that merely begin
    // like this one, such as `wholesaleOrdersGetForMobilePrint`.
    const { saleCombinedPays, order, ...rest } = await (await route.fetch()).json()
    const json = { ...rest, salePayTrade, order: { ...order, alreadyPaid: null } }
    await route.fulfill({ json })
  })
  await app.signIn()
  await openFixedOrder(app, 'yesterday')
  await tap(app.screen, '打印')
  await choosePrinter(app)
  // An amount that is not known must not be printed as nothing received, nor as a debt. On the
  // screen the successful trade takes its place.
  expect((await takePaper(app))[0]).not.toMatch(/实收|本单欠款/)
  await expect(app.screen).toContainText(/应收金额.+微信支付已收款/)
  await expect(app.screen).not.toContainText(/实收|已核销/)
  await tap(app.screen, '改单')
  // The editor cannot know what was received either, so the cashier is told to check it before
  // changing the order.
  await app.answer('请核对实收金额')
  await expectDue(app, '82.80')
})

test('an order can be changed when its batch has less left than it took', async ({ app, page }) => {
  const db = app.shops.web
  const lines = [{ ...seedLine(milk, 5), batchId: MILK_BATCHES.fresh.id }]
  const { ordersSn } = readDocument(db, bookSale(db, { lines }, { id: ACCOUNTS.owner.id }))
  await page.route(/wholesaleOrdersGet/, async (route) => {
    const { orderGood, ...rest } = await (await route.fetch()).json()
    // The order takes 5 pieces, and the altered answer says that its batch has 3 left.
    await route.fulfill({ json: { ...rest, orderGood: [{ ...orderGood[0], batchStored: 3 }] } })
  })
  await app.signIn()
  await app.open('eventmenu.saleDetail', { ordersSn })
  await tap(app.screen, '查看批次')
  // The view of batches shows 195, so it reads the stock by itself and does not use the 3 from the
  // order.
  await expect(app.window).toContainText(/批次库存.*195/)
  await app.pressBack()
  await tap(app.screen, '改单')
  await tap(lineOf(app, milk.name), '增加')
  await tap(app.screen, '保存修改')
  // Six pieces are stopped. Back at 5 the order is saved although 5 is more than the 3 left,
  // because these pieces are its own already.
  await app.answer('商品批次库存不足')
  await tap(lineOf(app, milk.name), '减少')
  await tap(app.screen, '保存修改')
  await app.expectState('eventmenu.saleDetail')
})

test('a copy is a new order, and a draft opens in the editor', async ({ app }) => {
  const sales = watchSales(app)
  await app.signIn()
  await openOrderList(app)
  await app.screen.getByRole('searchbox').fill(fixedOrderSn(app.shops.web, 'yesterday'))
  await expect(rows(app)).toHaveCount(1)
  await rows(app).click()
  // The menu acts on the order shown, so the detail has to be loaded before it is opened.
  await expect(orderHead(app)).toBeVisible()
  await chooseFromMenu(app, '复制单据', '复制为销售单')
  await expectDue(app, '82.80')
  await sell(app)
  // The list holds only the copy, for the same client and amount as its source.
  expect(sales()).toMatchObject([{ clientId: CLIENTS.regular.id, needAmount: 82.8 }])

  await app.pressBack()
  // The search for the number still applies after going back, and would hide the draft.
  await tap(app.screen, '清除')
  await app.screen.getByRole('tab', { name: '草稿' }).click()
  await app.screen.getByText(FIXED_ORDERS.draft).click()
  await expectDue(app, '56.70')
})

test('an order is stored out and revoked, and stock, debt and account are as before', async ({
  app,
}) => {
  const db = app.shops.web
  // A snapshot of what a sale may move: the stock of the candle, the client's balance and score,
  // and the shop's accounts. It is taken before the sale and compared twice.
  const books = () => [
    db.all('SELECT * FROM stock WHERE goodsId = ?', candle.id),
    db.all('SELECT balance, score FROM clientBooks WHERE id = ?', CLIENTS.prepaid.id),
    db.all('SELECT * FROM accountBalances'),
  ]
  // Set before the sale, so that the order waits to be stored out instead of leaving the stock at
  // once.
  writeSetting(db, 'woutOrWinStore', 1)
  const before = books()
  await signInAndOpenSale(app)
  await chooseClient(app, CLIENTS.prepaid.clientName)
  // Two boxes come to 56.00, so a box costs 28.00.
  await scanWithGun(app.page, candle.box.barCode, candle.box.barCode)
  await expectDue(app, '56.00')
  await sell(app)

  await tap(app.screen, '全部出库')
  await app.answer('您确定要进行全部出库操作？')
  await expect(orderHead(app)).toContainText('已销售')
  // Compared one by one: all three parts must have moved. Otherwise the check after the revocation
  // would also pass for a part that the sale had not touched.
  books().forEach((figures, index) => expect(figures).not.toEqual(before[index]))

  await chooseFromMenu(app, '撤销单据')
  await app.answer('撤销后不可恢复', '确认')
  // Armed between the two confirmations. The second names the store-out document that is revoked
  // along with the order; the revocation happens, only its answer is lost, and the page must still
  // show the order as revoked.
  await app.loseNextAnswer('/wholesaleOrderDestroy.ac')
  await app.answer(/CK\d+/, '确认')
  await expect(orderHead(app)).toContainText(/陈国华 于 .+ 撤销/)
  await expect(orderHead(app)).toContainText('当前余额 ¥50.00')
  // The snapshot has to match in full, so neither goods, debt nor money may be left over from the
  // sale.
  expect(books()).toEqual(before)

  await chooseFromMenu(app, '操作记录')
  await expect(rows(app)).toHaveText([/撤销/, /出库/, /开单/])
  await tap(app.screen, '最新在前')
  await expect(rows(app)).toHaveText([/开单/, /出库/, /撤销/])
})

test('what waits is asked about before it comes back; a store-out with a warning shows both, and the order as it is now', async ({
  app,
  page,
}) => {
  await app.signIn()
  await openFixedOrder(app, 'waiting')
  await chooseFromMenu(app, '复制单据', '复制为退货单')
  await app.answer('还有商品没有出库', '取消')
  await page.route(/outStoreByOneTime/, async (route) => {
    // The store-out is really carried out, and only then is its answer replaced by one with a
    // warning. The page has to report both and read the order again, or it would still show it as
    // waiting.
    await route.fetch()
    await route.fulfill({ json: { statusCode: 50002, content: '面单订阅失败' } })
  })
  await tap(app.screen, '全部出库')
  await app.answer('您确定要进行全部出库操作？')
  await expect(app.toast).toContainText(/出库成功！\s*面单订阅失败/)
  await expect(orderHead(app)).toContainText('已销售')
})

test('when the related documents cannot be found out, the back end decides on the revoke', async ({
  app,
}) => {
  await app.signIn()
  await openFixedOrder(app, 'partlyOut')
  // Without the related documents the page cannot say in advance that a store-out is affected. It
  // sends the revocation anyway, the back end refuses it, and the order stays partly stored out.
  await app.page.route(/queryRelatedOrderSn/, (route) => route.abort())
  await chooseFromMenu(app, '撤销单据')
  await app.answer('撤销后不可恢复', '确认')
  await expect(app.toast).toContainText('需连同出库单一起撤销')
  await expect(orderHead(app)).toContainText('部分出库')
})

test('an order that a colleague revoked meanwhile is read again, owes nothing and still prints', async ({
  app,
}) => {
  const db = app.shops.web
  await app.signIn()
  const ordersSn = await openFixedOrder(app, 'firstOnCredit')
  await expect(app.screen).toContainText('本单欠款¥240.00')
  // Revoked in the database, while the page still shows the order with its debt of 240.00.
  revokeDocument(db, readDocument(db, ordersSn), ACCOUNTS.owner)

  await chooseFromMenu(app, '撤销单据')
  await expect(app.dialog).toContainText('撤销后不可恢复')
  // The state changes while the question is still open, so the order has been read again behind
  // it. Confirming all the same brings the back end's refusal, not a second revocation.
  await expect(orderHead(app)).toContainText('已撤销')
  await app.answer('撤销后不可恢复', '确认')
  await expect(app.toast).toContainText('不能重复撤销')
  await expect(app.screen).not.toContainText(/本单欠款|已核销|开启在线支付/)
  // The exact list of main buttons: those that would collect or change something are gone from a
  // revoked order.
  await expect(app.screen.locator('.van-button--primary')).toHaveText(['去设置', '再开一单'])
  await app.screen.getByRole('button', { name: '备注' }).click()
  await app.dialog.getByRole('textbox').fill('客户改期')
  await app.answer('修改备注')
  await expect(app.screen).toContainText('备注客户改期')
  await tap(app.screen, '打印')
  await choosePrinter(app)
  await takePaper(app)
})

test('the receipt lists the goods as they are sorted on the screen', async ({ app }) => {
  await app.signIn()
  await openFixedOrder(app, 'yesterday')
  await tap(app.screen, '录入顺序')
  await app.answer('按照货号、名称排序商品')
  await app.window.getByText('货号').click()
  await expect(app.screen.getByRole('group').first()).toContainText(water.name)
  await tap(app.screen, '打印')
  await choosePrinter(app)
  // The pattern demands water before tissue anywhere on the paper, `[^]*` reaching across the
  // lines between them. In the order of entry it would not prove the sorting, so the screen is
  // checked first.
  expect((await takePaper(app))[0]).toMatch(new RegExp(`${water.name}[^]*${tissue.name}`))
})

test('who rewrites a remark is asked about what a colleague has just written', async ({ app }) => {
  const db = app.shops.web
  await app.signIn()
  const ordersSn = await openFixedOrder(app, 'yesterday')
  await app.screen.getByRole('button', { name: '备注' }).click()
  // Written after the field was opened, so the page still holds the old remark when it saves.
  db.run("UPDATE documents SET remark = '周五送' WHERE ordersSn = ?", ordersSn)
  await app.dialog.getByRole('textbox').fill('送到后门')
  await app.answer('修改备注')
  await app.answer('同事刚刚也改过', '取消')
  // Cancelling loses neither text: the typed one stays in the field, and the colleague's stays in
  // the database.
  await expect(app.dialog.getByRole('textbox')).toHaveValue('送到后门')
  expect(db.value('SELECT remark FROM documents WHERE ordersSn = ?', ordersSn)).toBe('周五送')
})

test('a remark or a note that was not saved stays in its field', async ({
  app,
  addDevice,
  page,
}) => {
  await app.signIn()
  const colleague = await addDevice()
  await colleague.signIn('salesperson')
  const ordersSn = await openFixedOrder(app, 'yesterday')
  await app.screen.getByRole('button', { name: '备注' }).click()
  await app.dialog.getByRole('textbox').fill('长'.repeat(121))
  await app.answer('修改备注')
  await expect(app.dialog).toContainText('不能超过120个字，现有121个字')
  // The tags must appear on the page as typed, as plain characters and not as bold text.
  await app.dialog.getByRole('textbox').fill('<b>送到后门</b>')
  await app.loseNextRequest('/wholesaleOrderSaveRemark.ac')
  await app.answer('修改备注')
  await expect(app.toast).toBeVisible()
  // The lost request left the dialog and its text in place, so a second tap is enough to save.
  await app.answer('修改备注')
  await expect(app.screen).toContainText('备注<b>送到后门</b>')

  await tap(app.screen, '留言')
  const field = app.window.getByLabel('写留言')
  const tooLong = '长'.repeat(201)
  await field.fill(tooLong)
  await tap(app.window, '发送')
  await expect(app.toast).toContainText('留言不能超过200个字')
  await expect(field).toHaveValue(tooLong)

  await field.fill('周五来提')
  await tap(app.window, '@ 提醒同事')
  await app.window.getByText('林小梅').click()
  await app.window.getByRole('button', { name: '确定' }).click()
  // Both devices have to be connected before the note is sent, or the colleague could miss the
  // push.
  await expectListening(app, 2)
  const push = page.waitForRequest(/sendNoBadgePush/)
  await tap(app.window, '发送')
  // The receivers are a list in which a comma follows each id, and `extra` is itself a JSON
  // string. From it the colleague's device learns which order to open.
  expect((await push).postDataJSON()).toMatchObject({
    userIds: '2,',
    extra: JSON.stringify({ path: 'eventmenu.saleDetail', param: ordersSn }),
  })
  await expect(app.window.getByRole('article')).toHaveText([/周五来提/])
  await colleague.answer('周五来提', '查看')
  await colleague.expectState('eventmenu.saleDetail')
  await expect(colleague.screen).toContainText(ordersSn)
  await app.loseNextRequest('/deletePostil.ac')
  await tap(app.window, '删除留言')
  await expect(app.toast).toContainText('服务器开了个小差！')
  await tap(app.window, '删除留言')
  await expect(app.window).toContainText('还没有留言')
})

test('who may receive money, but not see the ledgers, collects over the order', async ({ app }) => {
  // Granted before signing in. The right to receive money must be enough for collecting the 240.00
  // from the order, although the ledgers stay closed.
  grantOnly(app.shops.web, ACCOUNTS.owner.id, ['wholesaleOrderView', 'clientFinanceManReceipt'])
  await app.signIn()
  await openFixedOrder(app, 'firstOnCredit')
  await tap(app.screen, '收款')
  await expect(app.window).toContainText('1 单，合计 ¥240.00')
  await tap(app.window, '确认收款')
  await expect(app.window).toBeHidden()
  await expect(app.screen).not.toContainText('本单欠款')
  await expect(app.screen).toContainText('已核销¥240.00')
})

test('an order asks for no more than its client owes in all, and shows the rest as set off', async ({
  app,
}) => {
  const { web } = app.shops
  // She has 50 in hand.
  const { id: clientId } = CLIENTS.prepaid
  // Ten packs of chips at 6.50 make 65.00, with nothing paid. The balance of 50.00 covers part of
  // it, so the client owes 15.00 in all.
  const sold = { clientId, paid: 0, lines: [seedLine(chips, 10)] }
  const sourceId = bookSale(web, sold, ACCOUNTS.owner)
  const { ordersSn } = readDocument(web, sourceId)
  await app.signIn()
  await app.open('eventmenu.saleDetail', { ordersSn })
  await expect(app.screen).toContainText('余额抵¥50.00本单欠款¥15.00')
  // Its returns may be another shop's, which she may not read.
  await app.loseNextRequest('/queryRelatedOrderSn.ac')
  await app.open('eventmenu.saleDetail', { ordersSn })
  await expect(app.screen).toContainText('已抵¥50.00本单欠款¥15.00')

  // One pack comes back without money being paid out, which lowers the debt by 6.50: 56.50 is set
  // off and 8.50 remains. `as const` keeps `kind` a literal type rather than any string.
  const returned = { kind: 'saleReturn', sourceId, clientId, paid: 0 } as const
  bookSale(web, { ...returned, lines: [seedLine(chips, 1)] }, ACCOUNTS.owner)
  await app.open('eventmenu.saleDetail', { ordersSn })
  await expect(app.screen).toContainText('已抵¥56.50本单欠款¥8.50')
  await tap(app.screen, '收款')
  // The window proposes the 8.50 that is really owed, not the 65.00 of the order.
  await expect(moneyField(app, '本次收款')).toHaveValue('¥8.50')
  await tap(app.window, '确认收款')
  await expect(app.window).toBeHidden()
  await app.pressBack()
  // What was collected and what was set off add up to the order: 8.50 + 56.50 = 65.00.
  await expect(app.screen).toContainText('已核销¥8.50已抵¥56.50')
  await expect(app.screen).not.toContainText('本单欠款')
})

test('what an order still owes is collected from its detail', async ({ app }) => {
  await app.signIn()
  await openFixedOrder(app, 'firstOnCredit')
  await tap(app.screen, '收款')
  await expect(app.window).toContainText('1 单，合计 ¥240.00')
  await tap(app.window, '确认收款')
  await expect(app.window).toBeHidden()
  await app.pressBack()
  // The client's other debts remain, so 560.00 is still owed in total while this order owes
  // nothing.
  await expect(orderHead(app)).toContainText('总欠款 ¥560.00')
  await expect(app.screen).not.toContainText('本单欠款')
  await expect(app.screen).toContainText('已核销¥240.00')
})
