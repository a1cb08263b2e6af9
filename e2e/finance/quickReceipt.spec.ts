/*
 * Drives the quick-receipt till through a browser and checks the result both on the page and in
 * the shop's database. The tests key in a sum, charge it in cash, by scanned code or on a card
 * terminal, and then break something along the way: an answer, a request, a trade's state or the
 * whole page. Where a double charge is the danger, they count receipts or compare the cash
 * balance, since the screen alone would not reveal a second booking. Faults have to be armed
 * before the tap that triggers the request they hit.
 */
import type { Page } from '@playwright/test'
import { installFakePhone } from '@/foundation/plugins/phone/fakePhone'
import { accountBalance } from '../../backend/books/money'
import { SETTLEMENT_ACCOUNTS } from '../../backend/books/seed/fixed'
import { PAY_CODES, payTrade, readTrade } from '../../backend/documents/trades'
import type { App } from '../support/app'
import { button, choose, tap } from '../support/controls'
import { scanWithGun, showToCamera } from '../support/devices'
import { losePageDuring } from '../support/lostPage'
import { answerTerminal, becomeTerminal, recentTrades } from '../support/onlinePayment'
import { choosePrinter, takePaper } from '../support/printer'
import { expect, test } from '../support/test'

/**
 * Waiting for the account button makes sure the till is drawn before the first key is tapped. The
 * sum is left standing, with no charge begun.
 */
async function openTill(app: App, keys: string) {
  await app.signIn()
  await tap(app.screen, /^快速收款/)
  await expect(button(app.screen, /^结算账户/)).toBeVisible()
  await type(app, keys)
}

/**
 * Taps one key per character, so '12.5+3' becomes six taps. Looking only inside the calculator
 * group keeps a digit from matching a button elsewhere. Nothing is cleared first: the keys add to
 * whatever the till already shows.
 */
async function type(app: App, keys: string) {
  for (const key of keys) await tap(app.screen.getByRole('group', { name: '计算器' }), key)
}

/**
 * Pays the last trade in the list directly on the backend, without going through the page. A trade
 * must have been started before, or the assertion hides an undefined.
 */
const payLate = (app: App) =>
  payTrade(app.shops.web, readTrade(app.shops.web, recentTrades(app).at(-1)!.tradeSn))
/**
 * Matches on the sum alone, whatever the way or state of payment. A seeded receipt of the same sum
 * would be counted too, so the tests depend on sums that the seed does not use.
 */
const receiptsOf = ({ shops }: App, amount: number) =>
  shops.web.value(
    `SELECT count(*) FROM documents WHERE kind = 'quickReceipt' AND needAmount = ?`,
    amount,
  )
const display = (app: App) => app.screen.getByRole('status')
/**
 * Reads the balance at the moment of the call, so a test has to take it before the charge and
 * again afterwards.
 */
const cash = (app: App) => accountBalance(app.shops.web, SETTLEMENT_ACCOUNTS.cash.id)

/** As a cloud may. */
const leaveOutAmounts = (page: Page) =>
  page.route('**/getFastReceipt.ac', async (route) => {
    // Rebuilds the answer without the amount, and without anything that stood beside
    // fastReceiptVO. The page then has to show the sum from what it knows itself.
    const { object, ...reply } = await (await route.fetch()).json()
    const { amount: _, ...fastReceiptVO } = object.fastReceiptVO
    await route.fulfill({ json: { ...reply, object: { fastReceiptVO } } })
  })

// 12.5 + 3 is 15.5, and the balance must rise by just that. The receipt is already booked when its
// answer disappears, so a till that simply booked it again would add 31.
test('a sum is taken in cash once, though its answer is lost, and printed', async ({ app }) => {
  await openTill(app, '12.5+3')
  const before = cash(app)
  await tap(app.screen, '记入备注')
  await app.answer('添加到备注', '确认')
  await app.loseNextAnswer('/saveFastReceipt.ac')
  await tap(app.screen, '现金收款')
  await app.answer('确认要进行现金快速收款？')
  await expect(app.window).toContainText('¥15.50')
  // Balances are floating-point sums, so an exact comparison could fail on a rounding residue.
  expect(cash(app)).toBeCloseTo(before + 15.5)

  await tap(app.window, '打印')
  await choosePrinter(app)
  // [^]* also runs across line breaks. The order is fixed: title, sum, then the calculation that
  // was put into the remark above.
  expect((await takePaper(app))[0]).toMatch(/快速收款单[^]*15\.50[^]*12\.5\+3/)
  await tap(app.window, '继续收款')
  await expect(display(app)).toContainText('¥0.00')
})

test('an account that a colleague has stopped is refused, and then offered no more', async ({
  app,
}) => {
  const { cash, wechat } = SETTLEMENT_ACCOUNTS
  await openTill(app, '5')
  // Stopped after the till has opened, so the page still offers the account and the refusal has to
  // come when the charge is made.
  app.shops.web.run('UPDATE accounts SET status = 0 WHERE id = ?', cash.id)
  await tap(app.screen, '现金收款')
  await app.answer('确认要进行现金快速收款？')
  await expect(app.toast).toHaveText('结算账户不可用，请重新选择')
  await tap(app.screen, /^结算账户/)
  // Seeing the other account first proves that the list has loaded. Otherwise the check for the
  // missing one would also pass on an empty window.
  await expect(app.window.getByRole('radio', { name: wechat.name })).toBeVisible()
  await expect(app.window.getByRole('radio', { name: cash.name })).toBeHidden()
})

test('a scanned receipt is refunded from the history, and leads to the notice account', async ({
  app,
  page,
}) => {
  await openTill(app, '88')
  const before = cash(app)
  await app.screen.getByText('扫码', { exact: true }).click()
  await tap(app.screen, '扫码收款')
  await showToCamera(page, PAY_CODES.closed)
  await expect(app.toast).toHaveText('余额不足')
  // A declined code must leave the sum standing, so that the next code can be scanned without
  // keying it in again.
  await expect(display(app)).toContainText('¥88.00')
  await leaveOutAmounts(page)
  await scanWithGun(page, PAY_CODES.paid)
  await expect(app.window).toContainText('¥88.00')
  await tap(app.window, '继续收款')
  await expect(display(app)).toContainText('¥0.00')

  await tap(app.screen, '更多')
  await choose(app, '收款历史')
  await app.screen.getByText('¥88.00').click()
  await tap(app.window, '退款')
  await app.answer('原路退还', '确认退款')
  await app.answer('退款结果会及时通知', '微信通知')
  await expect(app.screen.getByRole('img', { name: /^二维码/ })).toBeVisible()
  // The wait starts before the tap, because a download event that fires earlier would be missed.
  const download = page.waitForEvent('download')
  await tap(app.screen, '保存二维码到相册')
  await download
  await app.answer('打开微信扫一扫', '取消')
  await app.pressBack()
  await expect(app.window).toContainText('已退款')
  // Without the button a receipt that was refunded cannot be refunded a second time.
  await expect(button(app.window, '退款')).toBeHidden()
  expect(cash(app)).toBe(before)
})

// Needs a seeded receipt of ¥42.00 that still awaits payment. Going back once returns to the
// receipt and going back again to the history, and both must have taken over the new state.
test('a payment that came late is paid on its receipt and in the history, once it was asked for', async ({
  app,
}) => {
  await app.signIn()
  await app.open('eventmenu.cashHistory')
  await app.screen.getByText('待付款').click()
  await tap(app.window, /^交易单号/)
  await tap(app.window, /^确定/)
  await app.screen.getByText('待支付').click()
  await choose(app, '更新最新交易状态')
  await app.answer('支付成功', '知道了')
  await app.pressBack()
  await expect(app.window).toContainText('已收款')
  await app.pressBack()
  await expect(app.screen).toContainText('¥42.00')
  await expect(app.screen).not.toContainText('待付款')
})

test('a trade that is paid after its time-out is not charged again', async ({ app, page }) => {
  await openTill(app, '20')
  // Only the pause between two polls is cut short. A faster clock would time out slow requests too.
  await page.evaluate(() => {
    // Keeps hold of the real function before it is replaced; otherwise the replacement would end
    // up calling itself.
    const wait = window.setTimeout.bind(window)
    const hurried = (run: () => void, ms?: number) => wait(run, ms === 3000 ? 0 : ms)
    Object.assign(window, { setTimeout: hurried })
  })
  let polls = 0
  // The listener is in place before the scan, so the first poll counts as well. A matching address
  // adds 1, any other 0.
  page.on('request', (request) => (polls += Number(request.url().includes('/getTrade.ac'))))
  await scanWithGun(page, PAY_CODES.waitsForEver)
  await page.waitForFunction(
    () => document.body.textContent?.includes('二维码超时，请重新扫码付款！'),
    undefined,
    { timeout: 60_000 },
  )
  // Twenty pauses of 3000 ms between 21 polls would make a minute of real waiting, which the
  // shortened timer saves.
  await expect.poll(() => polls).toBe(21)

  // Paid only once the till has given up. The cash charge that follows must therefore ask about
  // the earlier trade before it takes another ¥20.00.
  payLate(app)
  await leaveOutAmounts(page)
  await tap(app.screen, '现金收款')
  await app.answer('确认要进行现金快速收款？')
  await app.answer('上一笔 ¥20.00 已经支付成功。还要收取这次的 ¥20.00 吗？', '不收取')
  await expect(app.window).toContainText('支付宝收款')
  await tap(app.window, '继续收款')
  await expect(display(app)).toContainText('¥0.00')
  expect(receiptsOf(app, 20)).toBe(1)
})

test('a trade that still waits is taken up by the next visit, also after a reload', async ({
  app,
  page,
}) => {
  await openTill(app, '20')
  await scanWithGun(page, PAY_CODES.waitsForEver)
  await expect(app.screen).toContainText('等待用户付款')
  await app.pressBack()
  await tap(app.screen, /^快速收款/)
  await expect(app.screen).toContainText('等待用户付款')
  await expect(display(app)).toContainText('¥20.00')
  // Scanned while the first trade is still open. One receipt at the end shows that this second
  // code did not lead to a second booking.
  await scanWithGun(page, PAY_CODES.paid)
  payLate(app)
  await tap(app.window, '继续收款')
  expect(receiptsOf(app, 20)).toBe(1)

  await type(app, '7')
  await scanWithGun(page, PAY_CODES.waitsForEver)
  await expect(app.screen).toContainText('等待用户付款')
  // Leaving the page throws away its memory, and the trade is paid while no till is open. The next
  // sign-in can only learn of it from something kept elsewhere.
  await page.goto('about:blank')
  payLate(app)
  await app.signIn()
  await tap(app.screen, /^快速收款/)
  await app.answer('上一笔 ¥7.00 已经支付成功')
  await expect(app.window).toContainText('已收款')
})

test('while the cloud cannot tell of a trade, its client is not charged again unasked', async ({
  app,
  page,
}) => {
  await openTill(app, '20')
  // Answers without any trade in them, so the till cannot know that the first code was in fact
  // paid.
  await page.route('**/getTrade.ac', (route) => route.fulfill({ json: { statusCode: 0 } }))
  await scanWithGun(page, PAY_CODES.paid)
  await expect(app.toast).toHaveText('获取交易状态失败')
  await scanWithGun(page, PAY_CODES.paid)
  await expect(app.dialog).toContainText('还不能确认上一笔是否已付款')
  // Lifted before going on, so that the next question gets a real answer and the till can report
  // the payment instead of charging again.
  await page.unroute('**/getTrade.ac')
  await tap(app.dialog, '继续收款')
  await app.answer('上一笔 ¥20.00 已经支付成功', '不收取')
  expect(receiptsOf(app, 20)).toBe(1)
})

/**
 * A scanned code starts its charge without a tap, cash needs a confirmation as well, and a card
 * stops at the open terminal, which the caller has to deal with.
 */
async function startCharge(app: App, way: '现金' | '扫码' | '刷卡') {
  if (way === '扫码') return scanWithGun(app.page, PAY_CODES.paid)
  await tap(app.screen, way)
  await tap(app.screen, `${way}收款`)
  if (way === '现金') await app.answer('确认要进行现金快速收款？')
}

/**
 * Fits only the ¥88.00 with which the loop below starts. Its last tap clears the till for the next
 * client.
 */
const isShown = async (app: App, news: string) => {
  await app.answer(news)
  await expect(app.window).toContainText('¥88.00')
  await tap(app.window, '继续收款')
}

// onOpening is what the till says on the next visit, beforeNext what it asks ahead of the next
// charge, and taken how many receipts of ¥88.00 must exist, 1 unless given. The const assertion
// keeps each way a literal, as startCharge demands.
for (const { charge, way, isLost, onOpening, beforeNext, taken = 1 } of [
  {
    charge: 'in cash',
    way: '现金',
    onOpening: (app: App) => isShown(app, '上一笔 ¥88.00 已经收款成功'),
  },
  {
    charge: 'by code',
    way: '扫码',
    onOpening: (app: App) => isShown(app, '上一笔 ¥88.00 已经支付成功'),
  },
  {
    charge: 'that never arrived',
    way: '现金',
    isLost: true,
    onOpening: (app: App) => app.answer('上一笔收款没有成功，没有入账'),
    taken: 0,
  },
  {
    charge: 'that cannot be asked about at first',
    way: '现金',
    onOpening: (app: App) => app.answer('还不能确认是否已成功'),
    beforeNext: (app: App) =>
      app.answer('上一笔 ¥88.00 已经收款成功。还要收取这次的 ¥20.00 吗？', '继续收款'),
  },
  {
    charge: 'by card',
    way: '刷卡',
    beforeNext: (app: App) => app.answer('还不能确认上一笔是否已付款', '继续收款'),
  },
] as const) {
  test(`a charge ${charge} whose page went is told, and the next client pays her own`, async ({
    app,
  }) => {
    if (way === '刷卡') await becomeTerminal(app)
    await openTill(app, '88')
    await losePageDuring(app, '/saveFastReceipt.ac', () => startCharge(app, way), { isLost })
    // Only the row whose first question must fail has both callbacks, so the pair serves as its
    // mark.
    if (onOpening && beforeNext) await app.loseNextRequest('/save/outcome.ac')
    await app.signIn()
    await tap(app.screen, /^快速收款/)
    await onOpening?.(app)

    await type(app, '20')
    await startCharge(app, '现金')
    await beforeNext?.(app)
    await expect(app.window).toContainText('¥20.00')
    // The old charge is booked once, or not at all where it never arrived, and the next client's
    // ¥20.00 once in every row.
    expect([receiptsOf(app, 88), receiptsOf(app, 20)]).toEqual([taken, 1])
  })
}

test('a terminal that never answers keeps the till from no other client', async ({ app, page }) => {
  // Clock and fake phone both have to be in place before the page loads, because its scripts pick
  // them up from the start.
  await page.clock.install()
  await page.addInitScript(installFakePhone, {
    services: ['PosPayment'],
    answers: {
      'App.ready': { result: { model: 'APOS A8', version: '5.1.1' } },
      'PosPayment.payActionForFuyou': 'never' as const,
    },
  })
  await openTill(app, '66')
  await startCharge(app, '刷卡')
  // Time may be moved on only when the terminal has really been called; earlier, the till would
  // not be waiting for it yet.
  await page.waitForFunction(
    () => window.fakePhone.callsOf('PosPayment.payActionForFuyou').length > 0,
  )
  await page.clock.fastForward(10_000)
  await app.pressBack()
  await tap(app.screen, /^快速收款/)
  await type(app, '20')
  await startCharge(app, '现金')
  await app.answer('还不能确认上一笔是否已付款', '继续收款')
  await expect(app.window).toContainText('¥20.00')
})

test('a card is declined, then taken although the first report is lost', async ({ app }) => {
  await becomeTerminal(app)
  await openTill(app, '66')
  await app.screen.getByText('刷卡', { exact: true }).click()
  await tap(app.screen, '刷卡收款')
  await answerTerminal(app, '拒绝')
  await tap(app.screen, '刷卡收款')
  await app.loseNextAnswer('/fastReceiptPayResultNotify.ac')
  await answerTerminal(app, '批准')
  await app.answer('网络开了个小差', '重试')
  await tap(app.window, '继续收款')
  // The refused card leaves a closed trade and the second attempt a paid one. A third entry would
  // mean that retrying the lost report had charged again.
  expect(recentTrades(app).map(({ tradeStatus }) => tradeStatus)).toEqual(['close', 'success'])

  await tap(app.screen, '更多')
  await choose(app, 'POS机管理')
  await tap(app.screen, /^系统管理/)
  await app.dialog.getByRole('textbox').fill('wrong')
  await tap(app.dialog, '确认')
  await app.answer('管理密码输入错误，请重新输入')
})
