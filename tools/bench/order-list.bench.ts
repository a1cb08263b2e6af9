/*
 * Opens the sale list of a shop with 5,000 orders for the shared long-list measurement.
 */
import { measureLongList, test } from './support'

const ORDERS = 5000

test.use({ shopSize: { orders: ORDERS } })

test('order-list', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.saleList', { queryState: 0 })
  await measureLongList(app, ORDERS, 'orders')
})
