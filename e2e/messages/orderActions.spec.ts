/*
 * Starts from a shipped sale and uses its menu to send a logistics message and to make a
 * quotation. Both tests go through openShippedOrder, which signs in, opens the sale and returns
 * the numbers they check against.
 */
import type { App } from '../support/app'
import { tap } from '../support/controls'
import { chooseFromMenu } from '../support/orders'
import { expect, test } from '../support/test'

/** The latest order that a carrier took away under a waybill number. */
async function openShippedOrder(app: App) {
  // The sale needs a client and a waybill number, since the tests look for both; a clientId of
  // null or 0 fails the bare condition.
  const sql = `
    SELECT ordersSn, deliverySn FROM deliveries JOIN documents USING (id)
    WHERE kind = 'sale' AND state = 2 AND deliveryType = 4 AND deliverySn != '' AND clientId ORDER BY id DESC`
  const order = app.shops.web.get<{ ordersSn: string; deliverySn: string }>(sql)
  // Stops with a plain reason when the seed holds no such order, before a page is opened.
  if (!order) throw new Error('The sample shop has shipped nothing')
  await app.signIn()
  await app.open('eventmenu.saleDetail', { ordersSn: order.ordersSn })
  await expect(app.screen).toContainText(order.ordersSn)
  return order
}

test('a client hears who brings her goods, once that message is switched on', async ({ app }) => {
  const { deliverySn } = await openShippedOrder(app)
  const latest = () =>
    app.shops.web.value<string>('SELECT text FROM smsOutbox ORDER BY id DESC') ?? ''
  await chooseFromMenu(app, '通知客户', '发送物流短信')
  await tap(app.window, '发送')
  await app.answer('物流提醒还未开启', '去开启')
  await app.expectState('eventmenu.smsService')
  // The attempt that was turned down must send nothing, or the later check could pass on its
  // message.
  expect(latest()).not.toContain(deliverySn)
  await app.screen.getByRole('switch').first().click()
  await expect(app.screen.getByRole('switch').first()).toBeChecked()
  // Going back returns to the order, where the same menu entry is tried again.
  await app.pressBack()

  await chooseFromMenu(app, '通知客户', '发送物流短信')
  await expect(app.window).toContainText(deliverySn)
  await tap(app.window, '发送')
  await expect(app.toast).toContainText('的客户发送物流提醒短信！')
  expect(latest()).toContain(deliverySn)
})

test('an order becomes a quotation for its client', async ({ app }) => {
  const { ordersSn } = await openShippedOrder(app)
  const name = app.shops.web.value<string>(
    'SELECT clientName FROM clients JOIN documents ON clientId = clients.id WHERE ordersSn = ?',
    ordersSn,
  )
  await chooseFromMenu(app, '生成报价单')
  await expect(app.screen).toContainText('报价单')
  await expect(app.screen).toContainText(name ?? '')
})
