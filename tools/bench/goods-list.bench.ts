/*
 * Opens the goods tab of a shop with 10,000 goods for the shared long-list measurement.
 */
import { measureLongList, test } from './support'

const GOODS = 10000

test.use({ shopSize: { goods: GOODS } })

test('goods-list', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.storeTab')
  await measureLongList(app, GOODS, 'goods')
})
