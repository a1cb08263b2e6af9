/*
 * Takes goods in and out of the warehouse shop by way of their waiting documents and compares the
 * stock, serial numbers and store documents in the database with what the screens say.
 * `waitingOrder` mostly supplies the order, with its own number and that of the document that
 * waits. Colleagues are played by direct calls to `storeOut`, by SQL or by a second device. Such a
 * change comes after the screen has read the document, so that the submission or the return to the
 * screen has to notice it.
 */
import type { Route } from '@playwright/test'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { documentsMadeFrom, readDocument } from '../../backend/books/documents'
import { SPEAKER_SERIAL_NOS, STOREHOUSES } from '../../backend/books/seed/fixed'
import {
  bookCount,
  bookOpeningStock,
  readSerialNos,
  readStock,
  storeOut,
} from '../../backend/books/stock'
import { saveDelivery } from '../../backend/delivery/shipping/deliveries'
import type { ExpressOrderRow } from '../../backend/delivery/shipping/expressOrders'
import { DELIVERY_COMPANIES } from '../../backend/delivery/shipping/seed'
import { writeSetting } from '../../backend/frame/settings'
import { fixedPurchaseSn } from '../../backend/purchases/seed/purchases'
import { ACCOUNTS } from '../../backend/session/accounts'
import { waitingOrder } from '../../backend/stock/storeDocuments/seed'
import type { App } from '../support/app'
import { button, choose, field, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { chooseFromMenu, expectPrinted, orderHead } from '../support/orders'
import { choosePrinter, takePaper } from '../support/printer'
import { chooseClient, expectSold, openNewSale } from '../support/sale'
import { expect, test } from '../support/test'

const { chips, water, speaker, giftBox } = GOODS
const { main, backRoom } = STOREHOUSES

const rowOf = (app: App, name: string) => app.screen.getByRole('group', { name }).first()
const listed = (app: App, sn: string) => app.screen.getByRole('listitem').filter({ hasText: sn })
const sums = (app: App) => app.screen.getByRole('status').last()
const stockOf = ({ shops }: App, goodsId: number) =>
  readStock(shops.warehouse, [goodsId], main.id)(goodsId).number

/** The next time that the document is read, its header comes with another member, or lacks one. */
const changeNextDocument = ({ page }: App, action: string, body: object, header = {}) =>
  page.route(
    `**/${action}Get.ac*`,
    async (route) => {
      // Fetches the real answer and lays the changes over it: `body` at the top, `header` inside
      // `order`. With `{ statusCode: 0 }` the order itself thus still arrives complete. The route
      // serves one request, and later reads get the true document.
      const reply = await (await route.fetch()).json()
      await route.fulfill({ json: { ...reply, ...body, order: { ...reply.order, ...header } } })
    },
    { times: 1 },
  )

/**
 * Taps the keypad one character at a time and then confirms, so a quantity of several digits is
 * passed as one string: '12' becomes 1 and then 2.
 */
async function typeQuantity(app: App, name: string, keys: string) {
  await tap(rowOf(app, name), '数量')
  for (const key of keys) await tap(app.window, key)
  await tap(app.window, '确定')
}

test('a purchase is stored in by scan in two goes, with serial numbers', async ({ app, page }) => {
  const db = app.shops.warehouse
  const { orderSn, pendingSn } = waitingOrder(db, 'purchase')
  const before = stockOf(app, chips.id)
  await app.signIn('dispatcher')
  await app.open('eventmenu.purchaseDetail', { purchaseSn: orderSn })
  await chooseFromMenu(app, '待入库单')
  // The answer reports a failure and a message but still contains the order: the message is shown,
  // and the screen must open with all 11 filled in.
  await changeNextDocument(app, 'storeWinOrders', { statusCode: 0, content: '供应商有补发' })
  await listed(app, pendingSn).click()
  await expect(app.toast).toHaveText('供应商有补发')
  await expect(sums(app)).toContainText('入库 11 / 11')

  // A shelf's label comes first, and counts nothing.
  await scanWithGun(page, 'A-01', chips.barCode, chips.barCode, speaker.barCode, speaker.barCode)
  // The first counted scan asks to set the filled-in 11 to zero. From there two chips and two
  // speakers make 4.
  await app.answer('将会全部重置为零', '确认')
  await expect(sums(app)).toContainText('入库 4 / 11')
  await tap(app.screen, '确认入库')
  await app.answer('序列号数量小于商品的数量', '取消')
  await tap(rowOf(app, speaker.name), /序列号/)
  await expect(app.window).toContainText('已选 0/2')
  // Two speakers have room for two numbers, so the third is turned away. It goes in with the rest
  // of the purchase later on.
  await scanWithGun(page, 'NEW1', 'NEW2', 'NEW3')
  await expect(app.toast).toContainText('添加的序列号数量不能超过入库数量')
  await tap(app.window, '确定')
  await app.loadWindows()
  // The promise resolves with the held route, and the request doesn't go on until `continue` is
  // called. That opens a gap in which the submission is under way and a further scan comes in.
  const storing = new Promise<Route>((hold) =>
    page.route('**/win/approvalConfirm.ac*', hold, { times: 1 }),
  )
  await tap(app.screen, '确认入库')
  const request = await storing
  await scanWithGun(page, chips.barCode)
  // The executor of a promise runs at once, so `showNext` is set before it is called. Scripts are
  // held until then and aborted afterwards: the second late scan falls between the submission and
  // the next screen, which then can't load.
  let showNext = () => {}
  const scanned = new Promise<void>((resolve) => (showNext = resolve))
  const loseScripts = (route: Route) => scanned.then(() => route.abort())
  await page.route('**/*.js', loseScripts)
  const nextScreen = page.waitForRequest('**/*.js')
  await request.continue()
  await nextScreen
  await scanWithGun(page, speaker.barCode)
  showNext()
  await expect(app.dialog).toContainText('已保存成功')
  // Scripts must load again before the tap, or the document's screen could not open either.
  await page.unroute('**/*.js', loseScripts)
  await app.answer('已保存成功', '查看')
  await app.answer(`提交后才扫到的2件商品不在这张单据里：${chips.barCode}、${speaker.barCode}`)
  await expect(orderHead(app)).toContainText('已入库')
  // Up by the 2 bags scanned before the submission; the third came too late and was named in the
  // message instead.
  expect(stockOf(app, chips.id)).toBe(before + 2)
  await tap(app.screen, /查看序列号/)
  await expect(app.window).toContainText('NEW2')
  await tap(app.window, '确定')

  await app.pressBack()
  await expect(listed(app, pendingSn)).toContainText('部分入库')
  await listed(app, pendingSn).click()
  await expect(sums(app)).toContainText('入库 7 / 7')
  await tap(rowOf(app, speaker.name), '增加')
  await app.answer('入库数量不能大于待入库数量！', '我知道了')
  await tap(rowOf(app, speaker.name), /序列号/)
  // Just the part before the space becomes the number; the list of serial numbers below has NEW3
  // without the remark.
  await field(app.window, '序列号').fill('NEW3 外箱有压痕')
  await tap(app.window, '添加')
  await tap(app.window, '确定')
  // The answer is lost, but the goods must arrive once: 2 from the first go and 4 now make 6.
  await app.loseNextAnswer('/win/approvalConfirm.ac')
  await tap(app.screen, '确认入库')
  await app.expectState('eventmenu.storeInOrderDetail')
  expect(stockOf(app, chips.id)).toBe(before + 6)
  expect(readSerialNos(db, speaker.id, main.id)).toEqual([
    ...SPEAKER_SERIAL_NOS,
    'NEW1',
    'NEW2',
    'NEW3',
  ])

  // Nothing waits under this number any more, so its screen gives way to the list, which shows
  // both store-ins of the purchase.
  await app.open('eventmenu.storeInOrderEdit', { orderNo: pendingSn })
  await app.expectState('eventmenu.storeInList')
  await expect(listed(app, orderSn)).toHaveText([/已入库/, /已入库/])
})

test('goods that wait to leave are stored out after store documents were switched off', async ({
  app,
}) => {
  const db = app.shops.warehouse
  const { orderSn } = waitingOrder(db, 'purchaseReturn')
  const before = stockOf(app, chips.id)
  // Comes after the order was made: goods that already wait must still find their way out once the
  // setting is off.
  writeSetting(db, 'woutOrWinStore', 0)
  await app.signIn('dispatcher')
  await app.open('eventmenu.purchaseReturnDetail', { purchaseSn: orderSn })
  await expect(orderHead(app)).toContainText('待出库')
  await chooseFromMenu(app, '待出库单')
  await listed(app, orderSn).click()
  await tap(app.screen, '确认出库')
  await app.expectState('eventmenu.storeOutOrderDetail')
  expect(stockOf(app, chips.id)).toBe(before - 4)
})

test('a sale is partly stored out, printed, notified, exported and revoked', async ({
  app,
  page,
}) => {
  const db = app.shops.warehouse
  const { orderSn } = waitingOrder(db, 'sale')
  const [serialNo = ''] = SPEAKER_SERIAL_NOS
  const before = stockOf(app, chips.id)
  await app.signIn('dispatcher')
  await app.open('eventmenu.saleDetail', { ordersSn: orderSn })
  await chooseFromMenu(app, '待出库单')
  // Takes away the filling-in, so that quantities start at 0. Just what is entered leaves: 4 bags
  // of chips and 1 speaker, together 225.
  await app.screen.getByRole('checkbox', { name: '按待出库填满' }).click()
  await typeQuantity(app, chips.name, '4')
  await tap(rowOf(app, speaker.name), '增加')
  await tap(rowOf(app, speaker.name), /序列号/)
  await choose(app, serialNo)
  await tap(app.window, '确定')
  await expect(sums(app)).toContainText('¥225.00')
  await tap(app.screen, '确认出库')
  await expect(orderHead(app)).toContainText('¥225.00')
  expect(stockOf(app, chips.id)).toBe(before - 4)
  await expect(app.screen).toContainText('发货微信自动通知客户')
  await tap(app.screen, /查看序列号/)
  await expect(app.window).toContainText(serialNo)
  await app.pressBack()

  await tap(app.screen, '打印')
  await choosePrinter(app)
  expect((await takePaper(app))[0]).toContain(orderSn)
  await expectPrinted(app, 1)

  await tap(app.screen, '短信通知')
  await expect(app.window).toContainText('尊敬的xx')
  await tap(app.window, '发送')
  await expect(app.toast).toContainText('已成功给手机号为：13900000003')
  expect(db.value('SELECT text FROM smsOutbox ORDER BY id DESC')).toContain('好邻居便利店')

  await chooseFromMenu(app, '导出Excel')
  const sheet = page.getByRole('dialog', { name: '分享' })
  await expect(sheet).toContainText(/出库单导出CK\d+\.xlsx/)
  await tap(sheet, '关闭')

  // The sale's own revoke names the store-out, and leads to it.
  await app.pressBack()
  await chooseFromMenu(app, '撤销单据')
  await app.answer('是否确认撤销', '确认')
  await tap(app.dialog, /^CK/)
  await chooseFromMenu(app, '撤销单据')
  await app.answer('是否确认撤销', '确认')
  await expect(orderHead(app)).toContainText('已撤销')
  // Revoking undoes both sides: the 4 bags are back, and the serial number is in stock again.
  expect(stockOf(app, chips.id)).toBe(before)
  expect(readSerialNos(db, speaker.id, main.id)).toContain(serialNo)
})

test('a batch tells its one failure, and a store-out that came back stays while its return does', async ({
  app,
}) => {
  const db = app.shops.warehouse
  const [fine, short] = [waitingOrder(db, 'partlyOut'), waitingOrder(db, 'withAccessories')]
  writeSetting(db, 'saleNegativeStore', 2)
  // Cuts the incoming gift boxes to 2, fewer than the 3 that the second order needs, so that one
  // of the two orders fails.
  db.run('UPDATE documentLines SET quantity = 2 WHERE goodsId = ? AND direction > 0', giftBox.id)
  db.update('storehouses', backRoom.id, { status: 0 })
  const seller = db.get<{ id: number; name: string }>('SELECT id, name FROM staff WHERE id > 1')
  db.run('UPDATE documents SET salerId = ? WHERE ordersSn = ?', seller?.id, fine.orderSn)
  await app.signIn('dispatcher')
  await app.open('eventmenu.storeOutList', {})
  await tap(app.screen, '筛选')
  await tap(app.window, /^仓库/)
  await expect(app.window).toContainText(`${backRoom.name}已停用`)
  await app.pressBack()
  await app.pressBack()
  await tap(app.screen, '批量出库')
  for (const { pendingSn } of [fine, short]) await listed(app, pendingSn).click()
  // Both the answer to the batch and the question about its outcome are lost, so the app can't
  // tell what happened. The second attempt must then find the first one's result, with the one
  // failure, and not store anything out again.
  const loseOutcome = () => app.loseNextRequest('/save/outcome.ac')
  await app.loseNextAnswer('/wout/batchApprovalConfirm.ac', loseOutcome)
  await tap(app.screen, '确认出库')
  await app.answer('确定批量出库已勾选的单据？')
  await app.answer('还不能确认是否已成功')
  await tap(app.screen, '确认出库')
  await app.answer('确定批量出库已勾选的单据？')
  await app.answer('上一次提交已经成功')
  await expect(app.dialog).toContainText(short.pendingSn)
  await app.answer(/批量出库成功，以下单据出库失败.*库存不足/s, '我知道了')
  await expect(listed(app, fine.pendingSn)).toHaveCount(0)

  await app.screen.getByRole('tab', { name: '已出库' }).click()
  // The document comes without its `oppositeId`, yet the return copied from it must still fill in
  // its first text box, the amount and the salesperson.
  await changeNextDocument(app, 'storeOutOrders', {}, { oppositeId: null })
  await listed(app, fine.orderSn).last().click()
  await expect(app.screen).toContainText('发货微信自动通知客户')
  await chooseFromMenu(app, '复制为销售退货单')
  await app.expectState('eventmenu.saleReturnEdit')
  await expect(app.screen.getByRole('textbox').first()).toHaveValue('福满多超市')
  await expect(app.screen).toContainText('应退¥32.50')
  await expect(app.screen).toContainText(`销售员 ${seller?.name}`)
  await app.screen.getByRole('button', { name: '退 货' }).click()
  await app.expectState('eventmenu.saleReturnDetail')

  await app.pressBack()
  await listed(app, fine.orderSn).last().click()
  await chooseFromMenu(app, '撤销单据')
  await app.answer('是否确认撤销', '确认')
  await expect(app.toast).toContainText('请先撤销关联的退货单：XT')
})

test('what a colleague stored out meanwhile is not stored again', async ({ app }) => {
  const db = app.shops.warehouse
  const { orderSn, pendingSn } = waitingOrder(db, 'sale')
  db.run('UPDATE documents SET otherCost = 12, accountItemId = 1 WHERE ordersSn = ?', orderSn)
  // The long fraction must be cut and not rounded: 0.34886 shows as .34, where rounding would give
  // .35.
  const leftover = { goodsId: water.id, storehouseId: main.id, number: 0.34886 }
  bookOpeningStock(db, [leftover], ACCOUNTS.owner)
  // It suffices for all that she sees, and not for what she would store again.
  bookCount(db, [{ goodsId: chips.id, storehouseId: main.id, number: 10 }], ACCOUNTS.owner)
  writeSetting(db, 'saleNegativeStore', 2)
  await app.signIn('dispatcher')
  await app.open('eventmenu.storeOutOrderEdit', { orderNo: pendingSn })
  await expect(button(app.screen, /^其他费用/)).toContainText('¥12.00')
  await expect(rowOf(app, water.name)).toContainText(/库存 \d+\.34瓶/)
  await typeQuantity(app, water.name, '1')
  const sale = readDocument(db, orderSn)
  // The colleague stores 7 of the first line after the screen has loaded. The map goes from the id
  // of a line to its quantity.
  storeOut(db, sale, ACCOUNTS.owner, new Map([[sale.lines[0]?.id ?? 0, 7]]))
  await tap(app.screen, '确认出库')
  await app.answer('序列号数量小于商品的数量', '继续出库')
  await app.answer('刚被其他人处理过')
  // 24 waited and the colleague took 7, so 17 are left. Her own entry of 1 for the water is kept
  // and is one short, hence 16.
  await expect(sums(app)).toContainText('出库 16 / 17')
  await expect(app.screen).toContainText('部分出库')
  await expect(button(app.screen, /^其他费用/)).not.toContainText('¥12.00')
  await tap(app.screen, '确认出库')
  await app.answer('序列号数量小于商品的数量', '继续出库')
  await app.expectState('eventmenu.storeOutOrderDetail')
  expect(documentsMadeFrom(db, sale.id, 'storeOut')).toHaveLength(2)
  // The first line ends at 10, the colleague's 7 and her 3; had she stored the full 10 again, it
  // would be 17.
  expect(readDocument(db, orderSn).lines.map((line) => line.outNumber)).toEqual([10, 24, 10, 2])
})

test('of goods that have left the accessories still wait in each view, and nobody is asked about changes that are not hers', async ({
  app,
}) => {
  const db = app.shops.warehouse
  const { orderSn, pendingSn } = waitingOrder(db, 'withAccessories')
  const sale = readDocument(db, orderSn)
  saveDelivery(db, sale, { deliveryType: 4, deliveryId: DELIVERY_COMPANIES.freight.id })
  await app.signIn('dispatcher')
  await app.open('eventmenu.storeOutOrderEdit', { orderNo: pendingSn })
  await tap(rowOf(app, giftBox.name), '商品详情')
  await app.expectState('eventmenu.goodScanMain')
  // The three boxes leave while the goods page is open, and the delivery gets a new version
  // without a change of content. On her return just the quantity may be mentioned; the pattern is
  // tied to the beginning of the text, so a word about the delivery in front of it would fail.
  storeOut(db, sale, ACCOUNTS.owner, new Map([[sale.lines[0]?.id ?? 0, 3]]))
  db.run('UPDATE deliveries SET optimisticLockVersion = optimisticLockVersion + 1')
  await app.pressBack()
  await app.answer(/^(提示)?\s*待出库数量已更新/)

  await tap(app.screen, '列表视图')
  await app.page.getByText('商品视图').click()
  // The boxes are gone, but their accessories wait on: 3 of one and 6 of the other, that is one
  // and two for each box. The `s` flag lets the pattern run across lines.
  await expect(rowOf(app, giftBox.name)).toContainText(/待出库 0盒.*待出库 3个.*待出库 6提/s)
  await chooseFromMenu(app, '移除商品')
  await expect(button(app.screen, '完成')).toBeVisible()
  await app.pressBack()
  await expect(button(app.screen, '更多')).toBeVisible()
  await app.pressBack()
  await app.expectState('eventmenu.main')
})

test('goods go where the order says by now', async ({ app, addDevice }) => {
  const db = app.shops.warehouse
  // The join finds a client with a stored delivery, so that the sale gets its way of delivery
  // without being asked for it.
  const client = db.value<string>(
    'SELECT clientName FROM clientDeliveries JOIN clients ON id = clientId',
  )
  await app.signIn('dispatcher')
  await openNewSale(app)
  await chooseClient(app, client ?? '')
  await scanWithGun(app.page, GOODS.chips.barCode)
  await expect(app.screen).toContainText('数量 1')
  await tap(app.screen, '出售')
  await expectSold(app)
  const pending = db.value<string>(
    "SELECT ordersSn FROM documents WHERE kind = 'pendingOut' ORDER BY id DESC",
  )
  const keeper = await addDevice()
  await keeper.signIn('dispatcher')
  await keeper.open('eventmenu.storeOutOrderEdit', { orderNo: pending ?? '' })
  await expect(button(keeper.screen, /^发货方式/)).toContainText('物流')

  async function correctAddress(address: string) {
    await tap(app.screen, /^发货方式/)
    await field(app.window, '详细地址').fill(address)
    await tap(app.window, '保存')
    await expect(app.screen).toContainText(address)
  }
  await correctAddress('新搬的仓库88号')
  await tap(keeper.screen, '商品详情')
  await keeper.expectState('eventmenu.goodScanMain')
  await keeper.pressBack()
  await keeper.answer('客户或发货方式已更新')
  // Changes the sale behind the waiting document and raises its version, as a save by a colleague
  // would. The keeper's screen hasn't read it, so the submission is refused and the new remark
  // appears.
  const noting = `UPDATE documents SET remark = '贺卡写生日快乐', optimisticLockVersion = optimisticLockVersion + 1
    WHERE id = (SELECT sourceId FROM documents WHERE ordersSn = ?)`
  db.run(noting, pending)
  await tap(keeper.screen, '确认出库')
  await keeper.answer('刚被其他人处理过，备注已更新，本次没有出库')
  await expect(keeper.screen).toContainText('贺卡写生日快乐')
  // A corrected address, unlike the remark, doesn't stop the submission: the goods leave on the
  // next tap, and the store-out bears the new address.
  await correctAddress('再搬的仓库99号')
  await tap(keeper.screen, '确认出库')
  await keeper.expectState('eventmenu.storeOutOrderDetail')
  await expect(keeper.screen).toContainText('再搬的仓库99号')
})

test("a store-out's waybill and serial number follow it into print, return and revoke", async ({
  app,
  page,
}) => {
  const db = app.shops.warehouse
  const [serialNo = ''] = SPEAKER_SERIAL_NOS
  await app.signIn('dispatcher')
  await app.open('eventmenu.storeOutOrderEdit', { orderNo: waitingOrder(db, 'sale').pendingSn })
  await tap(rowOf(app, speaker.name), /序列号/)
  await choose(app, serialNo)
  await tap(app.window, '确定')
  await tap(app.screen, /^发货方式/)
  await tap(app.window, '电子面单')
  // The page needs these permissions for the clipboard, and the pasting below reads what is
  // written here.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.evaluate(() =>
    navigator.clipboard.writeText('李梅 13812345678 广东省深圳市南山区科技园路1号'),
  )
  await tap(app.window, '粘贴地址，智能识别')
  await tap(app.window, '确定使用')
  await expect(app.window).toContainText(/(中通|顺丰)电子面单/)
  await tap(app.window, '确定')
  await button(app.screen, '确认出库').dblclick()
  await app.answer('序列号数量小于商品的数量', '继续出库')

  await tap(app.screen, '打印面单')
  await choosePrinter(app)
  expect((await takePaper(app))[0]).toContain('李梅')
  // A function and not a value, because the row has to be read again after the revoke.
  const parcel = () => db.get<ExpressOrderRow>('SELECT * FROM expressOrderRows ORDER BY id DESC')
  await chooseFromMenu(app, '复制为销售退货单')
  await expect(rowOf(app, speaker.name)).toContainText('序列号 1/2')

  await app.open('eventmenu.storeOutOrderDetail', { orderNo: parcel()?.businessSn ?? '' })
  await chooseFromMenu(app, '撤销单据')
  await app.answer('是否确认撤销', '确认')
  await app.answer('快递单已打印,是否取消订阅再撤销？', '取消订阅并撤销')
  await expect(orderHead(app)).toContainText('已撤销')
  expect(parcel()).toMatchObject({ deliverySn: '', businessStatus: 9 })
})

test("a store-out's express sheet waits for the names of province and city", async ({
  app,
  page,
}) => {
  const db = app.shops.warehouse
  const sale = readDocument(db, waitingOrder(db, 'sale').orderSn)
  storeOut(db, sale, ACCOUNTS.owner, new Map([[sale.lines[0]?.id ?? 0, 7]]))
  const [parcel] = documentsMadeFrom(db, sale.id, 'storeOut')
  // Gives ids for province and city but not their names, so the sheet has to look these up.
  saveDelivery(db, parcel!, {
    deliveryType: 4,
    deliveryId: DELIVERY_COMPANIES.freight.id,
    toPoint: '虎门镇太沙路9号',
    recipientProvincesId: 440000,
    recipientCityId: 441900,
  })
  await app.signIn('dispatcher')
  let bringAreas = () => {}
  const areasMayCome = new Promise<void>((resolve) => (bringAreas = resolve))
  // Holds back a script that contains the city's name until `bringAreas` is called; others pass at
  // once. Printing is thus asked for before the names are there, and the paper must still have
  // them.
  await page.route('**/*.js', async (route) => {
    const response = await route.fetch()
    if ((await response.text()).includes('东莞市')) await areasMayCome
    await route.fulfill({ response })
  })
  await app.open('eventmenu.storeOutOrderDetail', { orderNo: parcel!.ordersSn })
  await chooseFromMenu(app, '快递单打印')
  bringAreas()
  await choosePrinter(app)
  expect((await takePaper(app))[0]).toContain('广东省东莞市虎门镇太沙路9号')
})

test('a purchase copied to a transfer passes both doors', async ({ app }) => {
  await app.signIn('dispatcher')
  const purchaseSn = fixedPurchaseSn(app.shops.warehouse, 'onCredit')
  await app.open('eventmenu.purchaseDetail', { purchaseSn })
  await chooseFromMenu(app, '复制单据', '复制为调拨单')
  await tap(app.screen, /调入仓库/)
  await choose(app, backRoom.name)
  await tap(app.screen, '调拨')
  // Out comes before in, as goods can't arrive that haven't left. Each pass expects 30 to wait,
  // stores them and finds the list empty afterwards; the transfer counts as done after both.
  for (const word of ['出库', '入库']) {
    await expect(orderHead(app)).toContainText(`待${word} 30`)
    await chooseFromMenu(app, `待${word}单`)
    await listed(app, `${main.name} → ${backRoom.name}`).click()
    await tap(app.screen, `确认${word}`)
    await expect(orderHead(app)).toContainText(`已${word}`)
    await app.pressBack()
    await expect(app.screen).toContainText('没有符合条件的单据')
    await app.pressBack()
  }
  await expect(orderHead(app)).toContainText('已调拨')
})
