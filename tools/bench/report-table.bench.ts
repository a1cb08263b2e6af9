/*
 * Fills the shop's database with clients and their sales before the sign-in, then opens the
 * customer analysis and leaves the flinging and reporting to measureLongList.
 */
import { expect, measureLongList, test } from './support'

const CLIENTS = 2000

test.use({ shopSize: { orders: 2 * CLIENTS } })

/** Each of them has bought today, so that every cell of the table has something to show. */
const MANY_BUYERS = `
  WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < ${CLIENTS})
  INSERT INTO clients (id, clientName, cellphone, clientItem, userId, createTime)
  SELECT 100000 + n, n || '号便民超市', '139' || (10000000 + n), (SELECT min(id) FROM clientItems),
    (SELECT min(id) FROM staff), :now FROM numbers`
/**
 * The remainder runs from 0 to 1999, which meets the new client ids 100001 to 102000: document
 * 4000 goes to client 100001, document 1999 to 102000.
 */
const THEIR_SALES = `
  UPDATE documents SET businessTime = :now, clientId = 100001 + id % ${CLIENTS}
  WHERE kind = 'sale' AND state = 2`

test('report-table', async ({ app }) => {
  app.shops.web.run(MANY_BUYERS, { now: Date.now() })
  app.shops.web.run(THEIR_SALES, { now: Date.now() })
  await app.signIn()
  await app.open('eventmenu.customerAnalysis', { tabKey: 'activeAnalysis' })
  await expect(app.screen.locator('.head > .cell')).toHaveCount(12)
  await measureLongList(app, CLIENTS, 'rows of 12 columns')
})
