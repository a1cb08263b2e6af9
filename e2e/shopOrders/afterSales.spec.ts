/*
 * Takes requests for refunds and returns through the seller's side: agreeing, refunding, refusing
 * and filtering. Requests are found by the serial number read from the database for a named seed
 * entry, so the tests do not depend on their place in the list. What was decided is checked by the
 * status on the page and by what the list or the menu still offers afterwards.
 */
import { AFTER_SALES, afterSalesSnOf } from '../../backend/shopOrders/afterSales/afterSalesSeed'
import { choose, field, tap } from '../support/controls'
import { chooseFromMenu } from '../support/orders'
import { expect, test } from '../support/test'

test('a return is agreed to and refunded, and a refund is refused', async ({ app }) => {
  const db = app.shops.web
  await app.signIn()
  await app.open('eventmenu.brdMain')
  await tap(app.screen, '售后')
  await app.expectState('eventmenu.brdReturnOrderList')
  await app.screen.getByRole('tab', { name: '待处理' }).click()
  await expect(app.screen.getByRole('listitem')).toHaveCount(2)
  await app.screen.getByText(afterSalesSnOf(db, 'toReturn')).click()

  await expect(app.screen).toContainText(AFTER_SALES.toReturn.reason)
  await tap(app.screen, '同意退货')
  await app.answer('确认后，将允许买家将货物寄回', '同意退货')
  await expect(app.window).toContainText('文三路100号1号仓')
  await tap(app.window, '发送给买家')
  await expect(app.screen).toContainText('待买家退货，商家已同意售后')
  // The seller can confirm receipt straight from the waiting state; the buyer takes no step in
  // between here.
  await tap(app.screen, '确认收货并退款')
  await app.answer('请确认已收到货物', '确认退款')
  await expect(app.screen).toContainText('退款成功')
  await app.screen.getByRole('button', { name: /^退货单/ }).click()
  await app.expectState('eventmenu.saleReturnDetail')
  await app.pressBack()
  await app.expectState('eventmenu.brdReturnOrderEdit')

  await app.pressBack()
  await app.expectState('eventmenu.brdReturnOrderList')
  // The tab for open requests is still chosen after the way back, and the refunded one has left
  // it: 2 becomes 1.
  await expect(app.screen.getByRole('listitem')).toHaveCount(1)
  await app.screen.getByText(afterSalesSnOf(db, 'toRefund')).click()
  await tap(app.screen, '拒绝申请')
  // Refused for want of a reason; the window stays open to be completed.
  await tap(app.window, '提交')
  await expect(app.toast).toHaveText('请选择拒绝原因')
  await choose(app, '超过售后期限')
  await field(app.window, '说明').fill('已过七天')
  await tap(app.window, '提交')
  await expect(app.screen).toContainText('已关闭')
  await expect(app.screen).toContainText('超过售后期限')
})

test('a refund is agreed to from the order, once, though the answer is lost', async ({ app }) => {
  const db = app.shops.web
  const sql = `SELECT ordersSn FROM memberOrders JOIN memberOrderAfterSales ON orderId = memberOrders.id
    WHERE afterSalesSn = ?`
  const ordersSn = db.value<string>(sql, afterSalesSnOf(db, 'toRefund')) ?? ''
  await app.signIn()
  await app.open('eventmenu.brdOrderEdit', { ordersSn })
  await expect(app.screen.getByText('售后', { exact: true })).toBeVisible()
  await chooseFromMenu(app, '处理退款/退货')
  await expect(app.window).toContainText(AFTER_SALES.toRefund.reason)
  // Laid before the tap that sends the request. The page gets no answer to it and must still end
  // up showing the request as settled.
  await app.loseNextAnswer('/confirmDealRefundOrder.ac')
  await tap(app.window, '确定')
  await app.answer('您确定要同意买家的退款/退货申请吗？', '确认')
  await expect(app.screen).toContainText('已撤销')
  await tap(app.screen, '更多')
  // This entry proves that the menu is open, without which the next check would pass for nothing.
  await expect(app.window).toContainText('查看售后单')
  await expect(app.window).not.toContainText('处理退款/退货')
})

test('requests are narrowed to several clients', async ({ app }) => {
  const db = app.shops.web
  // Grouping by client gives two different clients, the lowest ids first.
  const sql = `
    SELECT clientName FROM memberOrderRows JOIN memberOrderAfterSales ON orderId = memberOrderRows.id
    GROUP BY clientId ORDER BY clientId LIMIT 2`
  const names = db.all<{ clientName: string }>(sql).map(({ clientName }) => clientName)
  // The list begins with this day.
  const longAgo = Date.now() - 90 * 24 * 3600_000
  db.run('UPDATE memberOrderAfterSales SET createTime = ? WHERE id = 1', longAgo)
  await app.signIn()
  await app.open('eventmenu.brdReturnOrderList')
  // The request moved back by 90 days has to be among these, so the list must reach that far.
  await expect(app.screen.getByRole('listitem')).toHaveCount(Object.keys(AFTER_SALES).length)
  await tap(app.screen, '筛选')
  await tap(app.window, /^客户/)
  for (const name of names) {
    await app.window.getByPlaceholder('名称/拼音/电话/卡号').fill(name)
    await expect(app.window.getByRole('checkbox')).toHaveCount(1)
    await app.window.getByRole('checkbox', { name }).click()
  }
  await app.pressBack()
  await expect(app.window).toContainText(names.join('、'))
  await tap(app.window, '确定')
  // Counted from the database, as one client may have several requests.
  const count = `SELECT count(*) FROM memberOrderRows JOIN memberOrderAfterSales ON orderId = memberOrderRows.id
    WHERE clientName IN (?, ?)`
  const [first = '', second = ''] = names
  await expect(app.screen.getByRole('listitem')).toHaveCount(
    db.value<number>(count, first, second) ?? 0,
  )
})
