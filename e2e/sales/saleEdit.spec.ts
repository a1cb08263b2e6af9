import {
  MILK_BATCHES,
  SETTLEMENT_ACCOUNTS,
  SPEAKER_SERIAL_NOS,
  STOREHOUSES,
} from '../../backend/books/seed/fixed'
import { writeSetting } from '../../backend/frame/settings'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import type { App } from '../support/app'
import { field, tap } from '../support/controls'
import { choosePictures, scanWithGun, showToCamera } from '../support/devices'
import {
  addByTap,
  enterOnKeypad,
  expectDue,
  expectSold,
  findInPicker,
  lineOf,
  openNewSale,
  SAVE_PATH,
  signInAndOpenSale,
  startMemberSale,
  watchSales,
} from '../support/sale'
import { choosePrinter, takePaper } from '../support/printer'
import { expect, test } from '../support/test'

const { chips, tissue, water, candle, milk, speaker, shirt } = GOODS
const THREE_GOODS = [chips, tissue, water]

const WAYS_TO_ADD: Record<string, (app: App) => Promise<void>> = {
  tap: (app) => addByTap(app, ...THREE_GOODS.map(({ name }) => name)),
  scan: (app) => scanWithGun(app.page, ...THREE_GOODS.map(({ barCode }) => barCode)),
  async 'continuous scan'(app) {
    await tap(app.screen, '更多')
    await tap(app.window, '扫码设置')
    await app.window.getByRole('switch', { name: '连续扫码' }).click()
    await tap(app.window, '关闭')
    await tap(app.screen, '扫码')
    for (const { barCode, name } of THREE_GOODS) {
      await showToCamera(app.page, barCode)
      await expect(app.window).toContainText(name)
    }
    await tap(app.window, '选好了')
  },
}

for (const [way, add] of Object.entries(WAYS_TO_ADD)) {
  test(`an anonymous cash sale of three goods by ${way}`, async ({ app }) => {
    const sales = watchSales(app)
    await signInAndOpenSale(app)
    await add(app)
    await expectDue(app, '27.40')
    await tap(lineOf(app, chips.name), '增加')
    await expectDue(app, '33.90')
    await app.screen.getByRole('button', { name: '出 售' }).dblclick()
    await expectSold(app)
    expect(sales()).toMatchObject([
      { state: 2, clientId: null, needAmount: 33.9, realAmount: 33.9 },
    ])
  })
}

test('goods with specs, a batch and serial numbers', async ({ app, page }) => {
  const sales = watchSales(app)
  writeSetting(app.shops.web, 'defaultEarliestBatchForOrder', 0)
  await signInAndOpenSale(app)
  await tap(app.screen, '添加商品')
  await tap(app.window, '按商品')
  await tap(await findInPicker(app, shirt.name), '选规格')
  await tap(app.window, '全部 +1')
  await tap(app.window, '确定')
  await tap(app.window, '选好了')
  await addByTap(app, milk.name, speaker.name)
  await expectDue(app, '379.50')

  await tap(app.screen, '出售')
  await app.answer(`【${milk.name}】开启了批次功能`)
  await tap(app.screen, '请选择批次')
  await app.window.getByRole('radio', { name: MILK_BATCHES.fresh.batchSn }).click()
  await tap(app.screen, '出售')
  await app.answer('序列号数量小于商品的数量', '取消')
  await tap(lineOf(app, speaker.name), '增加')
  const toggle = (serialNo?: string) => app.window.getByRole('checkbox', { name: serialNo }).click()
  await tap(app.screen, '序列号 0/2')
  await toggle(SPEAKER_SERIAL_NOS[0])
  await toggle(SPEAKER_SERIAL_NOS[1])
  await tap(app.window, '确定')
  await tap(lineOf(app, speaker.name), '减少')
  await tap(app.screen, '出售')
  await app.answer('序列号数量不能超过商品数量')
  await tap(app.screen, '序列号 2/1')
  await toggle(SPEAKER_SERIAL_NOS[0])
  await tap(app.window, '确定')
  await tap(app.screen, '出售')
  await expectSold(app)

  const sql = 'SELECT batchId FROM documentLines WHERE documentId = ? AND goodsId = ?'
  expect(app.shops.web.value(sql, sales()[0]?.id, milk.id)).toBe(MILK_BATCHES.fresh.id)
  await expect(page.locator('.screen--shown')).toContainText(shirt.name)
  await tap(app.screen, '打印')
  await choosePrinter(app)
  expect((await takePaper(app))[0]).toMatch(/红色\/S[^]*红色\/M[^]*红色\/L/)
})

test('a unit of a goods item takes one price, and all of them take one discount', async ({
  app,
  page,
}) => {
  await signInAndOpenSale(app)
  await scanWithGun(page, water.barCode, water.box.barCode, chips.barCode)
  await expect(lineOf(app, chips.name)).toBeVisible()
  await tap(lineOf(app, water.name).first(), '商品操作')
  await tap(app.window, '批量改价')
  await field(app.window, '销售价').fill('10')
  const discount = field(app.window, '折扣')
  await discount.fill('0')
  await discount.press('Enter')
  await expect(discount, 'a 0 means no discount here').toHaveValue('100')
  await discount.fill('90')
  await tap(app.window, '确认')
  await expectDue(app, '56.00')
})

test('what is typed after a tap on an amount replaces it, and after the next tap it joins it', async ({
  app,
  page,
}) => {
  await signInAndOpenSale(app)
  await scanWithGun(page, water.box.barCode)
  await tap(lineOf(app, water.name), '商品操作')
  await tap(app.window, '批量改价')
  const price = field(app.window, '销售价')
  await expect(price).not.toHaveValue('')
  await price.click()
  await page.keyboard.type('55')
  await expect(price).toHaveValue('55')
  await price.click({ position: { x: 2, y: 20 } })
  await page.keyboard.type('1')
  await expect(price).toHaveValue(/^(155|551)$/)
})

test('a draft with a picture is saved twice, opened again and sold', async ({ app, page }) => {
  const sales = watchSales(app)
  // What was picked of an order hangs on them.
  const lineIds = () =>
    app.shops.web.all('SELECT id FROM documentLines WHERE documentId = ?', sales()[0]?.id)
  await signInAndOpenSale(app)
  await scanWithGun(page, tissue.barCode)
  await app.screen.getByLabel('备注').fill('下午来取')
  await tap(app.screen, /图片/)
  await tap(app.screen, /添加图片/)
  await choosePictures(page, () => tap(app.window, /相册/))
  await expect(app.screen.getByRole('button', { name: '查看图片' })).toBeVisible()
  await app.pressBack()
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('保存成功！')
  const firstIds = lineIds()
  await tap(lineOf(app, tissue.name), '增加')
  await app.loseNextRequest('/wholesaleOrdersGet.ac')
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('网络')
  await app.pressBack()
  const secondSave = page.waitForRequest(`**${SAVE_PATH}*`)
  await app.answer('单据还未保存', '存为草稿')
  await app.expectState('eventmenu.main')
  expect((await secondSave).postDataJSON().orderDelivery.id).toBe(sales()[0]?.id)
  expect(sales()).toMatchObject([{ state: 1, needAmount: 37.8 }])
  expect(lineIds()).toEqual(firstIds)

  await app.open('eventmenu.saleEdit', { ordersSn: sales()[0]?.ordersSn })
  await expectDue(app, '37.80')
  await expect(app.screen.getByLabel('备注')).toHaveValue('下午来取')

  // Where the cloud does not list her pictures, they stay, and none is added beyond its knowledge.
  await tap(app.screen, /图片.*1张/)
  const refusal = { json: { statusCode: 0, content: '稍后再试' } }
  await page.route('**/ordersImgs.ac*', (route) => route.fulfill(refusal), { times: 1 })
  await tap(app.screen, /添加图片/)
  await expect(app.toast).toContainText('稍后再试')
  await expect(app.screen.getByRole('button', { name: '查看图片' })).toBeVisible()
  await app.pressBack()
  await tap(app.screen, '出售')
  await expectSold(app)
  expect(sales()).toMatchObject([{ state: 2, needAmount: 37.8, realAmount: 37.8 }])
  expect(lineIds()).toEqual(firstIds)
})

test('a draft is printed from the printer list, as a draft, and stays one', async ({ app }) => {
  const ordersSn = fixedOrderSn(app.shops.web, 'draft')
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn })
  await expectDue(app, '56.70')
  await tap(app.screen, '更多')
  await tap(app.window, '单据打印')
  await choosePrinter(app)
  expect((await takePaper(app))[0]).toMatch(/状态：草稿[^]*¥56.70/)
  await app.expectState('eventmenu.saleEdit')
  await expect(app.screen).toContainText('销售草稿')
})

test('an account that only the second payment used is remembered for the second', async ({
  app,
  page,
}) => {
  const { cash, alipay } = SETTLEMENT_ACCOUNTS
  const second = () => app.window.getByRole('group', { name: '收款2' })
  await startMemberSale(app)
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, '未收')
  await tap(app.window, /组合收款/)
  await tap(second(), '结算账户')
  await app.window.getByRole('radio', { name: alipay.name }).click()
  await tap(second(), '实收金额')
  await enterOnKeypad(app, '30')
  await tap(app.window, '出售')
  await expectSold(app)
  await app.settle()

  await page.reload()
  await openNewSale(app)
  await expect(app.screen).toContainText(`${cash.name} 实收`)
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, /组合收款/)
  await expect(second()).toContainText(alipay.name)
})

test('a draft takes no other warehouse, is left without a question, and deleted', async ({
  app,
}) => {
  app.shops.web.run('UPDATE storehouses SET status = 0 WHERE id = ?', STOREHOUSES.main.id)
  const ordersSn = fixedOrderSn(app.shops.web, 'draft')
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn })
  await expectDue(app, '56.70')
  await tap(app.screen, '出售')
  await app.answer('请选择仓库！')
  await app.pressBack()
  await app.expectState('eventmenu.main')
  await app.open('eventmenu.saleEdit', { ordersSn })
  await tap(app.screen, '更多')
  await tap(app.window, '删 除')
  await app.answer('您确认要删除该销售单？', '继续删除')
  await app.expectState('eventmenu.main')
  expect(fixedOrderSn(app.shops.web, 'draft')).toBe('')
})

test('an order is edited after part of it was stored out', async ({ app }) => {
  const ordersSn = fixedOrderSn(app.shops.web, 'partlyOut')
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn, isOrderEdit: true })
  await tap(app.screen, /仓库/)
  await expect(app.toast).toContainText('改单不允许修改仓库')
  const candles = lineOf(app, candle.name)
  await tap(candles, '数量')
  await enterOnKeypad(app, '3')
  await app.answer('不能小于已出库数量')
  await expect(candles.getByLabel('数量')).toHaveText('10')
  await tap(candles, '商品操作')
  await tap(app.window, '删除')
  await app.answer('该商品已出库，不允许删除')
  await tap(candles, '数量')
  await enterOnKeypad(app, '4')
  await expectDue(app, '152.00')
  await tap(app.screen, '保存修改')
  await app.answer('与设备当前日期', '继续')
  await expectSold(app)
  const sql = 'SELECT needAmount, realAmount FROM documentAmounts WHERE ordersSn = ?'
  expect(app.shops.web.get(sql, ordersSn)).toEqual({ needAmount: 152, realAmount: 0 })
})

test('with automatic printing the detail comes first, and the printer list lies over it', async ({
  app,
  page,
}) => {
  await page.addInitScript(() => localStorage.setItem('TZAutoPrinted1', 'true'))
  await signInAndOpenSale(app)
  await scanWithGun(page, tissue.barCode)
  await expectDue(app, '18.90')
  await tap(app.screen, '出售')
  await choosePrinter(app)
  expect(await takePaper(app)).toEqual([expect.stringContaining('18.90')])
  await expect(page.locator('.screen[data-state="eventmenu.saleDetail"]')).toHaveCount(1)
  await expect(page.locator('.screen[data-state="eventmenu.saleEdit"]')).toHaveCount(0)
})

test('another shop’s warehouse changes stock and account, and the next order starts with it', async ({
  app,
  page,
}) => {
  await signInAndOpenSale(app)
  await scanWithGun(page, chips.barCode)
  await expectDue(app, '6.50')
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, '结算账户')
  await app.window.getByRole('radio', { name: SETTLEMENT_ACCOUNTS.bank.name }).click()
  await tap(app.window, '关闭')
  await tap(app.screen, /仓库/)
  await app.window.getByRole('radio', { name: '城南仓' }).click()
  await expect(app.screen).toContainText('现金 实收')
  await expect(lineOf(app, chips.name)).toContainText('库存不足，已无货')
  await tap(app.screen, '出售')
  await app.answer('商品库存不足，是否继续?', '继续出售')
  await expectSold(app)
  await app.settle()
  await page.reload()
  await openNewSale(app)
  await expect(app.screen).toContainText('仓库 城南仓')
})
