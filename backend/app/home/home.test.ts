/*
 * Tests the home page's figures against a few orders booked on an otherwise empty day, and the
 * first sign-in mark. Each test gets a shop of its own, so orders booked in one don't show in
 * another.
 */
import { expect, it } from 'vitest'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { STATE } from '../../books/types'
import { bookSale, seedLine } from '../../sales/seed/bookSale'
import { ACCOUNTS } from '../../session/accounts'
import { testShop } from '../../testShop'

const DAY = 86_400_000
/** A day long before the sample shop's first order. */
const beginTime = Date.parse('2015-03-10T00:00:00+08:00')
/**
 * Type 1 compares the day with the one before it.
 */
const span = { beginTime, endTime: beginTime + DAY, timeRangeType: 1 }
const OVERVIEW = '/admin/inner/report/overview'

function shopWithSales() {
  const shop = testShop()
  // With a cost of 15 apiece, four sold at 25 earn 4 × 10 = 40.
  shop.db.run('UPDATE documentLines SET guessedCost = 15 WHERE goodsId = ?', GOODS.chips.id)
  function book(quantity: number, price: number, order: object = {}, time = beginTime + 1000) {
    const lines = [seedLine({ ...GOODS.chips, price }, quantity)]
    bookSale(shop.db, { lines, ...order }, { id: ACCOUNTS.owner.id, time })
  }
  // One second before the span, so it counts only for the day before: 4 × 20 = 80, against which
  // 100 is a growth of 25 percent.
  book(4, 20, {}, beginTime - 1000)
  // Only 60 of the 100 is paid, which tells the collected amount from the sale amount.
  book(4, 25, { paid: 60, clientId: 1 })
  // A draft must not show in any figure.
  book(9, 25, { state: STATE.draft })
  return { ...shop, book }
}

it('works the sales figures out from the booked orders, net of returns', async () => {
  const { asOwner, book } = shopWithSales()
  expect((await asOwner(`${OVERVIEW}/salesOverview.ac`, span)).object).toMatchObject({
    saleAmount: 100,
    saleAmountGrowthRate: 25,
    collectedAmount: 60,
    grossProfit: 40,
    mainQuantity: 4,
  })

  // Takes one piece back: 100 − 25 = 75 sold, 60 − 25 = 35 collected, 3 × 10 = 30 earned.
  book(1, 25, { kind: 'saleReturn' })
  expect((await asOwner(`${OVERVIEW}/salesOverview.ac`, span)).object).toMatchObject({
    saleAmount: 75,
    collectedAmount: 35,
    grossProfit: 30,
    mainQuantity: 3,
  })
  expect(await asOwner('/admin/inner/report/sale/saleDetailListSumSimple.ac', span)).toEqual({
    saleNumber: 1,
    sumTrueAmount: 75,
  })
})

it('counts a client as buying again from her second order on', async () => {
  const { asOwner, book } = shopWithSales()
  const clients = async () => (await asOwner(`${OVERVIEW}/clientOverview.ac`, span)).object
  expect(await clients()).toMatchObject({ consumerNumber: 1, reConsumerNumber: 0 })
  // Booked at the same moment as her first order, so only the higher id makes it the later one.
  book(1, 25, { clientId: 1 })
  expect(await clients()).toMatchObject({ consumerNumber: 1, reConsumerNumber: 1 })
})

it('tells a salesperson no profit', async () => {
  const { object } = await shopWithSales().asSalesperson(`${OVERVIEW}/salesOverview.ac`, span)
  expect(object).toHaveProperty('saleAmount', 100)
  // Searching the whole text also catches the growth rate, whose name starts with the same word.
  expect(JSON.stringify(object)).not.toContain('grossProfit')
})

it('calls a sign-in the first once for each user', async () => {
  const { db, asOwner, asSalesperson } = testShop()
  // Seeding marks all staff as welcomed, so the marks have to go first.
  db.run('DELETE FROM welcomedStaff')
  // The order matters: the owner's second request must find the mark left by her first, and the
  // salesperson must not be affected by it.
  for (const [ask, firstLogin] of [
    [asOwner, true],
    [asOwner, false],
    [asSalesperson, true],
  ] as const) {
    expect(await ask('/admin/firstLogin.ac', {})).toEqual({ firstLogin })
  }
})
