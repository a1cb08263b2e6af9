import { CLIENTS, SETTLEMENT_ACCOUNTS } from '../../backend/books/seed/fixed'
import { writeSetting } from '../../backend/frame/settings'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { ACCOUNTS } from '../../backend/session/accounts'
import type { App } from '../support/app'
import { button, choose, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import {
  chooseClient,
  enterOnKeypad,
  expectDue,
  expectSold,
  lineOf,
  SAVE_PATH,
  signInAndOpenSale,
  startMemberSale,
  watchSales,
} from '../support/sale'
import { expect, test } from '../support/test'

const { chips, tissue, water } = GOODS

function configure(app: App, settings: Record<string, unknown>) {
  for (const [key, value] of Object.entries(settings)) writeSetting(app.shops.web, key, value)
}

test('the automatic wipe-zero follows a discount on the whole order, below the lowest price', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  configure(app, { saleAutoWipeZeroEnable: 1, saleAutoWipeZeroAccuracy: 'yuan' })
  await signInAndOpenSale(app)
  await scanWithGun(page, chips.barCode, tissue.barCode)
  await expectDue(app, '25.00')
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, /整单折扣/)
  await enterOnKeypad(app, '50')
  await expectDue(app, '12.00')
  await tap(app.window, '出售')
  await app.answer(`【${tissue.name}】的折后价低于最低限价`, '继续出售')
  await expectSold(app)
  expect(sales()).toMatchObject([{ totalAmount: 12.7, wipeZero: 0.7, realAmount: 12 }])
})

test('points pay a typed amount, follow the lines, and may forbid a coupon beside them', async ({
  app,
}) => {
  configure(app, { notUsePointsWithCoupons: 1 })
  await startMemberSale(app)
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, '抵现金额')
  await enterOnKeypad(app, '12')
  await expect(app.window).toContainText('1200积分')
  await tap(app.window, /优惠券/)
  await app.window.getByRole('checkbox').first().click()
  await expect(app.toast).toContainText('当前订单仅支持选择一个优惠活动')
  await button(app.window, '去凑单').first().click()
  await tap(app.window, '选好了')
  await expectDue(app, '69.70')
  await tap(lineOf(app, water.name), '减少')
  await expectDue(app, '9.85')
})

test('an order without a client to start with asks for one, and takes the anonymous one', async ({
  app,
}) => {
  configure(app, { salesDefaultCustomer: 'nullClient' })
  await signInAndOpenSale(app)
  await expect(app.screen.getByLabel('客户名称')).toHaveAttribute('placeholder', '选择客户')
  await tap(app.screen, '选择客户')
  await choose(app, '匿名客户')
  await expect(app.screen.getByLabel('客户名称')).toHaveAttribute('placeholder', '匿名客户')
})

test('the next order starts with the last client and account; her salesperson follows her', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  configure(app, { salesDefaultCustomer: 'lastClient', saleSelectClientBelongSaler: 1 })
  app.shops.web.run(
    'UPDATE clients SET userId = ? WHERE id = ?',
    ACCOUNTS.salesperson.id,
    CLIENTS.plain.id,
  )
  await signInAndOpenSale(app)
  await chooseClient(app, CLIENTS.plain.clientName)
  await expect(app.screen).toContainText(`销售员 ${ACCOUNTS.salesperson.name}`)
  await scanWithGun(page, chips.barCode)
  await expectDue(app, '6.50')
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, '结算账户')
  await app.window.getByRole('radio', { name: SETTLEMENT_ACCOUNTS.wechat.name }).click()
  await tap(app.window, '出售')
  await expectSold(app)
  expect(sales()).toMatchObject([{ salerId: ACCOUNTS.salesperson.id }])

  await app.settle()
  await app.open('eventmenu.saleEdit', { goodsId: tissue.id })
  await expect(app.screen.getByLabel('客户名称')).toHaveValue(CLIENTS.plain.clientName)
  await expect(app.screen).toContainText(`${SETTLEMENT_ACCOUNTS.wechat.name} 实收 ¥18.90`)
})

test('an overdue client gets no new order where the company says so', async ({ app, page }) => {
  configure(app, { creditPeriodEnabled: 1, overdueOpenOrderType: 2 })
  await page.route('**/clientGet.ac*', async (route) => {
    const { objClient } = await (await route.fetch()).json()
    await route.fulfill({ json: { objClient: { ...objClient, clientOverdueStatus: 1 } } })
  })
  await startMemberSale(app)
  await tap(app.screen, '出售')
  await app.answer(`客户“${CLIENTS.member.clientName}”存在逾期欠款单据，禁止新开单！`)
  await app.expectState('eventmenu.saleEdit')
})

test('a sale is stored out at once, and counts as sold when only its notice failed', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  configure(app, { woutOrWinStore: 1 })
  await page.route('**/wholesaleOrdersSave.ac*', async (route) => {
    const reply = await (await route.fetch()).json()
    await route.fulfill({ json: { ...reply, statusCode: 50002, content: '面单订阅失败' } })
  })
  await signInAndOpenSale(app)
  await scanWithGun(page, chips.barCode)
  await app.screen.getByRole('switch', { name: '出售后直接出库' }).click()
  await tap(app.screen, '出售')
  await expectSold(app)
  await expect(app.toast).toContainText('面单订阅失败')
  const sql = 'SELECT outNumber FROM orderLines WHERE documentId = ?'
  expect(app.shops.web.value(sql, sales()[0]?.id)).toBe(1)
})

test('a pick-up time is taken back from a saved draft', async ({ app, page }) => {
  configure(app, { isShowPickUpTime: 1, goodsBatchEnable: 1 })
  const savedTime = async () => {
    const saving = page.waitForRequest((request) => request.url().includes(SAVE_PATH))
    await tap(app.screen, '草稿')
    return (await saving).postDataJSON().order.pickUpTime
  }
  await signInAndOpenSale(app)
  await scanWithGun(page, chips.barCode)
  await tap(app.screen, /^取货时间/)
  await tap(app.window, '确认')
  expect(await savedTime()).toBeGreaterThan(0)
  await tap(app.screen, '清除取货时间')
  expect(await savedTime()).toBe('')
})
