/*
 * Settles an order booked late in the evening, with the browser set to Los Angeles time.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import { tap } from '../support/controls'
import { chooseOpenOrders, openLedger } from '../support/money'
import { test } from '../support/test'

test.use({ timezoneId: 'America/Los_Angeles' })

test("the evening's order can be settled on a phone far from the stand-in's zone", async ({
  app,
  page,
}) => {
  // 22:00 on 1 March at −08:00 is 06:00 on 2 March in UTC, so the order's day depends on the zone
  // that reads it.
  const evening = Date.parse('2025-03-01T22:00-08:00')
  const order = { clientId: CLIENTS.plain.id, lines: [seedLine(GOODS.tissue, 1)], paid: 0 }
  bookSale(app.shops.web, order, { id: ACCOUNTS.owner.id, time: evening })
  // A minute later, so the order lies in the past.
  await page.clock.setSystemTime(evening + 60_000)

  await app.signIn()
  await openLedger(app, CLIENTS.plain)
  await tap(app.screen, '收款')
  await chooseOpenOrders(app, 1)
})
