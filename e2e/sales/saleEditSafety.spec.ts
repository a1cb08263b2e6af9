import type { Route } from '@playwright/test'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { writeSetting } from '../../backend/frame/settings'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { COUPONS } from '../../backend/sales/seed/coupons'
import { fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import type { App } from '../support/app'
import { button, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { fingerOn } from '../support/finger'
import { expectKept, lastingTexts } from '../support/kept'
import { openFixedOrder } from '../support/orders'
import {
  chooseClient,
  enterOnKeypad,
  expectDue,
  expectSold,
  lineOf,
  openNewSale,
  SAVE_PATH,
  signInAndOpenSale,
  startMemberSale,
  watchSales,
} from '../support/sale'
import { expect, test } from '../support/test'

const { chips, tissue, water } = GOODS
const RESTORE_QUESTION = '检测到有未保存商品数据，是否恢复?'

async function startWithChips(app: App) {
  await signInAndOpenSale(app)
  await scanWithGun(app.page, chips.barCode)
  await expectDue(app, '6.50')
}

/** The sale is booked, and the page still waits for its answer. Gives the sale's number. */
async function sellWithoutAnswer(app: App): Promise<string> {
  const sales = watchSales(app)
  await startWithChips(app)
  await app.page.route(`**${SAVE_PATH}*`, (route) => route.fetch(), { times: 1 })
  await tap(app.screen, '出售')
  await expect.poll(sales).toHaveLength(1)
  return sales()[0]?.ordersSn ?? ''
}

/** The save is booked, but neither its answer nor the question what became of it gets through. */
const loseAnswerAndOutcome = (app: App) =>
  app.loseNextAnswer(SAVE_PATH, () => app.loseNextRequest('/save/outcome.ac'))

async function startAgain(app: App) {
  await app.page.reload()
  await app.screen.getByRole('button', { name: '开销售单' }).click()
}

test('power is lost in the middle, and the start fails once: client and lines come back', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  await signInAndOpenSale(app)
  await chooseClient(app, CLIENTS.debtor.clientName)
  await expect(app.screen).toContainText('欠款 ¥800.00')
  await scanWithGun(page, water.box.barCode, chips.barCode)
  await expectDue(app, '46.50')
  await expectKept(page, chips.name)

  await app.loseNextRequest('/getAppInitDataMerger.ac')
  await startAgain(app)
  await tap(app.screen, /重试|重新/)
  await app.answer(RESTORE_QUESTION, '恢复')
  await expect(app.screen.getByLabel('客户名称')).toHaveValue(CLIENTS.debtor.clientName)
  await expectDue(app, '46.50')
  await tap(app.screen, '出售')
  await expectSold(app)
  expect(sales()).toMatchObject([{ clientId: CLIENTS.debtor.id, needAmount: 46.5 }])

  await startAgain(app)
  await expectDue(app, '0.00')
  await expect(app.dialog).toBeHidden()
})

test('changes to a draft come back as that draft, not as a second order', async ({ app, page }) => {
  const sales = watchSales(app)
  await startWithChips(app)
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('保存成功！')
  await scanWithGun(page, tissue.barCode)
  await expectDue(app, '25.40')
  await startAgain(app)
  await app.answer(RESTORE_QUESTION, '恢复')
  await expectDue(app, '25.40')
  await tap(app.screen, '出售')
  await expectSold(app)
  expect(sales()).toMatchObject([{ state: 2, needAmount: 25.4 }])
})

test('changes to a sold sale come back, and so does what was paid with it', async ({
  app,
  page,
}) => {
  await app.signIn()
  await openFixedOrder(app, 'yesterday')
  await tap(app.screen, '改单')
  await tap(lineOf(app, tissue.name), '减少')
  await expectDue(app, '63.90')
  await expect(app.screen).toContainText('实收 ¥63.90')

  await page.reload()
  await app.expectState('eventmenu.main')
  await openFixedOrder(app, 'yesterday')
  await tap(app.screen, '改单')
  await app.answer(RESTORE_QUESTION, '恢复')
  await expectDue(app, '63.90')
  await tap(lineOf(app, tissue.name), '增加')
  await expectDue(app, '82.80')
  await expect(app.screen).toContainText('实收 ¥82.80')
  await tap(lineOf(app, tissue.name), '减少')
  await tap(app.screen, '保存修改')
  await app.answer('实收比应收多 ¥18.90。买家如已付款，请把多付的退还给她', '取消')

  for (const { name } of [tissue, water]) {
    await tap(lineOf(app, name), '商品操作')
    await tap(app.window, '删除')
  }
  await tap(app.screen, '保存修改')
  await app.answer('请选择商品！')
})

test('a crashed order outlives the work on a draft, with its coupon and its debt', async ({
  app,
}) => {
  const sales = watchSales(app)
  await startMemberSale(app)
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, /优惠券/)
  await app.window.getByRole('checkbox', { name: COUPONS.small.couponName }).click()
  await tap(app.window, '未收')
  await app.page.reload()
  await app.expectState('eventmenu.main')

  await app.open('eventmenu.saleEdit', { ordersSn: fixedOrderSn(app.shops.web, 'draft') })
  await tap(lineOf(app, tissue.name), '增加')
  await startAgain(app)
  await expect(app.dialog).toContainText(CLIENTS.regular.clientName)
  await app.answer(RESTORE_QUESTION, '忽略')
  await expect(app.dialog).toContainText(CLIENTS.member.clientName)
  await app.answer(RESTORE_QUESTION, '恢复')
  await expectDue(app, '71.70')
  await tap(app.screen, '出售')
  await expectSold(app)
  expect(sales()).toMatchObject([{ needAmount: 71.7, realAmount: 0 }])
})

test('a code scanned during the sale joins the order if that fails, and is reported if not', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  const held: Route[] = []
  await startWithChips(app)
  await page.route(`**${SAVE_PATH}*`, (route) => void held.push(route))
  async function scanDuringSale(code: string) {
    await tap(app.screen, '出售')
    await expect.poll(() => held).toHaveLength(1)
    await scanWithGun(page, code)
    return held.pop()
  }

  await (await scanDuringSale(tissue.barCode))?.abort()
  await expectDue(app, '25.40')
  const sale = await scanDuringSale(water.barCode)
  const scripts: Route[] = []
  await app.loadWindows()
  await page.route('**/*.js', (route) => void scripts.push(route))
  await sale?.continue()
  await expect.poll(() => scripts, 'the next screen is on its way').not.toHaveLength(0)
  await scanWithGun(page, chips.barCode)
  await page.unroute('**/*.js')
  for (const script of scripts) await script.continue()
  await app.answer(`不在这张单据里：${water.barCode}、${chips.barCode}`)
  await expectSold(app)
  expect(sales()).toMatchObject([{ needAmount: 25.4 }])
})

test('scans just before and while paying go into the order, and a double tap on a window sells nothing', async ({
  app,
  page,
}) => {
  await startWithChips(app)
  const slowly = (route: Route) => setTimeout(() => route.continue(), 500)
  await page.route('**/optimizeSearchByBarcode.ac*', slowly, { times: 2 })
  await scanWithGun(page, chips.barCode, chips.barCode)
  await tap(app.screen, /优惠\/收款/)
  await expect(app.window).toContainText('19.50')
  await scanWithGun(page, tissue.barCode)
  await expectDue(app, '38.40')

  const sales = watchSales(app)
  await tap(app.screen, '添加商品')
  const finger = await fingerOn(page)
  await finger.tap(button(app.window, '选好了'))
  await expect(app.window).toHaveCount(0)
  await finger.tapAgain(200)
  await expectDue(app, '38.40')
  expect(sales()).toEqual([])
})

test('an order that was ignored or thrown away is not offered again', async ({ app, page }) => {
  await startWithChips(app)
  await startAgain(app)
  await app.answer(RESTORE_QUESTION, '忽略')
  await scanWithGun(page, tissue.barCode)
  await expectKept(page, tissue.name)
  await app.pressBack()
  await app.answer('单据还未保存', '不保存')
  await openNewSale(app)
  await expect(app.dialog).toBeHidden()
})

test('a lost request and then a lost answer make one order', async ({ app }) => {
  const sales = watchSales(app)
  await startWithChips(app)
  await app.loseNextRequest(SAVE_PATH)
  await tap(app.screen, '出售')
  await expect(app.toast).toContainText('这次没有成功')
  await app.loseNextAnswer(SAVE_PATH)
  await tap(app.screen, '出售')
  await expectSold(app)
  expect(sales()).toHaveLength(1)
})

test('a draft keeps its number when the cloud repeats none, and a sale without one is not sold', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  const draftButton = button(app.screen, '草 稿')
  const answerWith = (answer: (route: Route) => object) =>
    page.route(`**${SAVE_PATH}*`, async (route) => route.fulfill({ json: await answer(route) }), {
      times: 1,
    })
  await startWithChips(app)
  await draftButton.click()
  await expect(app.screen).toContainText('销售草稿')
  await expect(draftButton).toBeVisible()

  await answerWith(async (route) => {
    const { object, ...reply } = await (await route.fetch()).json()
    return { ...reply, object: { optimisticLockVersion: object.optimisticLockVersion } }
  })
  await tap(lineOf(app, chips.name), '增加')
  await draftButton.click()
  await expect(draftButton).toBeVisible()

  await answerWith(() => ({ statusCode: 1, content: '单据正在处理' }))
  await tap(app.screen, '出售')
  await app.answer('单据正在处理')
  await expectDue(app, '13.00')
  await tap(app.screen, '出售')
  await expectSold(app)
  expect(sales()).toMatchObject([{ state: 2, needAmount: 13 }])
})

test('a sale that has failed is not booked late, beside the one that was rung up anew', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  await startWithChips(app)
  const [late] = await Promise.all([
    page.waitForRequest(`**${SAVE_PATH}*`),
    app.loseNextRequest(SAVE_PATH).then(() => tap(app.screen, '出售')),
  ])
  await expect(app.toast).toContainText('这次没有成功')
  await app.pressBack()
  await app.answer('单据还未保存', '不保存')
  await openNewSale(app)
  await scanWithGun(page, chips.barCode)
  await expectDue(app, '6.50')
  await tap(app.screen, '出售')
  await expectSold(app)
  await page.request.fetch(late)
  expect(sales()).toHaveLength(1)
})

test('whoever leaves a sale in doubt is told that it was booked', async ({ app }) => {
  await startWithChips(app)
  await loseAnswerAndOutcome(app)
  await tap(app.screen, '出售')
  await app.answer('还不能确认是否已成功')
  await app.pressBack()
  await app.answer('单据还未保存', '不保存')
  await app.answer('已保存成功，无需重新开单')
  await openNewSale(app)
  await expect(app.dialog).toBeHidden()
})

test('a sale whose fate could not be learnt is found by the next tap', async ({ app }) => {
  const sales = watchSales(app)
  await startWithChips(app)
  await loseAnswerAndOutcome(app)
  await tap(app.screen, '出售')
  await app.answer('还不能确认是否已成功')
  await tap(app.screen, '出售')
  await app.answer('上一次提交已经成功')
  await expectSold(app)
  expect(sales()).toHaveLength(1)
})

test('goods added after a sale in doubt are not taken for sold with it', async ({ app, page }) => {
  await startWithChips(app)
  await loseAnswerAndOutcome(app)
  await tap(app.screen, '出售')
  await app.answer('还不能确认是否已成功')
  await scanWithGun(page, tissue.barCode)
  await expectDue(app, '25.40')
  await tap(app.screen, '出售')
  await app.answer('已保存成功，但不包含之后的改动')
  await expectSold(app)
  await expect(app.screen).not.toContainText(tissue.name)
})

test('a sale in doubt is told of although another user had the phone since', async ({ app }) => {
  const ordersSn = await sellWithoutAnswer(app)
  await signInAndOpenSale(app, 'salesperson')
  await expect(app.dialog).toBeHidden()
  await app.signIn()
  await tap(app.screen, '开销售单')
  await app.answer(`${ordersSn} 已保存成功`)
})

test('a page that is killed during the save offers nothing to sell again', async ({ app }) => {
  const ordersSn = await sellWithoutAnswer(app)
  await startAgain(app)
  await app.answer(`${ordersSn} 已保存成功`)
  await expectDue(app, '0.00')
  await expect(app.dialog).toBeHidden()
})

test('a backup from before the sale, as an older version has left it, sells nothing again', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  await startWithChips(app)
  await expectKept(page, chips.name)
  const onDisk = await lastingTexts(page)
  await tap(app.screen, '出售')
  await expectSold(app)
  await page.evaluate((kept) => void Object.assign(localStorage, kept), onDisk)
  await startAgain(app)
  await expect(app.dialog).toContainText('已保存成功')
  await startAgain(app)
  await app.answer(`${sales()[0]?.ordersSn} 已保存成功`)
  await expectDue(app, '0.00')
  await expect(app.dialog).toBeHidden()
})

test('a page that is killed before its save arrives offers the order, which is sold once', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  await startWithChips(app)
  await page.route(`**${SAVE_PATH}*`, () => undefined, { times: 1 })
  const [stuck] = await Promise.all([
    page.waitForRequest(`**${SAVE_PATH}*`),
    tap(app.screen, '出售'),
  ])
  await startAgain(app)
  await app.answer(RESTORE_QUESTION, '恢复')
  await expectDue(app, '6.50')
  await tap(app.screen, '出售')
  await expectSold(app)

  // The network delivers the first attempt after all.
  await page.request.fetch(stuck)
  expect(sales()).toHaveLength(1)
})

test('goods added after a draft’s answer was lost come back as changes to that draft', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  await startWithChips(app)
  await loseAnswerAndOutcome(app)
  await tap(app.screen, '草稿')
  await app.answer('还不能确认是否已成功')
  await scanWithGun(page, tissue.barCode)
  await expectDue(app, '25.40')
  await startAgain(app)
  await app.answer('已保存成功')
  await app.answer(RESTORE_QUESTION, '恢复')
  await expectDue(app, '25.40')
  await tap(app.screen, '出售')
  await expectSold(app)
  expect(sales()).toMatchObject([{ state: 2, needAmount: 25.4 }])
})

test('totals do not wait for the coupon look-up, but a save does', async ({ app, page }) => {
  const sales = watchSales(app)
  await startMemberSale(app)
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, /优惠券/)
  await app.window.getByRole('checkbox', { name: COUPONS.small.couponName }).click()
  await expectDue(app, '71.70')
  await tap(app.window, '关闭')

  let letThrough = () => {}
  const held = new Promise<void>((release) => (letThrough = release))
  await page.route('**/getGoodsApplyCoupon.ac', (route) => held.then(() => route.continue()))
  await tap(lineOf(app, water.name), '减少')
  await expectDue(app, '30.85')
  await tap(app.screen, '出售')
  letThrough()
  await app.answer('单据金额有变化')
  await expectDue(app, '40.85')
  expect(sales()).toEqual([])
})

test('goods scanned while the client’s prices are on their way get her prices', async ({
  app,
  page,
}) => {
  const held: Route[] = []
  await signInAndOpenSale(app)
  await page.route('**/banlanceClientGet.ac*', (route) => void held.push(route), { times: 1 })
  await chooseClient(app, CLIENTS.member.clientName)
  await expect.poll(() => held).toHaveLength(1)
  await scanWithGun(page, water.box.barCode)
  await expectDue(app, '45.00')
  await held[0]?.continue()
  await expectDue(app, '40.85')
})

test('coupons that arrive late for the former client are not offered to the next', async ({
  app,
  page,
}) => {
  const held: Route[] = []
  await page.route('**/getGoodsApplyCoupon.ac', (route) => void held.push(route))
  await startMemberSale(app)
  await expect.poll(() => held.at(-1)?.request().postData()).toContain('"quantity":2')
  await tap(app.screen, '清除客户')
  await app.answer('是否需要重新刷新明细价格', '刷新价格')
  await expectDue(app, '90.00')
  await Promise.all(held.map((route) => route.continue().then(() => route.request().response())))
  await app.settle()
  await expect(app.screen).not.toContainText('有券')
})

test('stock is added up over units: without enough a sale is refused, a draft is not', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  writeSetting(app.shops.web, 'saleNegativeStore', 2)
  const sql = 'SELECT number FROM stock WHERE goodsId = ? AND storehouseId = 1'
  const stock = app.shops.web.value<number>(sql, water.id) ?? 0
  await signInAndOpenSale(app)
  await scanWithGun(page, water.barCode, water.box.barCode)
  await expectDue(app, '47.00')
  await tap(lineOf(app, /矿泉水.*瓶/), '数量')
  await enterOnKeypad(app, String(stock - water.box.rate + 1))
  await tap(app.screen, '出售')
  await app.answer('有商品库存不足，如需继续出售，请在“系统配置”中启用负库存出售。')
  await tap(app.screen, '草稿')
  await expect(app.dialog).toContainText('商品库存不足，是否继续?')
  await app.pressBack()
  await tap(app.screen, '草稿')
  await app.answer('商品库存不足，是否继续?', '继续保存')
  await expect(app.toast).toContainText('保存成功！')
  expect(sales()).toMatchObject([{ state: 1 }])
})

test('a sale on credit past the client’s limit is asked about, also as paid from a balance that she lacks', async ({
  app,
  page,
}) => {
  const isPastLimit = '出售本单将导致客户欠款超信用额，请确认继续开单。'
  await signInAndOpenSale(app)
  await chooseClient(app, CLIENTS.debtor.clientName)
  await expect(app.screen).toContainText('欠款 ¥800.00')
  await scanWithGun(page, ...Array<string>(11).fill(tissue.barCode))
  await expectDue(app, '207.90')
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, '未收')
  await tap(app.window, '出售')
  await app.answer(isPastLimit, '取消')
  await tap(app.window, '结算账户')
  await app.window.getByRole('radio', { name: '余额支付' }).click()
  await tap(app.window, '全款')
  await tap(app.window, '出售')
  await app.answer('余额不够抵本单的 ¥207.90，差额将记为欠款', '继续出售')
  await app.answer(isPastLimit)
  await expectSold(app)
})

test('a salesperson cannot discount, nor take lines out of a draft', async ({ app }) => {
  await app.signIn('salesperson')
  await app.open('eventmenu.saleEdit', { ordersSn: fixedOrderSn(app.shops.web, 'draft') })
  await tap(lineOf(app, tissue.name), '商品操作')
  await tap(app.window, '删除')
  await app.answer('删除草稿单商品')
  await tap(app.screen, /优惠\/收款/)
  await expect(app.window).toContainText('抹零')
  await expect(app.window).not.toContainText('整单折扣')
  await tap(app.window, '关闭')
  await tap(app.screen, '更多')
  await expect(app.window).toContainText('新开一单')
  await expect(app.window).not.toContainText('删 除')
})

test('a right that is taken away meanwhile refuses the save, and the order stays', async ({
  app,
  page,
}) => {
  await signInAndOpenSale(app, 'salesperson')
  await scanWithGun(page, chips.barCode)
  await expectDue(app, '6.50')
  app.shops.web.run(`UPDATE roles SET rights = '[]'`)
  await tap(app.screen, '出售')
  await app.answer('权限不足')
  await expectDue(app, '6.50')
})
