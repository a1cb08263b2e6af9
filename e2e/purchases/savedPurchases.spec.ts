/*
 * Follows purchases that are already booked through the list and the detail: printing, revoking,
 * storing in, publishing and copying. The tests rely on the seeded purchases, which they find in
 * the list by a known text or open directly by number. What a colleague does meanwhile, or which
 * rights a user has, is set in the database. Each action is then judged by what the detail says
 * afterwards and often by the list behind it.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { readDocument } from '../../backend/books/documents'
import { storeIn } from '../../backend/books/stock'
import { bookPurchase } from '../../backend/purchases/seed/bookPurchase'
import { FIXED_PURCHASES, fixedPurchaseSn } from '../../backend/purchases/seed/purchases'
import { seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly } from '../../backend/session/rights'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import type { App } from '../support/app'
import { choose, tap } from '../support/controls'
import { chooseFromMenu, expectPrinted, orderHead } from '../support/orders'
import { choosePrinter, takePaper } from '../support/printer'
import { expectDue, lineOf } from '../support/sale'
import { expect, test } from '../support/test'

const rows = (app: App) => app.screen.getByRole('listitem')
const rowOf = (app: App, name: keyof typeof FIXED_PURCHASES) =>
  rows(app).filter({ hasText: FIXED_PURCHASES[name] })

/**
 * Skips the list and returns once the head is visible, so that the caller can act on a loaded
 * document.
 */
async function openPurchase(app: App, name: keyof typeof FIXED_PURCHASES) {
  await app.open('eventmenu.purchaseDetail', { purchaseSn: fixedPurchaseSn(app.shops.web, name) })
  await expect(orderHead(app)).toBeVisible()
}

test('a purchase is found by its supplier, printed and revoked', async ({ app }) => {
  await app.signIn()
  await tap(app.screen, /采购历史/)
  await tap(app.screen, '全部供应商')
  await choose(app, SUPPLIERS.regular.supplierName)
  await app.screen.getByRole('tab', { name: '已采购' }).click()
  // The supplier and the tab narrow the list together; the count is the base for the one taken
  // after the revocation.
  await expect(rows(app)).toHaveCount(3)

  await rowOf(app, 'onCredit').click()
  await expect(orderHead(app)).toContainText(/¥225.00.*欠供应商 ¥125.00/)
  await expect(app.screen).toContainText('运费¥6.00')
  await tap(app.screen, '打印')
  await choosePrinter(app)
  const [paper] = await takePaper(app)
  // Only white space is allowed between debt, remark and print time, so an additional line between
  // them would fail. [^]* also crosses line breaks, which a dot does not.
  expect(paper).toMatch(
    /运费 +¥6.00[^]*应付金额 +¥225.00[^]*欠供应商款： ¥125.00\s+备注：余款月底结\s+打印时间/,
  )
  expect(paper).not.toContain('技术支持')
  await expectPrinted(app, 1)

  // The revocation's answer is lost after both questions are confirmed, and the detail must still
  // end up showing it as revoked, with the owner's name.
  await app.loseNextAnswer('/purchaseOrderDestroy.ac')
  await chooseFromMenu(app, '撤销单据')
  await app.answer('撤销后不可恢复', '确认')
  await app.answer('可能已退给供应商', '确认')
  await expect(orderHead(app)).toContainText(new RegExp(`已撤销.*${ACCOUNTS.owner.name} 于`))
  await expect(orderHead(app)).not.toContainText('欠供应商')
  await app.pressBack()
  // One of three is gone, which also shows that supplier and tab are still chosen after the way
  // back.
  await expect(rows(app)).toHaveCount(2)
})

test('the list leads to the returns, which print in a batch', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.purchaseList')
  await chooseFromMenu(app, '采购退货历史')
  await app.expectState('eventmenu.purchaseReturnList')
  await chooseFromMenu(app, '批量打印')
  // In batch mode a click selects the row instead of opening it. The first 批量打印 starts that mode
  // from the menu, the second prints the selection.
  await rowOf(app, 'returned').click()
  await tap(app.screen, '批量打印')
  await app.answer('已选择单据数：1', '确定打印')
  await choosePrinter(app)
  await app.answer('成功「1」条')
  expect((await takePaper(app))[0]).toMatch(/采购退货单[^]*应退金额 +¥10.00/)
})

test('goods that wait are stored in at once, and serial numbers can be read', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.purchaseList')
  await expect(rowOf(app, 'waiting')).toContainText('待入库')
  await rowOf(app, 'waiting').click()
  await tap(app.screen, '全部入库')
  await app.answer('您确定要进行全部入库操作？')
  await expect(orderHead(app)).toContainText('已采购')
  await app.pressBack()
  // The list must show the new state too, not the one it was left with.
  await expect(rowOf(app, 'waiting')).not.toContainText('待入库')

  await rowOf(app, 'tracked').click()
  await tap(app.screen, /查看序列号（2）/)
  await expect(app.window).toContainText(/LF260001.*LF260002/)
})

test('what waits for the store-in is asked about before it goes back, until a colleague has it in', async ({
  app,
}) => {
  const db = app.shops.web
  await app.signIn()
  await openPurchase(app, 'waiting')
  await chooseFromMenu(app, '复制单据', '复制为采购退货单')
  // Cancelling keeps the detail open, which the next step needs.
  await app.answer('还有商品没有入库', '取消')
  // Stores the goods in behind the open page, which goes on offering 全部入库. Tapping it must tell
  // the user that nothing waits any more and bring the page up to date.
  storeIn(db, readDocument(db, fixedPurchaseSn(db, 'waiting')), ACCOUNTS.owner)
  await tap(app.screen, '全部入库')
  await app.answer('您确定要进行全部入库操作？')
  await expect(app.toast).toContainText('该单据没有待入库的商品')
  await expect(orderHead(app)).toContainText('已采购')
  await expect(app.screen).not.toContainText('全部入库')
})

test('who may only look neither stores in, publishes, copies nor revokes', async ({ app }) => {
  // The rights are cut down before the sign-in, leaving the salesperson one that opens the detail
  // but permits none of the actions below.
  grantOnly(app.shops.web, ACCOUNTS.salesperson.id, ['purchase'])
  await app.signIn('salesperson')
  await openPurchase(app, 'waiting')
  await tap(app.screen, '全部入库')
  await expect(app.toast).toContainText('您的权限不足，无法进行入库操作！')
  await tap(app.screen, '发布相册')
  await expect(app.toast).toContainText('没有编辑权限,请联系管理员处理')
  await chooseFromMenu(app, '复制单据', '复制为销售单')
  await expect(app.toast).toContainText('权限不足，请联系贵公司负责人进行授权！')
  await chooseFromMenu(app, '撤销单据')
  // Here the refusal comes only after the confirmation, unlike the other three, which are turned
  // down at once.
  await app.answer('撤销后不可恢复', '确认')
  await expect(app.page.getByText('权限不足，请联系贵公司负责人授权')).toBeVisible()
  // Still waiting, so none of the refused actions has changed the document.
  await expect(orderHead(app)).toContainText('待入库')
})

test('fresh goods are looked at, published to the album and copied into a sale', async ({
  app,
}) => {
  const db = app.shops.web
  const { water, apples } = GOODS
  // The box brings its own unit and barcode fields, but the line must carry the id of the water
  // itself. Two boxes make 50, which leaves 58 for the ten apples.
  const lines = [seedLine({ ...water.box, id: water.id, price: 25 }, 2), seedLine(apples, 10)]
  const id = bookPurchase(db, { supplierId: SUPPLIERS.plain.id, lines }, ACCOUNTS.owner)
  await app.signIn()
  const purchaseSn = readDocument(db, id).ordersSn
  // Opened with the editor named as the page before, the detail is expected to offer 去发布.
  await app.open('eventmenu.purchaseDetail', { purchaseSn, formPage: 'purchaseEdit' })

  await tap(lineOf(app, apples.name), '商品图片')
  await expect(app.toast).toContainText('此商品暂无图片')
  await tap(lineOf(app, water.name), '商品图片')
  await expect(app.window.locator('img').first()).toBeVisible()
  await app.pressBack()

  await tap(app.screen, '去发布')
  await app.answer('无图片的商品默认不发布相册', '确认')
  await app.answer('发布成功', '取消')
  // Water has a picture, as seen above, so it is published without further choice; the apples have
  // none and are left out by default.
  expect(db.value('SELECT postStatus FROM spus WHERE id = ?', water.spuId)).toBe(1)

  await chooseFromMenu(app, '复制单据', '复制为销售单')
  // They cost 108, and are sold at the sale prices.
  await expectDue(app, '148.00')
})
