/*
 * Follows print work that leaves the page where it began: an order sent to another browser, tasks
 * kept in a list, and a draft edited in the second app. The remote test needs its receiver
 * switched on, with a printer chosen, before the sender acts. All tests sign in as the owner and
 * share the shop's database, through which they prepare data or read the result.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import type { App } from '../support/app'
import { addCloudPrinter, choosePrinter, takePaper } from '../support/printer'
import { expect, test } from '../support/test'

const tap = (app: App, name: string) =>
  app.screen.getByRole('button', { name, exact: true }).click()

test.beforeEach(({ app }) => app.signIn('owner'))

test('an order sent from one browser prints three times in another, and is counted once', async ({
  app,
  addDevice,
}) => {
  const ordersSn = fixedOrderSn(app.shops.web, 'yesterday')
  await app.open('eventmenu.remotePrint')
  await app.screen.getByRole('switch').click()
  await app.answer('您未选择打印设备', '确认')
  await app.window.getByLabel('已配对设备').getByText('模拟打印机').click()

  const away = await addDevice()
  await away.signIn('owner')
  await away.open('eventmenu.saleDetail', { ordersSn })
  await tap(away, '更多')
  await away.window.getByText('其他打印').click()
  await away.window.getByText('远程打印').click()
  await away.dialog.getByRole('textbox').fill('3')
  await away.answer('请输入打印份数')
  await expect(away.toast).toHaveText('发送成功')
  // With the sender closed, the three sheets can come only from the first browser, which has
  // stayed open.
  await away.page.close()

  expect((await takePaper(app, 3))[2]).toContain(ordersSn)
  await expect(app.screen).toContainText('已打印')
  const count = () =>
    app.shops.web.value('SELECT printCounts FROM documents WHERE ordersSn = ?', ordersSn)
  await expect.poll(count).toBe(1)
})

test('a failed task is sent again, opened, and cleared away', async ({ app }) => {
  await app.open('eventmenu.printTask')
  // No cloud printer has been added yet, so trying again leads to the print list. Once one is
  // added, the same button prints directly.
  await tap(app, '重新打印')
  await app.expectState('eventmenu.bluetoothPrintList')
  await app.pressBack()

  addCloudPrinter(app, 1)
  // Clicks twice in quick succession; the list is expected to hold 3 tasks afterwards.
  await app.screen.getByRole('button', { name: '重新打印' }).dblclick()
  await app.answer('打印成功')
  await expect(app.screen).toContainText(/共3条.*已经到底啦~/)
  await app.screen
    .getByRole('article')
    .filter({ hasText: '打印失败' })
    .getByText(/^\s*XS/)
    .click()
  await app.expectState('eventmenu.saleDetail')
  await app.pressBack()

  await tap(app, '清空')
  await app.answer('清空列表已完成的打印任务', '确认')
  await expect(app.screen).toContainText('暂无打印任务~')
  await tap(app, '刷新')
  // Clearing removes finished tasks, and the refresh brings back the one still waiting. The array
  // form also demands that it is the sole article.
  await expect(app.screen.getByRole('article')).toHaveText([/等待打印/])
})

test('a draft of home textiles is changed and printed in the second app', async ({ app }) => {
  const ordersSn = fixedOrderSn(app.shops.web, 'draft')
  // Marks the goods of the draft before it is opened, because this decides that saleEdit leads on
  // to the second app's editor.
  app.shops.web.run(
    'UPDATE spus SET homeTextileType = 1 WHERE id = (SELECT spuId FROM skus WHERE id = ?)',
    GOODS.tissue.id,
  )
  await app.open('eventmenu.saleEdit', { ordersSn })
  await app.expectState('eventmenu.sub_saleOrderEdit')
  await app.screen.getByRole('button', { name: '增加' }).click()
  await app.pressBack()
  await app.answer('单据还未保存', '继续开单')

  await tap(app, '更多')
  await app.window.getByText('单据打印').click()
  await app.answer('未保存的修改', '保存并打印')
  await choosePrinter(app)
  // The total of 4 includes the piece added above, which shows that the draft was saved before it
  // was printed.
  expect((await takePaper(app))[0]).toMatch(/合计数量 +4/)
  await expect(app.page).toHaveURL(/#\/sub\/saleOrderEdit$/)
  await app.page.goBack()
  await app.expectState('eventmenu.main')
})
