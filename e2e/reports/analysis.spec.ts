/*
 * Drives the goods, client and visit analysis lists in a browser and compares them with sales
 * booked straight into the test shop's data. Bookings and rights are set up before signing in, so
 * the first lists that load already reflect them. One client and one product are then followed
 * from screen to screen, and the same amount has to turn up wherever they appear. The lookups go
 * through small helpers that see visible list items only, and a search is narrowed to a single row
 * before that row is read.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly } from '../../backend/session/rights'
import type { App } from '../support/app'
import { button, tap } from '../support/controls'
import { expect, test } from '../support/test'

const LONG_NAME = '杭州市滨江区长河街道春晓社区旅行社门市部暨土特产经销中心'
const rows = (app: App) => app.screen.getByRole('listitem').filter({ visible: true })
const row = (app: App, text: string) => rows(app).filter({ hasText: text }).first()

/** In the tab that is shown, down to the one row that is found. */
async function find(app: App, text: string) {
  await app.screen.getByRole('search').filter({ visible: true }).locator('input').fill(text)
  // Waits until the search has taken effect, so that a later read cannot hit the unfiltered list.
  // A text that matches two rows fails here.
  await expect(rows(app)).toHaveCount(1)
}

test('from the goods that sell to the client who buys them, and to what she was asked', async ({
  app,
}) => {
  const { web } = app.shops
  const { salesperson: actor } = ACCOUNTS
  const clientId = web.insert('clients', { clientName: LONG_NAME, createTime: Date.now() })
  // The price fixes the amounts expected below: 10 sold at 12 make ¥120, 2 returned take off ¥24,
  // and ¥96.00 is left for this newly inserted client.
  const chips = { ...GOODS.chips, price: 12 }
  bookSale(web, { clientId, lines: [seedLine(chips, 10)] }, actor)
  bookSale(web, { clientId, kind: 'saleReturn', lines: [seedLine(chips, 2)] }, actor)
  const visit = { clientId, userId: actor.id, visitTime: Date.now(), visitType: 2 }
  web.insert('clientVisits', { ...visit, content: '想要大包装的薯片' })
  await app.signIn()

  // Has to be set before the screen opens, because it is the first load that must fail and bring
  // up the retry button.
  await app.loseNextRequest('/queryHotSellGoodsList.ac')
  await app.open('eventmenu.unmarketableOrHotGoods', {})
  await tap(app.screen, '重试')
  await expect(rows(app).first()).toBeVisible()
  await app.screen.getByRole('tab', { name: '滞销' }).click()
  await find(app, GOODS.chips.name)
  await expect(row(app, GOODS.chips.name)).toBeVisible()
  // A colleague sells: the tab that comes back is no older than the one beside it.
  bookSale(web, { lines: [seedLine(chips, 3000)] }, actor)
  // The 3000 bags were booked without this clientId, so the ¥96.00 expected for the client further
  // down still holds.
  await app.screen.getByRole('tab', { name: '热销' }).click()
  await expect(rows(app).first()).toContainText(GOODS.chips.name)
  await app.pressBack()

  await app.open('eventmenu.goodsAnalyse')
  await find(app, GOODS.chips.name)
  await expect(row(app, GOODS.chips.name)).toContainText(/销量 \d/)
  await app.pressBack()

  await app.open('eventmenu.profitContribution')
  await find(app, GOODS.chips.name)
  await expect(row(app, GOODS.chips.name)).toContainText(/\d%/)
  await app.pressBack()

  await app.open('eventmenu.customerAnalysis', { tabKey: 'activeAnalysis' })
  await find(app, LONG_NAME)
  await expect(row(app, LONG_NAME)).toContainText('¥96.00')
  await button(row(app, LONG_NAME), LONG_NAME).click()
  await app.expectState('eventmenu.clientSalesStatisticsDetail')
  await expect(row(app, GOODS.chips.name)).toContainText('¥96.00')
  await app.pressBack()
  // The search is not typed again: the client's row must be there as the list stands on the way
  // back.
  await expect(row(app, LONG_NAME)).toContainText('¥96.00')
  await app.pressBack()

  await app.open('eventmenu.returnVisitRecord')
  await find(app, LONG_NAME)
  await expect(row(app, LONG_NAME)).toContainText('想要大包装的薯片')
  await tap(app.screen, LONG_NAME)
  await expect(app.screen).toContainText('客户详情')
  await tap(app.screen, '添加回访')
  await app.window.getByRole('textbox').fill('下周再去一次')
  await tap(app.window, '保存')
  await expect(app.screen).toContainText('下周再去一次')
  await app.pressBack()
  await app.expectState('eventmenu.returnVisitRecord')
  await expect(row(app, '下周再去一次')).toBeVisible()
})

test('without their rights, lists are not asked for and costs have no columns', async ({
  app,
  page,
}) => {
  const { id } = ACCOUNTS.salesperson
  grantOnly(app.shops.web, id, ['hotOrUnsaleGoodsSaleVolumeView', 'saleReportView'])
  const asked: string[] = []
  // Listens from before sign-in, so that no request goes unrecorded.
  page.on('request', (request) => asked.push(request.url()))
  await app.signIn('salesperson')
  await app.open('eventmenu.unmarketableOrHotGoods', { tabKey: 'customerBackOrder' })
  await expect(app.toast).toContainText('权限不足')

  await app.open('eventmenu.profitAnalysis', {})
  await expect(rows(app).first()).toBeVisible()
  await expect(button(app.screen, '销售额')).toBeVisible()
  // A count of zero is met at once on a page that is still empty. The row and the sales column are
  // therefore awaited first.
  await expect(button(app.screen, '毛利')).toHaveCount(0)
  // Checked last, after a second report has loaded, so a request sent late by the refused tab
  // would be in the list too.
  expect(asked.filter((url) => url.includes('queryClientReplenish'))).toEqual([])
})
