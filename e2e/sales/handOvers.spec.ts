/*
 * Checks how money and debt move when a sale is returned, revoked, corrected or made from a shop
 * order. The tests prepare documents in the web shop's database, act on the screen, and then read
 * back the client's balance or the payments of the sale. A positive balance is what the client
 * owes and a negative one is her credit. What was received has to stay with its own client,
 * account and sale.
 */
import { readClient } from '../../backend/books/clients'
import { balanceAccountId, bookDocument, readDocument } from '../../backend/books/documents'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS, SETTLEMENT_ACCOUNTS } from '../../backend/books/seed/fixed'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { DIRECTION } from '../../backend/books/types'
import { ACCOUNTS } from '../../backend/session/accounts'
import { shopItself } from '../../backend/shopOrders/actor'
import { toSaleOrder } from '../../backend/shopOrders/convert'
import { readShopOrder } from '../../backend/shopOrders/read'
import { shopOrderSn } from '../../backend/shopOrders/seed'
import type { App } from '../support/app'
import { field, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { chooseFromMenu, openFixedOrder, orderHead } from '../support/orders'
import { chooseClient, expectDue, expectSold, signInAndOpenSale, watchSales } from '../support/sale'
import { expect, test } from '../support/test'

const { chips, water } = GOODS

/**
 * Pairs of account and amount, so one comparison covers both where the money went and how much it
 * was.
 */
const paymentsOf = ({ shops }: App, id: number) =>
  readDocument(shops.web, id).payments.map(({ accountId, amount }) => [accountId, amount])

test('goods that were never paid for come back, and only lower the debt', async ({ app }) => {
  await app.signIn()
  await openFixedOrder(app, 'firstOnCredit')
  await chooseFromMenu(app, '复制单据', '复制为退货单')
  await expect(app.screen).toContainText('本单未退 ¥240.00')
  await app.screen.getByRole('button', { name: '退 货' }).click()
  await app.expectState('eventmenu.saleReturnDetail')
  // The debt of 800 falls by the unpaid 240 to 560, and nothing is paid out.
  expect(readClient(app.shops.web, CLIENTS.debtor.id).balance).toBe(560)

  await openFixedOrder(app, 'firstOnCredit')
  await expect(orderHead(app)).toContainText('总欠款 ¥560.00')
  // The sale itself must no longer ask for money, even though the client still owes for others.
  await expect(app.screen).not.toContainText(/本单欠款|收款/)
})

test('a sale that was revoked to be corrected is owed again once its copy is sold', async ({
  app,
}) => {
  await app.signIn()
  await openFixedOrder(app, 'firstOnCredit')
  await chooseFromMenu(app, '撤销单据')
  await app.answer('撤销后不可恢复', '确认')
  await expect(orderHead(app)).toContainText('已撤销')
  await chooseFromMenu(app, '复制单据', '复制为销售单')
  await expectDue(app, '240.00')
  await tap(app.screen, '出售')
  // The copy brings up a question about its date, which has to be answered before the sale goes
  // through.
  await app.answer('与设备当前日期', '继续')
  await expectSold(app)
  // Revoking took 240 off the debt and the copy puts it back: 560 + 240 = 800.
  await expect(orderHead(app)).toContainText('总欠款 ¥800.00欠款 ¥240.00')
})

test('what came back of a sale is not collected with the rest', async ({ app }) => {
  const db = app.shops.web
  const clientId = CLIENTS.plain.id
  const sale = { clientId, lines: [seedLine({ ...chips, price: 10 }, 5)], paid: 0 }
  const sourceId = bookSale(db, sale, ACCOUNTS.owner)
  // This line is booked without the sale helper, so direction and amount are spelled out: goods
  // coming in, 2 × 10 = 20. The document carries the amount as -20 and points to the sale it came
  // from.
  const back = { goodsId: chips.id, unitQuantity: 2, direction: DIRECTION.in, trueAmount: 20 }
  const saleReturn = { clientId, sourceId, storehouseId: 1, lines: [back], needAmount: -20 }
  bookDocument(db, { kind: 'saleReturn', ...saleReturn }, ACCOUNTS.owner)
  await app.signIn()
  await app.open('eventmenu.saleDetail', { ordersSn: readDocument(db, sourceId).ordersSn })
  // 5 × 10 = 50 were sold on credit and 20 came back, so 30 is open. Collecting 50 would leave the
  // client with a credit of 20.
  await expect(orderHead(app)).toContainText('欠款 ¥30.00')
  await tap(orderHead(app), '收款')
  await expect(app.window).toContainText('1 单，合计 ¥30.00')
  await tap(app.window, '确认收款')
  // The confirmation is still being handled after the tap, so the balance is read repeatedly until
  // it reaches 0.
  await expect.poll(() => readClient(db, clientId).balance).toBe(0)
})

test('a sale that was paid beyond its amount is corrected, and keeps what came in', async ({
  app,
}) => {
  const { plain } = CLIENTS
  const lines = [seedLine(chips, 4)]
  // The 500 received is more than the four packs cost. A correction that cut the payment down to
  // the new total would lose the difference.
  const id = bookSale(app.shops.web, { clientId: plain.id, lines, paid: 500 }, ACCOUNTS.owner)
  const { ordersSn } = readDocument(app.shops.web, id)
  await app.signIn()
  await app.open('eventmenu.saleDetail', { ordersSn })
  await tap(app.screen, '改单')
  await scanWithGun(app.page, chips.barCode)
  await expect(app.screen).toContainText('数量 5')
  await field(app.screen, '备注').fill('多送一包')
  await tap(app.screen, '保存修改')
  await expectSold(app)
  expect(paymentsOf(app, id)).toEqual([[SETTLEMENT_ACCOUNTS.cash.id, 500]])
})

test("one client's balance pays neither for the next client nor for the next sale", async ({
  app,
  page,
}) => {
  const { prepaid, plain } = CLIENTS
  const sales = watchSales(app)
  await signInAndOpenSale(app)
  await chooseClient(app, prepaid.clientName)
  await scanWithGun(page, chips.barCode)
  await expect(app.screen).toContainText('余额抵')
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, '结算账户')
  await app.window.getByRole('radio', { name: '余额支付' }).click()
  await tap(app.window, '全款')
  await expect(app.window).toContainText('余额支付')
  await tap(app.window, '出售')
  await expectSold(app)

  await tap(app.screen, '改单')
  await expect(app.screen).toContainText('余额支付 实收')
  await chooseClient(app, plain.clientName)
  // The new client might have other prices; keeping the current ones leaves the change of client
  // as the sole difference.
  await app.answer('客户重新做了选择', '保留当前')
  await expect(app.screen).toContainText('本单未收')
  await tap(app.screen, '保存修改')
  await expectSold(app)
  // The balance of the first client must not go on paying once the sale belongs to someone else.
  // She has her credit of 50, and the sale is left unpaid.
  expect(readClient(app.shops.web, prepaid.id).balance).toBe(-50)
  expect(sales()).toMatchObject([{ clientId: plain.id, realAmount: 0 }])

  await tap(app.screen, '再开一单')
  await expectDue(app, '0.00')
  await scanWithGun(page, water.barCode)
  // The account picked for the last sale must not carry over, so a new basket starts with cash.
  await expect(app.screen).toContainText(`${SETTLEMENT_ACCOUNTS.cash.name} 实收`)
})

test('what a buyer has paid stays as it came when her order is changed', async ({ app }) => {
  const db = app.shops.web
  const ordersSn = shopOrderSn(db, 'paid')
  // Turns the paid order into a sale order without selling it yet, so the cashier can still change
  // it.
  toSaleOrder(db, { ordersSns: [ordersSn], clientId: CLIENTS.plain.id }, shopItself(db), {
    sells: false,
  })
  await app.signIn()
  await app.open('eventmenu.brdOrderEdit', { ordersSn })
  await tap(app.screen, '去出售')
  await app.expectState('eventmenu.saleEdit')
  await expectDue(app, '59.50')
  await app.screen.getByRole('button', { name: '增加' }).first().click()
  // The buyer paid 59.50. One more piece of the first line raises the total, and the received
  // amount stays put, which leaves 12.50 open.
  await expect(app.screen).toContainText('本单未收 ¥12.50')
})

test('what a buyer has paid into an account that was closed since does not become cash', async ({
  app,
}) => {
  const db = app.shops.web
  const convert = (name: 'elsewhere' | 'paid') => {
    const { ordersSn, clientId } = readShopOrder(db, shopOrderSn(db, name))
    toSaleOrder(db, { ordersSns: [ordersSn], clientId }, shopItself(db))
    return ordersSn
  }
  // Both orders are converted while their accounts are still open. Closing them comes after, so
  // the payments already point to accounts that can no longer be chosen.
  const [fromBalance, byWechat] = [convert('elsewhere'), convert('paid')]
  db.run("UPDATE accounts SET status = 0 WHERE name IN ('余额支付', '微信收款')")
  await app.signIn()

  await app.open('eventmenu.brdOrderEdit', { ordersSn: fromBalance })
  await tap(app.screen, '去出售')
  await expect(app.screen).toContainText('余额支付 实收')
  await tap(app.screen, '出售')
  await app.answer('余额不够抵本单的 ¥40.00，差额将记为欠款（下单时已扣余额的除外）', '继续出售')
  await expectSold(app)
  const { saleId } = readShopOrder(db, fromBalance)
  // The sale is read after it was made. Its payment still lies on the balance account, though that
  // is closed.
  expect(paymentsOf(app, saleId ?? 0)).toEqual([[balanceAccountId(db), 40]])

  await app.open('eventmenu.brdOrderEdit', { ordersSn: byWechat })
  await tap(app.screen, '去出售')
  // Here the closed account is replaced, but the cashier is told so and has to agree, where the
  // balance above stayed as it was.
  await app.answer('【微信收款】改为【现金】')
})
