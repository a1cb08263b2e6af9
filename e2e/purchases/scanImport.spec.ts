/*
 * Imports a supplier's order from the link in its QR code and checks the purchase draft and the
 * goods that come of it. An order is read by camera or opened by link, its goods are matched by
 * number or barcode, and conflicts are settled row by row before 确认导入. The import then asks about
 * binding the supplier and about duplicates. Interrupted imports must leave exactly one draft,
 * which the tests count in the database.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { STOREHOUSES } from '../../backend/books/seed/fixed'
import { writeSetting } from '../../backend/frame/settings'
import { SAMPLE_ORDER, shortPathOf } from '../../backend/purchases/scanImport/upstream'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import type { App } from '../support/app'
import { button, choose, field, flip, tap } from '../support/controls'
import { showToCamera } from '../support/devices'
import { losePageDuring } from '../support/lostPage'
import { expect, test } from '../support/test'

const linkOf = (app: App) => app.address + shortPathOf(app.shops.web, SAMPLE_ORDER.ordersSn)
const row = (app: App, name: string) => app.screen.getByRole('region', { name })

/**
 * Writes the matching rule first, so that the page does not ask for it, and hands over the link
 * without the camera.
 */
async function openOrder(app: App, rule: string) {
  writeSetting(app.shops.web, 'scanImportRule', rule)
  await app.signIn()
  await app.open('eventmenu.scanImportGoods', { shortUrl: linkOf(app) })
}

async function chooseSupplier(app: App) {
  await tap(app.screen, /^供应商/)
  await choose(app, SUPPLIERS.regular.supplierName)
}

/**
 * Linking to existing goods opens a further choice, which the caller has to answer.
 */
async function setKind(app: App, goods: string, kind: string) {
  await tap(row(app, goods), '导入方式')
  await app.window.getByText(kind).click()
}

/**
 * Recognises imported drafts by how their remark begins.
 */
const drafts = (app: App) =>
  app.shops.web.all(`SELECT needAmount, supplierId FROM documents WHERE remark LIKE '扫码导入%'`)

const goodsOf = (app: App, goodsSn: string) =>
  app.shops.web.get('SELECT * FROM goods WHERE goodsSn = ?', goodsSn)

test("a supplier's order is scanned into a draft, its goods matched by number", async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.scanImportGoods')
  // No rule has been set in this test, so the page asks before it scans.
  await app.answer('按什么判断', '按货号匹配')
  await showToCamera(app.page, linkOf(app))
  const sums = app.screen.getByRole('status')
  await expect(sums).toContainText('¥680.00尝试收藏6个商品,1个商品新增,3个商品异常')
  // The number is already taken in the shop, so a suffix is added. Typing the number of the chips
  // below leads to the same: SP00001 becomes SP00001_1.
  await expect(row(app, '竹浆卷纸')).toContainText('导入后货号 SP00002_1')

  await tap(row(app, '桂花乌龙茶'), '改价格')
  await field(app.window, '销售价').first().fill('5.559')
  await tap(app.window, '确定')
  await tap(row(app, '竹浆卷纸'), '改货号/条码')
  await field(app.window, '货号').fill(GOODS.chips.goodsSn)
  await tap(app.window, '确定')
  await expect(row(app, '竹浆卷纸')).toContainText('导入后货号 SP00001_1')
  await row(app, '原味薯片').scrollIntoViewIfNeeded()
  await setKind(app, '线圈记事本', '不导入')
  // Leaving out the notebook takes 50.00 and one of the six goods away.
  await expect(sums).toContainText('¥630.00尝试收藏5个商品')
  await tap(app.screen, '同步设置')
  // Switches the brand off for the import, which is why blandId is null below while specs is still
  // filled.
  await flip(app.window, '品牌')
  await tap(app.window, '保存')

  // Without a supplier nothing is imported, and the same button works once one is chosen.
  await tap(app.screen, '确认导入')
  await expect(app.toast).toHaveText('请选择供应商')
  await chooseSupplier(app)
  await tap(app.screen, '确认导入')
  await app.answer(`绑定为“${SUPPLIERS.regular.supplierName}”`, '绑定并导入')
  await app.answer('条码重复商品:联丰 竹浆卷纸', '确认')
  await app.answer('已成功导入5个商品', '前往采购')
  await app.expectState('eventmenu.purchaseEdit')
  await expect(app.screen).toContainText('630.00')

  // 5.559 is cut to two decimals; rounding would have stored 5.56.
  expect(goodsOf(app, 'FH1001')).toMatchObject({ tradePrice: 5.55, specs: '500ml', blandId: null })
  // The barcode belongs to other goods already, so after the confirmation the new goods are saved
  // without one.
  expect(goodsOf(app, 'SP00001_1')).toMatchObject({ name: '联丰 竹浆卷纸', barCode: '' })
  expect(goodsOf(app, GOODS.stopped.goodsSn)).toMatchObject({ isOnSale: 1 })

  // The binding outlives the import: the same order opens with its supplier fixed, and asks before
  // it is imported again. Cancelling must leave the single draft over 630.
  await app.open('eventmenu.scanImportGoods', { shortUrl: linkOf(app) })
  await tap(app.screen, /^供应商/)
  await expect(app.toast).toHaveText('本单据所属商家已绑定该供应商,不可修改')
  await tap(app.screen, '确认导入')
  await app.answer('是否再导入一次', '取消')
  await app.pressBack()
  await app.answer('导入未完成，是否退出？')
  expect(drafts(app)).toEqual([{ needAmount: -630, supplierId: SUPPLIERS.regular.id }])
})

test('matched by barcode, a linked goods keeps its barcode and a lost answer imports once', async ({
  app,
}) => {
  await openOrder(app, 'matchBarCode')
  await expect(row(app, '竹浆卷纸')).toContainText(`和现有商品条码(${GOODS.tissue.name}:`)
  await setKind(app, '竹浆卷纸', '关联系统商品')
  await choose(app, GOODS.tissue.name)
  await expect(row(app, '竹浆卷纸')).toContainText(`记到 ${GOODS.tissue.name}`)

  await chooseSupplier(app)
  // The import has to recognise its own first attempt when the answer is missing, or a second
  // draft would appear.
  await app.loseNextAnswer('/importGoodsByScanCode.ac')
  await tap(app.screen, '确认导入')
  await app.answer('绑定为', '仅本次导入')
  await app.answer('联丰 线圈记事本 的货号与系统商品重复', '继续导入')
  await app.answer('已成功导入6个商品', '取消')
  await expect(button(app.screen, '确认导入')).toBeHidden()
  // Nothing is left to import, so going back asks no question.
  await app.pressBack()
  await app.expectState('eventmenu.main')

  expect(drafts(app)).toHaveLength(1)
  expect(goodsOf(app, GOODS.tissue.goodsSn)).toMatchObject({ barCode: GOODS.tissue.barCode })
  // The barcode moves from the stopped goods to the newly created SP00010_1, while the linked
  // tissue above keeps its own.
  expect(goodsOf(app, GOODS.stopped.goodsSn)).toMatchObject({ barCode: '' })
  expect(goodsOf(app, 'SP00010_1')).toMatchObject({ barCode: GOODS.stopped.barCode })
})

test('a warehouse that is stopped during an import gives way to another', async ({ app }) => {
  const { main, backRoom } = STOREHOUSES
  await openOrder(app, 'matchBarCode')
  await chooseSupplier(app)
  // The warehouse is stopped only now, after the page has loaded with it, so the refusal must come
  // from the import.
  app.shops.web.run('UPDATE storehouses SET status = 0 WHERE id = ?', main.id)
  // The refused import starts over with all its questions, so both attempts run through the same
  // steps.
  const importAll = async () => {
    await tap(app.screen, '确认导入')
    await app.answer('绑定为', '仅本次导入')
    await app.answer('的货号与系统商品重复', '继续导入')
  }
  await importAll()
  await expect(app.toast).toHaveText('请选择仓库')
  await tap(app.screen, /^仓库/)
  await expect(app.window).toContainText(backRoom.name)
  await expect(app.window).not.toContainText(main.name)
  await choose(app, backRoom.name)
  await importAll()
  await app.answer('已成功导入', '取消')
})

test('an import whose page went is told after the next start', async ({ app }) => {
  await openOrder(app, 'matchGoodsSn')
  await chooseSupplier(app)
  // The page disappears while the import is under way, so its outcome cannot be shown there. The
  // next start has to report it, and must not import again.
  await losePageDuring(app, '/importGoodsByScanCode.ac', async () => {
    await tap(app.screen, '确认导入')
    await app.answer('绑定为', '仅本次导入')
    await app.answer('条码重复商品', '确认')
  })
  await app.startAsKnown('owner')
  await app.answer('「扫码导入」已经成功')
  expect(drafts(app)).toHaveLength(1)
})

test('a code that is no order leads back', async ({ app }) => {
  // With the rule set, the camera comes without a question before it. The barcode is no order
  // link, so the page gives up and returns to the main menu.
  writeSetting(app.shops.web, 'scanImportRule', 'matchGoodsSn')
  await app.signIn()
  await app.open('eventmenu.scanImportGoods')
  await showToCamera(app.page, GOODS.chips.barCode)
  await expect(app.toast).toHaveText('请扫描正确的二维码')
  await app.expectState('eventmenu.main')
})
