/*
 * Drives the sale editor through payment by scanned code, card terminal, client balance and cash,
 * and breaks the way between page and back end at chosen points. A test rings up an order with the
 * helpers here, arms a lost request or answer before the step that sends it, and goes on as a
 * cashier would. The texts on the page are then compared with the sales and trades that the back
 * end holds. `toMatchObject` also compares the length of these lists, so a client charged twice
 * shows up as one trade too many.
 */
import type { Page } from '@playwright/test'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { STATE } from '../../backend/books/types'
import { PAY_CODES, payTrade, readTrade } from '../../backend/documents/trades'
import { writeSetting } from '../../backend/frame/settings'
import type { App } from '../support/app'
import { button, choose, tap } from '../support/controls'
import { scanWithGun, showToCamera } from '../support/devices'
import { allKept, expectKept } from '../support/kept'
import { answerTerminal, becomeTerminal, loseCharge, recentTrades } from '../support/onlinePayment'
import { chooseFromMenu } from '../support/orders'
import {
  chooseClient,
  enterOnKeypad,
  expectDue,
  expectSold,
  SAVE_PATH,
  signInAndOpenSale,
  watchSales,
} from '../support/sale'
import { expect, test } from '../support/test'

/**
 * Chips at 6.50 and tissue at 18.90, the goods that `ringUp` scans, make 25.40. A further scan of
 * chips gives the 31.90 that several tests expect after a change.
 */
const DUE = 25.4

async function ringUp(app: App) {
  await signInAndOpenSale(app)
  await scanWithGun(app.page, GOODS.chips.barCode, GOODS.tissue.barCode)
  // The total proves that both scans have reached the order. Without this wait a caller could open
  // the payment window on an order that still lacks a line.
  await expectDue(app, '25.40')
}

/**
 * Returns as soon as the code has been shown, without waiting for an outcome, since that differs
 * with `payCode`. The caller has to look at the status or the sale itself.
 */
async function sellByScan(app: App, payCode: string) {
  await ringUp(app)
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, '扫码收款')
  await tap(app.window, '出售')
  await showToCamera(app.page, payCode)
}

const statusOf = (app: App) => app.window.getByRole('status')

/** Leaves a draft, whose payment window waits for another code. Lists the sales, as `watchSales`. */
async function failToPay(app: App) {
  // Watching begins before the order exists. The function it gives back is called again later in a
  // test and then shows the new state of the same sale, for instance first draft and then booked.
  const sales = watchSales(app)
  await sellByScan(app, PAY_CODES.closed)
  await expect(statusOf(app)).toHaveText('交易超时/余额不足.')
  expect(sales()).toMatchObject([{ state: STATE.draft }])
  return sales
}

/** Cuts the pauses between the app's questions short. Install the page's clock first. */
const fromPollToPoll = <Seen>({ clock }: Page, seen: () => Promise<Seen>) =>
  expect.poll(() => clock.fastForward(5000).then(seen), { intervals: [200], timeout: 30_000 })

test('a closed trade leaves a draft, which the next code pays although its answer is lost', async ({
  app,
  page,
}) => {
  const sales = await failToPay(app)
  // It has to be armed before the scan that sends the request. The back end still handles the
  // payment and only its answer is lost, so the page must find out by itself that the trade
  // succeeded.
  await app.loseNextAnswer('/combinePay.ac')
  // The same code comes twice, as from an impatient cashier. The two trades expected below are the
  // closed one and a single paid one, so the second scan must not start another.
  await scanWithGun(page, PAY_CODES.paid, PAY_CODES.paid)
  await expectSold(app)
  await expect(app.screen).toContainText('微信支付')
  expect(sales()).toMatchObject([{ state: STATE.booked, realAmount: DUE }])
  expect(recentTrades(app)).toMatchObject([{ tradeStatus: 'close' }, { tradeStatus: 'success' }])
  // The code is a means of payment, so it must not stay behind in what the page keeps.
  expect(await allKept(page)).not.toContain(PAY_CODES.paid)
})

test('an order whose draft is deleted while it is being paid goes on as a new one', async ({
  app,
  page,
}) => {
  const sales = await failToPay(app)
  // Takes the draft away behind the page's back, while its payment window still waits for a code.
  // The page learns of it only when the next scan is sent.
  app.shops.web.run('DELETE FROM documents WHERE id = ?', sales()[0]?.id ?? 0)
  await scanWithGun(page, PAY_CODES.paid)
  await app.answer('已被删除', '转为新单据')
  // The order's lines survive the loss of its draft, so nothing has to be scanned anew. Only the
  // payment is started again, and the list below ends with one sale, not two.
  await expectDue(app, '25.40')
  await tap(app.screen, '出售')
  await showToCamera(page, PAY_CODES.paid)
  await expectSold(app)
  expect(sales()).toMatchObject([{ state: STATE.booked, realAmount: DUE }])
})

test('a client who pays after the time-out is not charged again', async ({ app, page }) => {
  const sales = watchSales(app)
  // The clock must be replaced before the payment window starts its timers; those set earlier
  // would run in real time and not follow the jumps.
  await page.clock.install()
  await sellByScan(app, PAY_CODES.waitsForEver)
  await expect(statusOf(app)).toHaveText('等待用户付款，请稍候...')
  // A jump of 5 s fires a due timer at most once, so the page still asks step by step. With 200 ms
  // between jumps and a limit of 30 s there is room for at most about 150 jumps, or some 12
  // minutes of page time, in which the time-out has to come.
  await fromPollToPoll(page, () => statusOf(app).innerText()).toContain(
    '二维码超时，请重新扫码付款！',
  )

  // The trade is paid at the back end only after the page has given up on it. The next scan must
  // therefore discover that payment before it charges the new code, which is why one trade is
  // expected at the end.
  payLate(app, recentTrades(app)[0]?.tradeSn)
  await scanWithGun(page, PAY_CODES.paid)
  await app.answer('这次没有重复收款')
  await expectSold(app)
  expect(sales()).toMatchObject([{ state: STATE.booked, realAmount: DUE }])
  expect(recentTrades(app)).toHaveLength(1)
})

/** The cashier closes the window on a client who has shown her code, but not typed her password. */
async function closeOnWaitingClient(app: App) {
  await sellByScan(app, PAY_CODES.waitsForEver)
  await expect(statusOf(app)).toHaveText('等待用户付款，请稍候...')
  await app.pressBack()
  // The amount is back in the status, so only the waiting has ended. The payment window itself
  // stays open, and callers go on tapping in it, while the trade remains open at the back end.
  await expect(statusOf(app)).toHaveText('¥25.40')
}

/**
 * Being a `const`, it can stand below the first test that uses it only because the bodies of tests
 * run after the whole module has been loaded.
 */
const payLate = ({ shops }: App, tradeSn = '') => payTrade(shops.web, readTrade(shops.web, tradeSn))

test('the client of a closed window pays late, and the sale finishes by itself', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  await page.clock.install()
  await closeOnWaitingClient(app)
  // The first question about the trade gets lost, so the sale can finish only if the page keeps
  // asking after a failure.
  await app.loseNextRequest('/queryAliTradeStatus.ac')
  payLate(app, recentTrades(app)[0]?.tradeSn)
  // Nobody touches the page from here on. The change of address to the detail has to come from the
  // page's own questions, and no dialog may be left over it.
  await fromPollToPoll(page, async () => page.url()).toContain('sale-detail')
  await expect(app.dialog).toBeHidden()
  expect(sales()).toMatchObject([{ state: STATE.booked, realAmount: DUE }])
})

test('a client who pays late pays for the order as it was', async ({ app, page }) => {
  const sales = watchSales(app)
  await page.clock.install()
  await closeOnWaitingClient(app)
  // With the payment window closed, the gun adds goods again: 25.40 + 6.50 = 31.90. The open trade
  // still stands at 25.40.
  await scanWithGun(page, GOODS.chips.barCode)
  await expectDue(app, '31.90')
  await app.pressBack()
  await expect(app.dialog).toContainText('单据还未保存')
  payLate(app, recentTrades(app)[0]?.tradeSn)
  // Counts the answers to the status question from here on. More than one must arrive while the
  // dialog about unsaved work is open, which shows that asking goes on behind it and that the
  // payment does not push the dialog aside.
  let asked = 0
  page.on('response', (reply) => (asked += Number(reply.url().includes('queryAliTradeStatus'))))
  await fromPollToPoll(page, async () => asked).toBeGreaterThan(1)
  await app.answer('单据还未保存', '继续开单')
  await app.answer('如果之后又改过内容，请核对')
  await expectSold(app)
  // `needAmount` is 25.40 as well, not 31.90: the sale is booked with the content that the client
  // paid for, and the chips added later are left out.
  expect(sales()).toMatchObject([{ state: STATE.booked, needAmount: DUE, realAmount: DUE }])
})

test('a trade for less never pays for an order that was changed and saved since', async ({
  app,
  page,
}) => {
  await closeOnWaitingClient(app)
  await scanWithGun(page, GOODS.chips.barCode)
  await expectDue(app, '31.90')
  // Saving makes 31.90 the content of the draft, so the trade for 25.40 no longer fits it. In the
  // test before this one the change was not saved, and the old content could still be sold.
  await tap(app.screen, '草稿')
  await expect(app.toast).toHaveText('保存成功！')
  // The trade is set back to waiting only after the page has come to rest; a request still under
  // way could otherwise close it after the update.
  await app.settle()
  // A cloud may leave it open.
  app.shops.web.run(`UPDATE trades SET tradeStatus = 'wait' WHERE tradeStatus = 'close'`)
  await tap(app.screen, '出售')
  await app.answer('还不能确认上一笔是否已付款', '继续收款')
  await showToCamera(page, PAY_CODES.paid)
  await expectSold(app)
  // The trade for 25.40 ends closed although it was opened again by hand, and the new code pays
  // the full 31.90 in a trade of its own.
  expect(recentTrades(app)).toMatchObject([{ tradeStatus: 'close' }, { amount: 31.9 }])
})

test('a waiting trade is taken up again, and passed over for cash only when that is wanted', async ({
  app,
}) => {
  const sales = watchSales(app)
  await closeOnWaitingClient(app)
  // '出售' without a new code goes back to waiting for the same trade. The single waiting trade
  // checked below proves that no second one was started.
  await tap(app.window, '出售')
  await expect(statusOf(app)).toHaveText('等待用户付款，请稍候...')
  await tap(app.window, '扫码收款')
  // Choosing the way again would mean a new charge, so the page asks first. '先去核对' must leave the
  // old trade open, as the client may still pay it.
  await app.answer('还不能确认上一笔是否已付款', '先去核对')
  await tap(app.window, '关闭')
  expect(recentTrades(app)).toMatchObject([{ tradeStatus: 'wait' }])

  await tap(app.window, '现金收款')
  // Cash is no way round the question. Declined, it leaves a draft; only '继续收款' books the sale and
  // closes the waiting trade, so that the client cannot pay twice.
  await tap(app.window, '出售')
  await app.answer('还不能确认上一笔是否已付款', '先去核对')
  expect(sales()).toMatchObject([{ state: STATE.draft }])
  await tap(app.window, '出售')
  await app.answer('还不能确认上一笔是否已付款', '继续收款')
  await expectSold(app)
  expect(sales()).toMatchObject([{ state: STATE.booked, realAmount: DUE }])
  expect(recentTrades(app)).toMatchObject([{ tradeStatus: 'close' }])
})

test('an open trade outlives the changes that are thrown away', async ({ app, page }) => {
  const sales = watchSales(app)
  await closeOnWaitingClient(app)
  await scanWithGun(page, GOODS.chips.barCode)
  await expectDue(app, '31.90')
  await app.pressBack()
  // Discarding the changes must not discard the knowledge of the open trade. The next new sale
  // offers to restore the order, and it comes back with the chips, at 31.90.
  await app.answer('单据还未保存', '不保存')
  await tap(app.screen, '开销售单')
  await app.answer('客户可能已经付款', '恢复')
  await expectDue(app, '31.90')
  payLate(app, recentTrades(app)[0]?.tradeSn)
  await tap(app.screen, '出售')
  await app.answer('这次没有重复收款')
  await expectSold(app)
  // The amount received is the 25.40 of the trade, although the restored order stood at 31.90.
  expect(sales()).toMatchObject([{ state: STATE.booked, realAmount: DUE }])
})

test('an open trade is asked about after two reloads and a change to cash', async ({
  app,
  page,
}) => {
  async function reloadAndRestore() {
    await page.reload()
    await tap(app.screen, '开销售单')
    await app.answer('客户可能已经付款', '恢复')
    await expectDue(app, '25.40')
  }
  await closeOnWaitingClient(app)
  await tap(app.window, '现金收款')
  // Waits until the change to cash has been kept, or the reload could overtake it. `String.raw`
  // leaves the backslashes in place, because the text looked for is JSON inside a JSON string,
  // where the quotes are escaped.
  await expectKept(page, String.raw`\"type\":\"cash\"`)
  await reloadAndRestore()
  // The second reload checks that restoring does not use up what was kept: the open trade must
  // still be known after an order has been restored once.
  await reloadAndRestore()
  await tap(app.screen, '出售')
  await app.answer('还不能确认上一笔是否已付款', '继续收款')
  await expectSold(app)
  expect(recentTrades(app)).toMatchObject([{ tradeStatus: 'close' }])
})

/** A scan of 10.00 and the rest by card, at a terminal whose payment window is open. */
async function sellByScanAndCard(app: App) {
  await becomeTerminal(app)
  await ringUp(app)
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, '实收金额')
  // The first payment is set to 10.00, and '余款' gives the second what is left: 25.40 - 10.00 =
  // 15.40. A second scan is refused with a toast, so the second way has to be the card.
  await enterOnKeypad(app, '10')
  await tap(app.window, '扫码收款')
  await tap(app.window, /组合收款/)
  const second = app.window.getByRole('group', { name: '收款2' })
  await tap(second, '余款')
  await tap(second, '扫码收款')
  await expect(app.toast).toContainText("组合收款不支持同时选择'扫码收款'")
  await tap(second, 'POS刷卡')
  await tap(app.window, '出售')
  // The scan is collected before the card, so callers find the window waiting for a code.
  await expect(statusOf(app)).toHaveText('请扫描客户的付款码')
}

test('an order whose card was approved is completed, not deleted, once that can be reported', async ({
  app,
}) => {
  const sales = watchSales(app)
  await becomeTerminal(app)
  await ringUp(app)
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, 'POS刷卡')
  await app.loseNextRequest('/payResultNotify.ac')
  await tap(app.window, '出售')
  await answerTerminal(app, '批准')
  // The card has been approved, but the report of it was lost. Cancelling the retry leaves an
  // order that is a draft for the back end although the client has paid.
  await app.answer('请点击重试按钮更新支付状态', '取消')
  await app.pressBack()
  await tap(app.window, '关闭')

  // Deleting has to report the approval first. While that fails the draft stays; once it gets
  // through, the order is completed instead of deleted.
  await app.loseNextRequest('/payResultNotify.ac')
  await chooseFromMenu(app, '删 除')
  await expect(app.toast).toContainText('网络连接失败')
  expect(sales()).toMatchObject([{ state: STATE.draft }])
  await chooseFromMenu(app, '删 除')
  await app.answer('上一次收款已经支付成功')
  await expectSold(app)
  expect(sales()).toMatchObject([{ state: STATE.booked, realAmount: DUE }])
})

test('whoever deletes an order is told that one of its two payments has come', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  await sellByScanAndCard(app)
  // The charge of 10.00 gets lost on its way back to the page, so the page cannot tell whether the
  // scan has paid, and the card has not been asked for yet.
  await loseCharge(app)
  await scanWithGun(page, PAY_CODES.paid)
  await expect(statusOf(app)).toContainText('还不能确认客户是否已付款')
  await app.pressBack()
  await tap(app.window, '关闭')
  await chooseFromMenu(app, '删 除')
  await app.answer('上一次收款已经支付成功')
  // One part has come and the other has not, so the order can be neither completed nor silently
  // removed. The cashier has to confirm a second time, knowing that the money must be returned by
  // other means.
  await app.answer('该单已部分支付，若删除请自行线下退款', '继续删除')
  await expect(app.toast).toHaveText('删除成功')
  expect(sales()).toEqual([])
})

test('answers that are lost on the way leave each of two payments its own trade', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  const loseOutcome = () => app.loseNextRequest('/save/outcome.ac')
  await sellByScanAndCard(app)
  // `loseOutcome` is handed over uncalled, so that the question about the outcome is lost after
  // the answer to the save. Only with both gone is the page left in doubt.
  await app.loseNextAnswer(SAVE_PATH, loseOutcome)
  await scanWithGun(page, PAY_CODES.paid)
  await app.answer('还不能确认是否已成功')
  await app.loseNextAnswer('/combinePay.ac', loseOutcome)
  await scanWithGun(page, PAY_CODES.paid)
  // The save had reached the back end the first time, and the page says so instead of saving
  // again. The charge then goes through the same double loss, and still the trades end as one of
  // 10.00 and one of 15.40.
  await app.answer('上一次提交已经成功')
  await expect(statusOf(app)).toHaveText('请客户刷卡')
  await tap(app.window, 'POS刷卡')
  await answerTerminal(app, '批准')
  await expectSold(app)
  expect(sales()).toMatchObject([{ state: STATE.booked, realAmount: DUE }])
  expect(recentTrades(app)).toMatchObject([
    { payType: 'wxpayScanPay', amount: 10, tradeStatus: 'success' },
    { payType: 'pos', amount: 15.4, tradeStatus: 'success' },
  ])
})

test('scan plus card is left half paid, finished from the list, and the card refunded', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  await sellByScanAndCard(app)
  await loseCharge(app)
  await scanWithGun(page, PAY_CODES.paid)
  await expect(statusOf(app)).toContainText('还不能确认客户是否已付款')
  await scanWithGun(page, PAY_CODES.paid)
  await app.answer('这次没有重复收款')
  await expect(statusOf(app)).toHaveText('请客户刷卡')
  await tap(app.window, 'POS刷卡')
  await answerTerminal(app, '拒绝')
  // A refused card closes its own trade and frees the button for another try. The 10.00 already
  // received is not touched.
  await expect(button(app.window, 'POS刷卡')).toBeEnabled()
  await app.pressBack()
  await app.answer('客户尚未全部支付成功', '继续')
  await app.expectState('eventmenu.salePartialPayment')

  await app.open('eventmenu.saleList')
  await app.screen.getByText('已付 ¥10.00').click()
  await app.expectState('eventmenu.salePartialPayment')
  await expect(app.screen).toContainText('实收 ¥10.00，未收 ¥15.40')
  await app.loseNextRequest('/payResultNotify.ac')
  await tap(app.screen, '出售')
  await answerTerminal(app, '批准')
  // '重试' repeats only the report of the approval; the terminal is not asked for the card again.
  await app.answer('请点击重试按钮更新支付状态', '重试')
  await expectSold(app)
  expect(sales()).toMatchObject([{ state: STATE.booked, realAmount: DUE }])

  // The back end hears of a refusal and of the refund after it, though the first answer is lost.
  await app.loseNextAnswer('/posRefundNotify.ac')
  await app.loseNextRequest('/save/outcome.ac')
  await chooseFromMenu(app, '退款')
  await app.answer('原路退还给客户', '确认退款')
  await answerTerminal(app, '拒绝')
  // The refusal was sent, but neither its answer nor the outcome came back. A new refund is
  // possible all the same, and its approval must count, not the refusal before it.
  await app.answer('还不能确认是否已成功')
  await chooseFromMenu(app, '退款')
  await app.answer('原路退还给客户', '确认退款')
  await answerTerminal(app, '批准')
  await app.answer('银行将会在14个工作日内完成退款', '好的')
  // Only the card's 15.40 goes back. The scanned 10.00 keeps its `refundStatus` of null, and the
  // page says that money is still to be returned.
  await expect(app.screen).toContainText('在线收款尚未退还客户')
  expect(recentTrades(app)).toMatchObject([
    { payType: 'wxpayScanPay', amount: 10, tradeStatus: 'success', refundStatus: null },
    { payType: 'pos', tradeStatus: 'close' },
    { payType: 'pos', amount: 15.4, tradeStatus: 'success', refundStatus: 'refund_success' },
  ])
})

test('fast payment sells a cash draft by one scan, and the money is refunded once', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  writeSetting(app.shops.web, 'fastPayment', 1)
  await ringUp(app)
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('保存成功！')
  await app.pressBack()
  await app.open('eventmenu.saleEdit', { ordersSn: sales()[0]?.ordersSn })
  await expectDue(app, '25.40')
  // With fast payment the code is scanned straight into the open draft, without the payment
  // window. As before, the double scan may make only one trade.
  await scanWithGun(page, PAY_CODES.paid, PAY_CODES.paid)
  await expectSold(app)
  expect(sales()).toMatchObject([{ state: STATE.booked, realAmount: DUE }])

  await app.loseNextAnswer('/refundTrade.ac')
  await chooseFromMenu(app, '退款')
  await app.answer('原路退还给客户', '确认退款')
  await expect(app.screen).toContainText('在线收款已退款')
  // The answer to the refund is lost, yet the page shows it as done and no longer offers the
  // button, so the money cannot be returned twice.
  await expect(button(app.screen, '退款')).toHaveCount(0)
  expect(sales()).toMatchObject([{ state: STATE.revoked }])
  expect(recentTrades(app)).toMatchObject([{ refundStatus: 'refund_success' }])
})

test('a client pays from her balance, which an anonymous one has not', async ({ app }) => {
  const flow = () => app.shops.web.value<number>('SELECT count(*) FROM accountFlow')
  // The number of account entries is noted before the sale, to show at the end that paying from a
  // balance adds none.
  const [sales, flowBefore] = [watchSales(app), flow()]
  async function chooseBalance() {
    await tap(app.screen, /优惠\/收款/)
    await tap(app.window, '结算账户')
    await choose(app, '余额支付')
  }
  await ringUp(app)
  await chooseBalance()
  await expect(app.toast).toContainText('请先选择客户')
  await tap(app.window, '关闭')
  await chooseClient(app, CLIENTS.plain.clientName)
  // Keeping the current prices leaves the total at 25.40, which the check of the sale relies on.
  await app.answer('是否需要重新刷新明细价格', '保留当前')
  await chooseBalance()
  await tap(app.window, '全款')
  await tap(app.window, '出售')
  await app.answer('余额不够抵本单的', '继续出售')
  await expectSold(app)
  // The balance does not cover the order, and selling goes on all the same: the 25.40 counts as
  // received, and the client's debt moves by the same amount.
  expect(sales()).toMatchObject([{ realAmount: DUE, debtChange: DUE }])
  expect(flow()).toBe(flowBefore)
})

test('a way that the shop lacks is explained and not taken', async ({ app }) => {
  writeSetting(app.shops.web, 'barpayAppOpen', 0)
  await ringUp(app)
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, '扫码收款')
  await app.answer('抱歉，您还未开通扫码收款', '取消')
  await tap(app.window, 'POS刷卡')
  await app.answer('抱歉，刷卡需要使用POS机', '取消')
  // Both ways were declined one after the other, so the choice must still be cash. The card is
  // refused because this test does not call `becomeTerminal`.
  await expect(button(app.window, '现金收款')).toHaveAttribute('aria-pressed', 'true')
})
