/*
 * Checks what survives when a document is copied into another kind, returned, saved as a draft or
 * restored after a reload. Most tests book or look up a document in the shop's database, continue
 * from it in the app, and compare lines, prices and open amounts. Some change the database while
 * an editor is open or before it is reopened, so the app must notice on submitting that its data
 * is out of date. The questions it then asks are answered in the order in which they appear.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { STOREHOUSES } from '../../backend/books/seed/fixed'
import { readDocument, revokeDocument } from '../../backend/books/documents'
import { bookPurchase } from '../../backend/purchases/seed/bookPurchase'
import { fixedPurchaseSn } from '../../backend/purchases/seed/purchases'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import { choose, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { chooseFromMenu, orderHead } from '../support/orders'
import { expect, test } from '../support/test'

const { chips, tissue, water } = GOODS

test('a sale is bought again: its lines merged, at purchase prices', async ({ app }) => {
  const db = app.shops.web
  // Chips are sold in two lines with different terms, yet must become one purchase line: 2 + 3 =
  // 5. At purchase prices that is 5 × 4.20 + 1 × 12.00 = 33.00.
  const lines = [seedLine(chips, 2), seedLine(tissue, 1, 90), seedLine(chips, 3, 50)]
  const { ordersSn } = readDocument(db, bookSale(db, { lines }, ACCOUNTS.owner))
  await app.signIn()
  await app.open('eventmenu.saleDetail', { ordersSn })
  await expect(orderHead(app)).toBeVisible()
  await chooseFromMenu(app, '复制单据', '复制为采购单')
  await app.expectState('eventmenu.purchaseEdit')
  await tap(app.screen, /供应商/)
  await choose(app, SUPPLIERS.plain.supplierName)
  // Choosing a supplier after the lines are copied raises this question; keeping the current ones
  // preserves the copied lines for the sum below.
  await app.answer('供应商重新做了选择', '保留当前')
  await tap(app.screen, '采购')

  await expect(orderHead(app)).toContainText('¥33.00')
  await expect(app.screen).toContainText(/共 2 行.*5袋 × ¥4.20.*1提 × ¥12.00/)
})

test('a purchase goes back to its supplier at the prices that were paid', async ({ app }) => {
  await app.signIn()
  const purchaseSn = fixedPurchaseSn(app.shops.web, 'onCredit')
  await app.open('eventmenu.purchaseDetail', { purchaseSn })
  await expect(orderHead(app)).toBeVisible()
  await chooseFromMenu(app, '复制单据', '复制为采购退货单')
  await app.expectState('eventmenu.purchaseReturnEdit')
  await tap(app.screen, '退货')
  await app.answer('请确认没有重复退货', '继续退货')

  await app.expectState('eventmenu.purchaseReturnDetail')
  await expect(orderHead(app)).toContainText(SUPPLIERS.regular.supplierName)
  // The dot after each quantity stands for its unit, whatever single character that is.
  await expect(app.screen).toContainText(/20. × ¥5.00.*10. × ¥12.00/)
  await tap(app.screen, '再开一单')
  await app.expectState('eventmenu.purchaseReturnEdit')
})

test('goods that a supplier has got back already are asked about, also of a draft', async ({
  app,
}) => {
  const db = app.shops.web
  const lines = [seedLine({ ...chips, price: 4.2 }, 10)]
  // Purchase and later return share these terms, so the return takes back all 10 pieces for the
  // full 42 that was paid.
  const way = { supplierId: SUPPLIERS.plain.id, lines, paid: 42 }
  const purchaseId = bookPurchase(db, way, ACCOUNTS.owner)
  await app.signIn()
  const { ordersSn: purchaseSn } = readDocument(db, purchaseId)
  await app.open('eventmenu.purchaseDetail', { purchaseSn })
  await chooseFromMenu(app, '复制单据', '复制为采购退货单')
  await app.expectState('eventmenu.purchaseReturnEdit')
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('保存成功！')
  // The draft is the newest document at this moment. It must be read before the return is booked,
  // which would then come first in this order.
  const draftSn = db.value<string>('SELECT ordersSn FROM documents ORDER BY id DESC')
  bookPurchase(db, { kind: 'purchaseReturn', ...way }, ACCOUNTS.owner)
  await app.open('eventmenu.purchaseReturnEdit', { purchaseSn: draftSn })
  await tap(app.screen, '退货')
  // Cancelling leaves the draft unsubmitted; the question came up because the goods went back
  // after it was saved.
  await app.answer('请确认没有重复退货', '取消')

  await app.open('eventmenu.purchaseDetail', { purchaseSn })
  await chooseFromMenu(app, '撤销单据')
  await app.answer('撤销后不可恢复', '确认')
  // Revoking asks twice, and declining the second question must leave the purchase as it was.
  await app.answer('可能已退给供应商', '取消')
  await expect(orderHead(app)).not.toContainText('已撤销')
})

test('a restored return still knows what was never paid to its supplier', async ({ app }) => {
  await app.signIn()
  const purchaseSn = fixedPurchaseSn(app.shops.web, 'onCredit')
  await app.open('eventmenu.purchaseDetail', { purchaseSn })
  await chooseFromMenu(app, '复制单据', '复制为采购退货单')
  await expect(app.screen).toContainText('本单未退 ¥125.00')
  // Reloading drops what the page held in memory, so the open amount has to come back from the
  // saved editing data.
  await app.page.reload()
  await app.expectState('eventmenu.main')
  await app.open('eventmenu.purchaseReturnEdit')
  await app.answer('检测到有未保存商品数据，是否恢复?', '恢复')
  // 19 × 5 and 10 × 12 still make 215, more than the 125.00 never paid, so the open amount does
  // not move yet.
  await app.screen.getByRole('button', { name: '减少' }).first().click()
  await expect(app.screen).toContainText('本单未退 ¥125.00')
  // Of 19 × 5 and 2 × 12 no more is open than they cost, less their part of the wipe-zero, whatever else goes back.
  const fewerTissues = app.screen.getByRole('button', { name: '减少' }).nth(1)
  // Eight taps bring the second line from 10 down to 2. The goods of the purchase now cost 95 + 24
  // = 119, below 125.00, and their part of the wipe-zero takes off another 0.54.
  for (let left = 9; left >= 2; left--) await fewerTissues.click()
  // Water was not in this purchase, so its line must not raise the open amount.
  await scanWithGun(app.page, water.box.barCode)
  await expect(app.screen).toContainText('共 3 行')
  await expect(app.screen).toContainText('本单未退 ¥118.46')
  // Revokes the purchase behind the open editor, which learns of it when the return is submitted.
  revokeDocument(app.shops.web, readDocument(app.shops.web, purchaseSn), ACCOUNTS.owner)
  await tap(app.screen, '退货')
  await app.answer('原采购单已撤销', '取消')

  await tap(app.screen, /供应商/)
  // The purchase was made from the regular supplier; what is unpaid there has no bearing on a
  // return to another one.
  await choose(app, SUPPLIERS.plain.supplierName)
  await app.answer('供应商重新做了选择', '保留当前')
  await expect(app.screen).not.toContainText('本单未退')
})

test('a draft in the list opens in its editor, and takes no other warehouse', async ({ app }) => {
  // Switches off the draft's warehouse before the app loads. The draft must ask for a new choice
  // instead of silently taking another, both when opened and after being restored.
  app.shops.web.run('UPDATE storehouses SET status = 0 WHERE id = ?', STOREHOUSES.main.id)
  await app.signIn()
  await app.open('eventmenu.purchaseList')
  await app.screen.getByRole('searchbox').fill(fixedPurchaseSn(app.shops.web, 'draft'))
  await expect(app.screen.getByRole('listitem')).toHaveCount(1)
  await app.screen.getByRole('listitem').click()
  await app.expectState('eventmenu.purchaseEdit')
  await expect(app.screen).toContainText('¥50.00')
  await tap(app.screen, '草稿')
  await app.answer('请选择仓库！')

  await app.screen.getByRole('button', { name: '增加' }).click()
  await expect(app.screen).toContainText('¥55.00')
  await app.page.reload()
  await app.expectState('eventmenu.main')
  await app.open('eventmenu.purchaseEdit')
  await app.answer('检测到有未保存商品数据，是否恢复?', '恢复')
  await expect(app.screen).toContainText('¥55.00')
  await tap(app.screen, '草稿')
  await app.answer('请选择仓库！')
})
