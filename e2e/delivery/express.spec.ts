/*
 * Prints, edits and subscribes express orders in the browser and checks the outcome on the screen,
 * on the paper taken from the printer or in the database row. A test usually picks its order with
 * find, keeps that row as the state before, and reads it again with now. Changes written straight
 * to the tables between two taps play the part of a colleague, and loseNextAnswer leaves the page
 * unsure whether its request was carried out. Each test starts signed in as the owner.
 */
import type { Locator } from '@playwright/test'
import { CLIENTS } from '../../backend/books/seed/fixed'
import type { ExpressOrderRow } from '../../backend/delivery/shipping/expressOrders'
import { fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import type { App } from '../support/app'
import { choose, field, flip, tap } from '../support/controls'
import { addCloudPrinter, choosePrinter, takePaper } from '../support/printer'
import { expect, test } from '../support/test'

/**
 * The condition goes into the SQL as it stands, while the values are bound to its question marks.
 * The first match is taken, and the exclamation mark only silences the compiler: without a match,
 * the first access to a field fails.
 */
const find = (app: App, where: string, ...values: string[]) =>
  app.shops.web.get<ExpressOrderRow>(`SELECT * FROM expressOrderRows WHERE ${where}`, ...values)!

const now = (app: App, { orderSn }: ExpressOrderRow) => find(app, 'orderSn = ?', orderSn)

/**
 * Matches part of the text, so 韩立 also finds the row once it reads 韩立春.
 */
const rowOf = (app: App, text: string) => app.screen.locator('.express-row', { hasText: text })

async function act(app: App, row: Locator, action: string) {
  await tap(row, '更多操作')
  await choose(app, action)
}

test.beforeEach(({ app }) => app.signIn('owner'))

test("a sale's waybill is printed, and after an edit sale and paper still agree", async ({
  app,
}) => {
  // Starts from a count of 0 so that the page must show exactly 1 after printing. The number has
  // to be there already, because it is later compared with the new one.
  const order = find(
    app,
    "deliveryType = 5 AND deliverySn != '' AND businessSn != '' AND businessStatus = 1 AND printCounts = 0",
  )
  await app.open('eventmenu.saleDetail', { ordersSn: order.businessSn })
  await tap(app.screen, '打印面单')
  await choosePrinter(app)
  const [first] = await takePaper(app)
  expect(first).toContain(order.deliverySn)
  expect(first).toContain(order.recipientDetailsAddr.slice(0, 4))
  await expect(app.screen).toContainText(/快递单打印\s*1 次/)

  await tap(app.screen, '面单操作')
  await choose(app, '编辑物流')
  // Has to be set before the tap that sends the request. The number is given up although the page
  // is not told so, and editing must go on all the same.
  await app.loseNextAnswer('unsubscribeExpressOrder.ac')
  await app.answer('编辑物流需取消订阅', '取消订阅')
  await field(app.window, '收件人').fill('新收件人')
  await tap(app.window, '保存')
  await app.loseNextAnswer('saveExpressOrder.ac')
  await app.answer('是否订阅后保存', '订阅保存')
  await expect(rowOf(app, '新收件人')).toContainText('已订阅')
  const { deliverySn } = now(app, order)
  // Subscribing again brings a new number, so the sale and the second paper must both have dropped
  // the old one.
  expect(deliverySn).not.toBe(order.deliverySn)

  await app.pressBack()
  await expect(app.screen).toContainText(deliverySn)
  await tap(app.screen, '打印面单')
  // [^]* also runs across line breaks, which a dot would not, as number and recipient may stand on
  // different lines.
  expect((await takePaper(app))[0]).toMatch(new RegExp(`${deliverySn}[^]*新收件人`))
})

test('a waybill that is subscribed or cancelled while it is edited gets no number unasked', async ({
  app,
}) => {
  const order = find(app, 'recipientName = ?', '韩立')
  const setNumber = (deliverySn: string) =>
    app.shops.web.update('expressOrders', order.id, { deliverySn })
  await app.open('eventmenu.deliveryService', {})
  await act(app, rowOf(app, '韩立'), '编辑物流')
  await app.answer('编辑物流需取消订阅', '知道了')
  // The window was opened while the order still had a number. Now that it is gone, saving has to
  // ask before it fetches another.
  setNumber('')
  await tap(app.window, '保存')
  await app.answer('是否订阅后保存', '直接保存')
  await expect(rowOf(app, '韩立')).toContainText('未订阅')
  expect(now(app, order).deliverySn).toBe('')

  await act(app, rowOf(app, '韩立'), '编辑物流')
  await field(app.window, '收件人').fill('韩立春')
  // The reverse case: the number appears after the window was opened. Saving is refused until the
  // subscription is cancelled, and the name typed before must survive that.
  setNumber(order.deliverySn)
  await tap(app.window, '保存')
  await expect(app.toast).toHaveText('编辑物流需取消订阅')
  await tap(app.window, '取消订阅')
  await tap(app.window, '保存')
  await app.answer('是否订阅后保存', '直接保存')
  await expect(rowOf(app, '韩立春')).toContainText('未订阅')
})

test('a batch is subscribed and printed, without the revoked order in it', async ({ app }) => {
  const revoked = find(app, 'deliveryType = 5 AND businessStatus = 9 AND deliverySn = ?', '')
  app.shops.web.update('documents', revoked.documentId!, { businessTime: Date.now() })
  // A name of its own lets the checkbox and the row of the revoked order be found by text.
  app.shops.web.update('expressOrders', revoked.id, { recipientName: '已撤销的单' })
  const waiting = find(app, 'recipientName = ?', '周晓燕')

  await app.open('eventmenu.deliveryService', {})
  // Called twice because the ticks and the batch mode do not outlast the subscription.
  async function tickBoth() {
    await tap(app.screen, '批量操作')
    for (const name of ['周晓燕', '已撤销的单'])
      await app.screen.getByRole('checkbox', { name }).click()
  }
  await tickBoth()
  await expect(rowOf(app, '已撤销的单')).toContainText(revoked.businessSn)
  await tap(app.screen, '批量打印')
  await choose(app, '全部打印')
  // Neither order has a number yet, so even printing everything finds nothing to print.
  await app.answer('无可打印的电子面单')
  await tap(app.screen, '批量订阅')
  await app.answer('已撤销', '全部订阅')
  // Both are subscribed, as 全部订阅 includes the revoked one. Later 跳过撤销单据打印 brings the 2 down to 1.
  await app.answer('订阅成功 :2', '确认')
  await expect(rowOf(app, '周晓燕')).toContainText('已订阅')

  await tickBoth()
  await tap(app.screen, '批量打印')
  await choose(app, '跳过撤销单据打印')
  await app.answer('可打印物流数：1', '确定打印')
  await choosePrinter(app)
  expect((await takePaper(app))[0]).toContain(now(app, waiting).deliverySn)
  await expect(app.dialog).toContainText('成功1条,失败0条', { timeout: 15_000 })
  await tap(app.dialog, '确定')
  await expect(rowOf(app, '周晓燕')).toContainText('打印 1 次')
  expect(now(app, revoked).printCounts).toBe(0)
})

test('a batch whose answer was lost is known to be subscribed', async ({ app }) => {
  await app.open('eventmenu.deliveryService', { isShowBatchEdit: true })
  await app.screen.getByRole('checkbox', { name: '周晓燕' }).click()
  await app.loseNextAnswer('subscribeExpressOrderBatch.ac')
  await tap(app.screen, '批量订阅')
  // The count has to be found out by the page itself, as the answer that carried it was lost.
  await app.answer('订阅成功 :1', '确认')
  await expect(rowOf(app, '周晓燕')).toContainText('已订阅')
})

test('sheets print for sales, returns and a client, at own positions', async ({ app }) => {
  await app.open('eventmenu.printSetting')
  await tap(app.screen, /快递单/)
  await tap(app.screen, /快递单类型/)
  await choose(app, '自定义位置')
  await field(app.screen, '收件人名称第几列').fill('40')
  await field(app.screen, '收件人名称第几行').fill('1')
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('保存成功！')
  const client = CLIENTS.regular.clientName
  // Column 40 means forty spaces before the name. Without the m flag, ^ matches just the start of
  // the paper, which also proves that row 1 is the first line.
  const atOwnPosition = new RegExp(`^ {40}${client}\\n[^]*总店发货部`)

  await app.open('eventmenu.logisticsOrderList')
  for (const kind of ['yesterday', 'returned'] as const) {
    await app.screen.getByText(fixedOrderSn(app.shops.web, kind)).click()
    await tap(app.screen, '打印')
    await choosePrinter(app)
    expect((await takePaper(app))[0]).toMatch(atOwnPosition)
    await tap(app.screen, /筛选/)
    // The filter moves on to returns after the first pass. In the second it is merely confirmed,
    // since no other kind follows.
    if (kind === 'yesterday') await tap(app.window, '销售退货单')
    await tap(app.window, '确定')
  }

  const normal = find(app, 'deliveryType = 4 AND businessStatus = 1 AND printCounts = 0')
  await app.open('eventmenu.deliveryService', { businessSn: normal.businessSn, deliveryType: 4 })
  await tap(rowOf(app, normal.businessSn), '打印')
  expect((await takePaper(app))[0]).toContain(normal.recipientCellphone)
  await expect(rowOf(app, normal.businessSn)).toContainText('打印 1 次')

  await tap(app.screen, '给客户打快递单')
  await field(app.screen, '备注').fill('样品两件')
  await tap(app.screen, /收件客户/)
  await app.window.getByText(client).first().click()
  await expect(app.screen).toContainText(client)
  await tap(app.screen, '打印快递单')
  // The settings can be corrected from the list of printers, too.
  await app.expectState('eventmenu.bluetoothPrintList')
  const renamed = "fields = replace(fields, '总店发货部', '城南发货部')"
  // The template changes after printing was asked for but before a printer is picked. The paper
  // must show the new sender, so the fields have to be read again at that point.
  app.shops.web.run(`UPDATE printTemplates SET ${renamed} WHERE orderType = 31`)
  await choosePrinter(app)
  const [paper] = await takePaper(app)
  expect(paper).toMatch(new RegExp(`^ {40}${client}\\n[^]*城南发货部`))
  expect(paper).toContain('样品两件')
})

test('a cloud printer takes a waybill and a sheet, and each print is counted', async ({ app }) => {
  addCloudPrinter(app, 31, 33)
  async function printOnCloud(row: Locator, action: string, outcome: string) {
    await act(app, row, action)
    await app.screen.getByRole('tab', { name: '云打印' }).click()
    await app.screen.getByText('仓库云打印').click()
    await expect(app.dialog).toContainText(outcome, { timeout: 15_000 })
    await tap(app.dialog, '确定')
    // A locator is looked up anew at each use, so the row is still found after the trip to the
    // printers' page.
    await expect(row).toContainText('打印 1 次')
  }

  const { businessSn } = find(app, 'deliveryType = 4 AND businessStatus = 1 AND printCounts = 0')
  await app.open('eventmenu.deliveryService', { businessSn, deliveryType: 4 })
  await printOnCloud(rowOf(app, businessSn), '快递单打印', '成功 1 条')
  await app.pressBack()

  const waybill = find(app, 'recipientName = ?', '韩立')
  await app.open('eventmenu.deliveryService', {})
  await printOnCloud(rowOf(app, '韩立'), '电子面单打印', '打印成功')

  await app.open('eventmenu.printTask')
  const task = app.screen.getByRole('article').filter({ hasText: waybill.orderSn })
  await expect(task).toContainText(/收件人.*韩立/)
  await tap(task, '重新打印')
  await app.answer('打印成功')
  // One print from the list and one repeated from the task make 2. It polls because the count may
  // be written after the dialog appears.
  await expect.poll(() => now(app, waybill).printCounts).toBe(2)
})

test('quick remarks are kept and go onto a waybill, whose number stays', async ({ app }) => {
  const order = find(app, 'recipientName = ?', '韩立')
  await app.open('eventmenu.deliveryService', {})
  await act(app, rowOf(app, '韩立'), '面单备注')
  await expect(field(app.window, '备注')).toHaveValue('补寄样品')
  // A colleague's remark stays, and can be added to.
  app.shops.web.update('expressOrders', order.id, { remark: '补寄两件' })
  // Nothing was typed, so saving must not put the old remark back. The window stays open and shows
  // the colleague's text instead.
  await tap(app.window, '保存')
  await expect(field(app.window, '备注')).toHaveValue('补寄两件')
  await tap(app.window, '新增快捷备注')
  await field(app.window, '备注内容').fill('周末不收件')
  // Order 0 puts the remark at the top, which the lookups with first() below depend on.
  await field(app.window, '显示排序').fill('0')
  await tap(app.window, '保存')
  await expect(app.window.locator('.quick').first()).toHaveText('周末不收件')
  await app.window.locator('.quick').first().getByRole('button', { name: '更多' }).click()
  await choose(app, '修改')
  // A colleague moves it meanwhile, and it stays where she has put it.
  const remarks = 'expressRemarks SET showOrder = 1, optimisticLockVersion = 1'
  // The raised lock version marks the row as changed since the form was opened. Saving the new
  // text must still succeed and leave showOrder at 1, although the form was opened with 0.
  app.shops.web.run(`UPDATE ${remarks} WHERE content = ?`, '周末不收件')
  await field(app.window, '备注内容').fill('周日不收件')
  await tap(app.window, '确认')
  await expect(app.toast).toHaveText('快捷备注修改成功')
  const moved = 'SELECT showOrder FROM expressRemarks WHERE content = ?'
  expect(app.shops.web.get(moved, '周日不收件')).toEqual({ showOrder: 1 })
  await tap(app.window, '周日不收件')
  await tap(app.window, '保存')
  await expect(app.toast).toHaveText('更新成功')
  // Compares the whole row with the one read at the start: the quick remark is added after a
  // space, and no other column, the number included, may differ.
  expect(now(app, order)).toEqual({ ...order, remark: '补寄两件 周日不收件', hasOwnRemark: 1 })

  // A colleague gives the number up while the window is open.
  app.shops.web.update('expressOrders', order.id, { deliverySn: '' })
  await field(app.window, '备注').fill('暂不发货')
  await tap(app.window, '保存')
  await expect.poll(() => now(app, order)).toMatchObject({ remark: '暂不发货', deliverySn: '' })
  await expect(rowOf(app, '韩立')).toContainText('未订阅')
  await app.pressBack()

  await tap(app.screen, '更多')
  await choose(app, '备注设置')
  await choose(app, '电子面单')
  await tap(app.window, '保存')
  await expect(app.toast).toHaveText('备注设置保存成功')
  await flip(app.window, '每个商品单独一行')
  await tap(app.window, '保存')
  // Saved twice, yet one row is expected: the second save updates the first. The config is
  // compared as text, so the order of its keys counts too.
  await expect
    .poll(() => app.shops.web.all('SELECT config FROM expressRemarks WHERE type = 2'))
    .toEqual([{ config: '{"columns":["goodsName","quantity"],"linefeed":true}' }])
})
