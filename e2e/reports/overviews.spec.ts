/*
 * Follows the figures on the overview screens to the records behind them and back, checking that
 * amounts, period, shop and warehouse come along. Amounts are read from a card once and then
 * looked for on the next screen, so each read has to wait until the card shows its final state.
 * Other tests take a payment through refresh and refund, add up the album's views by client, and
 * sign in without report rights to find the figures masked. Data and rights that a screen depends
 * on are changed before that screen loads, except where a refresh is what is tested.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { SETTLEMENT_ACCOUNTS, STOREHOUSES, STORES } from '../../backend/books/seed/fixed'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly } from '../../backend/session/rights'
import type { App } from '../support/app'
import { button, choose, tap } from '../support/controls'
import { expect, test } from '../support/test'

/**
 * Without exact a name also matches as part of a longer one: 库存 would find 现有库存 as well.
 */
const card = (app: App, name: string) => app.screen.getByRole('region', { name, exact: true })
const row = (app: App, text: string) => app.screen.locator('.list-row', { hasText: text }).first()
/**
 * Gives the first amount in the text. The word 'none' stands in when there is none, so that a
 * later toContainText fails, whereas an empty string would match any text.
 */
const amountIn = async (place: ReturnType<typeof card>) =>
  /¥[\d,.]+/.exec(await place.innerText())?.[0] ?? 'none'

test('the overview leads to the money behind it, on the period just left', async ({ app }) => {
  // One bag at 50 per call, so each sale adds ¥50.00; this is also the amount looked for in the
  // cash account at the end.
  const lines = [seedLine({ ...GOODS.chips, price: 50 }, 1)]
  const sell = () => bookSale(app.shops.web, { lines }, { id: ACCOUNTS.owner.id })
  sell()
  await app.signIn()
  await app.loseNextRequest('/getClientData.ac')
  await app.open('eventmenu.businessStatistical')
  await tap(card(app, '客户'), '没有加载出来，点击重试')
  await expect(card(app, '客户')).toContainText('客单价')

  await tap(app.screen, '按天')
  await choose(app, '按月')
  await expect(button(app.screen, '按月')).toBeVisible()
  // Waits for an income above zero before the amount is read. The read itself does not retry, and
  // a 'none' taken too early would let the check for a changed amount pass.
  await expect(card(app, '资金')).toContainText(/收入\s*¥[1-9]/)
  const before = await amountIn(card(app, '资金'))
  // A colleague sells. Whoever makes the same choice again wants to know how things stand by now.
  sell()
  await tap(app.screen, '按月')
  await choose(app, '按月')
  // The new amount may be read only once the old one has gone. The ¥ belongs to the match, so
  // ¥150.00 does not count as still containing ¥50.00.
  await expect(card(app, '资金')).not.toContainText(before)
  const income = await amountIn(card(app, '资金'))
  await card(app, '资金').getByText(income).first().click()
  await app.expectState('eventmenu.accountFinanceRecord')
  await expect(app.screen).toContainText(income)
  await app.pressBack()
  await expect(card(app, '资金')).toContainText(income)

  await app.screen.getByRole('tab', { name: '经营明细' }).click()
  // Tied to the start only, because the row goes on after the account's name.
  await tap(card(app, '收支 · 按账户'), new RegExp(`^${SETTLEMENT_ACCOUNTS.cash.name}`))
  await app.expectState('eventmenu.accountFinanceRecord')
  await expect(app.screen).toContainText('¥50.00')
  await expect(app.screen).not.toContainText(SETTLEMENT_ACCOUNTS.wechat.name)
})

test('a figure opens on the shops and warehouses it was made of, and her own choices stay hers', async ({
  app,
}) => {
  const { south } = STORES
  const shows = (text: string) => expect(button(app.screen, text)).toBeVisible()
  /** The overviews have filters of the same names. */
  async function opens(subject: string, figure: string | RegExp = subject) {
    await tap(card(app, subject), figure)
    // Waits until the overview has gone; before that, a filter button that is found could still be
    // the overview's.
    await expect(card(app, subject)).toBeHidden()
  }
  // Leaves a choice behind in the report itself. These are the choices that the end of the test
  // looks for again.
  async function choosesIn(state: 'profitAnalysis' | 'stockSearch', all: string, name: string) {
    await app.open(`eventmenu.${state}`)
    await tap(app.screen, all)
    await choose(app, name)
    await shows(name)
    await app.pressBack()
  }
  await app.signIn()
  await choosesIn('profitAnalysis', '全部门店', south.name)
  await choosesIn('stockSearch', '全部仓库', STOREHOUSES.main.name)

  await app.open('eventmenu.operateDetail')
  for (const figure of [/^库存预警/, /^库存成本/]) {
    await opens('库存', figure)
    // The figure was made of all warehouses, so the list opens on all of them, although she had
    // picked the main one there.
    await shows('全部仓库')
    await app.pressBack()
  }
  await app.open('eventmenu.businessStatistical')
  await opens('毛利')
  await shows('全部门店')
  await shows('按时间段')
  // A choice made inside the opened report is her own again. It replaces the south shop from the
  // beginning, which is why the main shop is expected at the end.
  await tap(app.screen, '全部门店')
  await choose(app, STORES.main.name)
  await app.pressBack()

  await app.screen.getByRole('tab', { name: '经营明细' }).click()
  await tap(app.screen, '全部门店')
  await choose(app, south.name)
  await opens('现有库存')
  // The overview was narrowed to the south shop, so its stock opens on the south warehouse,
  // without touching the main warehouse she chose for herself.
  await shows(STOREHOUSES.south.name)

  await app.open('eventmenu.stockSearch')
  await shows(STOREHOUSES.main.name)
  await app.open('eventmenu.profitAnalysis')
  await shows(STORES.main.name)
  // The period that came with the figure, 按时间段, was lent for that visit only; opened on its own,
  // the report is back on months.
  await shows('按月')
})

test('a trade is refreshed, refunded and its refund read', async ({ app }) => {
  await app.signIn()
  const waiting = `SELECT businessSn FROM trades WHERE tradeStatus = 'wait'`
  const ordersSn = app.shops.web.value<string>(waiting) ?? ''
  await app.open('eventmenu.paymentRecord', { ordersSn })
  await expect(app.window).toContainText('收款详情')
  await tap(app.window, /^确定/)
  // Found by its amount, since the status in the row changes. The locator looks the row up afresh
  // at each use, so it can be kept through refresh and refund.
  const trade = row(app, '¥42.00')
  await expect(trade).toContainText('待支付')
  await expect(trade).toContainText(ordersSn)
  await trade.click()
  await choose(app, '更新最新交易状态')
  await app.answer('已经为您更新交易状态为：支付成功', '知道了')
  await expect(trade).not.toContainText('待支付')

  await trade.click()
  await choose(app, '退款')
  await app.answer('原路退还', '确认退款')
  await app.answer('退款结果会及时通知', '好的')
  await expect(trade).toContainText('已退款')
  await trade.click()
  await choose(app, '退款记录')
  await expect(app.window).toContainText('¥42.00')
})

test('the album’s views lead from a day to its clients and their posts', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.ablumReportListByTime')
  // The second day is whole.
  const day = app.screen.locator('.list-row').nth(1)
  const views = (await day.locator('.amount').innerText()).trim()
  await day.click()
  await choose(app, '按客户汇总')
  await app.expectState('eventmenu.ablumReportListByClient')
  // Waits for the first client, because allInnerTexts takes what is there at that moment and would
  // return an empty list too early.
  await expect(button(app.screen, /的详情$/).first()).toBeVisible()
  const counts = await app.screen.locator('.list-row .amount').allInnerTexts()
  // parseInt reads the leading digits and drops what follows them. The clients' views must add up
  // to the day's figure, which holds only if the list shows each client of that day.
  expect(counts.reduce((sum, text) => sum + parseInt(text), 0)).toBe(parseInt(views))

  await button(app.screen, /的详情$/)
    .first()
    .click()
  await app.expectState('eventmenu.clientDetail')
  await app.pressBack()
  await tap(app.screen, '切换')
  await choose(app, '明细数据')
  await app.expectState('eventmenu.ablumReportListBySkimDetail')
  await expect(app.screen.locator('.list-row').nth(1)).toBeVisible()
  await row(app, ':').click()
  await app.expectState('eventmenu.brdShopPhotoAlbumGalleryEditDynamic')
})

test('without report rights the figures are masked and the details refused', async ({ app }) => {
  // An empty list takes all grants from the account, and it is done before sign-in so that the
  // session starts without them.
  grantOnly(app.shops.web, ACCOUNTS.salesperson.id, [])
  await app.signIn('salesperson')
  await app.open('eventmenu.businessStatistical')
  for (const name of ['资金', '毛利', '销售', '采购', '客户']) {
    // The mask is awaited first. The check for digits alone would pass on a card that has not
    // loaded yet.
    await expect(card(app, name)).toContainText('**')
    await expect(card(app, name)).not.toContainText(/\d/)
  }
  await app.screen.getByRole('tab', { name: '经营明细' }).click()
  await expect(app.toast).toHaveText('权限不足，请联系贵公司负责人授权')
  // The refused tab must not be left selected: she stays on the overview.
  await expect(app.screen.getByRole('tab', { name: '经营概览' })).toHaveAttribute(
    'aria-selected',
    'true',
  )
})
