/*
 * Follows stock figures from a report down to the document or the goods behind them. The first two
 * tests book a count or a sale in the database and then look for its number on the screens,
 * tapping from summary to detail. The last one works on the goods that are there already, and
 * checks which choices survive leaving the report and which go along to the next one.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { bookCount } from '../../backend/books/stock'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import type { App } from '../support/app'
import { button, choose, field, tap } from '../support/controls'
import { expect, test } from '../support/test'

const row = (app: App, text: string) => app.screen.locator('.list-row', { hasText: text }).first()
const figure = (app: App, label: string) =>
  app.screen.locator('.figure', { hasText: label }).first()

test('a loss leads from the business details to its count, which is written off', async ({
  app,
}) => {
  const db = app.shops.web
  const held = db.value<number>(
    'SELECT number FROM stock WHERE goodsId = ? AND storehouseId = 1',
    GOODS.chips.id,
  )
  // Counting five fewer than the stock holds makes a loss of 5 whatever the seed contains. The
  // business details show it as 5 under 盘亏, the count reports as -5.
  const counted = { goodsId: GOODS.chips.id, storehouseId: 1, number: Number(held) - 5 }
  bookCount(db, [counted], ACCOUNTS.owner)
  await app.signIn()
  await app.open('eventmenu.businessStatistical', { tabIndex: '1' })
  await expect(figure(app, '盘亏')).toContainText('5')
  await figure(app, '盘亏').click()
  await app.expectState('eventmenu.storeReportDetail')
  await expect(figure(app, '盈亏数量')).toContainText('-5')
  await expect(row(app, '盈亏 -5')).toContainText(GOODS.chips.goodsSn)

  await tap(app.screen, '盘点明细')
  await choose(app, '按盘点单汇总')
  await app.expectState('eventmenu.storeReportByStoreOrder')
  const count = row(app, 'PD')
  await expect(count).toContainText('盈亏 -5')
  // Raising the version behind the open report makes the first write-off stale. It is refused, the
  // row then shows the other remark, and the second attempt goes through with that remark kept
  // behind the new note.
  db.run(`UPDATE documents SET remark = '别人的备注', optimisticLockVersion = optimisticLockVersion + 1
    WHERE kind = 'count'`)
  await tap(count, '核销')
  await app.answer('核销备注', '确认')
  await expect(app.dialog).toContainText('核销备注不能为空！')
  await field(app.dialog, '核销备注').fill('已经赔偿')
  await app.answer('核销备注', '确认')
  await app.answer('核销备注没有保存', '确定')
  await expect(count).toContainText('别人的备注')

  await tap(count, '核销')
  await field(app.dialog, '核销备注').fill('已经赔偿')
  await app.answer('核销备注', '确认')
  await expect(count).toContainText('核销：已经赔偿/别人的备注')
  await expect(button(count, '核销')).toBeHidden()
})

test('what a client still waits for leads to the store-out that hands it over', async ({ app }) => {
  const lines = [seedLine(GOODS.chips, 17)]
  // No client is given, which is why the row reads 匿名客户. The sale is deferred, so its 17 pieces
  // still wait to be stored out.
  bookSale(app.shops.warehouse, { lines, isDeferred: 1 }, ACCOUNTS.owner)
  await app.signIn('dispatcher')
  await app.open('eventmenu.outStoreReportDetail')
  await expect(row(app, '待出库 17')).toContainText('匿名客户')
  await app.open('eventmenu.outStoreReportByClient')
  await tap(app.screen, '今天')
  await choose(app, '近7天')
  await expect(row(app, '调拨单')).toBeVisible()
  await row(app, '调拨单').click()
  await app.expectState('eventmenu.outStoreReportDetail')
  // The period chosen in the report by client has to go along, or the detail would fall back to
  // another range.
  await expect(app.screen).toContainText('近7天')
  await row(app, '待出库 8').click()
  await app.expectState('eventmenu.storeOutOrderEdit')
})

test('the goods summary stays a table in its order, and leads to what was sold', async ({
  app,
}) => {
  await app.signIn()
  await app.open('eventmenu.goodsSummaryReport')
  await tap(app.screen, '卡片')
  await choose(app, '表格')
  // A locator is looked up anew at each use, so this one still works after the report has been
  // left and reopened.
  const head = app.screen.locator('.head')
  await tap(head, '库存')
  await expect(head).toContainText('库存↓')
  await app.pressBack()

  await app.open('eventmenu.goodsSummaryReport')
  await expect(head).toContainText('库存↓')
  await tap(app.screen, '今天')
  await tap(app.window, '全部')
  await tap(head, '商品')
  await choose(app, '按货号')
  // Sorting by 货号 replaces the kept sorting by stock, so a single arrow is left in the head.
  await expect(head.locator('.arrow')).toHaveCount(1)
  await tap(head, '显示内容')
  await choose(app, '货号')
  const first = app.screen.locator('.line .name').first()
  await expect(first).toContainText(' · SP')
  // The cell now reads as name, separator and number. The part before the separator is what the
  // sales detail must show as its goods filter.
  const [name = ''] = (await first.innerText()).split(' · ')
  await first.click()
  await choose(app, '查看销售明细')
  await app.expectState('eventmenu.saleReportDetail')
  await expect(button(app.screen, '全部时间')).toBeVisible()
  await expect(app.screen.locator('.drop-button', { hasText: name })).toBeVisible()
})
