/*
 * Plays two people at work in one shop: the browser goes through a sale while the test writes to
 * the same shop's books through backend functions or plain SQL. The usual path is to bring a
 * screen to a known state, change the books behind its back, tap on, and then check both the
 * message and what the screen has kept. The order is what matters: a change made before the screen
 * has loaded its figures would simply be loaded with them, and the conflict would not arise.
 * Several tests then sell a second time, to show that the refusal leaves an order that can still
 * be completed.
 */
import { CLIENTS, SETTLEMENT_ACCOUNTS, STOREHOUSES } from '../../backend/books/seed/fixed'
import {
  changeHeader,
  deleteDraft,
  findDocument,
  readDocument,
} from '../../backend/books/documents'
import { setOpeningDebt } from '../../backend/books/money'
import { bookCount } from '../../backend/books/stock'
import { STATE } from '../../backend/books/types'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { writeSetting } from '../../backend/frame/settings'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { COUPONS } from '../../backend/sales/seed/coupons'
import { fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import { ACCOUNTS } from '../../backend/session/accounts'
import { button, choose, field, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { settleFirstOrder } from '../support/money'
import { openOrderList } from '../support/orders'
import {
  chooseClient,
  enterOnKeypad,
  expectDue,
  expectSold,
  signInAndOpenSale,
  startMemberSale,
  watchSales,
} from '../support/sale'
import { expect, test } from '../support/test'

const { cash } = SETTLEMENT_ACCOUNTS

test('a coupon that a colleague has taken meanwhile leaves the order with the refusal', async ({
  app,
}) => {
  const { small } = COUPONS
  await startMemberSale(app)
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, /优惠券/)
  await app.window.getByRole('checkbox', { name: small.couponName }).click()
  // The order comes to 81.70 and the coupon takes off 10.00, so 71.70 is due. Waiting for this sum
  // makes sure the coupon is applied before the colleague uses it.
  await expectDue(app, '71.70')
  const lines = [seedLine(GOODS.chips, 10)]
  const theirs = { clientId: CLIENTS.member.id, promotionId: small.id, lines }
  // The colleague sells to the same client with the same coupon, which uses it up while this
  // screen still counts on it.
  bookSale(app.shops.web, theirs, { id: ACCOUNTS.owner.id, time: Date.now() })

  await tap(app.window, '出售')
  await app.answer('优惠券已使用或已失效')
  // The refusal takes the coupon off the order by itself: 71.70 + 10.00 is 81.70 again, and
  // nothing has been sold yet.
  await expectDue(app, '81.70')
  await tap(app.window, /优惠券/)
  await expect(app.window.getByRole('checkbox', { name: small.couponName })).toHaveCount(0)
  await app.pressBack()
  await tap(app.window, '出售')
  await expectSold(app)
})

test('what was received stays as entered when a colleague’s sale has changed the debt', async ({
  app,
}) => {
  const db = app.shops.web
  // Without a phone number the sale screen offers to complete it. That detour is what makes the
  // screen take up the client's changed debt later on.
  db.run(`UPDATE clients SET cellphone = '' WHERE id = ?`, CLIENTS.member.id)
  await startMemberSale(app)
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, '实收金额')
  await enterOnKeypad(app, '20')
  await tap(app.window, '关闭')
  // With nothing paid, the whole sale becomes debt: 10 bags at 6.50 are the 65.00 that the screen
  // has to show afterwards.
  const theirs = { clientId: CLIENTS.member.id, paid: 0, lines: [seedLine(GOODS.chips, 10)] }
  bookSale(db, theirs, { id: ACCOUNTS.owner.id, time: Date.now() })

  await tap(app.screen, /完善手机号/)
  await field(app.screen, '手机').fill('13812345678')
  await tap(app.screen, '保存')
  await expect(app.screen).toContainText('欠款 ¥65.00')
  // The 20.00 entered before the detour still counts: 81.70 - 20.00 leaves 61.70 open on this
  // order, apart from the 65.00 of older debt.
  await expect(app.screen).toContainText('本单未收 ¥61.70')
})

test('money in hand that a colleague’s sale has used up does not pay for another', async ({
  app,
  page,
}) => {
  const { prepaid } = CLIENTS
  await signInAndOpenSale(app)
  await chooseClient(app, prepaid.clientName)
  await scanWithGun(page, GOODS.chips.barCode)
  // One bag at 6.50 is covered in full by the money this client has in hand, and the screen must
  // say so before the colleague's sale changes that.
  await expect(app.screen).toContainText('余额抵 ¥6.50')
  const theirs = { clientId: prepaid.id, paid: 0, lines: [seedLine(GOODS.chips, 10)] }
  // This unpaid sale of 65.00 uses up the 50.00 in hand and leaves a debt of 15.00, the sum named
  // in the refusal below.
  bookSale(app.shops.web, theirs, { id: ACCOUNTS.owner.id, time: Date.now() })

  await tap(app.screen, '出售')
  await app.answer('客户的总欠款现为 ¥15.00，余额不够抵本单的 ¥6.50', '返回核对')
  // After going back, the 6.50 counts as received now instead of being taken from the balance, so
  // the second attempt goes through.
  await expect(app.screen).toContainText('实收 ¥6.50')
  await tap(app.screen, '出售')
  await expectSold(app)
})

test('a draft that her money in hand no longer covers is not sold on credit unasked', async ({
  app,
  page,
}) => {
  const { prepaid } = CLIENTS
  const sales = watchSales(app)
  await signInAndOpenSale(app)
  await chooseClient(app, prepaid.clientName)
  await scanWithGun(page, GOODS.chips.barCode)
  await expect(app.screen).toContainText('余额抵 ¥6.50')
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('保存成功！')
  // An opening debt of 45.00 against 50.00 in hand leaves 5.00, too little for the 6.50 of the
  // draft.
  setOpeningDebt(app.shops.web, { clientId: prepaid.id, needAmount: 45 }, ACCOUNTS.owner)

  await app.open('eventmenu.saleEdit', { ordersSn: sales()[0]?.ordersSn })
  // Opening the draft again works the cover out afresh: 5.00 from the balance and 6.50 - 5.00 =
  // 1.50 unpaid. Selling must still ask before that rest becomes debt.
  await expect(app.screen).toContainText('余额抵 ¥5.00，未收 ¥1.50')
  await tap(app.screen, '出售')
  await app.answer('余额不够抵本单的 ¥6.50，差额将记为欠款', '继续出售')
  await expectSold(app)
})

test('what a colleague has collected of an order that is being changed is not taken again', async ({
  app,
}) => {
  const ordersSn = fixedOrderSn(app.shops.web, 'firstOnCredit')
  await app.signIn()
  await app.open('eventmenu.saleDetail', { ordersSn })
  await tap(app.screen, '改单')
  await expect(app.screen).toContainText('本单未收 ¥240.00')
  await tap(app.screen, /优惠\/收款/)
  // The full 240.00 is entered as received on the changed order while it is still unpaid in the
  // books.
  await tap(app.window, '全款')
  await tap(app.window, '关闭')
  // The colleague collects the debt between the entry and the save, so saving the entered sum
  // would take the same money twice.
  settleFirstOrder(app)
  await tap(app.screen, '保存修改')
  await app.answer('与设备当前日期', '继续')
  await app.answer('改单后实收金额与原单实际收款')
  // The refusal sets the received sum back to zero. The date question returns with the second
  // save, because each save asks it anew.
  await expect(app.screen).toContainText('实收 ¥0.00')
  await tap(app.screen, '保存修改')
  await app.answer('与设备当前日期', '继续')
  await expectSold(app)
  // The order itself records no receipt and yet has nothing left to collect, since the colleague's
  // settlement covers it.
  expect(findDocument(app.shops.web, ordersSn)).toMatchObject({ realAmount: 0, receiptRemain: 0 })
})

test('a stopped account is named, and gives way to one that is open', async ({ app, page }) => {
  const db = app.shops.web
  const sales = watchSales(app)
  await signInAndOpenSale(app)
  await scanWithGun(page, GOODS.chips.barCode)
  await expectDue(app, '6.50')
  // The account is stopped only after the sale has shown its sum, so the screen still holds the
  // cash account when it sells.
  db.run('UPDATE accounts SET status = 0 WHERE id = ?', cash.id)
  await tap(app.screen, '出售')
  await app.answer(`结算账户已停用或删除：【${cash.name}】改为`)
  await tap(app.screen, '出售')
  await expectSold(app)
  const sql = 'SELECT accountId FROM documentPayments WHERE documentId = ?'
  // The message alone does not prove the change, so the stored payment is checked for no longer
  // pointing to the stopped account.
  expect(db.value(sql, sales()[0]?.id)).not.toBe(cash.id)
})

test('an item of other cost that a colleague has deleted is refused, and then offered no more', async ({
  app,
  page,
}) => {
  const name = '停车费'
  const id = app.shops.web.insert('accountItems', { name })
  await signInAndOpenSale(app)
  await scanWithGun(page, GOODS.chips.barCode)
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, /其他费用/)
  await app.window.getByLabel('金额', { exact: true }).click()
  await enterOnKeypad(app, '5')
  await tap(app.window, /账目类型/)
  // A locator is looked up anew at each use, so this one also serves for the reopened list at the
  // end.
  const parking = app.window.getByRole('radio', { name })
  await parking.click()
  await tap(app.window, '确定')
  await tap(app.window, '关闭')
  app.shops.web.run('DELETE FROM accountItems WHERE id = ?', id)
  await tap(app.screen, '出售')
  await app.answer('请选择账目类型')
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, /其他费用/)
  await tap(app.window, /账目类型/)
  // Waiting for some other item first proves that the list has loaded. Otherwise the deleted item
  // could seem hidden merely because nothing was there yet.
  await expect(app.window.getByRole('radio').first()).toBeVisible()
  await expect(parking).toBeHidden()
})

test('who was moved to another shop sells there once her old warehouse is refused', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  const sales = watchSales(app)
  await signInAndOpenSale(app, 'salesperson')
  await scanWithGun(page, GOODS.chips.barCode)
  await expectDue(app, '6.50')
  const { id } = ACCOUNTS.salesperson
  // The move changes her home shop and also takes away the right to work with others, so the
  // warehouse chosen on the open screen is no longer hers.
  const move = 'UPDATE staff SET homeStoreId = ?, editOtherComStore = 0 WHERE id = ?'
  db.run(move, STOREHOUSES.south.storeId, id)
  await tap(app.screen, '出售')
  await app.answer(/仓库【.+】已停用或不再可用/)
  await tap(app.screen, '出售')
  // The refusal empties the choice and puts no other warehouse in its place. Selling again
  // therefore asks for one.
  await app.answer('请选择仓库！')
  await tap(app.screen, /^仓库 请选择/)
  await choose(app, STOREHOUSES.south.name)
  await expect(button(app.screen, /^仓库/)).toContainText(STOREHOUSES.south.name)
  await tap(app.screen, '出售')
  // The goods are short in the south warehouse, which is a question to confirm and not a refusal.
  await app.answer('商品库存不足，是否继续?', '继续出售')
  await expectSold(app)
  const sql = 'SELECT storehouseId FROM documents WHERE id = ?'
  expect(db.value(sql, sales()[0]?.id)).toBe(STOREHOUSES.south.id)
})

test('who holds a draft that a colleague has sold is told so, and not that its goods lack', async ({
  app,
}) => {
  const db = app.shops.web
  const { chips } = GOODS
  writeSetting(db, 'saleNegativeStore', 2)
  // The count leaves a single bag and the draft asks for one, so nothing is to spare once the
  // colleague has sold the draft.
  const left = { goodsId: chips.id, storehouseId: STOREHOUSES.main.id, number: 1 }
  bookCount(db, [left], ACCOUNTS.owner)
  const draft = { lines: [seedLine(chips, 1)], state: STATE.draft }
  const stored = readDocument(db, bookSale(db, draft, ACCOUNTS.owner))
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn: stored.ordersSn })
  await expectDue(app, '6.50')
  changeHeader(db, stored, { state: STATE.booked }, ACCOUNTS.owner)
  await tap(app.screen, '出售')
  // The check for a document handled by someone else has to win over the check of stock, or she
  // would be told of missing goods that this very order took.
  await app.answer(`${stored.ordersSn} 刚被其他人处理过`, '查看最新单据')
  await expectSold(app)
})

test('a draft that a colleague has sold or deleted is a draft no more in the list', async ({
  app,
}) => {
  const db = app.shops.web
  const drafted = () => {
    const draft = { lines: [seedLine(GOODS.chips, 1)], state: STATE.draft }
    const id = bookSale(db, draft, { id: ACCOUNTS.owner.id, time: Date.now() })
    return readDocument(db, id)
  }
  const [sold, deleted] = [drafted(), drafted()]
  // Rows are found by order number at the moment of use, so the same helper serves before and
  // after the list changes.
  const rowOf = ({ ordersSn }: typeof sold) =>
    app.screen.getByRole('listitem').filter({ hasText: ordersSn })
  await app.signIn()
  await openOrderList(app)
  await expect(rowOf(sold)).toContainText('草稿')
  // The list is already on screen and still calls this a draft. Only opening the row brings out
  // the new state, and the row has to be right on return.
  db.update('documents', sold.id, { state: STATE.booked })
  await rowOf(sold).click()
  await expect(app.screen).toContainText('该销售单已不是草稿，请在销售历史中查看')
  await app.pressBack()
  await expect(rowOf(sold)).not.toContainText('草稿')

  await expect(rowOf(deleted)).toContainText('草稿')
  deleteDraft(db, deleted, ACCOUNTS.owner)
  await rowOf(deleted).click()
  await expect(app.screen).toContainText('不存在')
  await app.pressBack()
  // The row that stays is awaited first, so the absence of the deleted one is judged on a list
  // that is really there.
  await expect(rowOf(sold)).toBeVisible()
  await expect(rowOf(deleted)).toHaveCount(0)
})
