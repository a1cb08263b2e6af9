/*
 * Drives returns and exchanges of goods from the screen down to the books: refunds, debts, stock,
 * batches, serial numbers, drafts and lost connections. A test usually books a sale directly in
 * the shop's database, makes the return on the screen, and reads the stored documents, balances or
 * stock again. The sign carries the direction: `needAmount` is negative when money goes to the
 * client and positive when an exchange collects from her, while the screen tells it by the label
 * 应退 or 应收. Sales that a return is to rest on are booked before the goods are entered, and a
 * watcher of returns is started before the first return is saved. A sale booked without `paid`
 * counts as paid in full.
 */
import type { Route } from '@playwright/test'
import { readClient } from '../../backend/books/clients'
import { readDocument, replaceDocument, revokeDocument } from '../../backend/books/documents'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import {
  CLIENTS,
  MILK_BATCHES,
  SPEAKER_SERIAL_NOS,
  STOREHOUSES,
} from '../../backend/books/seed/fixed'
import { readBatchStock, readSerialNos, readStock } from '../../backend/books/stock'
import type { NewLine } from '../../backend/books/types'
import { PAY_CODES } from '../../backend/documents/trades'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly } from '../../backend/session/rights'
import type { App } from '../support/app'
import { button, choose, field, flip, tap } from '../support/controls'
import { choosePictures, scanWithGun, showToCamera } from '../support/devices'
import { chooseFromMenu, orderHead } from '../support/orders'
import { choosePrinter, takePaper } from '../support/printer'
import {
  addByTap,
  chooseClient,
  enterOnKeypad,
  expectSold,
  lineOf,
  openNewSale,
  startMemberSale,
} from '../support/sale'
import { expect, test } from '../support/test'

const { chips, tissue, water, milk, speaker } = GOODS
const { plain } = CLIENTS
const { main } = STOREHOUSES
const SAVE_PATH = '/rejectWholesaleOrdersSave.ac'

/**
 * The shown amount has no sign, so a caller must name the direction too. The whole text is
 * compared, so `amount` needs its two decimals: '0.00', not '0'.
 */
const expectDue = (app: App, way: '应退' | '应收', amount: string) =>
  expect(app.screen.locator(`[aria-label="${way}"]`)).toHaveText(`¥${amount}`)

/**
 * Counts single pieces in the main warehouse alone. A box of water that goes out lowers it by 24.
 */
const stockOf = ({ shops }: App, { id }: { id: number }) =>
  readStock(shops.web, [id], main.id)(id).number

/**
 * Reads the sale back after booking, because the tests need its `id` and `ordersSn`.
 */
function sellToPlainClient({ shops }: App, ...lines: NewLine[]) {
  const id = bookSale(shops.web, { clientId: plain.id, lines }, { id: ACCOUNTS.owner.id })
  return readDocument(shops.web, id)
}

/** 5 at 10.00 each, of which she has paid 40.00. */
function sellPartlyPaid({ shops }: App) {
  const lines = [seedLine({ ...chips, price: 10 }, 5)]
  const sale = { clientId: plain.id, lines, paid: 40 }
  return readDocument(shops.web, bookSale(shops.web, sale, ACCOUNTS.owner))
}

/**
 * The user must be signed in already. It leaves the app on the new return, filled with the goods
 * of the sale.
 */
async function copyAsReturn(app: App, { ordersSn }: { ordersSn: string }) {
  await app.open('eventmenu.saleDetail', { ordersSn })
  await chooseFromMenu(app, '复制单据', '复制为退货单')
}

/** Its answer lists the returns that were made since. */
function watchReturns({ shops }: App) {
  // Taken once, when the watcher is made, so returns booked earlier stay out. The returned
  // function queries anew at each call and so sees a draft's later state. Drafts are listed as
  // well.
  const lastId = shops.web.value<number>('SELECT max(id) FROM documents')
  const sql = `SELECT id FROM documents WHERE kind = 'saleReturn' AND id > ? ORDER BY id`
  return () =>
    shops.web.all<{ id: number }>(sql, lastId).map(({ id }) => readDocument(shops.web, id))
}

async function openNewReturn(app: App) {
  await app.signIn()
  await tap(app.screen, /^销售退货/)
  // The zero amount shows that the empty return is up, so that a scan right after it is not lost.
  await expectDue(app, '应退', '0.00')
}

/**
 * The name has a space in it, which keeps this button apart from the 退货 button on a line. That one
 * turns the line into an exchange.
 */
const complete = (app: App) => app.screen.getByRole('button', { name: '退 货' }).click()
const expectReturned = (app: App) => app.expectState('eventmenu.saleReturnDetail')

test('a sale is copied as a return: batch and serial number come back, a gift for nothing', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  const { fresh } = MILK_BATCHES
  const serialNos = SPEAKER_SERIAL_NOS.slice(0, 1)
  const sale = sellToPlainClient(
    app,
    { ...seedLine(milk, 4), batchId: fresh.id },
    { ...seedLine(speaker, 1), serialNos },
    { ...seedLine(chips, 1), isGift: 1, trueAmount: 0 },
  )
  const returns = watchReturns(app)
  await app.signIn()
  await app.open('eventmenu.saleDetail', { ordersSn: sale.ordersSn })
  await expect(app.screen).toContainText(milk.name)
  await chooseFromMenu(app, '复制单据', '复制为退货单')
  await expectDue(app, '应退', '213.00')
  // The copy takes the batch and the serial number from the sale, so neither has to be chosen
  // again.
  await expect(lineOf(app, milk.name)).toContainText(`批次 ${fresh.batchSn}`)
  await tap(app.screen, '序列号 1/1')
  await expect(app.window.getByRole('checkbox')).toHaveText(serialNos)
  await tap(app.window, '确定')
  // Waiting starts before the tap, or the request could be gone by the time it is looked for.
  const saving = page.waitForRequest(/rejectWholesaleOrdersSave/)
  await complete(app)
  await app.answer('存在折后价为0商品', '直接提交')
  await expectReturned(app)
  // What was read of the sale is the app's own.
  expect((await saving).postDataJSON().order).not.toHaveProperty('source')

  // An array in `toMatchObject` must have the same length, so this also proves that one return was
  // made.
  expect(returns()).toMatchObject([{ sourceId: sale.id, needAmount: -213, realAmount: -213 }])
  // 4 were sold from the batch and 4 came back, so its stock is the seeded number again.
  expect(readBatchStock(db, fresh.id, main.id).number).toBe(fresh.number)
  expect(readSerialNos(db, speaker.id, main.id)).toEqual(SPEAKER_SERIAL_NOS)

  // This time a return is copied, not a sale. Batch and serial number are then left for the user
  // to choose.
  await chooseFromMenu(app, '复制单据', '复制为退货单')
  await expect(lineOf(app, milk.name)).toContainText('请选择批次')
  await expect(lineOf(app, speaker.name)).toContainText('序列号 0/1')
})

test('an unsaved return outlasts the copy of a sale, and is offered with the next new one', async ({
  app,
  page,
}) => {
  const sale = sellToPlainClient(app, seedLine({ ...chips, price: 10 }, 2))
  await openNewReturn(app)
  await scanWithGun(page, water.box.barCode)
  await expectDue(app, '应退', '45.00')
  // The reload cuts the return off before it is saved, which leaves it to be recovered.
  await page.reload()
  await app.expectState('eventmenu.main')
  // No question is answered here: the copy opens with its own 20.00 and must neither show nor
  // erase the unsaved 45.00.
  await copyAsReturn(app, sale)
  await expectDue(app, '应退', '20.00')
  await complete(app)
  await expectReturned(app)
  await tap(app.screen, '再开一单')
  await app.answer('检测到有未保存商品数据，是否恢复?', '恢复')
  await expectDue(app, '应退', '45.00')
})

test('a new client typed into a return does not take over the parcel of the one before', async ({
  app,
  page,
}) => {
  await openNewReturn(app)
  await scanWithGun(page, water.box.barCode)
  await tap(app.screen, /^发货方式/)
  await tap(app.window, '送车')
  await field(app.window, '收货人').fill('李梅')
  await tap(app.window, '确定')
  await chooseClient(app, plain.clientName)
  // A known client with 保留当前 keeps the recipient. A name that is not on file, typed below, must
  // clear it.
  await app.answer('客户重新做了选择', '保留当前')
  await expect(app.screen).toContainText('李梅')
  await app.screen.getByLabel('客户名称').fill('新来的张三')
  await tap(app.screen, /^发货方式/)
  await expect(app.toast).toContainText('新客户')
  await tap(app.window, '确定')
  await expect(app.screen).not.toContainText('李梅')
})

test('goods of a sale that have come back already are asked about, also of a walk-in', async ({
  app,
}) => {
  const lines = [seedLine({ ...chips, price: 10 }, 5)]
  const sourceId = bookSale(app.shops.web, { lines, paid: 50 }, ACCOUNTS.owner)
  await app.signIn()
  await copyAsReturn(app, readDocument(app.shops.web, sourceId))
  await expect(app.screen).toContainText('实退 ¥50.00')
  // Booked while the copy is already open, so the screen does not know of it when 退 货 is tapped.
  // All 5 have then come back, which leaves 可退0. The sale names no client, so the check has to go
  // by the sale itself.
  bookSale(app.shops.web, { kind: 'saleReturn', sourceId, lines, paid: 50 }, ACCOUNTS.owner)
  await complete(app)
  await app.answer('有超退商品，是否继续？', '取消')
  await expect(lineOf(app, chips.name)).toContainText('可退0')
})

test('what an earlier return has set off is paid out with the next', async ({ app }) => {
  // Leaves her 90.00 in debt from another sale. The refunds below must follow what was paid for
  // the copied sale, not her whole debt.
  const onCredit = { clientId: plain.id, lines: [seedLine({ ...chips, price: 10 }, 9)], paid: 0 }
  bookSale(app.shops.web, onCredit, ACCOUNTS.owner)
  const sale = sellPartlyPaid(app)
  await app.signIn()
  await copyAsReturn(app, sale)
  // Three taps take the quantity from 5 to 2. `left` is the number that remains after each tap.
  for (let left = 4; left >= 2; left--) await tap(lineOf(app, chips.name), '减少')
  await expectDue(app, '应退', '20.00')
  // 10.00 of the sale was never paid, and that part is set off first: of the 20.00 due, 10.00 is
  // paid out.
  await expect(app.screen).toContainText('实退 ¥10.00，本单未退 ¥10.00')
  await complete(app)
  await expectReturned(app)
  // It has lowered her debt, and nobody is to pay it out.
  await expect(orderHead(app)).toContainText('计入余额 ¥10.00')

  await copyAsReturn(app, sale)
  for (let left = 4; left >= 3; left--) await tap(lineOf(app, chips.name), '减少')
  await expectDue(app, '应退', '30.00')
  // The unpaid 10.00 was used up by the first return, so the next 3 pieces are refunded in full.
  // Together that is 10.00 + 30.00, exactly the 40.00 she had paid.
  await expect(app.screen).toContainText('实退 ¥30.00')
})

test('a return asks before it pays out what its sale has lost since it was a draft', async ({
  app,
}) => {
  const db = app.shops.web
  const sale = sellToPlainClient(app, seedLine({ ...chips, price: 10 }, 5))
  const returns = watchReturns(app)
  await app.signIn()
  await copyAsReturn(app, sale)
  await expect(app.screen).toContainText('实退 ¥50.00')
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('保存成功！')

  await app.open('eventmenu.saleReturnEdit', { ordersSn: returns()[0]?.ordersSn })
  await expect(app.screen).toContainText('无欠款')
  // Takes the payments off the sale while the draft still says 实退 ¥50.00. That refund was right
  // when the draft was saved, so it has to be compared with the sale again on completion.
  replaceDocument(db, sale, { ...sale, payments: [] }, ACCOUNTS.owner)
  await complete(app)
  await app.answer('有 ¥50.00 未收或由余额抵扣。本单实退应为 ¥0.00，现在是 ¥50.00', '取消')
  await expect(app.screen).toContainText('本单未退 ¥50.00')
  await expect(app.screen).toContainText('欠款 ¥50.00')
  // The sale is read again because it was just replaced, and `sale` still holds its earlier
  // content.
  revokeDocument(db, readDocument(db, sale.id), ACCOUNTS.owner)
  await complete(app)
  await app.answer('原销售单已撤销', '取消')
  await app.expectState('eventmenu.saleReturnEdit')
})

test('what was not paid of a sale is neither due nor left open to another client', async ({
  app,
}) => {
  const sale = sellPartlyPaid(app)
  await app.signIn()
  await copyAsReturn(app, sale)
  await expect(app.screen).toContainText('本单未退 ¥10.00')
  await chooseClient(app, CLIENTS.prepaid.clientName)
  await app.answer('是否需要重新刷新明细价格', '保留当前')
  // The sale came to 50.00 with 40.00 paid. Another client did not run up the open 10.00, so it is
  // neither refunded to her nor shown as owed.
  await expectDue(app, '应退', '40.00')
  await expect(app.screen).toContainText('实退 ¥40.00')

  await app.page.reload()
  await app.expectState('eventmenu.main')
  await app.open('eventmenu.saleReturnEdit')
  await app.answer('检测到有未保存商品数据，是否恢复?', '恢复')
  await tap(lineOf(app, chips.name), '减少')
  // The 40.00 is spread over 5 pieces at 8.00, so one piece less gives 32.00. The reload must not
  // bring back the price of 10.00.
  await expectDue(app, '应退', '32.00')
})

test('a return that has grown since it was a draft pays out what was paid for all of its goods', async ({
  app,
  page,
}) => {
  const sale = sellPartlyPaid(app)
  // Covers the box scanned later, so that completing raises no question about goods she did not
  // buy.
  sellToPlainClient(app, seedLine({ ...water, ...water.box, price: 45 }, 1))
  const returns = watchReturns(app)
  await app.signIn()
  await copyAsReturn(app, sale)
  for (let left = 4; left >= 1; left--) await tap(lineOf(app, chips.name), '减少')
  // One piece is left, worth 10.00, and the unpaid 10.00 swallows all of it. The draft therefore
  // starts with nothing paid out.
  await expect(app.screen).toContainText('本单未退 ¥10.00')
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('保存成功！')

  await app.open('eventmenu.saleReturnEdit', { ordersSn: returns()[0]?.ordersSn })
  // Four taps bring the quantity from 1 back to 5.
  for (let more = 2; more <= 5; more++) await tap(lineOf(app, chips.name), '增加')
  await expectDue(app, '应退', '50.00')
  await expect(app.screen).toContainText('本单未退 ¥10.00')
  await scanWithGun(page, water.box.barCode)
  await expectDue(app, '应退', '95.00')
  // The box was paid for in full, so the open part stays at 10.00 while the amount due grows by
  // 45.00. What is paid out is 95.00 − 10.00 = 85.00.
  await expect(app.screen).toContainText('本单未退 ¥10.00')
  await complete(app)
  await expectReturned(app)
  expect(returns()).toMatchObject([{ sourceId: sale.id, needAmount: -95, realAmount: -85 }])
})

test('an exchange that collects is a draft first; detail, paper, debt and stock agree', async ({
  app,
  page,
}) => {
  sellToPlainClient(
    app,
    seedLine({ ...chips, price: 10 }, 3),
    seedLine({ ...water, ...water.box, price: 45.5 }, 1),
  )
  // Read after the sale is booked, so the differences below come from the exchange alone.
  const [chipsBefore, waterBefore] = [stockOf(app, chips), stockOf(app, water)]
  const returns = watchReturns(app)
  await openNewReturn(app)
  await chooseClient(app, plain.clientName)
  await expect(app.screen).toContainText('无欠款')
  await scanWithGun(page, chips.barCode, chips.barCode, chips.barCode, water.box.barCode)
  // 3 × 10.00 + 45.50, the prices of her earlier sale.
  await expectDue(app, '应退', '75.50')
  await tap(lineOf(app, water.name), '退货')
  // The box now goes out instead of coming in: 45.50 − 30.00 = 15.50, and the direction turns to
  // 应收.
  await expectDue(app, '应收', '15.50')
  await tap(app.screen, '添加商品')
  await expect(app.window).toContainText(/应收\s*¥15\.50/)
  await expect(app.window.getByRole('listitem').filter({ hasText: water.name })).toContainText(
    '换货',
  )
  await tap(app.window, '选好了')
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, /抹零/)
  await enterOnKeypad(app, '0.5')
  await tap(app.window, '实收金额')
  await enterOnKeypad(app, '10')
  await tap(app.window, '草稿')
  await expect(app.toast).toContainText('保存成功！')
  // A draft must leave the stock alone. It moves on completion.
  expect(stockOf(app, chips)).toBe(chipsBefore)

  await app.open('eventmenu.saleReturnList')
  await app.screen.getByText(returns()[0]?.ordersSn ?? '').click()
  await expectDue(app, '应收', '15.00')
  await expect(lineOf(app, water.name)).toContainText('换货')
  await complete(app)
  await expectReturned(app)

  await expect(orderHead(app)).toContainText('欠款 ¥5.00')
  await expect(app.screen).toContainText('应收金额¥15.00')
  await expect(app.screen).toContainText('实收金额现金 ¥10.00')
  // 15.50 less 0.50 wiped off is 15.00. With 10.00 received, 5.00 stays as her debt, which the
  // balance below repeats as a positive number.
  expect(returns()).toMatchObject([{ state: 2, needAmount: 15, realAmount: 10 }])
  expect(readClient(app.shops.web, plain.id).balance).toBe(5)
  expect([stockOf(app, chips), stockOf(app, water)]).toEqual([chipsBefore + 3, waterBefore - 24])

  await tap(app.screen, '打印')
  await choosePrinter(app)
  const [paper] = await takePaper(app)
  // `\D*` allows text but no other number between a label and its amount, and the `s` flag lets
  // `.*` run across lines. The labels must also come in this order.
  expect(paper).toMatch(/退货金额\D*30\.00.*换货金额\D*45\.50.*应收金额\D*15\.00/s)
  expect(paper).toMatch(/实收金额\D*10\.00.*本单欠款\D*5\.00.*累计欠款\D*5\.00/s)
})

test('points pay for a part of the exchange goods, and a pay code for the rest', async ({
  app,
  page,
}) => {
  const { member } = CLIENTS
  const returns = watchReturns(app)
  await openNewReturn(app)
  await chooseClient(app, member.clientName)
  await expect(app.screen).toContainText('积分 3150')
  await scanWithGun(page, chips.barCode, water.box.barCode)
  await tap(lineOf(app, water.name), '退货')
  await expectDue(app, '应收', '34.67')
  await tap(app.screen, /优惠\/收款/)
  await flip(app.window, '积分抵现')
  await tap(app.window, '扫码收款')
  // Looked up in the payment window, where `complete` would search the screen.
  await app.window.getByRole('button', { name: '退 货' }).click()
  // The question is answered before the pay code is shown, so nothing is collected for a return
  // she might still call off.
  await app.answer('有超退商品', '继续退货')
  await showToCamera(page, PAY_CODES.paid)
  await expectReturned(app)
  // Points cover 31.00 of the 34.67, and the pay code collects the remaining 3.67.
  expect(returns()).toMatchObject([
    { state: 2, promotionAmount: 31, needAmount: 3.67, realAmount: 3.67 },
  ])
})

test('an exchange asks before it gives away what points have paid', async ({ app, page }) => {
  await startMemberSale(app)
  await tap(app.screen, /优惠\/收款/)
  await flip(app.window, '积分抵现')
  await tap(app.window, '出售')
  await expectSold(app)
  await chooseFromMenu(app, '复制单据', '复制为退货单')
  // The order was 81.70, of which points paid 31.00. The refund is limited to the 50.70 paid in
  // money.
  await expectDue(app, '应退', '50.70')
  await scanWithGun(page, tissue.barCode, tissue.barCode, tissue.barCode)
  await expectDue(app, '应退', '104.58')
  await tap(lineOf(app, tissue.name), '退货')
  // Three tissues come to 104.58 − 50.70 = 53.88, which is 3.18 more than the refund. The screen
  // still shows 应退 0.00, and the missing 3.18 is asked about on completion.
  await expectDue(app, '应退', '0.00')
  await complete(app)
  await app.answer('还应向客户收 ¥3.18', '取消')
  await app.expectState('eventmenu.saleReturnEdit')
})

test('returning more than was bought asks, and then shows what may come back', async ({
  app,
  page,
}) => {
  // One bottle short of the box of 24 that is scanned below.
  sellToPlainClient(app, seedLine(water, 23))
  const returns = watchReturns(app)
  await openNewReturn(app)
  await app.screen.getByLabel('客户名称').fill(plain.clientName)
  // Leaving the field is what makes the typed name count. 无欠款 then shows that she was recognised
  // as a client on file.
  await app.screen.getByLabel('客户名称').blur()
  await expect(app.screen).toContainText('无欠款')
  await scanWithGun(page, water.box.barCode)
  await expect(lineOf(app, water.name)).toBeVisible()
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('保存成功！')
  // Saving a draft does not check the quantity. The check belongs to completing it.
  await expect(app.screen).not.toContainText('超退')

  await complete(app)
  await app.answer('有超退商品，是否继续？', '取消')
  await expect(lineOf(app, water.name)).toContainText('可退23瓶')
  expect(returns()).toMatchObject([{ state: 1 }])

  const answerWithoutNumber = async (route: Route) => {
    // Passes the request on, so the return is really saved, and then hides the result: the page
    // gets a success without an order number. The app must still find its way to the detail screen
    // and leave one return behind.
    await route.fetch()
    await route.fulfill({ json: { statusCode: 1 } })
  }
  await page.route(`**${SAVE_PATH}*`, answerWithoutNumber, { times: 1 })
  await complete(app)
  await app.answer('有超退商品，是否继续？', '继续退货')
  await expectReturned(app)
  await expect(orderHead(app)).toContainText('¥45.00')
  expect(returns()).toMatchObject([{ state: 2, needAmount: -45 }])
})

test('a return into a new batch loses its answer, is booked once, and waits for its picture', async ({
  app,
  page,
}) => {
  const returns = watchReturns(app)
  await openNewReturn(app)
  await scanWithGun(page, tissue.barCode, milk.barCode)
  await tap(app.screen, '请选择批次')
  await tap(app.window, '新增批次')
  await field(app.window, '批次号').fill('TH01')
  await expect(app.window).toContainText('180天')
  await tap(app.window, '确定')
  await expect(lineOf(app, milk.name)).toContainText('批次 TH01')
  await tap(app.screen, /图片/)
  await tap(app.screen, /添加图片/)
  await choosePictures(page, () => tap(app.window, /相册/))
  await expect(app.screen.getByRole('button', { name: '查看图片' })).toBeVisible()
  await app.pressBack()

  // Two separate failures are prepared: the save arrives but its answer does not, and the picture
  // upload never arrives. The first must not book the return twice, the second must not lose the
  // picture.
  await app.loseNextAnswer(SAVE_PATH)
  await app.loseNextRequest('/uploadOrdersImage.ac')
  await complete(app)
  await tap(app.screen, '重新上传')
  await expectReturned(app)
  await expect(app.screen.getByRole('button', { name: '查看图片' })).toBeVisible()
  const batchId = app.shops.web.value(`SELECT id FROM batches WHERE batchSn = 'TH01'`)
  // The empty object accepts any first line, here the tissue. It keeps the milk in second place,
  // where the batch id is compared.
  expect(returns()).toMatchObject([{ needAmount: -22.4, lines: [{}, { batchId }] }])

  await tap(app.screen, '再开一单')
  await expectDue(app, '应退', '0.00')
  // A finished return leaves nothing to recover, so the new one opens without a question.
  await expect(app.dialog).toBeHidden()
})

test('a cut-off return comes back as a return only, with its warehouse, batch and payments', async ({
  app,
  page,
}) => {
  const { backRoom } = STOREHOUSES
  const { old: usedUp } = MILK_BATCHES
  // Sells the whole batch, so that none of it is in stock. A return must still be able to choose
  // it. The sale names no client, which is why the return for `plain` counts as 超退 below.
  const lines = [{ ...seedLine(milk, usedUp.number), batchId: usedUp.id }]
  bookSale(app.shops.web, { lines }, ACCOUNTS.owner)
  const returns = watchReturns(app)
  await openNewReturn(app)
  await chooseClient(app, plain.clientName)
  await expect(app.screen).toContainText('无欠款')
  await scanWithGun(page, milk.barCode)
  await tap(app.screen, '请选择批次')
  await app.window.getByRole('radio', { name: usedUp.batchSn }).click()
  await tap(app.screen, /^仓库/)
  await choose(app, backRoom.name)
  await expect(lineOf(app, milk.name)).toContainText(`批次 ${usedUp.batchSn}`)

  await tap(app.screen, /优惠\/退款/)
  await tap(app.window, /组合退款/)
  await tap(app.window.getByRole('group', { name: '退款2' }), '实退金额')
  await enterOnKeypad(app, '1')
  await scanWithGun(page, chips.barCode)
  await expect(app.screen).toContainText('实退 ¥10.00')
  await tap(app.screen, /优惠\/退款/)
  await tap(app.window, '切换为收款')
  await app.answer('切换后填写的金额为【收款金额】', '确认')
  // The goods are worth 10.00 to her. Once the 10.00 paid out becomes 10.00 taken in, she is owed
  // both: 20.00.
  await expect(app.window).toContainText('本单未退 ¥20.00')

  await page.reload()
  // A new sale must neither offer the cut-off return nor take over its warehouse.
  await openNewSale(app)
  await expect(app.screen).toContainText(`仓库 ${main.name}`)
  await app.pressBack()
  await tap(app.screen, /^销售退货/)
  await app.answer('检测到有未保存商品数据，是否恢复?', '恢复')
  await expect(app.screen).toContainText('本单未退 ¥20.00')
  await complete(app)
  await app.answer('有超退商品', '继续退货')
  await expect(orderHead(app)).toContainText('计入余额 ¥20.00')
  // The opposite signs show the swap survived the reload: 10.00 due to her, and yet 10.00
  // received.
  expect(returns()).toMatchObject([{ needAmount: -10, realAmount: 10 }])
  expect(readBatchStock(app.shops.web, usedUp.id, backRoom.id).number).toBe(1)

  await tap(app.screen, '再开一单')
  // The warehouse chosen for the last return is the default of the next, unlike for the sale
  // above.
  await expect(app.screen).toContainText(`仓库 ${backRoom.name}`)
})

test('a sold serial number is scanned back, and one in stock goes in exchange', async ({
  app,
  page,
}) => {
  const [sold = '', stocked = ''] = SPEAKER_SERIAL_NOS
  sellToPlainClient(app, { ...seedLine(speaker, 1), serialNos: [sold] })
  await openNewReturn(app)
  await chooseFromMenu(app, '扫码设置')
  await flip(app.window, '扫序列号')
  await tap(app.window, '关闭')
  await scanWithGun(page, sold)
  // A sold serial number alone does not bring its goods onto the return. They have to be added
  // first.
  await expect(app.toast).toContainText('退回的商品请先添加')
  await addByTap(app, speaker.name)
  // The first scan takes the sold one back, the second gives out the one in stock, and the third
  // repeats the first and must change nothing.
  await scanWithGun(page, sold, stocked, sold)
  await expect(app.toast).toContainText(`${sold} 已加入`)
  await expect(app.screen).toContainText('退货数量 1，换货数量 1')
  await complete(app)
  await expectReturned(app)
  expect(readSerialNos(app.shops.web, speaker.id, main.id)).toEqual(
    SPEAKER_SERIAL_NOS.filter((serialNo) => serialNo !== stocked),
  )
  await tap(app.screen, '查看序列号（2）')
  // `[^换]*` forbids another 换 in between, so the number has to stand under the heading for
  // exchanged goods.
  await expect(app.window).toContainText(new RegExp(`换货[^换]*${stocked}`))
})

test('the batch check takes off what the warehouse lacks, unless it fails', async ({
  app,
  page,
}) => {
  const { fresh } = MILK_BATCHES
  // Counts requests that store the chosen warehouse. Opening the list and closing it again must
  // not add one, so a single choice later on leaves the count at 1.
  let rememberedDepots = 0
  page.on('request', (request) => {
    if (request.postData()?.includes('rejectOrdersList.depot')) rememberedDepots++
  })
  await openNewReturn(app)
  await tap(app.screen, /^仓库/)
  await tap(app.window, '关闭')
  await scanWithGun(page, milk.barCode)
  await tap(app.screen, '请选择批次')
  await app.window.getByRole('radio', { name: fresh.batchSn }).click()
  // Turned into an exchange because goods that go out need stock in the batch.
  await tap(lineOf(app, milk.name), '退货')
  await chooseFromMenu(app, '核对批次')
  await expect(app.toast).toHaveText('已按当前仓库核对批次')
  await expect(lineOf(app, milk.name)).not.toContainText('库存不足')
  await tap(app.screen, /^仓库/)
  await choose(app, STOREHOUSES.backRoom.name)
  await expect(lineOf(app, milk.name)).toContainText(`批次 ${fresh.batchSn} 库存不足`)
  // Loses one request. That check must keep the batch, as a failed answer says nothing about
  // stock, and the next one gets through and takes it off.
  await app.loseNextRequest('/batchQueryGoodsBatch.ac')
  await chooseFromMenu(app, '核对批次')
  await expect(app.toast).toContainText('网络')
  await expect(lineOf(app, milk.name)).toContainText(`批次 ${fresh.batchSn}`)
  await chooseFromMenu(app, '核对批次')
  await expect(app.toast).toContainText('1 行商品的批次在当前仓库不可用')
  await expect(lineOf(app, milk.name)).toContainText('请选择批次')
  expect(rememberedDepots).toBe(1)
})

test('without price rights and with nothing paid by default, a wipe-zero lessens what is owed to her', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  const userId = ACCOUNTS.salesperson.id
  grantOnly(db, userId, [
    'wholesaleRejectOrderEdit',
    'wholesaleRejectOrderView',
    'wholesaleOrderChangePriceByUnitPrice',
  ])
  // Set before signing in. With it the return starts with nothing paid out, hence `realAmount` 0
  // at the end.
  db.run(`REPLACE INTO userConfig VALUES (?, 'businessConfig', '{"zeroPaid":1}')`, userId)
  sellToPlainClient(app, seedLine({ ...chips, price: 10 }, 1))
  const returns = watchReturns(app)
  await app.signIn('salesperson')
  await app.open('eventmenu.saleReturnEdit', {})
  await chooseClient(app, plain.clientName)
  await expect(app.screen).not.toContainText('可输入名称')
  await scanWithGun(page, chips.barCode)
  await lineOf(app, chips.name).getByText(chips.name).click()
  await expect(button(app.window, '销售价')).toBeDisabled()
  await tap(app.window, '确定')
  await tap(app.screen, /优惠\/退款/)
  await tap(app.window, /抹零/)
  await enterOnKeypad(app, '0.5')
  await tap(app.window, '退货')
  await expectReturned(app)
  expect(returns()).toMatchObject([{ wipeZero: 0.5, realAmount: 0 }])
  // A negative balance is money owed to her. Wiping off 0.5 makes it smaller: a return of 10.00
  // leaves −9.50.
  expect(readClient(db, plain.id).balance).toBe(0.5 - (returns()[0]?.totalAmount ?? 0))
})
