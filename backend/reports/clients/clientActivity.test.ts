/*
 * Checks the client reports through their endpoints, in a test shop with two extra clients: one
 * who bought and brought some back, and one who bought nothing. The tests cover the net figures,
 * the filters for visits, and the counting of days by the calendar. Some of the reports asked here
 * are served by other modules than the one beside this test.
 */
import { expect, it } from 'vitest'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { CLIENTS, DAY } from '../../books/seed/fixed'
import { momentOf, wallClock } from '../../frame/days'
import { bookSale, seedLine } from '../../sales/seed/bookSale'
import { ACCOUNTS } from '../../session/accounts'
import { testShop } from '../../testShop'

type Rows = { object: { rows: Record<string, unknown>[] } }

const LINE = { ...GOODS.chips, price: 12 }
const today = () => momentOf(wallClock(Date.now()).startOf('day'))

/**
 * The buyer takes 10 at 12 and returns 2, both today, while the visitor stays without orders.
 * `ask` begins the period today unless the test sends its own `beginTime`, which wins because it
 * is spread last.
 */
function shopWithBuyer() {
  const { db, asOwner } = testShop()
  const add = (clientName: string) => db.insert('clients', { clientName, createTime: Date.now() })
  const buyer = add('新客甲')
  const visitor = add('新客乙')
  bookSale(db, { clientId: buyer, lines: [seedLine(LINE, 10)] }, ACCOUNTS.owner)
  const back = [seedLine(LINE, 2)]
  bookSale(db, { kind: 'saleReturn', clientId: buyer, lines: back }, ACCOUNTS.owner)
  const ask = async (path: string, sent: object) =>
    (await asOwner<Rows>(path, { beginTime: today(), ...sent })).object.rows
  return { db, ask, buyer, visitor }
}

it('tells what each client bought, and on request who bought nothing', async () => {
  const { ask, buyer, visitor } = shopWithBuyer()
  const path = '/admin/inner/report/sale/queryClientActiveReport.ac'
  const words = { clientName: '新客', cellphone: '新客', serialCardNumber: '新客' }
  // Net of the return, 8 pieces for 96 remain, and the 24 given back are told apart. The return
  // does not add to the number of orders.
  const bought = { orderNumber: 1, saleQuantity: 8, saleAmount: 96, rejectAmount: 24, restDays: 0 }
  expect(await ask(path, words)).toMatchObject([{ clientId: buyer, ...bought }])
  expect(await ask(path, { ...words, noSales: 1 })).toHaveLength(2)
  const chosen = await ask(path, { ...words, noSales: 1, clientIds: [visitor] })
  expect(chosen).toMatchObject([{ clientId: visitor, orderNumber: 0, saleAmount: 0 }])
  expect(await ask(path, { ...words, noSales: 1, registerSource: 2 })).toEqual([])
})

it('finds visits by client, visitor and kind', async () => {
  const { db, ask, buyer, visitor } = shopWithBuyer()
  const call = { userId: ACCOUNTS.owner.id, visitTime: Date.now(), visitType: 2, content: '' }
  db.insert('clientVisits', { ...call, clientId: buyer })
  // The later `userId` replaces the owner's from `call`, so the two visits differ in both client
  // and staff.
  db.insert('clientVisits', { ...call, clientId: visitor, userId: ACCOUNTS.salesperson.id })
  const find = (sent: object) => ask('/admin/inner/client/visit/queryReportList.ac', sent)
  expect(await find({ searchKey: '新客' })).toHaveLength(2)
  expect(await find({ visitUserId: ACCOUNTS.owner.id })).toMatchObject([{ clientId: buyer }])
  expect(await find({ searchKey: '新客', visitType: 1 })).toEqual([])
})

it('counts days as the calendar does, and none that is still to come', async () => {
  const { db, ask } = shopWithBuyer()
  const [yesterday, clientId] = [today() - DAY, CLIENTS.plain.id]
  const buy = (quantity: number, time: number) =>
    bookSale(
      db,
      { clientId, lines: [seedLine(GOODS.giftBox, quantity)] },
      { ...ACCOUNTS.owner, time },
    )
  // This lies four days back, three before the next purchase, which gives the cycle of 3 days
  // expected below.
  buy(10, yesterday - 3 * DAY)
  // The last millisecond of yesterday. Counted in full 24 hours it would often be 0 days ago, but
  // by the calendar it is 1 at whatever hour the test runs.
  buy(20, today() - 1)

  const activity = '/admin/inner/report/sale/queryClientActiveReport.ac'
  const asked = { beginTime: yesterday, clientIds: [clientId] }
  expect(await ask(activity, asked)).toMatchObject([{ restDays: 1 }])
  const replenishing = await ask('/report-zel/sale/queryClientReplenishReport.ac', {})
  expect(replenishing).toContainEqual(
    expect.objectContaining({ goodsName: GOODS.giftBox.name, cycleDays: 3, restDays: 1 }),
  )
  // 20 of 500 were sold in two days, so the other 470 last for 47.
  const selling = await ask('/admin/inner/report/sale/queryHotSellGoodsList.ac', {
    createTimeBegin: yesterday,
    createTimeEnd: today() + 29 * DAY - 1,
    searchKey: `goodsSn.${GOODS.giftBox.goodsSn}`,
  })
  // The 10 sold earlier lie outside the period but have left the stock too: 500 - 10 - 20 = 470.
  // The period runs on for weeks, yet only yesterday and today have come, so 20 / 2 = 10 a day and
  // 470 / 10 = 47.
  expect(selling).toMatchObject([{ saleNumber: 20, storeNumber: 470, supportSaleDays: 47 }])
})

// The period begins and ends at the same moment, the start of today, so today's sales show up only
// if the last day is counted to its end.
it('counts the last day of the single list whole, by its start', async () => {
  const { ask } = shopWithBuyer()
  const rows = await ask('/admin/inner/report/sale/getSaleStatusByGoods.ac', {
    endTime: today(),
    searchKey: GOODS.chips.name,
  })
  // At least 8, as other sales of the same goods may add to it. A missing row becomes NaN and
  // fails the test.
  expect(Number(rows[0]?.saleNumber)).toBeGreaterThanOrEqual(8)
})
