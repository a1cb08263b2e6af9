import { findDocument, readDocument } from '../../backend/books/documents'
import { CLIENTS, FREIGHT_ITEM, SETTLEMENT_ACCOUNTS } from '../../backend/books/seed/fixed'
import { writeSetting } from '../../backend/frame/settings'
import { toEan13 } from '../../backend/books/catalogue/ean'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { STATE } from '../../backend/books/types'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { COUPONS } from '../../backend/sales/seed/coupons'
import { ACCOUNTS } from '../../backend/session/accounts'
import type { App } from '../support/app'
import { button, tap } from '../support/controls'
import { DAY_FORMAT, shopDay } from '../support/days'
import { scanWithGun } from '../support/devices'
import { openFixedOrder } from '../support/orders'
import {
  chooseClient,
  enterOnKeypad,
  expectDue,
  expectSold,
  lineOf,
  signInAndOpenSale,
  startMemberSale,
  watchSales,
} from '../support/sale'
import { expect, test } from '../support/test'

const { apples, chips, tissue, water } = GOODS

/** A colleague sells everything at half its price from now on. */
function startDiscount({ shops }: App) {
  const day = 86_400_000
  const validity = { validBegin: Date.now() - day, validEnd: Date.now() + day }
  const activityId = shops.web.insert('activities', { activityName: '限时折扣', ...validity })
  const sql = `
    INSERT INTO activityGoods (activityId, spuId, unitId, activityDiscount)
    SELECT DISTINCT ?, spuId, goodsUnits.unitId, 50 FROM goodsUnits JOIN skus ON skus.id = goodsId`
  shops.web.run(sql, activityId)
}

test('a named client: her prices, a discount, a gift, coupon, points, two accounts and debt', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  await signInAndOpenSale(app)
  await tap(app.screen, '选择客户')
  await app.window.getByPlaceholder(/名称/).fill(CLIENTS.member.clientName)
  await app.window.getByText(CLIENTS.member.clientName).click()
  await expect(app.screen).toContainText('积分 3150')
  await scanWithGun(page, water.box.barCode, water.box.barCode, tissue.barCode, chips.barCode)
  await expect(lineOf(app, water.name)).toContainText('¥40.85/箱')

  await tap(lineOf(app, chips.name), '商品操作')
  await tap(app.window, '设为赠品')
  await tap(lineOf(app, tissue.name), new RegExp(`^${tissue.name}`))
  await tap(app.window, '折扣')
  await enterOnKeypad(app, '90')
  await tap(app.window, '确定')
  await expectDue(app, '98.71')

  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, /优惠券/)
  await app.window.getByRole('checkbox', { name: COUPONS.large.couponName }).click()
  await expect(app.toast).toContainText('该优惠券适用还差401.29')
  await app.window.getByRole('checkbox', { name: COUPONS.small.couponName }).click()
  await app.window.getByRole('switch', { name: '积分抵现' }).click()
  await expectDue(app, '57.71')

  await tap(app.window, /其他费用/)
  await app.window.getByLabel('金额', { exact: true }).click()
  await enterOnKeypad(app, '5')
  await tap(app.window, '确定')
  await expect(app.toast).toContainText('请选择账目类型')
  await tap(app.window, /账目类型/)
  await app.window.getByRole('radio', { name: FREIGHT_ITEM.name }).click()
  await tap(app.window, '确定')
  await tap(app.window, /抹零/)
  await enterOnKeypad(app, '0.71')
  await expectDue(app, '62.00')

  await tap(app.window, '实收金额')
  await tap(app.window, '清除')
  await tap(app.window, '确定')
  await expect(app.window).toContainText('本单未收 ¥62.00')
  await tap(app.window, '实收金额')
  await enterOnKeypad(app, '20')
  await tap(app.window, /组合收款/)
  const second = app.window.getByRole('group', { name: '收款2' })
  await tap(second, '实收金额')
  await enterOnKeypad(app, '10')
  await tap(app.window, /取消组合收款/)
  await expect(app.window).toContainText('本单未收 ¥42.00')
  await tap(app.window, /组合收款/)
  await tap(second, '结算账户')
  await app.window.getByRole('radio', { name: SETTLEMENT_ACCOUNTS.alipay.name }).click()
  await tap(second, '实收金额')
  await enterOnKeypad(app, '30')
  await expect(app.window).toContainText('本单未收 ¥12.00')
  await tap(app.window, '出售')
  await expectSold(app)

  const db = app.shops.web
  expect(sales()).toMatchObject([
    { needAmount: 62, realAmount: 50, couponPromotionAmount: 10, promotionAmount: 31 },
  ])
  expect(
    db.all('SELECT accountId, amount FROM documentPayments WHERE documentId = ?', sales()[0]?.id),
  ).toEqual([
    { accountId: SETTLEMENT_ACCOUNTS.cash.id, amount: 20 },
    { accountId: SETTLEMENT_ACCOUNTS.alipay.id, amount: 30 },
  ])
  expect(db.value('SELECT balance FROM clientBooks WHERE id = ?', CLIENTS.member.id)).toBe(12)

  // Goods under a discount take no points. What was paid before it began stays until the lines change.
  startDiscount(app)
  await tap(app.screen, '改单')
  await expectDue(app, '62.00')
  await scanWithGun(page, chips.barCode)
  await expect(app.toast).toContainText('积分抵现已按现行规则调整为¥0.00')
  await expectDue(app, '96.25')
})

test('points that a discount has ruled out meanwhile come off after one refusal, and the goods are discounted', async ({
  app,
}) => {
  await startMemberSale(app)
  await tap(app.screen, /优惠\/收款/)
  await app.window.getByRole('switch', { name: '积分抵现' }).click()
  await expectDue(app, '50.70')
  startDiscount(app)
  await tap(app.window, '出售')
  await app.answer('积分抵现金额超出可抵现的金额')
  await expectDue(app, '43.00')
  await tap(app.window, '出售')
  await expectSold(app)
})

test('an order that waits over midnight for its first goods is for the new day, with its discount, and stays so', async ({
  app,
  page,
}) => {
  const newDay = shopDay(1).format(DAY_FORMAT)
  await page.clock.install()
  await signInAndOpenSale(app)
  await expect(button(app.screen, '日期 今天')).toBeVisible()
  startDiscount(app)
  await page.clock.fastForward('24:00:00')
  await scanWithGun(page, chips.barCode)
  await expectDue(app, '3.25')
  await page.clock.fastForward('24:00:00')
  await expect(button(app.screen, newDay)).toBeVisible()
})

test('a sold order that grows is covered by what its client has in hand, while she has it', async ({
  app,
  page,
}) => {
  const { prepaid } = CLIENTS
  const sold = { clientId: prepaid.id, paid: 0, lines: [seedLine(chips, 1)] }
  const { ordersSn } = readDocument(app.shops.web, bookSale(app.shops.web, sold, ACCOUNTS.owner))
  await app.signIn()
  await app.open('eventmenu.saleDetail', { ordersSn })
  await tap(app.screen, '改单')
  await scanWithGun(page, chips.barCode)
  await expect(app.screen).toContainText('余额抵 ¥13.00')
  const theirs = { clientId: prepaid.id, paid: 0, lines: [seedLine(chips, 10)] }
  bookSale(app.shops.web, theirs, { id: ACCOUNTS.owner.id, time: Date.now() })
  await tap(app.screen, '保存修改')
  await app.answer('余额不够抵本单的 ¥6.50', '返回核对')
  await expect(app.screen).toContainText('本单未收 ¥13.00')
})

test('an order that is given to a client afterwards keeps its prices, and says so', async ({
  app,
}) => {
  await app.signIn()
  await openFixedOrder(app, 'yesterday')
  await tap(app.screen, '改单')
  await chooseClient(app, CLIENTS.vip.clientName)
  await app.answer('是否需要重新刷新明细价格', '刷新价格')
  await expect(app.toast).toHaveText('原单带入的商品保持原价')
  await expectDue(app, '82.80')
})

test("a scale's label is paid as it stands, and the client's next order starts at the goods' price", async ({
  app,
  page,
}) => {
  writeSetting(app.shops.web, 'electronicWeigher', { enable: 1, bacodeType: 'FFWWWWWEEEEEC' })
  app.shops.web.run("UPDATE goodsUnits SET barCode = '70001' WHERE goodsId = ?", apples.id)
  await signInAndOpenSale(app)
  await scanWithGun(page, toEan13('217000100334'))
  await expect(lineOf(app, apples.name)).toContainText('¥5.76/斤')
  await chooseClient(app, CLIENTS.plain.clientName)
  await app.answer('是否需要重新刷新明细价格', '刷新价格')
  await expectDue(app, '3.34')
  await tap(app.screen, '出售')
  await expectSold(app)
  await tap(app.screen, '再开一单')
  await chooseClient(app, CLIENTS.plain.clientName)
  await scanWithGun(page, '70001')
  await expectDue(app, '5.80')
})

test('nothing of the former client stays on the order', async ({ app, page }) => {
  await startMemberSale(app)
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, /优惠券/)
  await expect(app.window).toContainText(COUPONS.small.couponName)
  await scanWithGun(page, COUPONS.small.couponCode.replace('YHQ', ''))
  await app.window.getByRole('switch', { name: '积分抵现' }).click()
  await expectDue(app, '40.70')
  await tap(app.window, '关闭')

  await chooseClient(app, CLIENTS.prepaid.clientName)
  await app.answer('是否需要重新刷新明细价格', '保留当前')
  await expectDue(app, '81.70')
  await expect(app.screen).toContainText('实收 ¥31.70，余额抵 ¥50.00')
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, '未收')
  await expect(app.window).toContainText('余额抵 ¥50.00，未收 ¥31.70')
  await tap(app.window, '实收金额')
  await enterOnKeypad(app, '10')
  await expect(app.window).toContainText('实收 ¥10.00，余额抵 ¥50.00，未收 ¥21.70')
  await tap(app.window, '关闭')

  await tap(app.screen, '清除客户')
  await app.answer('是否需要重新刷新明细价格', '刷新价格')
  await expectDue(app, '90.00')
  await expect(app.screen).toContainText('实收 ¥90.00')
})

test('a typed name is a new client, who may owe; the anonymous one may not', async ({
  app,
  page,
}) => {
  await signInAndOpenSale(app)
  await scanWithGun(page, chips.barCode)
  await expectDue(app, '6.50')
  const leaveUnpaid = async () => {
    await tap(app.screen, /优惠\/收款/)
    await tap(app.window, '未收')
    await tap(app.window, '出售')
  }
  await leaveUnpaid()
  await app.answer('匿名客户实收合计应等于单据合计')
  await tap(app.window, '关闭')
  await scanWithGun(page, chips.barCode)
  await expect(app.toast).toContainText('实收金额已重新计算为 ¥13.00')

  await app.screen.getByLabel('客户名称').fill('桥头早餐店')
  await page.keyboard.press('Enter')
  await expect(app.toast).toContainText('新客户，保存单据后将自动加入客户管理')
  await leaveUnpaid()
  await expectSold(app)
  expect(
    app.shops.web.value(`SELECT balance FROM clientBooks WHERE clientName = '桥头早餐店'`),
  ).toBe(13)
})

test('a draft tells when the part payment that it came with gives way', async ({ app, page }) => {
  const db = app.shops.web
  const draft = { lines: [seedLine(chips, 1)], state: STATE.draft, clientId: CLIENTS.plain.id }
  const id = bookSale(db, { ...draft, paid: 1 }, { id: ACCOUNTS.owner.id, time: Date.now() })
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn: findDocument(db, id)?.ordersSn })
  await expectDue(app, '6.50')
  await scanWithGun(page, chips.barCode)
  await expect(app.toast).toContainText('实收金额已重新计算为 ¥13.00')
})

test('a draft tells when the account that its money was noted in is no longer open', async ({
  app,
}) => {
  const db = app.shops.web
  const draft = { lines: [seedLine(chips, 1)], state: STATE.draft, clientId: CLIENTS.plain.id }
  const id = bookSale(db, { ...draft, paid: 6.5 }, { id: ACCOUNTS.owner.id, time: Date.now() })
  const { cash } = SETTLEMENT_ACCOUNTS
  db.run('UPDATE accounts SET status = 0 WHERE id = ?', cash.id)
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn: findDocument(db, id)?.ordersSn })
  await app.answer(`结算账户在当前门店不可用：【${cash.name}】改为`)
})

test('a name that is not on file leads to the client editor; one that is, in any case, to her', async ({
  app,
  page,
}) => {
  await signInAndOpenSale(app)
  const name = app.screen.getByLabel('客户名称')
  // While nobody can tell who is on file, nobody is offered as new.
  await app.loseNextRequest('/clientSelectJSON.ac')
  await name.fill('KK')
  await expect(app.toast).toContainText('网络连接失败')
  await expect(button(app.screen, /^新增客户/)).toBeHidden()

  await chooseClient(app, CLIENTS.plain.clientName)
  await name.fill('KK便利')
  await tap(app.screen, '新增客户“KK便利”')
  await app.expectState('eventmenu.clientEdit')
  await app.pressBack()
  await expect(app.screen).toContainText('新客户，保存后加入客户管理')
  await expect(name).toHaveValue('KK便利')

  await name.fill('KK便利 ')
  await tap(app.screen, '新增客户“KK便利”')
  await app.expectState('eventmenu.clientEdit')
  await tap(app.screen, '保存')
  await expect(name).toHaveValue('KK便利')
  await expect(app.screen).toContainText('无欠款')

  await tap(app.screen, '清除客户')
  await name.fill('kk便利')
  await expect(app.screen.getByRole('radio', { name: 'KK便利' })).toBeVisible()
  await page.keyboard.press('Enter')
  await expect(name).toHaveValue('KK便利')
})

test('a refused name shows the former client again, and one that nobody could look up stays', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  writeSetting(app.shops.web, 'orderAllowAddCustomer', 0)
  await signInAndOpenSale(app)
  await chooseClient(app, CLIENTS.plain.clientName)
  await expect(app.screen).toContainText('无欠款')
  await scanWithGun(page, chips.barCode)
  await expectDue(app, '6.50')
  await app.screen.getByLabel('客户名称').fill('没有这个人')
  await app.screen.getByRole('button', { name: '出 售' }).dispatchEvent('click')
  await app.answer('当前系统配置未开启')
  await expect(app.screen.getByLabel('客户名称')).toHaveValue(CLIENTS.plain.clientName)
  await expect(app.screen.getByRole('button', { name: '出 售' })).toBeVisible()

  await app.loseNextRequest('/checkAccessByClientName.ac')
  await app.screen.getByLabel('客户名称').fill(CLIENTS.member.clientName)
  await page.keyboard.press('Enter')
  await app.answer('查找客户错误')
  await expect(app.screen.getByLabel('客户名称')).toHaveValue(CLIENTS.member.clientName)

  // She is found, but the line breaks before her balance is there.
  await app.loseNextRequest('/banlanceClientGet.ac')
  await tap(app.screen, '出售')
  await app.answer('是否需要重新刷新明细价格', '刷新价格')
  await expect(app.toast).toContainText('网络连接失败')
  await expect(app.screen.getByRole('button', { name: '出 售' })).toBeVisible()
  expect(sales()).toEqual([])

  await tap(app.screen, '出售')
  await app.answer('是否需要重新刷新明细价格', '刷新价格')
  await app.answer('单据金额有变化')
  await tap(app.screen, '出售')
  await expectSold(app)
  expect(sales()).toMatchObject([{ clientId: CLIENTS.member.id }])
})
