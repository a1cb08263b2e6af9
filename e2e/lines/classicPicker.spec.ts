/*
 * Works the goods picker of sales and purchases: its lists, units, quantities and filters, and
 * codes read by a scanner gun or a camera. A test first opens the document, then the picker, whose
 * first row is awaited because the goods arrive after the window. The row helpers narrow the
 * window to one goods and then to one of its units. What was chosen is then compared with the
 * lines of the document behind the window, which has to take over exactly those quantities.
 */
import type { Locator, Request } from '@playwright/test'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS, SPEAKER_SERIAL_NOS } from '../../backend/books/seed/fixed'
import { writeSetting } from '../../backend/frame/settings'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import type { App } from '../support/app'
import { button, tap } from '../support/controls'
import { scanWithGun, showToCamera } from '../support/devices'
import { chooseClient, enterOnKeypad, lineOf } from '../support/sale'
import { expect, test } from '../support/test'

const { candle, chips, shirt, speaker, tissue, unused, water } = GOODS

const rows = (app: App) => app.window.getByRole('listitem')
const rowOf = (app: App, { name }: { name: string }) => rows(app).filter({ hasText: name })
const unitIn = (row: Locator, name: string) => row.getByRole('group', { name })
const search = (app: App, words: string) => app.window.getByRole('searchbox').fill(words)

async function openTill(app: App, client?: { id: number; clientName: string }) {
  await app.signIn()
  // Without a client the field is undefined, and the sale is one for a walk-in.
  await app.open('eventmenu.saleEditForRetail', {
    saleClient: client && { val: client.id, text: client.clientName },
  })
  await expect(button(app.screen, '添加商品')).toBeVisible()
}

async function openPicker(app: App) {
  await tap(app.screen, '添加商品')
  await expect(rows(app).first()).toBeVisible()
}

async function typeQuantity(app: App, unit: Locator, quantity: string) {
  await tap(unit, '数量')
  await app.dialog.getByRole('textbox').fill(quantity)
  await app.answer('修改数量', '添加')
}

test('without selling below stock, plus and typing stop at the stock of all units together', async ({
  app,
}) => {
  // Written before signing in, so that the app starts with it.
  writeSetting(app.shops.web, 'saleNegativeStore', 2)
  await app.page.route(/goodsExactSelectForOrder\.ac/, async (route) => {
    const { optionList }: { optionList: { goodsSn: string }[] } = await (await route.fetch()).json()
    // Gives the candle a known stock of 12 pieces and leaves the other goods as they came.
    const rows = optionList.map((row) =>
      row.goodsSn === candle.goodsSn ? { ...row, number: 12 } : row,
    )
    await route.fulfill({ json: { optionList: rows } })
  })
  await openTill(app)
  await openPicker(app)
  await expect(button(app.window, '按商品')).toHaveAttribute('aria-pressed', 'true')
  const [piece, box] = [unitIn(rowOf(app, candle), '个'), unitIn(rowOf(app, candle), '盒')]
  await tap(box, '增加')
  await tap(piece, '增加')
  // The digit is a full-width 5 and must be read as a number. One box of 10 leaves 12 − 10 = 2
  // pieces, so the quantity is cut to 2 with a message.
  await typeQuantity(app, piece, '５')
  await expect(app.toast).toHaveText('当前商品库存不足')
  await expect(button(piece, '数量')).toHaveText('2')
  // A second box would need 20 pieces besides the 2 already taken, so the plus changes nothing.
  await tap(box, '增加')
  await expect(button(box, '数量')).toHaveText('1')

  await search(app, unused.goodsSn)
  await tap(rowOf(app, unused), '增加')
  await tap(app.window, '选好了')
  // The plus on the searched goods added nothing: the only quantities in the sale are the candle's
  // 2 pieces and 1 box.
  await expect(button(app.screen, '数量')).toHaveText(['2', '1'])
  // The search's goods may still be on their way through the route.
  await app.page.unrouteAll({ behavior: 'ignoreErrors' })
})

test('a code of several goods adds one of the goods that is tapped', async ({ app, page }) => {
  // The code now fits both goods, so each scan has to ask which one is meant.
  app.shops.web.run('UPDATE goodsUnits SET barCode = ? WHERE goodsId = ?', chips.barCode, tissue.id)
  await openTill(app)
  for (const quantity of ['1', '2']) {
    await scanWithGun(page, chips.barCode)
    await tap(app.window, new RegExp(tissue.name))
    await expect(app.window).toBeHidden()
    await expect(button(lineOf(app, tissue.name), '数量')).toHaveText(quantity)
  }
  await expect(lineOf(app, chips.name)).toHaveCount(0)
})

test('an unknown code leads to new goods, which come back into the basket', async ({
  app,
  page,
}) => {
  await openTill(app)
  await scanWithGun(page, 'NEW12345')
  await app.answer('找不到 NEW12345 的商品，是否前往新增此商品？', '前往新增')
  await app.expectState('eventmenu.goodEdit')
  await app.screen.getByRole('textbox', { name: /名称/ }).fill('手工牛轧糖')
  await tap(app.screen, '保存')
  await expect(button(lineOf(app, '手工牛轧糖'), '数量')).toHaveText('1')
  // The new goods took over the scanned code, so this time it is found and raises the quantity
  // without a question.
  await scanWithGun(page, 'NEW12345')
  await expect(button(lineOf(app, '手工牛轧糖'), '数量')).toHaveText('2')
})

test("a code from the picker's camera adds its goods, and both lists show them", async ({
  app,
  page,
}) => {
  await openTill(app)
  await openPicker(app)
  await tap(app.window, '扫码搜索')
  await showToCamera(page, chips.barCode)
  // The scan narrows both lists to the same goods, and they share one quantity.
  for (const list of ['按商品', '按单品']) {
    await tap(app.window, list)
    await expect(rows(app)).toHaveText([new RegExp(chips.name)])
    await expect(button(rowOf(app, chips), '数量')).toHaveText('1')
  }
})

test('what was bought before has three periods, and is asked for a walk-in too', async ({
  app,
  page,
}) => {
  // Further pages of a list use the same address, so only a request for page 1 counts as a new
  // query.
  const isFirstPage = (request: Request) =>
    request.url().includes('queryClientSaleRecord.ac') && request.postDataJSON().page === 1
  const nextQuery = async () => (await page.waitForRequest(isFirstPage)).postDataJSON()
  await openTill(app)
  await openPicker(app)
  // The wait is set up before the tap, or a fast request would be missed.
  const [first] = await Promise.all([nextQuery(), tap(app.window, '客户买过')])
  expect(first).toMatchObject({ clientId: 0, page: 1, pageSize: 10 })
  await tap(app.window, '近一年买过')
  await expect(page.getByText('自定义')).toHaveCount(0)
  // Brackets the tap in time: the period has to end at the moment it is chosen, not when the
  // picker was opened.
  const before = Date.now()
  const [second] = await Promise.all([nextQuery(), page.getByText('近30天买过').click()])
  expect(second.createTimeEnd).toBeGreaterThanOrEqual(before)
  expect(second.createTimeEnd).toBeLessThanOrEqual(Date.now())

  await tap(app.window, '选好了')
  await chooseClient(app, CLIENTS.debtor.clientName)
  await openPicker(app)
  // The picker comes back on the list that was left, now asked for the chosen client.
  await expect(rows(app)).toHaveText([new RegExp(`${water.name}.*上次购买`)])
})

test('a keyword keeps the category, and a filter gives up category and order', async ({ app }) => {
  const shelf = app.window.getByRole('navigation').locator('[aria-current=true]')
  await openTill(app)
  await openPicker(app)
  await tap(app.window, '未分类')
  await search(app, chips.goodsSn)
  // These goods belong to another category, so finding nothing shows that the keyword searched
  // only inside the chosen one.
  await expect(app.window).toContainText(`没有找到“${chips.goodsSn}”`)
  await expect(shelf).toHaveText('未分类')
  await tap(app.window, '默认排序')
  await app.page.getByText('按名称排序').click()
  await tap(app.window, '列表设置')
  await app.page.getByText('显示可用库存').click()
  await tap(app.window, /筛选/)
  await expect(app.window.getByRole('switch')).toHaveCount(0)
  await tap(app.window, '确定')
  await expect(shelf).toHaveText('全部')
  await expect(button(app.window, '默认排序')).toBeVisible()
  // The keyword is kept, which leaves one row, and the row still shows the available stock.
  // Resetting the filter below turns that back to plain stock.
  await expect(rows(app)).toHaveText([/可用/])
  await tap(app.window, /筛选/)
  await tap(app.window, '重置')
  await tap(app.window, '确定')
  await expect(rows(app)).toHaveText([/库存/])
})

test('gathering for a coupon lists its goods, and only that once', async ({ app, page }) => {
  await openTill(app, CLIENTS.member)
  await scanWithGun(page, chips.barCode)
  await expect(lineOf(app, chips.name)).toBeVisible()
  await tap(app.screen, '收款')
  await tap(app.window, /^优惠券/)
  // The closing $ demands that the address end with the coupon's number; the other fields travel
  // in the body.
  const asked = page.waitForRequest(/getSaleApplyCouponGoods\.ac\?couponId=\d+$/)
  await button(app.window, /凑单/).last().click()
  const fields = (await asked).postDataJSON()
  expect(fields).toMatchObject({ unitMain: '1', orderType: 'wholesaleOrders' })
  expect(fields).not.toHaveProperty('clientId')
  await expect(rows(app)).toHaveCount(2)
  await tap(rowOf(app, tissue), '增加')
  // The coupon's list has no switch between goods and single units. Its return at the next opening
  // shows that the coupon no longer governs the picker.
  await expect(button(app.window, '按商品')).toHaveCount(0)
  await tap(app.window, '选好了')
  await expect(lineOf(app, tissue.name)).toBeVisible()
  await openPicker(app)
  await expect(button(app.window, '按商品')).toBeVisible()
})

test("a purchase takes several units at purchase prices, and lists its supplier's records", async ({
  app,
}) => {
  await app.signIn()
  await app.open('eventmenu.purchaseEdit', {})
  await openPicker(app)
  await tap(app.window, '采购记录')
  await expect(app.window).toContainText('先在单据上选择供应商')
  await tap(app.window, '全部')
  const piece = unitIn(rowOf(app, candle), '个')
  await expect(piece).toContainText('¥1.60')
  await tap(piece, '增加')
  // Eleven nines are cut down to nine.
  await typeQuantity(app, piece, '99999999999')
  await expect(button(piece, '数量')).toHaveText('999999999')

  await rowOf(app, candle).getByText(candle.name).click()
  await expect(app.window.getByRole('button', { expanded: false })).toHaveCount(3)
  await tap(app.window, /总数量/)
  // The total is spread from the largest unit down: 123 = 2 × 50 + 2 × 10 + 3. The quantities are
  // listed with the smallest unit first, hence 3, 2, 2.
  await enterOnKeypad(app, '123')
  await expect(button(app.window, '数量')).toHaveText(['3', '2', '2'])
  await tap(app.window, '确定')
  await tap(app.window, '按商品')
  await search(app, shirt.goodsSn)
  await expect(rows(app)).toHaveText([/¥32\.00/])
  await tap(app.window, '选好了')
  await expect(button(app.screen, '数量')).toHaveText(['3', '2', '2'])

  await tap(app.screen, '供应商')
  await app.window.getByText(SUPPLIERS.regular.supplierName).click()
  await tap(app.dialog, '保留当前')
  await tap(app.screen, '添加商品')
  await tap(app.window, '按单品')
  await expect(rows(app).first()).toBeVisible()
  await tap(app.window, '采购记录')
  await expect(button(app.window, '近一年采购')).toBeVisible()
  await expect(rows(app).first()).toContainText('上次采购')
})

test('a scanned serial number is ticked, and scanned again it is given up', async ({
  app,
  page,
}) => {
  const [serialNo = ''] = SPEAKER_SERIAL_NOS
  await openTill(app)
  await scanWithGun(page, speaker.barCode)
  await tap(lineOf(app, speaker.name), /序列号/)
  await expect(app.window).toContainText(serialNo)
  await scanWithGun(page, serialNo)
  await expect(app.window.getByRole('status')).toHaveText('已选 1/1')
  // The same code works as a switch: the first scan ticks the number, and this one frees it again,
  // taking the count from 1 back to 0.
  await scanWithGun(page, serialNo)
  await expect(app.toast).toHaveText(`已取消选择序列号${serialNo}`)
  await expect(app.window.getByRole('status')).toHaveText('已选 0/1')
})
