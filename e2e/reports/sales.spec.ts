/*
 * Walks through the sales and purchase reports, from a total down to the single document, and
 * through their exports. A total read on one screen has to be found again on the next, which shows
 * that period and filters travel along. Where exact amounts are expected, sales are booked first
 * at known prices; where freshness is tested, more are booked while the report is open. Exported
 * rows are counted against the database, and failures in reading or saving the columns must not
 * stop an export. Totals are read once, so a wait has to come before each read.
 */
import { readFile } from 'node:fs/promises'
import type { Locator } from '@playwright/test'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS, STOREHOUSES } from '../../backend/books/seed/fixed'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import { readSpreadsheet } from '../../tools/readFiles'
import type { App } from '../support/app'
import { choose, field, tap } from '../support/controls'
import { shopDay } from '../support/days'
import { expect, test } from '../support/test'
import { pickDay } from '../support/wheels'
import { sellChips } from './sellChips'

const row = (app: App, text: string): Locator =>
  app.screen.locator('.list-row', { hasText: text }).first()
const sums = (app: App) => app.screen.locator('.controls > .figures')

test('home’s figure leads through goods and client to the order, on one period', async ({
  app,
}) => {
  sellChips(app, 'sale', 10)
  sellChips(app, 'saleReturn', 2)
  await app.signIn()
  const figure = app.screen
    .getByRole('region', { name: '经营数据' })
    .getByRole('definition')
    .first()
  await expect(figure).toHaveText(/¥/)
  await tap(app.screen, '今日数据')
  await choose(app, '本年数据')
  // innerText does not wait for a new value: without this, today's figure could be read as the
  // year's.
  await app.settle()
  const sold = await figure.innerText()

  await tap(app.screen, '查看报表')
  await app.expectState('eventmenu.saleReportDetail')
  await expect(sums(app)).toContainText(sold)
  await tap(app.screen, '销售明细')
  await choose(app, '按商品汇总')
  await app.expectState('eventmenu.saleReportByGoods')
  await expect(sums(app)).toContainText(sold)
  await expect(app.screen).toContainText('今年')

  await tap(app.screen, /^筛选/)
  // From here on only chips count. The filter is set once and has to hold in the reports by client
  // and by order, or their amounts would take in other goods.
  await app.window.getByPlaceholder('商品名称/货号/条码/单号').fill(GOODS.chips.goodsSn)
  await tap(app.window, '确定')
  await row(app, GOODS.chips.goodsSn).click()
  await choose(app, '按客户汇总')
  await app.expectState('eventmenu.saleReportByClient')
  // 10 sold less 2 returned leaves 8 bags, at 12 each ¥96.00.
  await expect(row(app, CLIENTS.plain.clientName)).toContainText('¥96.00')
  await row(app, CLIENTS.plain.clientName).click()
  await choose(app, '按单据汇总')
  await app.expectState('eventmenu.saleReportByOrder')
  // The three belong together: 36 of 96 is 37.50%.
  for (const text of ['¥96.00', '¥36.00', '37.50%']) await expect(sums(app)).toContainText(text)
  // The sale is a document of its own, 10 at 12, and the return does not lower it. The ¥96.00
  // exists only in the sums.
  await row(app, '¥120.00').click()
  await choose(app, '查看单据明细')
  await app.expectState('eventmenu.saleDetail')
  await app.pressBack()
  // Going back must bring the report with its filters, not a fresh one.
  await expect(sums(app)).toContainText('¥96.00')
  await app.pressBack()
  await app.expectState('eventmenu.saleReportByClient')
})

test('the sums above a report are as new as its rows', async ({ app }) => {
  // Settles first, because the sums and the rows come from separate requests and the sums may
  // arrive later.
  const sold = async () => {
    await app.settle()
    return /¥[\d,.]+/.exec(await sums(app).innerText())?.[0]
  }
  sellChips(app, 'sale', 10)
  await app.signIn()
  await app.loseNextRequest('/saleGroupByClientListJSON.ac')
  // Rows and sums are both lost, and a single retry has to bring back the two of them.
  await app.loseNextRequest('/saleDetailListSum.ac')
  await app.open('eventmenu.saleReportByClient')
  await tap(app.screen, '重试')
  await expect(row(app, CLIENTS.plain.clientName)).toContainText('¥120.00')
  const known = new Set([await sold()])

  // Whoever makes the same choice again wants to know how things stand by now.
  for (const [choice, total] of [
    ['今天', '¥132.00'],
    ['已出售', '¥144.00'],
  ] as const) {
    // One more bag at 12 in each round: 120 becomes 132, then 144.
    sellChips(app, 'sale', 1)
    await tap(app.screen, choice)
    await choose(app, choice)
    await expect(row(app, CLIENTS.plain.clientName)).toContainText(total)
    const now = await sold()
    // Compared with all earlier sums, not just the last. New rows under old sums would fail here.
    expect(known).not.toContain(now)
    known.add(now)
  }
})

test('a year’s sales are exported whole, in the columns that she chooses', async ({
  app,
  page,
}) => {
  await app.signIn()
  // A begin of 1 is a millisecond after the start of 1970, so no sale is too old for the export.
  await app.open('eventmenu.saleReportDetail', { beginTime: 1, endTime: Date.now() })
  await expect(row(app, '毛利')).toBeVisible()
  await tap(app.screen, '导出')
  // Exact, because 导出毛利 is also the beginning of the name for the margin column, which has to stay
  // ticked.
  await app.window.getByRole('checkbox', { name: '导出毛利', exact: true }).click()
  await tap(app.window, '下一步')
  const download = page.waitForEvent('download')
  await tap(app.window, '全部导出')
  const file = await download
  expect(file.suggestedFilename()).toMatch(/^（已出售状态）销售明细销售报表_.*\.xlsx$/)
  const { rows: sheet } = await readSpreadsheet(await readFile(await file.path()))
  expect(sheet[0]).toContain('毛利率')
  // Whole cells are compared, so the 毛利率 that is present does not count as 毛利.
  expect(sheet[0]).not.toContain('毛利')
  const lines = `SELECT count(*) FROM documentLines JOIN documents ON documents.id = documentId
    WHERE kind IN ('sale', 'saleReturn') AND state = 2`
  // One row for the headings and one for each line that the query counts. An export of only the
  // page on screen would come out shorter.
  expect(sheet).toHaveLength(1 + app.shops.web.value<number>(lines)!)
})

test('a sale report is exported also where its columns are neither read nor kept', async ({
  app,
}) => {
  const stored = () => app.shops.web.value('SELECT count(*) FROM customFields')
  await app.signIn()
  await app.open('eventmenu.saleReportByClient', { beginTime: 1, endTime: Date.now() })
  await expect(row(app, '毛利')).toBeVisible()
  // The first round loses the reading of the columns, the second their saving. In both, a message
  // appears, the full export is still offered and nothing is stored.
  for (const path of ['/customField/queryList.ac', '/customField/saveOrUpdateBatch.ac']) {
    await app.loseNextRequest(path)
    await tap(app.screen, '导出')
    await app.window.getByRole('checkbox', { name: '导出毛利', exact: true }).click()
    await expect(app.window).not.toContainText('材质')
    await tap(app.window, '下一步')
    await expect(app.toast).toContainText('网络')
    await expect(app.window).toContainText('全部导出')
    expect(stored()).toBe(0)
    // Closes the export window, so that the next round can open it anew and send its requests
    // again.
    await app.pressBack()
  }
})

test('purchases lead from a supplier to the order, and sales from a client to hers', async ({
  app,
}) => {
  // Ties the owner to the main shop before sign-in; the south warehouse must be on offer in the
  // purchase filter all the same.
  const onlyHerShop = { homeStoreId: STOREHOUSES.main.storeId, viewOtherComStore: 0 }
  app.shops.web.update('staff', ACCOUNTS.owner.id, onlyHerShop)
  await app.signIn()
  await app.open('eventmenu.purchaseReportBySupplier', { beginTime: 1, endTime: Date.now() })
  const supplier = app.screen.locator('.list-row').first()
  const bought = /¥[\d,.]+/.exec(await supplier.innerText())?.[0] ?? 'none'
  await supplier.click()
  await app.expectState('eventmenu.purchaseReportByOrder')
  await expect(sums(app)).toContainText(bought)
  await tap(app.screen, /^筛选/)
  await tap(app.window, /^仓库/)
  await choose(app, STOREHOUSES.south.name)
  // Left by going back and not by confirming, so that the rows for the next step are not narrowed
  // to the south warehouse.
  await app.pressBack()
  await row(app, 'CG').click()
  await choose(app, '查看单据明细')
  await app.expectState('eventmenu.purchaseDetail')

  await app.open('eventmenu.salesStatistics')
  await app.screen.getByRole('tab', { name: '按客户' }).click()
  await tap(app.screen, /^筛选/)
  // Picks are kept to this group, so that date fields of another group in the filter cannot be
  // hit.
  const created = app.window.getByRole('group', { name: '创建时间' })
  await tap(created, '开始日期')
  // Yesterday as the start and the day before as the end: the wrong order is allowed while picking
  // and refused on confirming.
  await pickDay(app, shopDay(-1))
  await tap(created, '结束日期')
  await pickDay(app, shopDay(-2))
  await tap(app.window, '确定')
  await expect(app.toast).toHaveText('客户建立时间开始时间不能大于结束时间！')
  // Clears the two days first; confirming them again would only bring the same refusal.
  await tap(app.window, '重置')
  await tap(app.window, '确定')
  await app.screen
    .getByText(/^今天$|天前$/)
    .first()
    .click()
  await app.expectState('eventmenu.clientSalesStatisticsDetail')
})

test('what a client bought is found by colour and size; one without a number is not called', async ({
  app,
}) => {
  const { web } = app.shops
  const { id: clientId } = CLIENTS.plain
  // One piece of each colour and size, each on a line of its own, which gives the six rows of
  // ¥59.00 that are counted later.
  const lines = GOODS.shirt.skuIds.map((id) => seedLine({ ...GOODS.shirt, id }, 1))
  bookSale(web, { lines, clientId }, ACCOUNTS.owner)
  web.run(`UPDATE clients SET cellphone = '' WHERE id = ?`, clientId)
  await app.signIn()
  await app.open('eventmenu.clientSalesStatisticsDetail', { item: { clientId } })
  const words = app.screen.getByRole('search').locator('input')
  await words.fill(GOODS.shirt.name)
  await tap(app.screen, '按明细')
  // Switching to single lines must keep the words that were typed. They are cleared afterwards, so
  // that the filter by colour and size works alone.
  await expect(words).toHaveValue(GOODS.shirt.name)
  await words.clear()
  await expect(app.screen.locator('.list-row', { hasText: '¥59.00' })).toHaveCount(6)
  await tap(app.screen, /^筛选/)
  await field(app.window, '颜色').fill('红')
  await field(app.window, '尺码').fill('M')
  await tap(app.window, '确定')
  // Colour and size apply together: of the six lines just the red one in M is left.
  await expect(app.screen.locator('.list-row', { hasText: '¥59.00' })).toHaveCount(1)
  await tap(app.screen, '打电话')
  await app.answer('该客户没有电话号码')
  await tap(app.screen, '近30天')
  await tap(app.window, '结束日期')
  // The start is still that of the last 30 days, so an end 40 days back comes before it and is
  // refused.
  await pickDay(app, shopDay(-40))
  await tap(app.window, '确定')
  await expect(app.toast).toContainText('起始日期不能比结束日期大')
  await tap(app.window, '开始日期')
  // With the window still open, a start 41 days back puts the range in order. The shirts were sold
  // today, so it holds nothing.
  await pickDay(app, shopDay(-41))
  await tap(app.window, '确定')
  await expect(app.screen).toContainText('这段时间没有拿货记录')
})
