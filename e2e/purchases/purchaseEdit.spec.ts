/*
 * Drives the purchase editor in a running app from the first scan to the booked document, and
 * checks the result on the screen, on paper and in the shop's database. Settings, earlier
 * purchases and opening debts are written to the database first, so that the editor meets them.
 * Lines are then scanned, changed through the helpers below and saved, which leads to the purchase
 * detail. Lost requests and answers are set up before the step they are to hit. Documents store
 * what a purchase costs as a negative amount, while a supplier's balance is positive for what the
 * shop owes him.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { readDocument } from '../../backend/books/documents'
import { accountBalance, setSupplierOpeningDebt } from '../../backend/books/money'
import { FREIGHT_ITEM, SETTLEMENT_ACCOUNTS, STOREHOUSES } from '../../backend/books/seed/fixed'
import { readSerialNos } from '../../backend/books/stock'
import { readSupplier } from '../../backend/books/suppliers'
import { STATE } from '../../backend/books/types'
import { writeSetting } from '../../backend/frame/settings'
import { bookPurchase } from '../../backend/purchases/seed/bookPurchase'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import type { App } from '../support/app'
import { choose, field, flip, tap } from '../support/controls'
import { choosePictures, scanWithGun } from '../support/devices'
import { expectFigure } from '../support/money'
import { chooseFromMenu, orderHead } from '../support/orders'
import { choosePrinter, takePaper } from '../support/printer'
import {
  chooseSupplier,
  expectPayable,
  PURCHASE_SAVE_PATH,
  watchPurchases,
} from '../support/purchase'
import { enterOnKeypad, lineOf } from '../support/sale'
import { expect, test } from '../support/test'

const { water, milk, speaker, chips, tissue } = GOODS
const { creditor, discounting, plain } = SUPPLIERS

/**
 * Waits for a payable of 0.00 before it chooses the supplier, so the scans land in an editor that
 * is ready and empty. Without codes it stops at an empty purchase with a supplier.
 */
async function startPurchase(app: App, supplier = plain, ...codes: string[]) {
  await app.signIn()
  await tap(app.screen, /采购开单/)
  await expectPayable(app, '0.00')
  await chooseSupplier(app, supplier)
  await scanWithGun(app.page, ...codes)
}

/**
 * Takes a pattern as well as a name, because the same goods in two units make two lines with one
 * name.
 */
async function onLine(app: App, name: string | RegExp, command: string) {
  await tap(lineOf(app, name), '商品操作')
  await choose(app, command)
}

async function setPrice(app: App, name: string, price: string) {
  await onLine(app, name, '批量改价')
  await field(app.window, '采购价').fill(price)
  await tap(app.window, '确认')
}

/**
 * Works on the payment window, so the caller must have opened 优惠/付款 before.
 */
async function addOtherCost(app: App, amount: string) {
  await tap(app.window, /其他费用/)
  await tap(app.window, /账目类型/)
  await choose(app, FREIGHT_ITEM.name)
  await field(app.window, '金额').click()
  await enterOnKeypad(app, amount)
  await tap(app.window, '确定')
}

/**
 * Reads the price kept with the goods' main unit, not the one on a purchase line; only 同步 is
 * expected to carry the one over to the other.
 */
const purchasePriceOf = (app: App, goodsId: number) =>
  app.shops.web.value('SELECT factoryPrice FROM goodsUnits WHERE goodsId = ? AND main', goodsId)

test('a delivery is drafted, completed with its prices, printed and partly returned', async ({
  app,
  page,
}) => {
  test.slow()
  const db = app.shops.web
  const purchases = watchPurchases(app)
  // Five scans make four lines: bottle and box of water stay apart, while the second speaker
  // raises the quantity of the first.
  const codes = [water.barCode, water.box.barCode, milk.barCode, speaker.barCode, speaker.barCode]
  await startPurchase(app, creditor, ...codes)
  await expect(app.screen).toContainText('欠款 ¥200.00')
  await expect(app.screen).toContainText('共 4 行，数量 5')
  await setPrice(app, speaker.name, '120')

  await tap(lineOf(app, milk.name), /请选择批次/)
  await tap(app.window, '新增批次')
  await field(app.window, '批次号').fill('N2612')
  await tap(app.window, '确定')
  await tap(lineOf(app, speaker.name), /序列号 0\/2/)
  // The text after the space is a remark, as the number is later found as NEW1 alone. With NEW2
  // the two bought speakers are covered, so NEW3 is refused.
  await field(app.window, '序列号').fill('NEW1 外箱破损')
  await tap(app.window, '添加')
  await scanWithGun(page, 'NEW2', 'NEW3')
  await expect(app.toast).toContainText('添加的序列号数量不能超过购买数量')
  await tap(app.window, '确定')
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('保存成功！')
  // A draft leaves the debt at its opening 200.
  expect(readSupplier(db, creditor.id).balance).toBe(200)

  await app.pressBack()
  await tap(app.screen, /采购历史/)
  await app.screen.getByRole('listitem').filter({ hasText: purchases()[0]?.ordersSn }).click()
  await expect(lineOf(app, milk.name)).toContainText('批次 N2612')
  await expect(lineOf(app, speaker.name)).toContainText('序列号 2/2')
  await tap(app.screen, /优惠\/付款/)
  await tap(app.window, '实付金额')
  await enterOnKeypad(app, '100')
  await tap(app.window, '采购')
  await expect(app.window).toContainText(/蓝牙音箱.*SP00006.*原采购价 ¥128.00.*¥120.00/)
  // The line says 120 and the goods 128, which is why the app asks; 同步 writes the 120 back to the
  // goods.
  await tap(app.window, '同步')
  await app.expectState('eventmenu.purchaseDetail')
  expect(purchasePriceOf(app, speaker.id)).toBe(120)
  const [bought] = purchases()
  expect(purchases()).toMatchObject([{ state: STATE.booked, realAmount: -100 }])
  // The debt grows by the purchase and shrinks by the 100 paid: 200 + cost - 100. As needAmount is
  // the negative cost, that is 100 - needAmount.
  expect(readSupplier(db, creditor.id).balance).toBeCloseTo(100 - Number(bought?.needAmount))

  await tap(app.screen, '打印')
  await choosePrinter(app)
  expect((await takePaper(app))[0]).toMatch(/采购单[^]*NEW1/)

  await chooseFromMenu(app, '复制单据', '复制为采购退货单')
  await expect(lineOf(app, milk.name)).toContainText('批次 N2612')
  // Both water lines share their name, so the pattern tells them apart by the unit at its end.
  for (const unit of ['瓶', '箱']) await onLine(app, new RegExp(`矿泉水.*${unit}$`), '删除')
  await tap(lineOf(app, speaker.name), '减少')
  await tap(lineOf(app, speaker.name), /序列号 0\/1/)
  await choose(app, 'NEW1')
  await tap(app.window, '确定')
  // One speaker at the purchase's own 120 and one milk at 2.40 are left.
  await expectPayable(app, '122.40', '退')
  await tap(app.screen, '退货')
  await app.expectState('eventmenu.purchaseReturnDetail')
  // NEW1 went back and NEW3 was never taken in. The prefix leaves out the speakers that were in
  // stock before.
  const inStock = readSerialNos(db, speaker.id, STOREHOUSES.main.id)
  expect(inStock.filter((serialNo) => serialNo.startsWith('NEW'))).toEqual(['NEW2'])
})

test('a purchase whose answers are lost is booked once, and reaches its detail', async ({
  app,
}) => {
  const purchases = watchPurchases(app)
  await startPurchase(app, plain, chips.barCode)
  await setPrice(app, chips.name, '4')
  // Both losses must be set up before 采购 is tapped. The first hits the save itself, which may then
  // be repeated but must leave one document; the second hits the price update that follows 同步, and
  // must not keep the user from the detail.
  await app.loseNextAnswer(PURCHASE_SAVE_PATH)
  await app.loseNextRequest('/editGoodsFactoryPriceBatch.ac')
  await tap(app.screen, '采购')
  await tap(app.window, '同步')
  await app.answer('同步采购价时没有收到回应')
  await expect(orderHead(app)).toContainText('¥4.00')
  expect(purchases()).toHaveLength(1)
})

test('a sale is copied to a purchase, at purchase prices', async ({ app }) => {
  const db = app.shops.web
  // Chips stand on two lines on purpose of the sum: 5 at 4.20 and one tissue at 12.00 make 33.00,
  // whatever the sale charged.
  const lines = [seedLine(chips, 2), seedLine(tissue, 1), seedLine(chips, 3)]
  const { ordersSn } = readDocument(db, bookSale(db, { lines }, ACCOUNTS.owner))
  const purchases = watchPurchases(app)
  await app.signIn()
  await app.open('eventmenu.saleDetail', { ordersSn })
  await expect(orderHead(app)).toBeVisible()
  await chooseFromMenu(app, '复制单据', '复制为采购单')
  await expectPayable(app, '33.00')
  await tap(app.screen, '采购')
  await app.answer('请选择供应商！')
  await chooseSupplier(app, discounting)
  // Refreshing applies this supplier's discount to the lines: 33.00 × 0.95 = 31.35.
  await app.answer('供应商重新做了选择', '刷新折扣')
  await expectPayable(app, '31.35')
  await tap(app.screen, '采购')
  await app.expectState('eventmenu.purchaseDetail')
  expect(purchases()).toMatchObject([{ supplierId: discounting.id, needAmount: -31.35 }])

  // The supplier carries over to the next purchase, and owes nothing to be shown because the last
  // one was paid in full.
  await tap(app.screen, '再开一单')
  await expect(app.screen).toContainText(`${discounting.supplierName}无欠款`)
})

test('wipe-zero rounds the lines alone, until one is typed', async ({ app }) => {
  // The keys complete the setting names, such as purchaseAutoWipeZeroRule. Together they round
  // down to whole yuan.
  const rule = { Enable: 1, Rule: 'downWipeZero', Accuracy: 'yuan' }
  for (const [key, value] of Object.entries(rule)) {
    writeSetting(app.shops.web, `purchaseAutoWipeZero${key}`, value)
  }
  await startPurchase(app, plain, chips.barCode)
  await expectPayable(app, '4.00')
  await tap(app.screen, /优惠\/付款/)
  await addOtherCost(app, '6.5')
  // The chips' 4.20 is cut to 4.00 and the cost of 6.50 added untouched. Rounding the whole 10.70
  // would give 10.00.
  await expectPayable(app, '10.50')
  await tap(app.window, /抹零/)
  await enterOnKeypad(app, '0.1')
  await scanWithGun(app.page, chips.barCode)
  // The typed 0.1 replaces the automatic rounding for later scans too: 8.40 + 6.50 - 0.10 = 14.80,
  // where the rule would have given 14.50.
  await expectPayable(app, '14.80')
})

test('another supplier brings his last price, and leaves neither that nor his debt to the next', async ({
  app,
}) => {
  // Gives this supplier a last price of 3.90 that differs from the goods' own 4.20.
  const lines = [seedLine({ ...chips, price: 3.9 }, 1)]
  bookPurchase(app.shops.web, { supplierId: plain.id, lines }, ACCOUNTS.owner)
  await startPurchase(app, creditor, chips.barCode)
  await expect(app.screen).toContainText('欠款 ¥200.00')
  await expectPayable(app, '4.20')
  // With the new supplier's balance lost, the 200 of the former one must still vanish instead of
  // standing beside the wrong name.
  await app.loseNextRequest('/getBanlanceSupplierFromPurchase.ac')
  await chooseSupplier(app, plain)
  await app.answer('供应商重新做了选择', '保留当前')
  await expect(app.screen).not.toContainText('欠款')
  await onLine(app, chips.name, '改价/单位')
  await tap(app.window, /选择采购价/)
  await app.window.getByText('上次采购价').click()
  await tap(app.window, '确定')
  await expectPayable(app, '3.90')

  await app.page.reload()
  await tap(app.screen, /采购开单/)
  await app.answer('检测到有未保存商品数据', '恢复')
  await expectPayable(app, '3.90')
  // The restored purchase still holds 3.90. The refresh must drop it, since that price belongs to
  // the other supplier, and return to 4.20.
  await chooseSupplier(app, creditor)
  await app.answer('供应商重新做了选择', '刷新折扣')
  await expectPayable(app, '4.20')
  await app.pressBack()
  await app.answer('单据还没有保存，确认要退出开单？', '继续退出')
  await app.expectState('eventmenu.main')
})

test('what a supplier holds in advance pays for the next purchase', async ({ app }) => {
  const db = app.shops.web
  // A negative debt is money the supplier holds. Of the 4.20 it covers 3.00, so 1.20 is paid and
  // the balance ends at -3 + 4.20 - 1.20 = 0.
  setSupplierOpeningDebt(db, { supplierId: plain.id, owed: -3 }, ACCOUNTS.owner)
  await startPurchase(app, plain, chips.barCode)
  await expect(app.screen).toContainText('预付 ¥3.00')
  await expectPayable(app, '4.20')
  await expect(app.screen).toContainText('实付 ¥1.20，余额抵 ¥3.00')
  await tap(app.screen, '采购')
  await expect(app.toast).toContainText('采购成功！')
  expect(readSupplier(db, plain.id).balance).toBe(0)
})

test('a completed purchase waits for its pictures, and is not sent again', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  const purchases = watchPurchases(app)
  await startPurchase(app, plain, chips.barCode)
  await flip(app.screen, '发布到云相册')
  await tap(app.screen, /图片/)
  await tap(app.screen, /添加图片/)
  await choosePictures(page, () => tap(app.window, /相册/))
  await expect(app.screen.getByRole('button', { name: '查看图片' })).toBeVisible()
  await app.pressBack()
  // The purchase is booked before its pictures go up, so a lost upload leaves a completed document
  // behind. 重新上传 must repeat the upload alone, which the counts of one purchase and one picture
  // prove.
  await app.loseNextRequest('/uploadOrdersImage.ac')
  await tap(app.screen, '采购')
  await tap(app.screen, '重新上传')
  await app.expectState('eventmenu.purchaseDetail')
  expect(purchases()).toHaveLength(1)
  const sql = 'SELECT count(*) FROM documentImages WHERE documentId = ?'
  expect(db.value(sql, purchases()[0]?.id)).toBe(1)
  expect(db.value('SELECT postStatus FROM spus WHERE id = ?', chips.spuId)).toBe(1)
})

test('goods come from their own page or are created, and change their unit', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.goodScanMain', { code: water.id })
  await tap(app.screen, '采购开单')
  await expectPayable(app, '1.10')
  await onLine(app, water.name, '切换单位')
  await choose(app, '箱')
  await enterOnKeypad(app, '2')
  await expect(lineOf(app, water.name)).toContainText('/箱')
  await onLine(app, water.name, '切换单位')
  await choose(app, '瓶')
  // Back at the bottle's price for one: nothing typed for the box may stay with the line. The
  // bottle and six new biscuits later make the quantity of 7.
  await expectPayable(app, '1.10')

  await chooseFromMenu(app, '新增商品')
  await field(app.screen, '商品名称').fill('新到的饼干')
  await field(app.screen, '采购数量').fill('6')
  await tap(app.screen, '保存')
  await app.answer('是否继续新增商品', '返回')
  await expect(app.screen).toContainText('共 2 行，数量 7')
})

test('on a small phone, what was scanned last is in sight', async ({ app }) => {
  // The screen is made small before the scans, so that five lines do their scrolling at this size.
  await app.page.setViewportSize({ width: 320, height: 568 })
  const scanned = [chips, water, milk, speaker, tissue]
  await startPurchase(app, plain, ...scanned.map(({ barCode }) => barCode))
  await expect(app.screen).toContainText('共 5 行')
  await expect(lineOf(app, tissue.name)).toBeInViewport()
})

test("a purchase follows the user's habits, and takes its goods to another warehouse", async ({
  app,
}) => {
  const db = app.shops.web
  // These habits belong to the user, unlike the shop settings below. They make the editor take the
  // supplier's last price of 110 unasked and leave the whole amount unpaid.
  const configValue = JSON.stringify({ zeroPaid: 1, defaultSupplierLastPrice: 1 })
  db.run(`REPLACE INTO userConfig VALUES (?, 'businessConfig', ?)`, ACCOUNTS.owner.id, configValue)
  writeSetting(db, 'synGoodsPurchasePrice', 0)
  writeSetting(db, 'saleNegativeStore', 2)
  const lines = [seedLine({ ...speaker, price: 110 }, 1)]
  bookPurchase(db, { supplierId: plain.id, lines }, ACCOUNTS.owner)
  await startPurchase(app, plain, speaker.barCode)
  await expect(app.screen).toContainText('本单未付 ¥110.00')
  await tap(lineOf(app, speaker.name), /序列号/)
  await field(app.window, '序列号').fill('NEW1')
  // The typed number counts although 添加 was not tapped first.
  await tap(app.window, '确定')
  await tap(app.screen, /仓库/)
  await choose(app, STOREHOUSES.south.name)
  await tap(app.screen, '采购')
  await expect(orderHead(app)).toBeVisible()
  expect(readSerialNos(db, speaker.id, STOREHOUSES.south.id)).toEqual(['NEW1'])

  await chooseFromMenu(app, '复制单据', '复制为采购退货单')
  // Raises the return to two speakers, while only one serial number was bought into this
  // warehouse. That brings first the question about the numbers, then the refusal for lack of
  // stock.
  await tap(lineOf(app, speaker.name), '增加')
  await tap(app.screen, '退货')
  await app.answer('序列号数量小于商品的数量', '继续退货')
  await app.answer('有商品库存不足')
})

test("goods are bought without the supplier's prices, and keep their new batch when its query is lost", async ({
  app,
}) => {
  // Must be in place before the supplier is chosen. The line then falls back on the goods' own
  // 2.40.
  await app.page.route('**/getSupplierWithPrices.ac*', (route) => route.fulfill({ status: 500 }))
  await startPurchase(app, plain, milk.barCode)
  await expectPayable(app, '2.40')
  await tap(lineOf(app, milk.name), /请选择批次/)
  await tap(app.window, '新增批次')
  await field(app.window, '批次号').fill('N2612')
  await tap(app.window, '确定')
  await expect(lineOf(app, milk.name)).toContainText('批次 N2612')
  // Changing the warehouse asks for the batches again. When that fails, the batch typed by hand
  // must survive, or the purchase could not be completed with it.
  await app.loseNextRequest('/batchQueryGoodsBatch.ac')
  await tap(app.screen, /仓库/)
  await choose(app, STOREHOUSES.backRoom.name)
  await expect(app.toast).toContainText('网络连接失败')
  await tap(app.screen, '采购')
  await app.expectState('eventmenu.purchaseDetail')
  await expect(app.screen).toContainText(/N2612.*门市仓/)
})

test('the way to the scan import explains itself until that is switched off', async ({ app }) => {
  writeSetting(app.shops.web, 'scanImportRule', 'matchGoodsSn')
  await startPurchase(app)
  // The full-width ？ is an ordinary character in this pattern, not a quantifier.
  await tap(app.screen, /二维码？扫码导入/)
  // The tick counts even though the dialog is then cancelled: the menu leads straight on
  // afterwards.
  await app.dialog.getByRole('checkbox', { name: '不再提示' }).click()
  await app.answer('扫他销售单上的二维码', '取消')
  await chooseFromMenu(app, '扫码导入')
  await app.expectState('eventmenu.scanImportGoods')
})

test('a purchase, a payment and a refund agree wherever the debt is shown', async ({ app }) => {
  test.slow()
  // A function, so that each call reads the balance afresh; the figure before the purchase is kept
  // for the comparison at the end.
  const cash = () => accountBalance(app.shops.web, SETTLEMENT_ACCOUNTS.cash.id)
  const before = cash()
  const supplierRow = () =>
    app.screen.getByRole('listitem').filter({ hasText: creditor.supplierName })
  await startPurchase(app, creditor, ...Array<string>(10).fill(chips.barCode))
  await expectPayable(app, '42.00')
  await setPrice(app, chips.name, '12.35')
  await tap(app.screen, /优惠\/付款/)
  await addOtherCost(app, '6')
  await tap(app.window, /抹零/)
  await enterOnKeypad(app, '0.5')
  await tap(app.window, '实付金额')
  await enterOnKeypad(app, '100')
  await tap(app.window, '采购')
  await tap(app.window, '不同步')
  // 10 × 12.35 + 6 - 0.50 = 129.00. With the opening 200 and the 100 paid, 229.00 is owed.
  await expect(orderHead(app)).toContainText('¥129.00')
  await expect(orderHead(app)).toContainText('欠供应商 ¥229.00')
  await tap(app.screen, '打印')
  await choosePrinter(app)
  expect((await takePaper(app))[0]).toMatch(/129\.00[^]*100\.00[^]*欠供应商款： ¥229\.00/)

  await app.pressBack()
  await tap(app.screen, /供应商管理/)
  await expect(supplierRow()).toContainText('¥229.00')
  await tap(supplierRow(), '付款')
  await field(app.window, '本次付款').fill('150')
  // The discount settles debt without moving money: 229 - 150 - 9 = 70. The refund of 20 then
  // raises the debt to 90.
  await field(app.window, '优惠金额').fill('9')
  await tap(app.window, '确认付款')
  await expect(supplierRow()).toContainText('¥70.00')
  await tap(supplierRow(), '付款')
  await tap(app.window, '改为退款')
  await app.answer('供应商退款', '切换')
  await field(app.window, '供应商退款').fill('20')
  await tap(app.window, '确认退款')
  await expect(supplierRow()).toContainText('¥90.00')
  // Cash lost 100 and 150 and regained 20; the discount of 9 has no part in it.
  expect(cash()).toBeCloseTo(before - 230, 2)

  await app.pressBack()
  await tap(app.screen, /供应商对账/)
  await expect(supplierRow()).toContainText('¥90.00')
  await tap(app.screen, new RegExp(creditor.supplierName))
  await expect(app.screen.getByRole('group', { name: '欠供应商款' })).toContainText('¥90.00')
  await expectFigure(app, '本期实付', '¥230.00')

  await app.pressBack()
  await app.expectState('eventmenu.supplierAcc')
  await app.pressBack()
  await tap(app.screen, /^资金流水/)
  await app.screen.locator('.list-row', { hasText: SETTLEMENT_ACCOUNTS.cash.name }).first().click()
  // Given a list, the check wants exactly these rows in this order, latest first, so a stray entry
  // for the discount would fail it.
  await expect(app.screen.locator('.list-row', { hasText: creditor.supplierName })).toContainText([
    '¥20.00',
    '- ¥150.00',
    '- ¥100.00',
  ])
})
