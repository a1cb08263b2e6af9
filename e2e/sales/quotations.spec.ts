/*
 * Drives the app through the life of a quotation: writing, sending as a workbook, changing,
 * copying, deleting and turning it into a sale, also when a request fails or the user leaves
 * midway. The tests act through the Chinese labels on the screen, and several then read the shop's
 * database directly to see what was really stored. Two seeded quotations are the starting point,
 * so a test that adds one expects a count of 3. Watchers of sales and of downloads are set up
 * before the step that triggers them, as they report what happens from then on.
 */
import { readFile } from 'node:fs/promises'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { readStock } from '../../backend/books/stock'
import { writeSetting } from '../../backend/frame/settings'
import { FIXED_QUOTATIONS } from '../../backend/sales/quotations/seed'
import { readSpreadsheet } from '../../tools/readFiles'
import type { App } from '../support/app'
import { choose, field, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { chooseFromMenu, openFixedOrder, orderHead } from '../support/orders'
import {
  chooseClient,
  enterOnKeypad,
  expectDue,
  lineOf,
  signInAndOpenSale,
  startMemberSale,
  watchSales,
} from '../support/sale'
import { expect, test } from '../support/test'

const { apples, shirt, water } = GOODS

/**
 * Matches by contained text, so a remark is enough to find a quotation in the list. The tests give
 * their own quotations distinct remarks for that reason.
 */
const listed = (app: App, text: string) =>
  app.screen.getByRole('listitem').filter({ hasText: text })

/** The workbook that a tap downloads, which the browser's share sheet then shows. */
async function sharedWorkbook(app: App, start: () => Promise<void>) {
  // The wait starts before the tap. A download that began first would be missed, and the test
  // would hang until its timeout.
  const downloading = app.page.waitForEvent('download')
  await start()
  const file = await downloading
  const sheet = app.page.getByRole('dialog', { name: '分享' })
  await expect(sheet).toContainText('.xlsx')
  // The sheet has to go before the caller's next tap, which is aimed at the screen behind it.
  await tap(sheet, '关闭')
  return readSpreadsheet(await readFile(await file.path()))
}

/**
 * Changes a line that is already there. The quantity is typed into a dialog on top of the line's
 * window, the price goes in by keypad, and 确定 closes the window. Both values are strings, so that
 * they are entered digit by digit as a user would.
 */
async function quoteAt(app: App, name: string, quantity: string, price: string) {
  await lineOf(app, name).click()
  await tap(app.window, '数量')
  await app.dialog.getByRole('textbox').fill(quantity)
  await tap(app.dialog, '添加')
  await tap(app.window, '销售价')
  await enterOnKeypad(app, price)
  await tap(app.window, '确定')
}

/**
 * Needs goods in the quotation already, because it answers the question whether their prices
 * should be refreshed. `answer` is the label of the button to press: 保留当前 keeps the prices, 刷新价格
 * replaces them by those for the new client.
 */
async function quoteTo(app: App, clientName: string, answer: string) {
  await tap(app.screen, /^客户/)
  await app.window.getByRole('searchbox').fill(clientName)
  await app.window.getByText(clientName).click()
  await app.answer('您已更换客户，是否需要刷新商品价格？', answer)
  await expect(app.screen).toContainText(clientName)
}

test('goods are quoted to a client, sent with pictures and stock, and sold at the quoted prices', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  // The quantity 0.575 entered below has three decimals, so the setting is written before the app
  // signs in.
  writeSetting(db, 'quantityPrecision', 3)
  const waterStock = () => readStock(db, [water.id])(water.id).number
  const before = waterStock()
  const sales = watchSales(app)
  await app.signIn()
  await app.open('eventmenu.storeTab', {})
  await chooseFromMenu(app, '报价单')
  await tap(app.screen, '新增报价单')
  await expect(app.screen).toContainText('还没有商品')
  // Two scans of the same box add up in one line: two kinds of goods, three units.
  await scanWithGun(page, water.box.barCode, water.box.barCode, apples.barCode)
  await expect(app.screen).toContainText('2种商品，3个单品')
  await quoteAt(app, apples.name, '0.575', '3.8')
  // Two boxes at 45.00 make 90.00, and 0.575 × 3.8 = 2.185 is rounded to 2.19.
  await expect(app.screen).toContainText('¥92.19')

  await quoteTo(app, CLIENTS.member.clientName, '保留当前')
  await field(app.screen, '备注').fill('月底前有效')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.orderQuotation')
  await expect(listed(app, '月底前有效')).toContainText('¥92.19')
  await listed(app, '月底前有效').click()
  await app.expectState('eventmenu.orderQuotationDetail')
  await expect(app.screen).toContainText('¥92.19')

  const { rows, pictureCells } = await sharedWorkbook(app, async () => {
    await tap(app.screen, 'Excel分享')
    await choose(app, '总仓')
  })
  // Two goods are quoted, but one picture cell is expected.
  expect(pictureCells).toHaveLength(1)
  expect(rows).toContainEqual(
    expect.arrayContaining(['清泉山 天然矿泉水', '箱', 2, '45.00', '90.00']),
  )
  // The total adds quantities across units: 2 boxes + 0.575 = 2.575.
  expect(rows).toContainEqual(expect.arrayContaining(['数量合计', 2.575, '金额合计', '92.19']))

  await tap(app.screen, '转销售单')
  await app.expectState('eventmenu.saleEdit')
  await expectDue(app, '92.19')
  // Opening the quotation as a sale moves no stock yet. The 48 bottles, two boxes of 24, leave
  // with 出售.
  expect(waterStock()).toBe(before)
  await tap(app.screen, '出售')
  await app.expectState('eventmenu.saleDetail')
  expect(sales()).toMatchObject([{ clientId: CLIENTS.member.id, needAmount: 92.19 }])
  expect(waterStock()).toBe(before - 48)
})

test('who sells at fixed prices quotes her own, and sells what the owner has quoted', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  await app.signIn('salesperson')
  await app.open('eventmenu.orderQuotationEdit')
  await scanWithGun(page, apples.barCode)
  await quoteAt(app, apples.name, '2', '3.8')
  // 2 × 3.8 = 7.60, so the price she typed herself holds.
  await expect(app.screen).toContainText('¥7.60')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.orderQuotation')

  await listed(app, FIXED_QUOTATIONS.plain).click()
  await tap(app.screen, '转销售单')
  await expectDue(app, '103.00')
  await tap(app.screen, '出售')
  await app.expectState('eventmenu.saleDetail')
  expect(sales()).toMatchObject([{ needAmount: 103 }])
})

test('a quotation is changed, copied to another client, deleted, and sold to another one', async ({
  app,
  page,
}) => {
  await app.signIn()
  await app.open('eventmenu.orderQuotation')
  await listed(app, FIXED_QUOTATIONS.plain).click()
  await app.expectState('eventmenu.orderQuotationDetail')
  await chooseFromMenu(app, '编辑')
  await expect(app.screen).toContainText('总价格：¥103.00')
  await scanWithGun(page, shirt.barCode)
  // The shirt adds 59.00 to the 103.00 of the seeded quotation.
  await expect(app.screen).toContainText('总价格：¥162.00')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.orderQuotationDetail')
  await expect(app.screen).toContainText('¥162.00')

  await chooseFromMenu(app, '复制')
  // A copy starts with the goods and prices of the changed quotation. Each of the two steps that
  // follow fetches prices anew and gives another total: 164.00 for the member, then 169.00 with
  // the latest sale prices.
  await expect(app.screen).toContainText('商品种类2，商品总数13，总价格：¥162.00')
  await quoteTo(app, CLIENTS.member.clientName, '刷新价格')
  await expect(app.screen).toContainText('¥164.00')
  await tap(app.screen, '取价')
  await choose(app, '使用最新商品销售价')
  await expect(app.screen).toContainText('¥169.00')
  await field(app.screen, '备注').fill('第二份')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.orderQuotation')
  await expect(listed(app, '第二份')).toContainText('¥169.00')

  await tap(listed(app, '第二份'), '更多')
  await choose(app, '删除')
  await app.answer('确认删除该报价单？', '确认')
  await expect(listed(app, '第二份')).toHaveCount(0)
  // Counted in the table as well, since a row missing from the list could still be stored. The two
  // seeded quotations remain.
  expect(app.shops.web.value('SELECT count(*) FROM priceOrders')).toBe(2)

  // The prices were promised to its client. Another one pays her own.
  await tap(listed(app, FIXED_QUOTATIONS.plain), '更多')
  await choose(app, '转销售单')
  await app.expectState('eventmenu.saleEdit')
  // Still 162.00: repricing the copy and deleting it left the quotation it was made from alone.
  await expectDue(app, '162.00')
  await chooseClient(app, CLIENTS.member.clientName)
  await app.answer('是否需要重新刷新明细价格等信息？', '刷新价格')
  await expectDue(app, '155.85')
})

test('a quotation for somebody who is not on file keeps her name, and puts her there once sold', async ({
  app,
}) => {
  const db = app.shops.web
  const { withPictures } = FIXED_QUOTATIONS
  // Puts a name on the quotation that has no row in `clients` until the first sale creates one.
  db.run(`UPDATE priceOrders SET clientName = '李老板' WHERE remark = ?`, withPictures)
  const sales = watchSales(app)
  await app.signIn()
  await app.open('eventmenu.orderQuotation')
  await listed(app, withPictures).click()
  await app.expectState('eventmenu.orderQuotationDetail')
  await chooseFromMenu(app, '编辑')
  // The remark is what the list is searched by, so from here on the quotation is found as 含税.
  // Saving this unrelated change must not drop the typed name.
  await field(app.screen, '备注').fill('含税')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.orderQuotationDetail')
  await expect(app.screen).toContainText('李老板')

  const sell = async () => {
    await tap(app.screen, '转销售单')
    await expect(app.screen.getByLabel('客户名称')).toHaveValue('李老板')
    await tap(app.screen, '出售')
    await app.expectState('eventmenu.saleDetail')
  }
  await sell()
  await app.open('eventmenu.orderQuotation')
  await listed(app, '含税').click()
  await app.expectState('eventmenu.orderQuotationDetail')
  // The second sale loses its request to look the name up, at a time when the client exists. It
  // must still end up with the same client.
  await app.loseNextRequest('/checkAccessByClientName.ac')
  await sell()
  const clientId = db.value<number>(`SELECT id FROM clients WHERE clientName = '李老板'`)
  // Both sales carry the one id, so the name was not put on file twice.
  expect(sales()).toMatchObject([{ clientId }, { clientId }])
})

test('a lost answer makes one quotation of an order, which is offered again afterwards', async ({
  app,
}) => {
  await startMemberSale(app)
  // The save reaches the server and only its answer is lost. If the app simply saved again as new,
  // the count below would be 4 instead of 3.
  await app.loseNextAnswer('/priceorder/saveOrUpdate.ac')
  await chooseFromMenu(app, '生成报价单')
  await app.expectState('eventmenu.orderQuotationDetail')
  await expect(app.screen).toContainText(CLIENTS.member.clientName)
  await expect(app.screen).toContainText('¥81.70')
  expect(app.shops.web.value('SELECT count(*) FROM priceOrders')).toBe(3)

  await app.pressBack()
  await app.expectState('eventmenu.orderQuotation')
  await app.pressBack()
  await app.expectState('eventmenu.main')
  await app.screen.getByRole('button', { name: '开销售单' }).click()
  // The order was not sold, only quoted, so it is still unsaved work and is offered for recovery
  // with its 81.70.
  await app.answer('检测到有未保存商品数据，是否恢复?', '恢复')
  await expectDue(app, '81.70')
})

test('a quotation that was saved is left, though the line breaks before the list can load', async ({
  app,
  page,
}) => {
  await app.signIn()
  await app.open('eventmenu.orderQuotationEdit', {})
  await expect(app.screen).toContainText('还没有商品')
  await scanWithGun(page, water.barCode)
  await expect(lineOf(app, water.name)).toBeVisible()
  // Set after the edit screen is up, so that its own scripts have loaded and the break hits what
  // is fetched after saving.
  await page.route('**/*.js', (route) => route.abort())
  await tap(app.screen, '保存')
  await app.answer('单据已保存成功，无需重新录入', '返回')
  await app.expectState('eventmenu.main')
  expect(app.shops.web.value('SELECT count(*) FROM priceOrders')).toBe(3)
})

test('a draft and an order are sent as workbooks with the chosen fields', async ({ app, page }) => {
  await signInAndOpenSale(app)
  await scanWithGun(page, water.box.barCode)
  await expectDue(app, '45.00')
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('保存成功')
  const draft = await sharedWorkbook(app, async () => {
    await chooseFromMenu(app, 'Excel分享')
    // A click toggles the box. The workbook without pictures shows that it was ticked before.
    await app.window.getByText('图片', { exact: true }).click()
    await tap(app.window, '确定')
  })
  expect(draft.pictureCells).toHaveLength(0)
  expect(draft.rows).toContainEqual(expect.arrayContaining(['清泉山 天然矿泉水', '45.00']))
  // The cells are joined with commas, so `[^,]*` keeps the title within the first cell. The
  // lookahead then rejects 实收 further along the same line, as a draft has received no money.
  expect(draft.rows.flat().join()).toMatch(/^[^,]*销售单（草稿）(?!.*实收)/)

  await openFixedOrder(app, 'yesterday')
  await expect(orderHead(app)).toContainText('¥82.80')
  const sold = await sharedWorkbook(app, async () => {
    await tap(app.screen, '分享单据')
    await choose(app, 'Excel分享')
    // The choice made for the draft is kept for the order, so no click is needed here.
    await expect(app.window.getByRole('checkbox', { name: '图片' })).not.toBeChecked()
    await tap(app.window, '确定')
  })
  expect(sold.rows.flat()).toContain('应收金额：82.80')
})

test('a basket at the till becomes a quotation, and that a basket again', async ({ app, page }) => {
  await signInAndOpenSale(app, 'retailer')
  await scanWithGun(page, water.box.barCode, water.barCode)
  await expectDue(app, '47.00')
  await chooseFromMenu(app, '生成报价单')
  await app.expectState('eventmenu.orderQuotationDetail')
  await expect(app.screen).toContainText('散客')
  await tap(app.screen, '转销售单')
  // A quotation made at the till goes back to the till's screen, not to `eventmenu.saleEdit` as in
  // the other tests.
  await app.expectState('eventmenu.saleEditForRetail')
  await expectDue(app, '47.00')
})

test('a quotation that is left before its goods have come moves no screen any more', async ({
  app,
  page,
}) => {
  await app.signIn()
  await app.open('eventmenu.orderQuotation')
  await listed(app, FIXED_QUOTATIONS.plain).click()
  await app.expectState('eventmenu.orderQuotationDetail')
  let letThrough = () => {}
  // A promise runs its executor at once, so `letThrough` already holds the resolver when the route
  // is set up.
  const held = new Promise<void>((resolve) => (letThrough = resolve))
  const isAsked = page.waitForRequest(/goodsExactSelectForOrder/)
  await page.route(/goodsExactSelectForOrder/, (route) => held.then(() => route.continue()))
  await tap(app.screen, '转销售单')
  // Without this wait the screen could be left before the goods were asked for, and there would be
  // no late answer to test.
  await isAsked
  await app.pressBack()
  await app.pressBack()
  await app.expectState('eventmenu.main')
  letThrough()
  // The check before the release proves only that going back worked. This one, after the held
  // answer has had its chance, shows that it opens no sale screen.
  await app.settle()
  await app.expectState('eventmenu.main')
})

test('making a quotation of an order asks before another that is half written goes', async ({
  app,
  page,
}) => {
  await app.signIn()
  await app.open('eventmenu.orderQuotationEdit', {})
  await expect(app.screen).toContainText('还没有商品')
  await scanWithGun(page, water.barCode)
  await expect(lineOf(app, water.name)).toBeVisible()
  await openFixedOrder(app, 'yesterday')
  await chooseFromMenu(app, '生成报价单')
  await app.answer('报价单还没有保存，确认要退出？', '取消')
  await app.expectState('eventmenu.saleDetail')
  // Cancelling must keep the half-written quotation as it was, which going back to it shows.
  await app.pressBack()
  await expect(lineOf(app, water.name)).toBeVisible()
})
