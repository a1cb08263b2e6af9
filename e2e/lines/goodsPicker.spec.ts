/*
 * Drives the goods picker of the sale, purchase and quotation screens in a browser, along with the
 * scanning that fills the same orders. A test usually seeds or alters the shop's data, signs in,
 * opens an order, picks or scans, and then compares rows, sums and order lines with fixed
 * quantities and prices. The small locators divide the page in two: app.window is where the picker
 * and other windows are looked up, app.screen is the order beneath. Settings and barcodes are
 * written before sign-in. Many expected figures build on earlier steps of the same test, so steps
 * cannot be reordered freely.
 */
import type { Locator, Route } from '@playwright/test'
import { installFakePhone } from '@/foundation/plugins/phone/fakePhone'
import { toEan13 } from '../../backend/books/catalogue/ean'
import { CLIENTS, SPEAKER_SERIAL_NOS } from '../../backend/books/seed/fixed'
import { writeSetting } from '../../backend/frame/settings'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { PUBLIC_BARCODES } from '../../backend/books/catalogue/seed/publicBarcodes'
import { fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import type { App } from '../support/app'
import { scanWithGun, showToCamera } from '../support/devices'
import { allKept } from '../support/kept'
import { enterOnKeypad, signInAndOpenSale } from '../support/sale'
import { expect, test } from '../support/test'

const { apples, candle, chips, shirt, speaker, tissue, water } = GOODS

const tap = (within: Locator, name: string | RegExp) => within.getByRole('button', { name }).click()
const rows = (app: App) => app.window.getByRole('listitem')
/**
 * hasText matches any part of a row's text, so a name contained in another goods' name would match
 * both rows and make single-element actions fail.
 */
const rowOf = (app: App, { name }: { name: string }) => rows(app).filter({ hasText: name })
const quantityIn = (row: Locator) => row.getByRole('button', { name: /^数量：/ })
const orderLine = (app: App, { name }: { name: string }) => app.screen.getByRole('group', { name })
const sums = (app: App) => app.window.locator('footer').getByRole('status')
const search = (app: App, words: string) => app.window.getByRole('searchbox').fill(words)

/**
 * Waits for the add button, so that a scan sent right after this call meets an order that is
 * already on screen.
 */
async function openOrder(app: App, client?: { id: number; clientName: string }) {
  await app.signIn()
  await app.open('eventmenu.saleEdit', {
    saleClient: client && { val: client.id, text: client.clientName },
  })
  await expect(app.screen.getByRole('button', { name: '添加商品' })).toBeVisible()
}

/**
 * Needs at least one goods in the list, because it waits for a first row. Tests that start with an
 * empty list tap the button themselves.
 */
async function openPicker(app: App) {
  await tap(app.screen, '添加商品')
  await expect(rows(app).first()).toBeVisible()
}

async function switchOn(app: App, ...switches: string[]) {
  await tap(app.screen, '更多')
  await app.window.getByText('扫码设置').click()
  for (const name of switches) await app.window.getByRole('switch', { name }).click()
  await tap(app.window, '关闭')
}

test('goods are picked in place, survive a search, and are changed in the cart', async ({
  app,
}) => {
  await openOrder(app)
  await openPicker(app)
  await rowOf(app, chips).getByRole('button', { name: '增加' }).click({ clickCount: 3 })
  await tap(rowOf(app, water).getByRole('group', { name: '箱' }), '增加')
  // Three chips at 6.50 make 19.50, and one box of water at 45.00 brings the sum to 64.50. Kinds
  // count goods, while the quantity adds up units: 3 + 1 = 4.
  await expect(sums(app)).toHaveText(/¥64\.50\s*2种，数量4/)
  await expect(app.window.getByRole('navigation').locator('.count')).toHaveText(['1', '3'])

  // The lost request makes the search fail once. The picks must outlive both the failure and the
  // retry, so chips still show 3 afterwards.
  await app.loseNextRequest('searchGoods.ac')
  await search(app, chips.goodsSn)
  await tap(app.window, /重试|重新加载/)
  await expect(rows(app)).toHaveCount(1)
  await expect(quantityIn(rowOf(app, chips))).toHaveText('3')
  // One up and one down leaves 3, which proves that the buttons of a row found by search work on
  // the same pick as before.
  await tap(rowOf(app, chips), '增加')
  await tap(rowOf(app, chips), '减少')
  await tap(app.window, '清除')
  await expect(app.window.getByRole('searchbox')).toBeFocused()
  await search(app, chips.goodsSn)
  await expect(rows(app)).toHaveCount(1)

  await tap(app.window, '已选商品')
  await tap(rowOf(app, water), '删除商品')
  // Takes chips from 3 to 2, the quantity expected on the order below. Water is removed entirely
  // and so must not leave a line there.
  await tap(rowOf(app, chips), '减少')
  await tap(app.window, '继续添加')
  await tap(app.window, '已选商品')
  await expect(rows(app)).toHaveCount(1)
  await tap(app.window, '选好了')
  await expect(app.page.getByRole('dialog')).toHaveCount(0)
  await expect(quantityIn(orderLine(app, chips))).toHaveText('2')
  await expect(orderLine(app, water)).toHaveCount(0)

  await openPicker(app)
  await expect(app.window.getByRole('searchbox')).toHaveValue(chips.goodsSn)
})

test('each mode of the picker is found where it was left, also after a look at the order', async ({
  app,
}) => {
  await openOrder(app)
  await openPicker(app)
  await tap(rows(app).first(), '增加')
  const list = app.window.locator('.virtual-list')
  // Polls, because the list may be drawn and scrolled a moment after the mode changes; a single
  // reading could catch it too early.
  const isAt = (offset: number) =>
    expect.poll(() => list.evaluate((element) => element.scrollTop)).toBe(offset)
  await list.evaluate((element) => (element.scrollTop = 700))
  // A browser fires the scroll event some time after scrollTop is set, so the page is given time
  // to settle before the mode switch replaces the list.
  await app.settle()
  await tap(app.window, '按商品')
  await isAt(0)
  await list.evaluate((element) => (element.scrollTop = 300))
  await app.settle()
  await tap(app.window, '按单品')
  // The two modes hold separate offsets: 700 for single items and 300 for goods. Returning to one
  // must not bring the other's offset with it.
  await isAt(700)

  await tap(app.window, '选好了')
  await openPicker(app)
  await isAt(700)
  await tap(app.window, '按商品')
  await isAt(300)

  // The stock of another warehouse is another list.
  await tap(app.window, '选好了')
  await tap(app.screen, /仓库/)
  await app.window.getByRole('radio', { name: '城南仓' }).click()
  // Losing the first request for the new warehouse checks that the old offset of 300 is not
  // brought back after a failed load and a retry either.
  await app.loseNextRequest('searchGoodsForSpu.ac')
  await tap(app.screen, '添加商品')
  await tap(app.window, /重试|重新加载/)
  await expect(rows(app).first()).toBeVisible()
  await isAt(0)
})

test('an owner without goods adds her first from the sale', async ({ app }) => {
  // Taking every SKU off sale empties the picker, which is why this test does not go through
  // openPicker.
  app.shops.web.run('UPDATE skus SET isOnSale = 0')
  await openOrder(app)
  await tap(app.screen, '添加商品')
  await tap(app.window, '新增商品')
  await app.screen.getByRole('textbox', { name: '商品名称' }).fill('桂花糕')
  await tap(app.screen, '保存')
  await tap(rowOf(app, { name: '桂花糕' }), '增加')
  await expect(sums(app)).toContainText('1种，数量1')
})

test('goods that a search does not find are made from it, and quoted at once', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.orderQuotationEdit')
  await tap(app.screen, '添加商品')
  await search(app, '桂花糕')
  await tap(app.window, '新增商品')
  await expect(app.screen.getByRole('textbox', { name: '商品名称' })).toHaveValue('桂花糕')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('成功添加 桂花糕')
  await expect(rowOf(app, { name: '桂花糕' })).toBeVisible()
  // Nobody tapped the plus button here: goods created out of a search enter the quotation with
  // quantity 1 by themselves.
  await expect(sums(app)).toContainText('1种，数量1')

  await search(app, '绿豆饼')
  await tap(app.window, '新增商品')
  // The name is changed before saving, so the search words 绿豆饼 no longer match the new goods.
  // Their row has to appear all the same.
  await app.screen.getByRole('textbox', { name: '商品名称' }).fill('绿豆糕')
  await tap(app.screen, '保存')
  await expect(rowOf(app, { name: '绿豆糕' })).toBeVisible()
})

test('who may not change goods still sees those with specs from her order', async ({ app }) => {
  await signInAndOpenSale(app, 'salesperson')
  await openPicker(app)
  await search(app, shirt.name)
  await rowOf(app, shirt).getByRole('button').first().click()
  await tap(app.window.getByRole('dialog', { name: '查看图片' }), '商品详情')
  // The s flag lets the dot run across line breaks between the heading and the goods number.
  await expect(app.screen).toContainText(/商品详情.*货号/s)
})

test('a typed quantity goes to its goods, though a late search has replaced the rows', async ({
  app,
  page,
}) => {
  await openOrder(app)
  await openPicker(app)
  await tap(rowOf(app, chips), '增加')
  // Passing the promise's resolver as route handler holds the request back: nothing answers it
  // until the test calls continue. Only the first matching request can be released this way, and a
  // second one would hang.
  const asked = new Promise<Route>((hold) => page.route(/searchGoods\.ac/, hold))
  await search(app, tissue.goodsSn)
  // The keypad is opened on the chips row while the old rows still stand. The search result then
  // replaces them underneath, leaving the single tissue row.
  await quantityIn(rowOf(app, chips)).click()
  await (await asked).continue()
  await expect(page.locator('.goods-row')).toHaveCount(1)

  await enterOnKeypad(app, '5')
  // 5 × 6.50 = 32.50 with one kind shows that the typed 5 replaced the 1 of chips and that tissue,
  // now the visible row, received nothing.
  await expect(sums(app)).toHaveText(/¥32\.50\s*1种，数量5/)
})

test('a client finds what she bought, at her last price', async ({ app }) => {
  await openOrder(app, CLIENTS.debtor)
  await openPicker(app)
  await tap(app.window, '客户买过')
  // An array given to toHaveText also fixes the number of rows, so the purchased list must hold
  // exactly this one entry, with 40.00 a box instead of the usual 45.00.
  await expect(rows(app)).toHaveText([/上次购买.*¥40\.00\/箱/])
  await search(app, chips.goodsSn)
  await expect(app.window).toContainText(`没有找到“${chips.goodsSn}”`)
  await tap(app.window, '全部')
  await expect(rowOf(app, chips)).toBeVisible()

  await tap(app.window, '列表设置')
  await app.window.getByText('搜索范围').click()
  await tap(app.window, '清空')
  await tap(app.window, '保存')
  await expect(app.toast).toHaveText('请至少选择一个搜索范围')
  // With names as the only search scope, the goods number in the search box finds nothing. The
  // camera scan further down must find chips by barcode regardless of that scope.
  await app.window.getByText('名称').click()
  await tap(app.window, '保存')
  await expect(app.window).toContainText(`没有找到“${chips.goodsSn}”`)
  await tap(app.window, '扫码搜索')
  await showToCamera(app.page, chips.barCode)
  await expect(rowOf(app, chips)).toBeVisible()
})

test('goods with specs show as one row that sums their SKUs', async ({ app }) => {
  await openOrder(app)
  await openPicker(app)
  await search(app, `${shirt.name} 红色`)
  // The red shirt comes in three SKUs, each a row of its own in this mode. The goods mode below
  // folds them into one row.
  await expect(rows(app)).toHaveCount(3)
  await tap(rows(app).nth(1), '增加')

  await tap(app.window, '按商品')
  await search(app, shirt.goodsSn)
  await expect(rows(app)).toHaveCount(1)
  await tap(rowOf(app, shirt), '已选 1')
  // The exact name keeps out buttons that merely contain the word, and last() takes the bottom
  // one. Together with the SKU added before, the folded row must then read 2.
  await app.window.getByRole('button', { name: '增加', exact: true }).last().click()
  await tap(app.window, '确定')
  await expect(rowOf(app, shirt)).toContainText('已选 2')
})

test('the cart cannot take out what has left the warehouse', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.saleEdit', {
    ordersSn: fixedOrderSn(app.shops.web, 'partlyOut'),
    isOrderEdit: true,
  })
  await openPicker(app)
  await tap(app.window, '已选商品')
  await tap(rowOf(app, candle), '删除商品')
  await app.answer('该商品已出库，不允许删除')
  // The order starts with 10 candles, of which 4 have left the warehouse. Six taps go down to 4,
  // and the seventh is the one refused, so the quantity stays at 4.
  for (let step = 0; step < 7; step++) await tap(rowOf(app, candle), '减少')
  await app.answer('不能小于已出库数量')
  await expect(quantityIn(rowOf(app, candle))).toHaveText('4')
})

test('quick scans each count, also those of a scale and among unknown codes', async ({
  app,
  page,
}) => {
  writeSetting(app.shops.web, 'electronicWeigher', { enable: 1, bacodeType: 'FFWWWWWNNNNNC' })
  app.shops.web.run("UPDATE goodsUnits SET barCode = '70001' WHERE goodsId = ?", apples.id)
  await openOrder(app)
  // Laid over the pattern FFWWWWWNNNNNC, the digits read 21, 70001 and 01500, and toEan13 supplies
  // the check digit in the thirteenth place. 70001 is the barcode just given to apples, and 01500
  // becomes a quantity of 1.5.
  const weighed = toEan13('217000101500')
  await scanWithGun(
    page,
    chips.barCode,
    chips.barCode,
    'NOPE',
    water.box.barCode,
    weighed,
    chips.barCode,
    'NONE',
  )
  // Unknown codes in the middle and at the end of the burst must not swallow their neighbours:
  // chips, scanned three times with others in between, still reach 3.
  await expect(app.toast).toHaveText('找不到条码为 NONE 的商品')
  await expect(quantityIn(orderLine(app, chips))).toHaveText('3')
  await expect(orderLine(app, water)).toContainText('¥45.00/箱')
  await expect(quantityIn(orderLine(app, apples))).toHaveText('1.5')

  await openPicker(app)
  // Only one lookup is lost, the one for candle. Tissue behind it must still be counted, and the
  // message has to name the code that did not make it into the order.
  await app.loseNextRequest('optimizeSearchByBarcode.ac')
  await scanWithGun(page, candle.barCode, tissue.barCode)
  await expect(quantityIn(rowOf(app, tissue))).toHaveText('1')
  await expect(app.toast).toContainText(`${candle.barCode} 没有加入单据`)

  await scanWithGun(page, ...Array(20).fill(tissue.barCode))
  // Going back follows the burst without a wait, so scans still being looked up must reach the
  // order too: 1 from before plus 20 makes 21.
  await app.pressBack()
  await expect(quantityIn(orderLine(app, tissue))).toHaveText('21')
})

test('a full order takes no camera scan, but a further piece from a scanner', async ({
  app,
  page,
}) => {
  writeSetting(app.shops.web, 'orderLimitNum', 1)
  await openOrder(app)
  // Both passes show the camera the same chips. The first fills the order's single line, and the
  // second is refused even though it would need no new line.
  for (const told of ['添加成功', '单据中的商品条数已超出1条的限制！']) {
    await tap(app.screen, '扫码')
    await showToCamera(page, chips.barCode)
    await expect(app.toast).toContainText(told)
  }
  await scanWithGun(page, tissue.barCode, chips.barCode)
  // One piece came from the camera and one from the scanner. The refused camera scan left no
  // trace, and tissue, which would need a second line, was turned away.
  await expect(quantityIn(orderLine(app, chips))).toHaveText('2')
  await expect(orderLine(app, tissue)).toHaveCount(0)
})

test('a code of several goods lets the user choose', async ({ app, page }) => {
  // Gives tissue the barcode of chips, so that a single code now leads to two goods.
  app.shops.web.run('UPDATE goodsUnits SET barCode = ? WHERE goodsId = ?', chips.barCode, tissue.id)
  await openOrder(app)
  await scanWithGun(page, chips.barCode)
  await expect(app.window).toContainText('对应多个商品')
  await tap(app.window, '取消')

  await switchOn(app, '连续扫码')
  await tap(app.screen, '扫码')
  await showToCamera(page, chips.barCode)
  await tap(app.window, tissue.name)
  await expect(rows(app)).toHaveText([new RegExp(tissue.name)])
})

test('continuous scans wait in a list until the user takes or drops them', async ({
  app,
  page,
}) => {
  await openOrder(app)
  await switchOn(app, '连续扫码')
  await tap(app.screen, '扫码')
  for (const { barCode } of [chips, tissue, chips, water, water.box])
    await showToCamera(page, barCode)
  // Two chips (13.00), tissue (18.90), a single water (2.00) and a box of water (45.00) add up to
  // 78.90. Water counts as one kind although it has two units.
  await expect(sums(app)).toHaveText(/¥78\.90\s*3种，数量5/)
  await tap(rowOf(app, tissue), '删除商品')
  await tap(app.window, '选好了')
  // Tissue is gone, which leaves chips with 2 and water with a line for each of its two units.
  await expect(quantityIn(app.screen)).toHaveText(['2', '1', '1'])

  // The order already holds 2 chips. Declining leaves them at 2 and drops the waiting scan;
  // accepting in the next pass adds one and gives 3.
  for (const [answer, quantity] of [
    ['取消', '2'],
    ['加入单据', '3'],
  ] as const) {
    await tap(app.screen, '扫码')
    await showToCamera(page, chips.barCode)
    // Waiting for the row makes sure the scan has arrived before going back, since the question is
    // about scans in the list.
    await expect(rows(app)).toHaveCount(1)
    await app.pressBack()
    await app.answer('是否将已扫描商品加入单据?', answer)
    await expect(app.window).toBeHidden()
    await expect(quantityIn(orderLine(app, chips))).toHaveText(quantity)
  }
})

test('continuous scans that still wait survive a dead battery, and dropped ones do not', async ({
  app,
  page,
}) => {
  const onDevice = () => expect.poll(() => allKept(page))
  await openOrder(app)
  await switchOn(app, '连续扫码')
  await tap(app.screen, '扫码')
  await showToCamera(page, water.barCode)
  await onDevice().toContain(water.name)
  await app.pressBack()
  await app.answer('是否将已扫描商品加入单据?', '取消')
  // Declined scans must also vanish from what the device keeps, or the restore after the reload
  // would bring water back.
  await onDevice().not.toContain(water.name)

  await scanWithGun(page, chips.barCode)
  await expect(orderLine(app, chips)).toBeVisible()
  await tap(app.screen, '扫码')
  for (const { barCode } of [chips, tissue]) await showToCamera(page, barCode)
  // The reload stands in for the dead battery. It must not happen before the last scan has been
  // stored, hence the wait for tissue.
  await onDevice().toContain(tissue.name)
  await page.reload()
  await tap(app.screen, '开销售单')
  await app.answer('检测到有未保存商品数据，是否恢复?', '恢复')
  // Chips have 1 from the order itself and 1 from the waiting list. The restore joins the two into
  // 2, next to the single tissue.
  await expect(quantityIn(app.screen)).toHaveText(['2', '1'])
})

test("a handheld's camera pauses for every refusal, and the refusals can be read later", async ({
  app,
  page,
}) => {
  const answers = { 'App.ready': { result: { model: 'TZ-H5', version: '11' } } }
  // An init script runs before the page's own code on each load, so it has to be registered before
  // sign-in opens the app. Playwright sends the function over as text, which is why its data
  // travels as an argument.
  await page.addInitScript(installFakePhone, { services: ['TavrelQrcodeScan'], answers })
  await page.clock.install()
  const cameraCalls = (action: string) =>
    page.evaluate((name) => window.fakePhone.callsOf(`TavrelQrcodeScan.${name}`).length, action)
  const read = (text: string) =>
    page.evaluate((text) => window.fakePhone.emit('TavrelQrcodeScan.result', { text }), text)
  writeSetting(app.shops.web, 'orderLimitNum', 1)
  await openOrder(app)
  await switchOn(app, '连续扫码')
  await tap(app.screen, '扫码')
  // The camera must be running before a result is emitted. This count is also the baseline: a
  // refusal adds one hideScan, and answering it adds a second innerScan.
  await expect.poll(() => cameraCalls('innerScan')).toBe(1)

  await read(chips.barCode)
  await expect(rowOf(app, chips)).toContainText('×1')
  await page.clock.runFor(1000)
  await read(tissue.barCode)
  await expect.poll(() => cameraCalls('hideScan')).toBe(1)
  await app.answer('单据中的商品条数已超出1条的限制！')
  await expect.poll(() => cameraCalls('innerScan')).toBe(2)

  await tap(app.window, '扫码记录')
  // The record lists the latest scan first and keeps the refused tissue with its reason, although
  // only chips go on to the order.
  await expect(rows(app)).toHaveText([new RegExp(`超出.*${tissue.barCode}`), /薯片 \+1袋/])
  await tap(app.window, '关闭')
  await tap(app.window, '选好了')
  await expect(quantityIn(app.screen)).toHaveText(['1'])
})

test('each serial number is sold once, on a line of its own, and purchases go on taking barcodes', async ({
  app,
  page,
}) => {
  const [first = '', second = ''] = SPEAKER_SERIAL_NOS
  await openOrder(app)
  await switchOn(app, '扫序列号')
  await scanWithGun(page, first, second, first)
  await expect(app.toast).toHaveText(`商品序列号 ${first} 已加入销售单！`)
  // The repeated first number adds nothing, so two lines of one piece remain instead of a single
  // line with 2 or 3.
  await expect(quantityIn(orderLine(app, speaker))).toHaveText(['1', '1'])

  await app.open('eventmenu.purchaseEdit', {})
  await scanWithGun(page, chips.barCode)
  // The serial number switch was turned on for sales. A purchase opened afterwards must still read
  // a plain barcode, and its settings offer a single switch.
  await expect(quantityIn(orderLine(app, chips))).toHaveText(['1'])
  await tap(app.screen, '更多')
  await app.window.getByText('扫码设置').click()
  await expect(app.window.getByRole('switch')).toHaveCount(1)
})

test('goods that only the public barcode base knows are created and sold', async ({
  app,
  page,
}) => {
  const { barcode, goodName } = PUBLIC_BARCODES.vinegar
  await openOrder(app)
  await scanWithGun(page, barcode)
  await tap(app.window, '导入')
  await app.expectState('eventmenu.goodEdit')
  // The new goods are saved on their own screen, which then leads back to the sale with one piece
  // already on a line.
  await app.screen.getByRole('button', { name: '保存', exact: true }).click()
  await app.expectState('eventmenu.saleEdit')
  await expect(quantityIn(orderLine(app, { name: goodName }))).toHaveText('1')
})

test('the company can switch the public barcode base off', async ({ app, page }) => {
  const { barcode } = PUBLIC_BARCODES.vinegar
  // The value 1 goes with no import offer here, whatever the setting's name suggests: the scan
  // ends in the plain not-found message.
  writeSetting(app.shops.web, 'isShowBarcodeInfoImportPopup', 1)
  await openOrder(app)
  await scanWithGun(page, barcode)
  await expect(app.toast).toHaveText(`找不到条码为 ${barcode} 的商品`)
})
