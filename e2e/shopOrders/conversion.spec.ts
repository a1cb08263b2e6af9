/*
 * Turns orders of the shop into sales and checks what is sold, what stays a draft and how much
 * money is still due. The first tests convert on the batch page; the later ones call `toSaleOrder`
 * before signing in and then open the sale at the counter. Amounts already paid in the shop travel
 * with the sale, so the counter may charge only what was added. Results are read back from the
 * screen, the recorded sales and the list of online trades.
 */
import { storeShopDocument } from '../../backend/shop/documents'
import { STATE } from '../../backend/books/types'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { PAY_CODES } from '../../backend/documents/trades'
import { writeSetting } from '../../backend/frame/settings'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { MEMBERS } from '../../backend/clients/members'
import { shopItself } from '../../backend/shopOrders/actor'
import { toSaleOrder } from '../../backend/shopOrders/convert'
import { giveBack } from '../../backend/shopOrders/money'
import { placeOrder } from '../../backend/shopOrders/place'
import { readShopOrder } from '../../backend/shopOrders/read'
import { shopOrderSn } from '../../backend/shopOrders/seed'
import type { App } from '../support/app'
import { button, choose, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { recentTrades } from '../support/onlinePayment'
import { chooseClient, expectDue, expectSold, lineOf, watchSales } from '../support/sale'
import { expect, test } from '../support/test'

const tick = (app: App, ordersSn: string) =>
  app.screen.getByRole('checkbox', { name: ordersSn }).click()

test('a batch is sold at once, and the order that is short of stock stays a draft', async ({
  app,
}) => {
  const db = app.shops.web
  const [paid, short] = [shopOrderSn(db, 'paid'), shopOrderSn(db, 'short')]
  await app.signIn()
  await app.open('eventmenu.brdOrderList', {})
  await expect(app.screen).toContainText(paid)
  await tap(app.screen, '批量转单')
  await app.expectState('eventmenu.batchProcessOrderBase')
  await expect(app.screen).toContainText(paid)
  await tap(app.screen, '转单')
  await expect(app.toast).toHaveText('请选择订单')

  await tick(app, paid)
  await tick(app, short)
  // The shop's own warehouse for payments by WeChat is closed, so list and ticks stay.
  const closed = db.insert('storehouses', { name: '旧仓', storeId: 1, status: 0 })
  // Points payments by WeChat at a warehouse with status 0, which the conversion must refuse. The
  // configuration is emptied again below so that the next try can succeed.
  storeShopDocument(db, 'payConfig', { wxpayDefaultStorehouseId: closed })
  await tap(app.screen, '转单')
  await choose(app, '转为销售单')
  await app.answer('确认转为销售单?', '确认转单')
  await app.answer('请修改支付渠道设置', '关闭')
  storeShopDocument(db, 'payConfig', {})
  await expect(app.screen).toContainText('已选 2')

  await tap(app.screen, '转单')
  await choose(app, '转为销售单并出售')
  // The answer is lost, but nothing is sold twice, and the user learns what came of it.
  await app.loseNextAnswer('/batchTransToWoutOrder.ac')
  await tap(app.window, '确认转单并出售')
  await expect(app.window).toContainText('1个订单出售成功，1个订单出售失败')
  await expect(app.window.getByRole('region', { name: '出售失败订单' })).toContainText(short)
  await tap(app.window, '好的')
  await expect(app.screen).not.toContainText(paid)
  await expect(app.screen).toContainText('已选 0')

  await app.pressBack()
  await app.expectState('eventmenu.brdOrderList')
  // The short order was still converted, only not sold, so it is listed as waiting to be sold.
  await expect(app.screen.getByRole('listitem').filter({ hasText: short })).toContainText('待出售')
})

test('an order that was refunded says so, and is sold with others only when that is meant', async ({
  app,
}) => {
  const db = app.shops.web
  const paid = shopOrderSn(db, 'paid')
  await app.signIn()
  await app.open('eventmenu.batchProcessOrderBase', {})
  await tick(app, paid)
  // A colleague refunds it meanwhile.
  giveBack(db, readShopOrder(db, paid), shopItself(db))
  // The page was loaded before the refund, so the user first learns of it when asking for the
  // conversion.
  await tap(app.screen, '转单')
  await app.answer(`${paid} 已退款`, '取消')

  await app.screen.getByRole('tab', { name: '按客户合并转单' }).click()
  await app.answer('同一买家', '知道了')
  await expect(app.screen.getByRole('listitem').filter({ hasText: paid })).toContainText('已退款')
  await tick(app, paid)
  await tap(app.screen, '转单')
  await app.answer(`${paid} 已退款`, '继续转单')
  await choose(app, '按客户合并转销售单')
  await expect(app.window).toContainText('待出售')
})

test("a buyer's orders become one sale, once it is known where they go", async ({ app }) => {
  const db = app.shops.web
  const own = [shopOrderSn(db, 'paid'), shopOrderSn(db, 'elsewhere')]
  await app.signIn()
  // Opens the view that merges by buyer directly; the test above reaches it by a tab.
  await app.open('eventmenu.batchProcessOrderBase', { processType: 2 })
  await app.answer('同一买家', '知道了')
  for (const ordersSn of own) await tick(app, ordersSn)
  await tap(app.screen, '转单')
  await choose(app, '按客户合并转销售单')
  await tap(app.window, '确定')
  await app.answer('秀英小铺未选择客户地址')

  // The refusal keeps the ticks, so the orders are not chosen again.
  await tap(app.screen, '转单')
  await choose(app, '按客户合并转销售单')
  await app.window.getByRole('radio', { name: /王建国/ }).click()
  await tap(app.window, '确定')
  await expect(app.window).toContainText('待出售')
  const [sale, other] = own.map((ordersSn) => readShopOrder(db, ordersSn).wholesaleOrdersSn)
  // Both orders carry the same sale number, which shows that one sale was made of them.
  expect(sale).toBe(other)
  await app.window.getByText(sale ?? '').click()
  await app.expectState('eventmenu.saleEdit')
  await expect(app.screen).toContainText('¥99.50')
  await app.pressBack()
  await app.expectState('eventmenu.batchProcessOrderBase')
  await expect(app.screen).not.toContainText(own[0] ?? '')
})

test('who turns out to be the buyer pays what was ordered, and the next time what she always pays', async ({
  app,
}) => {
  const db = app.shops.web
  const { chips, tissue } = GOODS
  const [ordered, inFlashSale] = [chips, tissue].map(({ id: goodsId, unitId, price }) => ({
    goodsId,
    unitId,
    price,
    unitQuantity: 1,
  }))
  // 80% of the tissue's 18.90 is 15.12. With the chips at 6.50 the order comes to 21.62, the sum
  // expected on the sale page.
  const promotion = { truePrice: 15.12, promotionType: 'flashSale', promotionDiscount: 80 }
  const order = {
    memberId: MEMBERS.newcomer.id,
    lines: [ordered!, { ...inFlashSale!, ...promotion }],
    paymentType: 'wxpay',
    isPaid: true,
  }
  // No client is passed, so the sale starts without one and she is chosen at the counter.
  const { sale } = toSaleOrder(db, { ordersSns: [placeOrder(db, order)] }, shopItself(db))
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn: sale.ordersSn })
  await expectDue(app, '21.62')
  // She always pays 95%, which nobody has taken off this order.
  await chooseClient(app, CLIENTS.member.clientName)
  await app.answer('是否需要重新刷新明细价格等信息？', '保留当前')
  // Keeping the current prices must leave the sum alone, although the chosen client has a
  // discount.
  await expectDue(app, '21.62')
  await tap(app.screen, '出售')
  await expectSold(app)

  const saleClient = { val: CLIENTS.member.id, text: CLIENTS.member.clientName }
  await app.open('eventmenu.saleEdit', { saleClient })
  await expectDue(app, '0.00')
  await scanWithGun(app.page, chips.barCode)
  // 6.50 × 0.95 = 6.175, rounded to 6.18.
  await expectDue(app, '6.18')
  // The buyer's WeChat payment chose no account for the counter.
  await expect(app.screen).toContainText(/现金\s*实收 ¥6\.18/)
  await scanWithGun(app.page, tissue.barCode)
  // The tissue adds 18.90 × 0.95 = 17.955, rounded to 17.96, and 6.18 + 17.96 = 24.14. The flash
  // sale price of the earlier order plays no part here.
  await expectDue(app, '24.14')
})

test('a buyer who has paid is charged for what was added, and keeps credit for what was taken off', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  const sales = watchSales(app)
  writeSetting(db, 'fastPayment', 1)
  // Rounding down to whole yuan is switched on, yet 59.50, 77.46 and 64.96 below keep their cents:
  // a sale that came from the shop is not rounded.
  writeSetting(db, 'saleAutoWipeZeroEnable', 1)
  writeSetting(db, 'saleAutoWipeZeroRule', 'downWipeZero')
  writeSetting(db, 'saleAutoWipeZeroAccuracy', 'yuan')
  const ordersSn = shopOrderSn(db, 'paid')
  const { clientId } = readShopOrder(db, ordersSn)
  const { sale } = toSaleOrder(db, { ordersSns: [ordersSn], clientId }, shopItself(db))
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn: sale.ordersSn })
  await expectDue(app, '59.50')
  // Nothing is left to pay, so this scan brings a warning and no charge.
  await scanWithGun(page, PAY_CODES.paid)
  await expect(app.toast).toContainText('买家可能已付款')

  await scanWithGun(page, GOODS.tissue.barCode)
  await expectDue(app, '77.46')
  await scanWithGun(page, PAY_CODES.paid)
  await expectSold(app)
  // Only the difference is charged: 77.46 − 59.50 = 17.96. The array must match in length, so a
  // trade from the earlier scan would fail here.
  expect(recentTrades(app)).toMatchObject([{ amount: 17.96, tradeStatus: 'success' }])
  expect(sales()).toMatchObject([{ needAmount: 77.46, realAmount: 77.46 }])

  await tap(app.screen, '改单')
  await tap(lineOf(app, /原味薯片/), '减少')
  await expectDue(app, '64.96')
  await tap(app.screen, '保存修改')
  await expectSold(app)
  // Received stays at 77.46 against 64.96 due, which leaves her 12.50.
  expect(sales()).toMatchObject([{ needAmount: 64.96, realAmount: 77.46 }])
})

test('the rest of a shop’s sale is asked about from her balance, and by scan charged until it was collected', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  const sales = watchSales(app)
  const { clientId } = readShopOrder(db, shopOrderSn(db, 'paid'))
  const conversion = { ordersSns: [shopOrderSn(db, 'paid')], clientId }
  const { ordersSn } = toSaleOrder(db, conversion, shopItself(db)).sale
  // She may not see the shop's orders.
  await app.signIn('salesperson')
  await app.open('eventmenu.saleEditForRetail', { ordersSn })
  await expectDue(app, '59.50')
  await scanWithGun(page, GOODS.tissue.barCode)
  await expectDue(app, '77.46')
  await tap(app.screen, '收款')
  const wayOf = (name: string) => app.window.getByRole('group', { name })
  await tap(wayOf('现金'), '实收金额')
  await tap(app.window, '清除')
  await tap(app.window, '确定')
  // The 59.50 paid in the shop counts as received, so with the cash cleared 77.46 − 59.50 = 17.96
  // is owed.
  await expect(button(app.window, /^确认收款/)).toHaveText(/^确认收款微信收款¥59.50\s+欠款¥17.96/)
  await tap(wayOf('余额支付'), /^余额支付/)
  await tap(app.window, /^确认收款/)
  await app.answer('将使用客户的余额进行扣款')
  await app.answer('余额不够抵本单的 ¥17.96', '返回核对')
  await tap(wayOf('Tavrel支付'), /^Tavrel支付/)
  // This code ends without a payment, so the sale can be parked with the rest still open.
  await scanWithGun(page, PAY_CODES.closed)
  await expect(app.window).toContainText('交易超时/余额不足.')
  await tap(app.window, '关闭')
  await tap(app.screen, '挂单')
  await expectDue(app, '0.00')

  // Parking emptied the page; the same number brings the sale back with the tissue in it.
  await app.open('eventmenu.saleEditForRetail', { ordersSn })
  await expectDue(app, '77.46')
  await tap(app.screen, '收款')
  await tap(app.window, /^扫码收款/)
  await tap(app.window, '付款码：支付成功')
  // Polled, because the sale need not be booked yet when the tap returns.
  await expect.poll(() => sales()).toMatchObject([{ state: STATE.booked, realAmount: 77.46 }])
  // Attempts that failed are filtered out; a single success of 17.96 shows that the rest was
  // collected once.
  expect(recentTrades(app).filter(({ tradeStatus }) => tradeStatus === 'success')).toMatchObject([
    { amount: 17.96 },
  ])
})

test('a walk-in takes less than she has paid for, and is handed back the rest', async ({ app }) => {
  const db = app.shops.web
  const sales = watchSales(app)
  const { sale } = toSaleOrder(db, { ordersSns: [shopOrderSn(db, 'unlinked')] }, shopItself(db))
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn: sale.ordersSn })
  await expectDue(app, '13.00')
  await tap(lineOf(app, /原味薯片/), '减少')
  await expectDue(app, '6.50')
  await tap(app.screen, '出售')
  // 13.00 was paid and 6.50 is due. Going on with the sum due brings the received amount down to
  // 6.50, so no credit stays on this sale, unlike the one edited for a known client above.
  await app.answer('实收比应收多 ¥6.50', '按应收继续')
  await expectSold(app)
  expect(sales()).toMatchObject([{ needAmount: 6.5, realAmount: 6.5 }])
})
