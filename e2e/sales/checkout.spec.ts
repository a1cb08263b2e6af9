/*
 * Drives the retail till from scanning to payment and checks both the screen and what is stored in
 * the retail shop. Most tests start from the same basket of 51.50, then hold it, pay it or disturb
 * it with slow, lost or conflicting requests. Payments by code get the closest look: a trade may
 * be refused, stay open or be paid while the cashier is elsewhere, and the sale must still be
 * booked once. The list from watching the sales is read again at each call, so the same function
 * serves before and after a step.
 */
import type { Page } from '@playwright/test'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { readDocument } from '../../backend/books/documents'
import { CLIENTS, SETTLEMENT_ACCOUNTS } from '../../backend/books/seed/fixed'
import { waitingLines } from '../../backend/books/stock'
import { STATE } from '../../backend/books/types'
import { PAY_CODES, payTrade, tradesOf } from '../../backend/documents/trades'
import { writeSetting } from '../../backend/frame/settings'
import { ACCOUNTS } from '../../backend/session/accounts'
import type { App } from '../support/app'
import { button, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { allKept } from '../support/kept'
import { loseCharge } from '../support/onlinePayment'
import { chooseFromMenu } from '../support/orders'
import {
  chooseClient,
  enterOnKeypad,
  expectDue,
  lineOf,
  SAVE_PATH,
  signInAndOpenSale,
  watchSales,
} from '../support/sale'
import { expect, test } from '../support/test'

const { water, chips } = GOODS

/** A basket of 51.50 in the retail shop. Gives the sales that are made from now on. */
async function ringUp(app: App) {
  // Watching starts before the basket is rung up, so that sales made by the steps that follow are
  // seen.
  const sales = watchSales(app, 'retail')
  await signInAndOpenSale(app, 'retailer')
  await app.expectState('eventmenu.saleEditForRetail')
  await scanWithGun(app.page, water.box.barCode, chips.barCode)
  await expectDue(app, '51.50')
  return sales
}

const wayOf = (app: App, name: string) => app.window.getByRole('group', { name })
/**
 * The label starts with 确认 or 扫码, and the rest of it lists the accounts with their amounts, which
 * is what the tests read.
 */
const payButton = (app: App) => button(app.window, /^(确认|扫码)收款/)
const expectDone = (app: App) => app.expectState('eventmenu.saleSuccessModal')

/**
 * An emptied amount still has to be confirmed, or the keypad would stay open over the panel.
 */
async function emptyOnKeypad(app: App) {
  await tap(app.window, '清除')
  await tap(app.window, '确定')
}

/**
 * Sorting by position gives the payments in a fixed order, so the tests can compare whole lists.
 * An unknown id finds no rows.
 */
const paymentsOf = ({ shops }: App, id?: number) =>
  shops.retail.all(
    `SELECT name, amount FROM documentPayments JOIN accounts ON accounts.id = accountId
    WHERE documentId = ? ORDER BY position`,
    id,
  )

test('a basket is held, taken up again and paid from two accounts', async ({ app, page }) => {
  const sales = await ringUp(app)
  // The listener has to be in place before the first hold, since the test ends by comparing the
  // save types in order.
  const saveTypes: string[] = []
  page.on('request', (request) => {
    if (request.url().includes(SAVE_PATH)) saveTypes.push(request.postDataJSON().saveType)
  })
  async function holdAndTakeUp(amount: string) {
    await tap(app.screen, '挂单')
    await expectDue(app, '0.00')
    await tap(app.screen, /取单/)
    await app.window.getByText(`¥${amount} · 散客`).click()
    await expectDue(app, amount)
  }
  await tap(app.screen, '收款')
  // Takes 0.50 off, so the basket is held at 51.00. Adding chips at 6.50 drops the wipe again:
  // 51.50 + 6.50 = 58.00.
  await tap(app.window, '抹角')
  await tap(app.window, '关闭')
  await holdAndTakeUp('51.00')
  await scanWithGun(page, chips.barCode)
  await expectDue(app, '58.00')
  await holdAndTakeUp('58.00')

  await tap(app.screen, '收款')
  await expect(wayOf(app, '余额支付')).toHaveCount(0)
  await tap(wayOf(app, '微信收款'), /^微信收款/)
  await tap(wayOf(app, '微信收款'), '实收金额')
  await enterOnKeypad(app, '20')
  await tap(wayOf(app, '现金'), '实收金额')
  // With cash emptied, the 20 just typed for 微信收款 stands, and 58 - 20 = 38 shows as owed.
  await emptyOnKeypad(app)
  await expect(payButton(app)).toHaveText(/微信收款¥20.00\s+欠款¥38.00/)
  await tap(wayOf(app, '现金'), '实收金额')
  // Now cash is the amount typed last, so 微信收款 takes the rest: 58 - 20 = 38. Emptying cash again
  // hands it the full 58.
  await enterOnKeypad(app, '20')
  await expect(payButton(app)).toContainText('现金¥20.00 微信收款¥38.00')
  await tap(wayOf(app, '现金'), '实收金额')
  await emptyOnKeypad(app)
  await expect(payButton(app)).toHaveText('确认收款微信收款¥58.00')
  await tap(wayOf(app, '现金'), '实收金额')
  await enterOnKeypad(app, '20')
  await expect(payButton(app)).toContainText('现金¥20.00 微信收款¥38.00')
  // Cash and 微信收款 are both in use, so a third account is refused.
  await tap(wayOf(app, '支付宝'), '实收金额')
  await expect(app.toast).toContainText('最多设置两种支付方式')

  await tap(app.window, '关闭')
  await tap(lineOf(app, chips.name), '减少')
  await expectDue(app, '51.50')
  await tap(app.screen, '收款')
  // The split outlives closing the panel and changing the basket: cash stays at 20 and 微信收款
  // shrinks to 51.50 - 20 = 31.50.
  await expect(payButton(app)).toContainText('现金¥20.00 微信收款¥31.50')
  await payButton(app).click()
  await expectDone(app)

  // Two holds and one sale, yet a single sale is left in the list below.
  expect(saveTypes).toEqual(['insert', 'insert', 'confirm'])
  expect(sales()).toMatchObject([{ state: STATE.booked, needAmount: 51.5 }])
  expect(paymentsOf(app, sales()[0]?.id)).toEqual([
    { name: '现金', amount: 20 },
    { name: '微信收款', amount: 31.5 },
  ])
  await tap(app.screen, '再开一单')
  await expectDue(app, '0.00')
})

/**
 * Delays the app's requests by 300 ms, which leaves time to scan while a hold is still under way.
 * Falling back instead of continuing lets handlers that were registered earlier have their turn.
 */
const slowDown = (page: Page) =>
  page.route(/\.ac/, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 300))
    await route.fallback()
  })

test('what is scanned after the tap on 挂单 is the next client’s, unless nothing was held', async ({
  app,
  page,
}) => {
  const sales = await ringUp(app)
  await slowDown(page)
  await scanWithGun(page, chips.barCode)
  await tap(app.screen, '挂单')
  // The second tap must not store a second sale. The list below has to match in length too, so it
  // would show one.
  await tap(app.screen, '挂单')
  await scanWithGun(page, water.barCode)
  // The water lands in a new basket at 2.00, while the chips scanned before the tap are in the
  // held one: 51.50 + 6.50 = 58.
  await expectDue(app, '2.00')
  expect(sales()).toMatchObject([{ state: STATE.draft, needAmount: 58 }])

  await app.loseNextRequest(SAVE_PATH)
  await tap(app.screen, '挂单')
  // Her client's pay code does not pay for this basket.
  await scanWithGun(page, chips.barCode, PAY_CODES.paid)
  // The hold failed, so the chips join the basket that is still open: 2.00 + 6.50 = 8.50. The pay
  // code scanned after them is dropped, and no sale is added.
  await expectDue(app, '8.50')
  await app.settle()
  await app.expectState('eventmenu.saleEditForRetail')
  expect(sales()).toHaveLength(1)

  await scanWithGun(page, '4006381333931')
  await tap(app.screen, '挂单')
  await scanWithGun(page, water.barCode)
  // The code of unknown goods brings up a question while the hold is pending. Coming back from the
  // goods form, the basket still has its 8.50 plus the water scanned meanwhile.
  await app.answer('是否前往新增此商品？', '前往新增')
  await app.expectState('eventmenu.goodEdit')
  await app.pressBack()
  await expectDue(app, '10.50')
})

test('what is scanned while a basket is held goes along where that is opened anew', async ({
  app,
  page,
}) => {
  const sales = await ringUp(app)
  await tap(app.screen, '挂单')
  await expectDue(app, '0.00')
  // The defaults satisfy the types when the list is empty; the next steps need the sale that was
  // just held.
  const { id = 0, ordersSn } = sales()[0] ?? {}
  await app.open('eventmenu.saleEditForRetail', { ordersSn })
  await expectDue(app, '51.50')
  await slowDown(page)
  // Changes the stored version under the open basket, so the hold is refused as changed by someone
  // else. The water scanned meanwhile stays with this basket: 51.50 + 2.00 = 53.50.
  app.shops.retail.run('UPDATE documents SET optimisticLockVersion = 1 WHERE id = ?', id)
  await tap(app.screen, '挂单')
  await scanWithGun(page, water.barCode)
  await app.answer('刚被其他人修改，请核对后再提交')
  await expectDue(app, '53.50')

  // Now the document is gone altogether. The basket becomes a new one and takes the second water
  // along, at 55.50.
  app.shops.retail.run('DELETE FROM documents WHERE id = ?', id)
  await tap(app.screen, '挂单')
  await scanWithGun(page, water.barCode)
  await app.answer('已被删除', '转为新单据')
  await expectDue(app, '55.50')
})

test('while a basket is being held, what lies over the till has its own codes', async ({
  app,
  page,
}) => {
  const sales = watchSales(app, 'retail')
  const sql = 'UPDATE goodsUnits SET barCode = ? WHERE goodsId = ?'
  // Tissue gets the code of chips, so one scan matches two goods and the till has to ask which is
  // meant.
  app.shops.retail.run(sql, chips.barCode, GOODS.tissue.id)
  await signInAndOpenSale(app, 'retailer')
  await scanWithGun(page, GOODS.speaker.barCode)
  await expect(app.screen).toContainText('序列号 0/1')

  let answerLookUp = () => {}
  // The promise runs its function at once, so the resolver is in place before the route can need
  // it. Until it is called, the look-up by code stays unanswered and the hold has to wait for it.
  const isAnswered = new Promise<void>((resolve) => (answerLookUp = resolve))
  await page.route(/optimizeSearchByBarcode/, (route) => isAnswered.then(() => route.fallback()))
  await scanWithGun(page, chips.barCode)
  await tap(app.screen, '挂单')
  // A link leads there, such as a push.
  await app.open('eventmenu.storeTab')
  // The store tab lies over the till here, so the code goes into its search box and not into the
  // waiting basket.
  await scanWithGun(page, water.barCode)
  await expect(app.screen.getByRole('searchbox')).toHaveValue(water.barCode)
  await app.pressBack()
  await tap(app.screen, '序列号 0/1')
  const serialNo = app.window.getByRole('checkbox').first()
  // The same holds for the window with serial numbers: scanning one ticks it there.
  await scanWithGun(page, (await serialNo.textContent()) ?? '')
  await expect(serialNo).toBeChecked()
  await tap(app.window, '确定')

  answerLookUp()
  await expect(app.window).toContainText('请选择商品')
  // Scanned while the choice between the two goods is open, yet it belongs to the next basket,
  // which therefore shows 2.00 once the choice is made.
  await scanWithGun(page, water.barCode)
  await app.window.getByText(chips.name).click()
  await expectDue(app, '2.00')
  expect(sales()).toMatchObject([{ state: STATE.draft }])
})

test('small change is wiped, never below 0, and a walk-in pays the rest', async ({ app, page }) => {
  const sales = await ringUp(app)
  await tap(app.screen, '收款')
  await tap(app.window, '抹角')
  await expect(payButton(app)).toContainText('现金¥51.00')
  // Changing the basket drops the wipe of 0.50, hence 58.00 and not 57.50.
  await scanWithGun(page, chips.barCode)
  await expectDue(app, '58.00')

  await tap(app.screen, '收款')
  await tap(app.window, '自定义抹零')
  // One more than the amount due, which would make the sale negative.
  await enterOnKeypad(app, '59')
  await expect(page.getByText('抹零金额不可大于58')).toBeVisible()
  await tap(app.window, '关闭')
  await tap(app.window, '指定金额')
  // Naming 56 as the final amount is stored as a wipe of 58 - 56 = 2.
  await enterOnKeypad(app, '56')
  await expect(payButton(app)).toContainText('现金¥56.00')

  await tap(app.window, '置零')
  // Nothing is received now, and a walk-in cannot owe the rest, so the sale is stopped. Tapping
  // cash fills in the full 56 again.
  await payButton(app).click()
  await app.answer('实收合计应等于单据合计')
  await tap(wayOf(app, '现金'), /^现金/)
  await payButton(app).click()
  await expectDone(app)
  expect(sales()).toMatchObject([{ wipeZero: 2, needAmount: 56, realAmount: 56 }])
})

test('cash and a scan: the first code is refused, the second pays', async ({ app, page }) => {
  const sales = await ringUp(app)
  await tap(app.screen, '收款')
  await tap(wayOf(app, 'Tavrel支付'), '实收金额')
  // The amount typed for the scan leaves the rest to cash: 51.50 - 40 = 11.50.
  await enterOnKeypad(app, '40')
  await expect(payButton(app)).toContainText('现金¥11.50 Tavrel支付¥40.00')
  await scanWithGun(page, PAY_CODES.closed)
  await expect(app.window).toContainText('交易超时/余额不足.')
  // The order is stored as a draft before the charge succeeds, and a refused code leaves it so.
  // The second code books that same order.
  expect(sales()).toMatchObject([{ state: STATE.draft }])
  await scanWithGun(page, PAY_CODES.paid)
  await expectDone(app)
  expect(sales()).toMatchObject([{ state: STATE.booked, realAmount: 51.5 }])
  expect(paymentsOf(app, sales()[0]?.id)).toContainEqual({ name: 'Tavrel支付', amount: 40 })
})

test('a scan that fails is given up for cash, on the same order', async ({ app, page }) => {
  const sales = await ringUp(app)
  await scanWithGun(page, PAY_CODES.closed)
  await expect(app.window).toContainText('交易超时/余额不足.')
  await tap(app.window, '关闭')
  await tap(app.screen, '收款')
  await tap(wayOf(app, '现金'), /^现金/)
  await payButton(app).click()
  await expectDone(app)
  // One entry in the list means that the refused scan left no second order behind, and the
  // payments show cash alone.
  expect(sales()).toMatchObject([{ state: STATE.booked }])
  expect(paymentsOf(app, sales()[0]?.id)).toEqual([{ name: '现金', amount: 51.5 }])
})

test('a pay code on the basket sells it at once', async ({ app, page }) => {
  const sales = await ringUp(app)
  // The payment panel is not opened first: the code is scanned on the basket itself and the full
  // amount goes to that account.
  await scanWithGun(page, PAY_CODES.paid)
  await expectDone(app)
  expect(paymentsOf(app, sales()[0]?.id)).toEqual([{ name: 'Tavrel支付', amount: 51.5 }])
})

/** The client has shown her code and is still typing her password. Gives her trades, and her "pay". */
async function leaveWaiting(app: App, sales: ReturnType<typeof watchSales>) {
  await scanWithGun(app.page, PAY_CODES.waitsForEver)
  await expect(app.window).toContainText('等待用户付款')
  // Both functions read the trades when they are called, so a trade started later would be counted
  // and paid as well.
  const trades = () => tradesOf(app.shops.retail, sales()[0]?.ordersSn ?? '')
  return { trades, pay: () => trades().forEach((trade) => payTrade(app.shops.retail, trade)) }
}

test('the till takes up a closed trade window, and is free when its client has paid', async ({
  app,
  page,
}) => {
  const sales = await ringUp(app)
  const { trades, pay } = await leaveWaiting(app, sales)
  // Closing the window does not end the trade. A new code is therefore held back until the open
  // one is checked, as it could charge twice.
  await tap(app.window, '关闭')
  await scanWithGun(page, PAY_CODES.paid)
  await app.answer('还不能确认上一笔是否已付款', '先去核对')
  await tap(app.screen, '收款')
  // Leads back to the trade that is waiting instead of starting another, which the count of one
  // trade at the end confirms.
  await payButton(app).click()
  await expect(app.window).toContainText('等待用户付款')
  await tap(app.window, '关闭')
  // Paid with the window closed: the till notices by itself and finishes the sale without a
  // further tap.
  pay()
  await expectDone(app)
  expect(trades()).toHaveLength(1)
})

test('a client who pays while the cashier is asked about deleting the basket has bought it', async ({
  app,
}) => {
  const sales = await ringUp(app)
  const { pay } = await leaveWaiting(app, sales)
  await tap(app.window, '关闭')
  await chooseFromMenu(app, '删 除')
  // The question has to be open before the payment comes in, since the test is about that very
  // moment.
  await expect(app.dialog).toContainText('是否确认删除当前挂单？')
  pay()
  await app.answer('是否确认删除当前挂单？', '继续删除')
  await app.answer('上一次收款已经支付成功')
  await expectDone(app)
  expect(sales()).toMatchObject([{ state: STATE.booked }])
})

async function reloadAndOpenTill(app: App) {
  // Leaving for a blank page throws away what the app held in memory, so after the start it has to
  // go by what was kept.
  await app.page.goto('about:blank')
  await app.start()
  await app.expectState('eventmenu.main')
  await tap(app.screen, '开销售单')
}

test('a client who has paid during a reload is not rung up again', async ({ app, page }) => {
  const sales = await ringUp(app)
  const { pay } = await leaveWaiting(app, sales)
  // The open trade is kept for after the reload, but the client's pay code must not be kept with
  // it.
  expect(await allKept(page)).not.toContain(PAY_CODES.waitsForEver)
  pay()
  await reloadAndOpenTill(app)
  await app.answer(`${sales()[0]?.ordersSn} 已收款成功`)
  // The paid order is announced and the till starts empty. Restoring the basket would invite a
  // second charge for it.
  await expectDue(app, '0.00')
  await expect(app.dialog).toBeHidden()
})

test('a payment that a reload cut off is taken up, and seen to be paid before cash is taken', async ({
  app,
}) => {
  const sales = await ringUp(app)
  const { trades, pay } = await leaveWaiting(app, sales)
  await reloadAndOpenTill(app)
  await app.answer('客户可能已经付款', '恢复')
  await expectDue(app, '51.50')
  await tap(app.screen, '收款')
  await tap(wayOf(app, '现金'), /^现金/)
  // The payment arrives after cash was picked but before it is confirmed. The confirmation has to
  // find the earlier trade first, so the sale is booked with Tavrel支付 and no cash.
  pay()
  await payButton(app).click()
  await app.answer('这次没有重复收款')
  await expectDone(app)
  expect(sales()).toMatchObject([{ state: STATE.booked }])
  expect(trades()).toHaveLength(1)
  expect(paymentsOf(app, sales()[0]?.id)).toEqual([{ name: 'Tavrel支付', amount: 51.5 }])
})

test('a cashier who walks away from a charge without an answer is told that it was paid', async ({
  app,
  page,
}) => {
  const sales = await ringUp(app)
  // Set up before the scan, so that the charge is the request left without an answer. The cashier
  // then cannot tell whether the client has paid.
  await loseCharge(app)
  await scanWithGun(page, PAY_CODES.paid)
  await expect(app.window).toContainText('还不能确认客户是否已付款')
  await tap(app.window, '关闭')
  await expect(app.window).toBeHidden()
  await app.pressBack()
  // Opening the till again settles the question: the order turns out to be paid and is named in
  // the message.
  await tap(app.screen, '开销售单')
  await app.answer(`${sales()[0]?.ordersSn} 已收款成功`)
})

test('the panel starts with the company’s account, and the goods are stored out at once', async ({
  app,
}) => {
  // The settings are written before signing in, so the app starts with them.
  writeSetting(app.shops.retail, 'onlineReceiptDefaultAccount', SETTLEMENT_ACCOUNTS.wechat.id)
  writeSetting(app.shops.retail, 'woutOrWinStore', 1)
  writeSetting(app.shops.retail, 'barpayAppOpen', 0)
  const unpaid = `REPLACE INTO userConfig VALUES (?, 'businessConfig', '{"zeroPaid":1}')`
  app.shops.retail.run(unpaid, ACCOUNTS.retailer.id)
  const sales = await ringUp(app)
  await tap(app.screen, '收款')
  await tap(wayOf(app, 'Tavrel支付'), /^Tavrel支付/)
  await app.answer('您还未开通扫码收款', '取消')
  // The online account cannot be used, and turning the offer down leaves the company's default
  // account with the full amount, in spite of the cashier's own zeroPaid setting.
  await expect(payButton(app)).toContainText('微信收款¥51.50')
  await payButton(app).click()
  await expectDone(app)
  const sold = readDocument(app.shops.retail, sales()[0]?.ordersSn ?? '')
  // The sale counts as deferred, yet no line waits: its goods were stored out together with the
  // booking.
  expect(sold.isDeferred).toBe(1)
  expect(waitingLines(sold)).toEqual([])
})

test('a pay code that comes too early is not offered as new goods', async ({ app, page }) => {
  // With this setting off, a pay code scanned on the basket does not sell it, unlike in the test
  // above that sells at once.
  writeSetting(app.shops.retail, 'fastPayment', 0)
  const addresses: string[] = []
  page.on('request', (request) => addresses.push(request.url()))
  await ringUp(app)
  await scanWithGun(page, PAY_CODES.paid)
  await expect(app.toast).toHaveText('这是付款码，请在收款时再扫')
  // Joining the addresses lets one check cover them: the pay code must not have been sent along in
  // a URL, as a goods look-up would do.
  expect(addresses.join()).not.toContain(PAY_CODES.paid)
})

test('a member pays with points and her balance, and is told what that means', async ({
  app,
  page,
}) => {
  writeSetting(app.shops.retail, 'saleAutoWipeZeroEnable', 1)
  const sales = await ringUp(app)
  await chooseClient(app, CLIENTS.member.clientName)
  await app.answer('客户重新做了选择', '保留当前')
  await expect(app.screen).toContainText('积分 3150')
  await tap(app.screen, /清除/)
  await app.answer('客户重新做了选择', '保留当前')
  await expect(app.screen.getByLabel('客户名称')).toHaveValue(CLIENTS.member.clientName)
  await tap(app.screen, '收款')
  await tap(app.window, /^积分抵现/)
  await enterOnKeypad(app, '3')
  // Points worth 3 come off first: 51.50 - 3 = 48.50. They stay when chips are added, as 58 - 3 =
  // 55.
  await expect(payButton(app)).toContainText('现金¥48.50')
  await scanWithGun(page, chips.barCode)
  await expectDue(app, '55.00')

  await tap(app.screen, '收款')
  await tap(app.window, '指定金额')
  await enterOnKeypad(app, '50')
  await tap(app.window, /^积分抵现/)
  // Naming 50 wiped 55 - 50 = 5, and that wipe stays when the points go down to 2: 58 - 5 - 2 =
  // 51.
  await enterOnKeypad(app, '2')
  await tap(wayOf(app, '余额支付'), /^余额支付/)
  await expect(payButton(app)).toContainText('余额支付¥51.00')
  await payButton(app).click()
  await app.answer('将使用客户的余额进行扣款')
  await app.answer('余额不够抵本单的 ¥51.00', '继续出售')
  await expectDone(app)
  // Paying from the balance books the whole 51 as a change of the client's debt.
  expect(sales()).toMatchObject([{ promotionAmount: 2, needAmount: 51, debtChange: 51 }])
})

test('a sale whose answer is lost is booked once', async ({ app }) => {
  const sales = await ringUp(app)
  // The server books the sale but its answer does not arrive. Trying again must find that sale, so
  // the list has one entry.
  await app.loseNextAnswer(SAVE_PATH)
  await tap(app.screen, '收款')
  await payButton(app).click()
  await expectDone(app)
  expect(sales()).toMatchObject([{ state: STATE.booked, needAmount: 51.5 }])
})

test('a hold is deleted', async ({ app }) => {
  const sales = await ringUp(app)
  await tap(app.screen, '挂单')
  await expectDue(app, '0.00')
  await app.open('eventmenu.saleEditForRetail', { ordersSn: sales()[0]?.ordersSn })
  await expectDue(app, '51.50')
  await tap(app.screen, '更多')
  await app.page.getByText('删 除').click()
  await app.answer('是否确认删除当前挂单？', '继续删除')
  await expectDue(app, '0.00')
  // The row itself is gone; a hold that was merely marked as deleted could still be listed here.
  expect(sales()).toEqual([])
})
