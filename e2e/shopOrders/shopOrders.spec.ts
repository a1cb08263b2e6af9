/*
 * Drives the shop-order screens in a browser, from accepting and repricing through conversion,
 * sale and shipping to refund and return. A test takes a seeded order or prepares one through the
 * backend's functions, works the page, and checks the screen and often the stored order too.
 * Trouble is staged on purpose: requests or answers get lost, replies are replaced, and rows
 * change in the database while the page holds older values. Whether such a step stands before or
 * after the page has loaded decides what the page knows, so the order of lines matters.
 */
import type { Route } from '@playwright/test'
import { MEMBERS } from '../../backend/clients/members'
import { readDelivery, saveDelivery } from '../../backend/delivery/shipping/deliveries'
import { setAccredit } from '../../backend/delivery/shipping/courier'
import { DELIVERY_COMPANIES } from '../../backend/delivery/shipping/seed'
import { writeSetting } from '../../backend/frame/settings'
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly } from '../../backend/session/rights'
import { shopItself } from '../../backend/shopOrders/actor'
import { toSaleOrder } from '../../backend/shopOrders/convert'
import { giveBack } from '../../backend/shopOrders/money'
import { placeOrder } from '../../backend/shopOrders/place'
import { readShopOrder } from '../../backend/shopOrders/read'
import { SHOP_ORDERS, shopOrderSn } from '../../backend/shopOrders/seed'
import type { App } from '../support/app'
import { button, choose, field, tap } from '../support/controls'
import { chooseFromMenu } from '../support/orders'
import { actOutside, expectListening } from '../support/outside'
import { expectDue, expectSold } from '../support/sale'
import { expect, test } from '../support/test'

/** Finds the order by its number, or by that of its sale, and opens it. */
async function openFromList(app: App, ordersSn: string, searched = ordersSn) {
  await app.open('eventmenu.brdOrderList', {})
  // The list has to be loaded before the number is typed, and narrowed to one row before the
  // click. When a sale's number is searched for, the click still goes by the order's own number.
  await expect(app.screen.getByRole('listitem').first()).toBeVisible()
  await app.screen.getByPlaceholder('商城订单号/销售单号').fill(searched)
  await expect(app.screen.getByRole('listitem')).toHaveCount(1)
  await app.screen.getByText(ordersSn).click()
  await app.expectState('eventmenu.brdOrderEdit')
}

test('an order on delivery is accepted, repriced, converted, sold and shipped', async ({ app }) => {
  const db = app.shops.web
  const ordersSn = shopOrderSn(db, 'onDelivery')
  await app.signIn()
  await openFromList(app, ordersSn)
  await expect(app.screen).toContainText('¥59.50')
  await tap(app.screen, '接受货到付款')
  await app.answer('确认接受客户选择付款方式为【货到付款】？', '确认')
  await expect(app.screen).toContainText('转为销售单')

  await tap(app.screen, /^改价：好味来 原味薯片/)
  await field(app.window, '实际单价').fill('11')
  // The percentage sets the new price against the old: 11 of 12.50 is 88%. Three pieces at 1.50
  // less bring the total from 59.50 to 55.00, and the sale made from the order is due the same
  // 55.00.
  await expect(app.window).toContainText('88%')
  await tap(app.window, '确认')
  await expect(app.screen).toContainText('¥55.00')
  await tap(app.screen, '保存改价')
  await app.answer('您确认要修改订单商品的价格吗？', '确认')
  await tap(app.screen, '转为销售单')
  await tap(app.window, '确认转单')

  await tap(app.screen, '去出售')
  await app.expectState('eventmenu.saleEdit')
  await expectDue(app, '55.00')
  await tap(app.screen, '出售')
  await expectSold(app)
  await tap(app.screen, /^商城订单/)
  await app.expectState('eventmenu.brdOrderEdit')
  await expect(app.screen).toContainText('待收货')

  await tap(app.screen, '发货')
  await expect(app.toast).toHaveText('至少需要填写一条物流信息')
  await app.screen.getByRole('region', { name: '物流信息' }).getByLabel('更多操作').click()
  await app.window.getByText('编辑物流', { exact: true }).click()
  await field(app.window, '运单号').fill('DPK364500129999')
  await tap(app.window, '保存')
  await expect(app.screen).toContainText('DPK364500129999')
  await tap(app.screen, '发货')
  await expect(app.toast).toHaveText('发货成功')
  await expect(app.screen.getByRole('button', { name: '已发货' })).toBeDisabled()
  expect(readShopOrder(db, ordersSn).shipTime).toBeTruthy()
  // The carriers need not be there yet.
  await app.pressBack()
  await app.loseNextRequest('/eshopLogisticsCompanyListJSON.ac')
  await app.open('eventmenu.brdOrderEdit', { ordersSn })
  await tap(app.screen, '查物流')
  await expect(app.window).toContainText('DPK364500129999')
})

test('where prices have no places, an order is still repriced to the cent', async ({ app }) => {
  const db = app.shops.web
  writeSetting(db, 'pricePrecision', 0)
  const ordersSn = shopOrderSn(db, 'onDelivery')
  await app.signIn()
  await openFromList(app, ordersSn)
  await tap(app.screen, /^改价：好味来 原味薯片/)
  await field(app.window, '实际单价').fill('11.25')
  // 11.25 is 90% of 12.50, and three pieces at 1.25 less take 59.50 to 55.75. A price rounded to
  // whole units would give 11 and 55.00 instead.
  await expect(app.window).toContainText('90%')
  await tap(app.window, '确认')
  await expect(app.screen).toContainText('¥11.25')
  await expect(app.screen).toContainText('¥55.75')

  await app.pressBack()
  await app.answer('修改的内容还未保存', '继续编辑')
  // A colleague asks for more freight meanwhile. All prices of an order go out at once.
  db.run('UPDATE memberOrders SET deliveryAmount = 9 WHERE ordersSn = ?', ordersSn)

  // What is refused stays to be saved again.
  await app.page.route(
    (url) => url.pathname.endsWith('/updateWithDeliveryPrice.ac'),
    (route) => route.fulfill({ json: { statusCode: 0 } }),
    { times: 1 },
  )
  // The same save is tried twice: the replaced reply serves one request only, so the second
  // reaches the server. The failure must leave the new price and its button in place.
  for (const outcome of ['改价失败！', '改价成功！']) {
    await tap(app.screen, '保存改价')
    await app.answer('您确认要修改订单商品的价格吗？', '确认')
    await expect(app.toast).toHaveText(outcome)
    await app.settle()
  }
  await expect(button(app.screen, '保存改价')).toHaveCount(0)
  // Freight goes out together with the goods' prices, yet the 9 stored meanwhile has to survive;
  // sending the freight the page had loaded would undo it.
  expect(readShopOrder(db, ordersSn).deliveryAmount).toBe(9)
})

test('a paid order is cancelled and refunded, and one of the market needs an agreement', async ({
  app,
}) => {
  const db = app.shops.web
  const ordersSn = shopOrderSn(db, 'paid')
  await app.signIn()
  await openFromList(app, ordersSn)
  await chooseFromMenu(app, '撤销订单')
  await app.answer('撤销订单不会自动退款', '确认')
  await expect(app.screen).toContainText('已撤销')
  // The refund itself is carried out and only its answer is lost, so the page has to go on as
  // after a success. The single payment record and the 59.5 refunded show that it was done once.
  await app.loseNextAnswer('/refundTrade.ac')
  await chooseFromMenu(app, '在线退款')
  await app.answer('退款会将在线收款金额原路退还给客户', '确认')
  await app.answer('退款结果会及时通知', '查看退款记录')
  await app.expectState('eventmenu.paymentRecord')
  await expect(app.screen.getByRole('listitem')).toHaveCount(1)
  await app.screen.getByRole('listitem').getByRole('button').click()
  await app.expectState('eventmenu.brdOrderEdit')
  await app.pressBack()
  await app.pressBack()
  await expect(app.screen).toContainText('已退款')
  expect(readShopOrder(db, ordersSn)).toMatchObject({ refundedAmount: 59.5 })

  await app.pressBack()
  await app.expectState('eventmenu.brdOrderList')
  await expect(app.screen.getByRole('listitem')).toContainText('已撤销')
  const market = shopOrderSn(db, 'market')
  await app.screen.getByPlaceholder('商城订单号/销售单号').fill(market)
  await expect(app.screen.getByRole('listitem')).toContainText(market)
  const nextPage = () => app.page.context().waitForEvent('page')
  // The wait must begin before the action that opens the page, because an event that fired earlier
  // would be missed.
  const openingByNumber = nextPage()
  await app.open('eventmenu.brdOrderEdit', { ordersSn: market })
  // Closing the page without agreeing settles nothing, so the click from the list brings the
  // agreement up again. Once 同意 has been tapped, the same click opens the order.
  await (await openingByNumber).close()
  const opening = nextPage()
  await app.screen.getByText(market).click()
  const agreement = await opening
  await tap(agreement.locator('body'), '同意')
  await agreement.close()
  await app.screen.getByText(market).click()
  await app.expectState('eventmenu.brdOrderEdit')
  await expect(field(app.screen, '商家备注')).toHaveValue(SHOP_ORDERS.market.businessRemark)
})

test('an order is not refunded twice that cannot be read again, or tells it later', async ({
  app,
}) => {
  const readings = '**/memberOrdersGet.ac?*'
  // As a cloud that names this state, and has not heard from the payment's side yet.
  await app.page.route(readings, async (route) => {
    const response = await route.fetch()
    const reply = await response.json()
    await route.fulfill({ json: { ...reply, object: { ...reply.object, refundStatus: 'refund' } } })
  })
  await app.signIn()
  await app.open('eventmenu.brdOrderEdit', { ordersSn: shopOrderSn(app.shops.web, 'paid') })
  await chooseFromMenu(app, '在线退款')
  await expect(app.dialog).toContainText('退款会将在线收款金额原路退还给客户')
  const lose = (route: Route) => route.abort()
  // The handler added last is asked first, so readings now fail while the altered reply waits
  // beneath it. It is added once the dialog is open, so that the order could load and the reading
  // after the refund is lost. Removing it by its own function leaves the other route at work.
  await app.page.route(readings, lose)
  await tap(app.dialog, '确认')
  await app.answer('退款结果会及时通知', '关闭')
  await expect(app.screen).toContainText('加载失败')
  await expect(button(app.screen, '更多')).toHaveCount(0)
  await app.page.unroute(readings, lose)
  await tap(app.screen, '重试')
  await expect(app.screen).toContainText('已申请退款')
  await tap(app.screen, '更多')
  // Finding 撤销订单 first proves that the menu is open; without it, the absence of 在线退款 would hold
  // for an empty window too.
  await expect(app.window).toContainText('撤销订单')
  await expect(app.window).not.toContainText('在线退款')
})

test("who only handles the shop's orders ships one, though the cloud keeps its parcels from her", async ({
  app,
}) => {
  const db = app.shops.web
  const ordersSn = shopOrderSn(db, 'unlinked')
  // The order is converted and sold up front, so that the salesperson, left with two rights, has
  // only the shipping to do. The refused reading of parcels must not stop her.
  toSaleOrder(db, { ordersSns: [ordersSn] }, shopItself(db), { sells: true })
  grantOnly(db, ACCOUNTS.salesperson.id, ['shopOrderView', 'shopOrderEdit'])
  await app.page.route(
    (url) => url.pathname.endsWith('/getExpressOrderListJSON.ac'),
    (route) => route.fulfill({ json: { statusCode: 0, content: '权限不足' } }),
  )
  await app.signIn('salesperson')
  await app.open('eventmenu.brdOrderEdit', { ordersSn })
  await tap(app.screen, '发货')
  await expect(app.toast).toHaveText('发货成功')
  expect(readShopOrder(db, ordersSn).shipTime).toBeTruthy()
})

test('who changes a remark back after a lost answer gets what was there', async ({ app }) => {
  const ordersSn = shopOrderSn(app.shops.web, 'short')
  const { businessRemark } = SHOP_ORDERS.short
  const stored = () => readShopOrder(app.shops.web, ordersSn).businessRemark
  await app.signIn()
  await app.open('eventmenu.brdOrderEdit', { ordersSn })
  await expect(field(app.screen, '商家备注')).toHaveValue(businessRemark)
  // The remark gets stored, but the page hears of no success. The value it loaded is then no guide
  // to what is stored: the old remark typed back must still be sent, or 先别发 would remain.
  await app.loseNextAnswer('/updateOrderBusinessRemark.ac')
  await field(app.screen, '商家备注').fill('先别发')
  await app.pressBack()
  await app.answer('修改的内容还未保存', '继续编辑')
  await tap(app.screen, '保存备注')
  await expect(app.toast).toHaveText('保存备注失败，请重试！')
  expect(stored()).toBe('先别发')
  await field(app.screen, '商家备注').fill(businessRemark)
  await tap(app.screen, '保存备注')
  await expect(app.toast).toHaveText('保存备注成功！')
  expect(stored()).toBe(businessRemark)
  await expect(app.screen.getByRole('button', { name: '保存备注' })).toHaveCount(0)
})

test('a waybill gets its number and is shipped in one step', async ({ app }) => {
  const db = app.shops.web
  const ordersSn = shopOrderSn(db, 'paid')
  const { clientId } = readShopOrder(db, ordersSn)
  const { sale } = toSaleOrder(db, { ordersSns: [ordersSn], clientId }, shopItself(db))
  const { id: deliveryId, deliveryType } = DELIVERY_COMPANIES.zto
  // Only the type and the company are replaced; the rest of the stored delivery is spread back in.
  // Plain shipping is then refused, and the combined step has to fetch a waybill number first.
  saveDelivery(db, sale, { ...readDelivery(db, sale), deliveryType, deliveryId })
  await app.signIn()
  // Parcels that could not be read at first still count.
  await app.loseNextRequest('/getExpressOrderListJSON.ac')
  await app.open('eventmenu.brdOrderEdit', { ordersSn })
  await tap(app.screen, '发货')
  await expect(app.toast).toHaveText('请先订阅后在保存')
  await chooseFromMenu(app, '订阅并发货')
  await expect(app.toast).toHaveText('发货成功')
  await expect(app.screen).toContainText('待收货')
  expect(readShopOrder(db, ordersSn).shipTime).toBeTruthy()

  const parcel = app.screen.getByRole('region', { name: '物流信息' })
  await tap(parcel, '更多操作')
  await choose(app, '编辑物流')
  await expect(field(app.window, '运单号')).toHaveValue(/^ZTO/)
  await expect(app.dialog).toHaveCount(0)
  // Withdrawn only once the number has been obtained, so that it is the cancelling which meets the
  // missing authorisation and leads on to the company's page.
  setAccredit(db, 0)
  await tap(app.window, '取消订阅')
  await app.answer('还未授权菜鸟,是否前往授权？', '前往授权')
  await app.expectState('eventmenu.deliveryCompanyEdit')
})

/** A draft of a buyer's order, as its sale. */
function convert({ web: db }: App['shops']) {
  const ordersSns = [shopOrderSn(db, 'paid')]
  const { clientId } = readShopOrder(db, ordersSns[0] ?? '')
  // The order's own client is passed on to the sale. Without the sells option used elsewhere, the
  // result stays a draft that can still be edited and sold.
  return toSaleOrder(db, { ordersSns, clientId }, shopItself(db)).sale
}

test("a draft is sold with its buyer's corrected address, and with what was changed after a save", async ({
  app,
}) => {
  const sale = convert(app.shops)
  // Polled, because the click that saves can return before the write is done. A delivery that is
  // not found yields undefined and is looked up again.
  const expectStored = (toPoint: string) =>
    expect.poll(() => readDelivery(app.shops.web, sale)?.toPoint).toBe(toPoint)
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn: sale.ordersSn })
  await chooseFromMenu(app, '查看商城订单')
  await app.screen.getByRole('region', { name: '物流信息' }).getByLabel('更多操作').click()
  await app.window.getByText('编辑物流', { exact: true }).click()
  await field(app.window, '详细地址').fill('秋涛路12号')
  await tap(app.window, '保存')
  await expectStored('秋涛路12号')
  await app.settle()
  await app.pressBack()
  await app.expectState('eventmenu.saleEdit')
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('保存成功！')

  // Both rounds run on the page that has just been saved, without a reload, so each has to build
  // on the save before it. The draft must store 14号 and the sale 16号; an address kept from an
  // earlier save would fail the check.
  for (const [toPoint, button] of [
    ['秋涛路14号', '草稿'],
    ['秋涛路16号', '出售'],
  ] as const) {
    await tap(app.screen, /^发货方式/)
    await field(app.window, '详细地址').fill(toPoint)
    await tap(app.window, '确定')
    await tap(app.screen, button)
    await expectStored(toPoint)
  }
  await expectSold(app)
})

test('the draft of an order that a colleague has changed is not sold as a new one beside it', async ({
  app,
}) => {
  const { id, ordersSn } = convert(app.shops)
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn })
  // Waiting for the amount makes sure that the page has read the old version before the row is set
  // to 9. Selling is then refused on the mismatch and leads to the existing sale.
  await expectDue(app, '59.50')
  app.shops.web.run('UPDATE documents SET optimisticLockVersion = 9 WHERE id = ?', id)
  await field(app.screen, '备注').fill('加急')
  await tap(app.screen, '出售')
  await app.answer(`${ordersSn} 刚被其他人处理过`, '查看最新单据')
  await app.expectState('eventmenu.saleDetail')
})

test('an order that is shipped before it is sold can still be sold, and is not returned until then', async ({
  app,
}) => {
  const db = app.shops.web
  const ordersSn = shopOrderSn(db, 'unlinked')
  // Left as a draft, so that shipping comes before the sale. A return is refused in that state and
  // becomes possible once the sale is made, then worth 13.00.
  toSaleOrder(db, { ordersSns: [ordersSn] }, shopItself(db))
  await app.signIn()
  await app.open('eventmenu.brdOrderEdit', { ordersSn })
  await tap(app.screen, '发货')
  await expect(app.toast).toHaveText('发货成功')
  await expect(app.screen).toContainText('待收货')
  await chooseFromMenu(app, '销售退货')
  await expect(app.toast).toHaveText('销售单尚未出售，不能退货')
  await app.settle()
  await tap(app.screen, '去出售')
  await app.expectState('eventmenu.saleEdit')
  await tap(app.screen, '出售')
  await expectSold(app)
  await tap(app.screen, /^商城订单/)
  // The button that should be there is awaited first, since a count of zero for 去出售 would also
  // hold on a page that has not loaded.
  await expect(button(app.screen, '发货')).toBeVisible()
  await expect(button(app.screen, '去出售')).toHaveCount(0)
  await chooseFromMenu(app, '销售退货')
  await expect(app.screen).toContainText('实退 ¥13.00')
})

test('an order that was refunded meanwhile is converted and shipped only when that is meant', async ({
  app,
}) => {
  const db = app.shops.web
  const ordersSn = shopOrderSn(db, 'unlinked')
  await app.signIn()
  await app.open('eventmenu.brdOrderEdit', { ordersSn })
  // The page must have loaded the order before its money is given back behind it. Conversion and
  // shipping then each ask, as agreeing to one does not cover the other, and 取消 leaves shipTime
  // null.
  await expect(button(app.screen, '转为销售单')).toBeVisible()
  giveBack(db, readShopOrder(db, ordersSn), shopItself(db))
  await tap(app.screen, '转为销售单')
  await app.answer(`${ordersSn} 已退款`, '继续转单')
  await tap(app.window, '确认转单')
  await tap(app.screen, '发货')
  await app.answer(`${ordersSn} 已退款`, '取消')
  expect(readShopOrder(db, ordersSn).shipTime).toBeNull()
  await tap(app.screen, '发货')
  await app.answer(`${ordersSn} 已退款`, '继续发货')
  await expect(app.toast).toHaveText('发货成功')
})

test('goods that come back after a refund are not paid for again', async ({ app }) => {
  const db = app.shops.web
  const ordersSn = shopOrderSn(db, 'paid')
  const { clientId } = readShopOrder(db, ordersSn)
  toSaleOrder(db, { ordersSns: [ordersSn], clientId }, shopItself(db), { sells: true })
  await app.signIn()
  await app.open('eventmenu.brdOrderEdit', { ordersSn })
  await chooseFromMenu(app, '在线退款')
  await app.answer('退款会将在线收款金额原路退还给客户', '确认')
  await app.answer('退款结果会及时通知', '关闭')
  await expect(app.screen).toContainText('已退款')
  await chooseFromMenu(app, '销售退货')
  await app.expectState('eventmenu.saleReturnEdit')
  await expect(app.screen).toContainText('本单未退 ¥53.50')

  // The reload drops what the page held, so the return comes back from its unsaved copy and must
  // still know of the refund. The lookahead at the end accepts any amount but 53.50, so that check
  // waits until the smaller quantity is worked in.
  await app.page.reload()
  await tap(app.screen, /^销售退货/)
  await app.answer('检测到有未保存商品数据，是否恢复?', '恢复')
  await app.screen.getByRole('button', { name: '减少' }).first().click()
  await expect(app.screen).toContainText(/本单未退 ¥(?!53\.50)/)
})

test('a return that was begun before a refund asks before it pays as well', async ({ app }) => {
  const db = app.shops.web
  const ordersSns = [shopOrderSn(db, 'unlinked')]
  const { sale } = toSaleOrder(db, { ordersSns }, shopItself(db), { sells: true })
  await app.signIn()
  await app.open('eventmenu.saleDetail', { ordersSn: sale.ordersSn })
  await chooseFromMenu(app, '复制单据', '复制为退货单')
  await expect(app.screen).toContainText('实退 ¥13.00')
  await app.screen.getByRole('button', { name: '减少' }).click()
  // Given back only after the return was drawn up. One piece less took it from 13.00 to 6.50, but
  // the 13.00 refunded already covers that, so 0.00 is due; 取消 stops the return and corrects the
  // amount.
  giveBack(db, readShopOrder(db, ordersSns[0] ?? ''), shopItself(db))
  await tap(app.screen, '退 货')
  await app.answer('有 ¥13.00 已在线退款。本单实退应为 ¥0.00，现在是 ¥6.50', '取消')
  await expect(app.screen).toContainText('实退 ¥0.00')
})

test('a refunded sale to nobody that is made smaller gives no money back again', async ({
  app,
}) => {
  const db = app.shops.web
  const ordersSns = [shopOrderSn(db, 'unlinked')]
  const { sale } = toSaleOrder(db, { ordersSns }, shopItself(db), { sells: true })
  // Here the refund precedes the edit. Saving the sale with a piece fewer has to warn that 13.00
  // has gone back already, and 取消 keeps the edit page open.
  giveBack(db, readShopOrder(db, ordersSns[0] ?? ''), shopItself(db))
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn: sale.ordersSn, isOrderEdit: true })
  await app.screen.getByRole('button', { name: '减少' }).click()
  await tap(app.screen, '保存修改')
  await app.answer('买家已在线退款 ¥13.00，请勿重复退还', '取消')
  await app.expectState('eventmenu.saleEdit')
})

test('an order that came meanwhile is in the list, and is converted where it was searched for', async ({
  app,
}) => {
  const db = app.shops.web
  await app.signIn()
  await app.open('eventmenu.brdOrderList', {})
  await app.screen.getByText(shopOrderSn(db, 'paid')).click()
  await app.expectState('eventmenu.brdOrderEdit')
  // Placed while another order is open, from the same seed data but with a number of its own.
  // Going back has to bring the list up to date, and the batch page has to take over the search,
  // which leaves one row.
  const ordersSn = placeOrder(db, SHOP_ORDERS.paid)
  await app.pressBack()
  await expect(app.screen).toContainText(ordersSn)

  await app.screen.getByPlaceholder('商城订单号/销售单号').fill(ordersSn)
  await tap(app.screen, '批量转单')
  await app.expectState('eventmenu.batchProcessOrderBase')
  await expect(app.screen.getByRole('listitem')).toHaveCount(1)
  await expect(app.screen).toContainText(ordersSn)
})

test('a buyer outside places an order, and the open list shows it', async ({ app }) => {
  const db = app.shops.web
  db.run('UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE id IN (1, 2)')
  await app.signIn()
  // The page must be listening before the order is placed outside, since a message sent earlier
  // could be missed.
  await expectListening(app)
  const form = { memberId: String(MEMBERS.neighbour.id), paymentType: 'cod' }
  await actOutside(app, 'microShop/order', form)
  await expect(app.dialog).toContainText('您有新的订单，请及时处理')
})
