/*
 * Checks that reports computed by separate endpoints agree on the same documents. Each test opens
 * its own testShop, books documents straight into its database on a day before the sample orders,
 * and then asks the endpoints as the owner or the salesperson. Because that day is otherwise
 * empty, the expected totals can be worked out by hand from what the test booked. The later tests
 * cover rights, scope and who is credited with money.
 */
import { expect, it } from 'vitest'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { bookDocument, readDocument, replaceDocument, revokeDocument } from '../books/documents'
import { clientMoneyDocument, transferDocument } from '../books/money'
import { CLIENTS, SETTLEMENT_ACCOUNTS, STOREHOUSES, STORES } from '../books/seed/fixed'
import { DIRECTION, STATE } from '../books/types'
import { PAY_CODES, startTrade } from '../documents/trades'
import { bookSale, seedLine } from '../sales/seed/bookSale'
import { ACCOUNTS } from '../session/accounts'
import { grantOnly } from '../session/rights'
import { bookTransfer } from '../stock/transfers/book'
import { testShop } from '../testShop'

/** A day long before the sample shop's first order. */
const beginTime = Date.parse('2015-03-10T00:00:00+08:00')
/**
 * The end is the last millisecond of the same day, 86,400,000 minus 1 after its start.
 */
const days = { beginTime, endTime: beginTime + 86_399_999, periodType: 1 }
const SALES = '/admin/inner/report/sale'
const REVENUE = '/admin/inner/report/revenueReport'

it('all overviews agree on 10 sold at 12.00 that cost 7.50, of which 2 came back', async () => {
  const { db, asOwner } = testShop()
  // The profit expected below rests on this unit cost, so it is set before the sale and the return
  // are booked.
  db.run('UPDATE documentLines SET guessedCost = 7.5 WHERE goodsId = ?', GOODS.chips.id)
  // She was entered earlier, and buys for the first time.
  db.update('clients', CLIENTS.plain.id, { createTime: beginTime - 1 })
  // The sale of 120 is only partly paid, with 50, whereas the return is refunded in full, 2 × 12 =
  // 24. That keeps money flow, turnover and debt at different values, so a report that mixes them
  // up fails.
  for (const [kind, quantity, paid] of [
    ['sale', 10, 50],
    ['saleReturn', 2, 24],
  ] as const) {
    // The price is overridden to 12 so that the sums do not depend on the catalogue price.
    const lines = [seedLine({ ...GOODS.chips, price: 12 }, quantity)]
    // The very last moment of the day.
    const actor = { id: ACCOUNTS.owner.id, time: days.endTime }
    bookSale(db, { kind, lines, paid, clientId: CLIENTS.plain.id }, actor)
  }
  const objectOf = async (path: string, sent: object = days) => (await asOwner(path, sent)).object

  // Net turnover is 120 − 24 = 96 for 8 pieces. Their cost is 8 × 7.5 = 60, which leaves a profit
  // of 36, and 36 / 96 is 37.5 percent. Receipt and pay follow the money that moved, 50 and 24,
  // not the turnover.
  expect(await objectOf(`${SALES}/getFinancialAndSalesData.ac`)).toMatchObject({
    receipt: 50,
    pay: 24,
    netAmount: 26,
    saleAmount: 120,
    saleRejectAmount: 24,
    saleAmountInReject: 96,
    saleSkuNumberInReject: 8,
    saleProfitInReject: 36,
    saleProfitRateInReject: 37.5,
  })
  expect(
    await objectOf(`${SALES}/queryBusinessDetailReportSaleData.ac`, { ...days, storeId: null }),
  ).toEqual({ amount: 96, rejectAmount: 24, orderCount: 1, quantity: 8 })
  // This endpoint is asked with wall clock texts instead of milliseconds. Its end is the next
  // midnight, and documents stamped one millisecond earlier must still be counted.
  const wallTimes = { beginTime: '2015-03-10 00:00:00', endTime: '2015-03-11 00:00:00' }
  // The reply is compared whole and without unwrapping an object member, since this endpoint
  // returns its figures bare. The return does not raise saleNumber, which stays 1.
  expect(await asOwner(`${SALES}/getSaleDetailData.ac`, wallTimes)).toEqual({
    saleAmount: 96,
    saleSkuNumber: 8,
    saleNumber: 1,
  })
  // She counts as an old client because she was created one millisecond before the period, and as
  // a consumer because she bought in it. The previous period has no documents and must give zeros,
  // not missing figures.
  expect(await objectOf(`${SALES}/queryClientProfileReport.ac`)).toMatchObject({
    cur: { consumeClientCount: 1, oldClientCount: 1, averagePrice: 96, saleQuantity: 8 },
    prev: { consumeClientCount: 0, saleAmount: 0 },
  })
  expect(await objectOf(`${REVENUE}/saleReport.ac`)).toMatchObject({
    totalAlreadyPaid: 50,
    totalSaleNumber: 10,
    totalRejectNumber: 2,
    totalRefundAmount: 24,
  })
  // The sale leaves 120 − 50 = 70 open. The return adds nothing, as its 24 was paid out at once.
  expect(await objectOf(`${REVENUE}/debtReport.ac`)).toEqual({
    totalDebtAmount: 70,
    totalRefundAmount: 0,
    totalRemainDebtAmount: 70,
    clientDebtNumber: 1,
  })
  // The owner booked both documents, so narrowing to the salesperson must leave no debt.
  const ofSomebodyElse = { ...days, userIds: [ACCOUNTS.salesperson.id] }
  expect(await objectOf(`${REVENUE}/debtReport.ac`, ofSomebodyElse)).toMatchObject({
    totalDebtAmount: 0,
  })
})

// One document of kind saleReturn holds lines in both directions. Reports have to go by the
// direction of each line, because going by the kind would count the 3 chips as returned.
it('an exchange counts each way: 1 came back for 18.90, 3 went out for 19.50, and 0.60 was paid', async () => {
  const { db, asOwner } = testShop()
  const { chips, tissue } = GOODS
  const clientId = CLIENTS.plain.id
  const lines = [
    { ...seedLine(tissue, 1), direction: DIRECTION.in },
    { ...seedLine(chips, 3), direction: DIRECTION.out },
  ]
  const payments = [{ accountId: 1, amount: 0.6 }]
  // needAmount is what the client still has to pay after the swap: 19.50 − 18.90 = 0.60. The
  // payment above covers it exactly.
  const exchange = { kind: 'saleReturn', clientId, storehouseId: 1, needAmount: 0.6 } as const
  bookDocument(db, { ...exchange, lines, payments }, { id: ACCOUNTS.owner.id, time: beginTime })

  const { object } = await asOwner<{ object: { rows: object[] } }>(
    `${SALES}/queryClientActiveReport.ac`,
    days,
  )
  // Net quantity is 3 − 1 = 2 and net amount 0.60, while the returned 18.90 is still shown on its
  // own.
  expect(object.rows).toMatchObject([
    { clientId, saleQuantity: 2, saleAmount: 0.6, rejectAmount: 18.9 },
  ])
  // The totals count each direction separately, but the detail row is signed from the side of a
  // return, so goods that went out on balance and money that came in appear as −2 and −0.6.
  // Nothing was refunded, since the client paid the difference.
  expect((await asOwner(`${REVENUE}/saleReport.ac`, days)).object).toMatchObject({
    totalAlreadyPaid: 0.6,
    totalSaleNumber: 3,
    totalRejectNumber: 1,
    totalRefundAmount: 0,
    details: [{ count: 1, quantity: -2, amount: -0.6, alreadyPaid: -0.6 }],
  })
  const ofGoods = async (list: string, { goodsSn }: { goodsSn: string }) => {
    const asked = { goodsSn, createTimeBegin: days.beginTime, createTimeEnd: days.endTime }
    const path = `/report-zel/sale/goods/${list}.ac`
    return (await asOwner<{ resultObject: unknown }>(path, asked)).resultObject
  }
  // Chips only went out, so they show no returned quantity and no time of a last return, even
  // though their document is a return.
  expect(await ofGoods('getClientGoodsSaleVolumeListByClient', chips)).toMatchObject({
    rows: [{ saleQuantity: 3, saleAmount: 19.5, rejectQuantity: 0, lastRejectTime: null }],
  })
  // Tissue only came in: nothing sold, 1 returned, and the amount is negative.
  expect(await ofGoods('getGoodsSaleVolumeListByColor', tissue)).toMatchObject([
    { quantity: 0, rejectQuantity: 1, amount: -18.9 },
  ])
  const statement = '/admin/inner/finance/banlance/record/clientStatement.ac'
  // The two directions leave 19.5 − 18.9 = 0.6, which the payment settles, so the statement ends
  // at 0.
  expect((await asOwner(statement, { oppositeSideId: clientId })).object).toMatchObject({
    totals: { saleAmount: 19.5, rejectAmount: -18.9, endDebt: 0 },
  })
})

it('who has not paid for what an exchange gave her is in debt', async () => {
  const { db, asOwner } = testShop()
  // No payment is given, so the whole 7.80 stays open. A positive needAmount on a return means
  // that the client owes the shop.
  const exchange = { kind: 'saleReturn', clientId: CLIENTS.plain.id, needAmount: 7.8 } as const
  bookDocument(db, exchange, { id: ACCOUNTS.owner.id, time: beginTime })
  expect((await asOwner(`${REVENUE}/debtReport.ac`, days)).object).toEqual({
    totalDebtAmount: 7.8,
    totalRefundAmount: 0,
    totalRemainDebtAmount: 7.8,
    clientDebtNumber: 1,
  })
})

it('nobody is in debt who has paid without naming the order', async () => {
  const { db, asOwner } = testShop()
  const actor = { id: ACCOUNTS.owner.id, time: beginTime }
  const clientId = CLIENTS.plain.id
  bookSale(db, { lines: [seedLine({ ...GOODS.chips, price: 6 }, 10)], paid: 0, clientId }, actor)
  // Books a receipt that carries no settlements, so the money is tied to the client but to no
  // order.
  const pay = (amount: number) =>
    bookDocument(
      db,
      clientMoneyDocument({ kind: 'receipt', clientId, accountId: 1, amount }),
      actor,
    )
  const ask = async (list: string) => (await asOwner(`${REVENUE}/${list}.ac`, days)).object

  // The order comes to 10 × 6 = 60. After 45 the client still owes 15; after another 15 she owes
  // nothing and must vanish from the details instead of staying with a 0.
  pay(45)
  expect(await ask('debtReportDetails')).toMatchObject({ rows: [{ clientId, debtAmount: 15 }] })
  pay(15)
  expect(await ask('debtReportDetails')).toMatchObject({ rows: [] })
  // The original debt stays at 60 after it is paid. The payments appear as totalRefundAmount, and
  // only the remainder falls to 0.
  expect(await ask('debtReport')).toEqual({
    totalDebtAmount: 60,
    totalRefundAmount: 60,
    totalRemainDebtAmount: 0,
    clientDebtNumber: 0,
  })
})

it('an order bears no discount of another that was revoked', async () => {
  const { db, asOwner } = testShop()
  const actor = { id: ACCOUNTS.owner.id, time: beginTime }
  const clientId = CLIENTS.plain.id
  // Two unpaid orders, of 50 and 30, are kept with their ids so that one receipt can settle both.
  const settlements = [50, 30].map((amount) => {
    const lines = [seedLine({ ...GOODS.chips, price: amount }, 1)]
    return { orderId: bookSale(db, { lines, paid: 0, clientId }, actor), amount }
  })
  // 70 in money and 10 in discount together cover the 80 owed.
  const money = { kind: 'receipt', clientId, accountId: 1, amount: 70, discountAmount: 10 } as const
  bookDocument(db, clientMoneyDocument({ ...money, settlements }), actor)
  revokeDocument(db, readDocument(db, settlements[1]?.orderId ?? 0), actor)
  const { object } = await asOwner(`${REVENUE}/saleReport.ac`, days)
  // The discount is shared by amount, so the order of 50 bears 10 × 50 / 80 = 6.25 and counts
  // 43.75 as paid. Loading the full discount on the order that is left would give 40.
  expect(object).toMatchObject({ totalAlreadyPaid: 43.75 })
})

it('what an account held before is no income of its day', async () => {
  const { asOwner } = testShop()
  // Noon lies inside the asked day, so an opening balance treated as a flow would show up as a
  // receipt of 1000.
  await asOwner('/admin/inner/finance/banlance/record/updateAccountBalanceInit.ac', {
    accountId: SETTLEMENT_ACCOUNTS.southCash.id,
    initAmount: 1000,
    initTime: '2015-03-10 12:00:00.0',
  })
  const { object } = await asOwner(`${SALES}/getFinancialAndSalesData.ac`, days)
  expect(object).toMatchObject({ receipt: 0, netAmount: 0 })
})

// Money and goods each move from the main shop to the south one. Either shop must see the transfer
// when asked alone.
it('a transfer of money or goods counts for the shops at both its ends', async () => {
  const { db, asOwner, asSalesperson } = testShop()
  const { main, south } = STORES
  const { bank, southCash } = SETTLEMENT_ACCOUNTS
  const owner = { id: ACCOUNTS.owner.id, time: beginTime }
  bookDocument(db, transferDocument(bank.id, southCash.id, 500), owner)
  const way = { outStorehouseId: STOREHOUSES.main.id, inStorehouseId: STOREHOUSES.south.id }
  bookTransfer(db, { ...way, lines: [{ goodsId: GOODS.chips.id, unitQuantity: 7 }] }, owner)

  const details = async (block: string, storeId: number | null, ask = asOwner) =>
    (await ask(`${SALES}/queryBusinessDetailReport${block}Data.ac`, { ...days, storeId })).object
  // The same 500 is an outflow for the shop that sent it and an inflow for the one that received
  // it.
  const [sent, received] = [
    { inAmount: 0, outAmount: 500 },
    { inAmount: 500, outAmount: 0 },
  ]
  expect(await details('Account', main.id)).toEqual({
    ...sent,
    rows: [{ id: bank.id, name: bank.name, ...sent }],
  })
  expect(await details('Account', south.id)).toEqual({
    ...received,
    rows: [{ id: southCash.id, name: southCash.name, ...received }],
  })

  const report = '/admin/inner/report/transfers/transfersRecordDetailList'
  const asked = { ...days, status: STATE.booked }
  // With no shop chosen, both ends are in view, yet the transfer must count once: 7 pieces, not
  // 14.
  for (const storeId of [main.id, south.id, null]) {
    expect(await details('Goods', storeId)).toMatchObject({ transferNumber: 7 })
    const sums = await asOwner(`${report}Sum.ac`, { ...asked, storeId })
    expect(sums).toMatchObject({ transferCount: 1, transferAllNumber: 7 })
  }
  const rights = ['tranfersReportView', 'businessDetailReportView']
  grantOnly(db, ACCOUNTS.salesperson.id, rights)
  // The salesperson is now confined to the south shop. The transfer was booked by the owner and
  // left from main, so it is visible only through its receiving end.
  db.update('staff', ACCOUNTS.salesperson.id, { homeStoreId: south.id, viewOtherComStore: 0 })
  expect(await details('Goods', null, asSalesperson)).toMatchObject({ transferNumber: 7 })
  expect(await asSalesperson(`${report}JSON.ac`, asked)).toMatchObject({ rows: [{ number: 7 }] })
})

// The salesperson writes the draft, and the owner later takes the payment. Three reports must all
// credit the owner.
it('puts the money for a held sale down to who took it', async () => {
  const { db, asOwner } = testShop()
  const time = days.beginTime
  const sale = { lines: [seedLine(GOODS.chips, 2)], paid: 13 }
  const held = bookSale(db, { ...sale, state: STATE.draft }, { id: ACCOUNTS.salesperson.id, time })
  const draft = readDocument(db, held)
  const payments = draft.payments.map((payment) => ({ ...payment, payType: 'barpay' }))
  // Saving the draft again as the owner makes the owner the one who took the payment. The document
  // is read afresh for startTrade below, because the earlier copy still holds the old payments.
  replaceDocument(db, draft, { ...draft, payments }, { id: ACCOUNTS.owner.id, time })
  startTrade(db, readDocument(db, held), 0, PAY_CODES.paid)
  // The three endpoints name the staff filter differently: userIds as a list, handlerId and
  // userId.
  const takenBy = async ({ id }: { id: number }) => {
    const { object } = await asOwner(`${REVENUE}/receiptReport.ac`, { ...days, userIds: [id] })
    const flow = '/admin/inner/finance/banlance/record/companyRecordListJSON.ac'
    const period = { createTimeBegin: days.beginTime, createTimeEnd: days.endTime }
    const { summary } = await asOwner<{ summary: object }>(flow, { ...period, handlerId: id })
    const asked = { businessSn: draft.ordersSn, userId: id }
    const trades = await asOwner('/admin/inner/pay/querySumByPaytype.ac', asked)
    return [object, summary, trades.object]
  }
  const taken = (amount: number) => [
    { totalInAmount: amount },
    { inAmountSum: amount },
    { wxpayAmount: amount },
  ]
  expect(await takenBy(ACCOUNTS.owner)).toMatchObject(taken(13))
  // The person who merely held the sale gets 0 in each report, so the 13 is not counted twice.
  expect(await takenBy(ACCOUNTS.salesperson)).toMatchObject(taken(0))
})

it('withholds the figures whose right the user lacks', async () => {
  const { db, asSalesperson } = testShop()
  grantOnly(db, ACCOUNTS.salesperson.id, ['purchaseReportView'])
  // The period runs from the epoch to now so that the sample shop's own documents fall in it.
  // Without them the lists below would be empty and there would be no first row to look at.
  const always = { ...days, beginTime: 0, endTime: Date.now() }
  const { object } = await asSalesperson(`${SALES}/getFinancialAndSalesData.ac`, always)
  // Here a figure without its right is absent altogether, not 0.
  expect(object).toHaveProperty('purchaseAmount')
  expect(object).not.toHaveProperty('saleAmount')
  expect(object).not.toHaveProperty('receipt')

  // The top lists behave differently: the client's name is still there, and only the amounts
  // beside it become 0.
  const lists = (await asSalesperson(`${SALES}/getBusinessTopList.ac`, always)).object
  expect(lists).toHaveProperty('clientConsumeList.0.clientName')
  expect(lists).toHaveProperty('clientConsumeList.0.totalAmount', 0)
  expect(lists).toHaveProperty('clientDebtList.0.debtAmount', 0)
})

it('the hot goods of the overview are those of the list behind them', async () => {
  const { asOwner } = testShop()
  type List<Row> = { object: Record<string, Row[]> }
  // The list behind is asked without any period, so the overview has to span all time to be
  // comparable.
  const always = { beginTime: 0, endTime: Date.now(), periodType: 0 }
  const { object: tops } = await asOwner<List<{ goodsName: string; salesVolume: number }>>(
    `${SALES}/getBusinessTopList.ac`,
    always,
  )
  const { object: behind } = await asOwner<List<{ saleNumber: number }>>(
    `${SALES}/queryHotSellGoodsList.ac`,
    { isQueryByGoods: false },
  )
  // The list behind may be paged, so the overview is cut to the length of its first page. Volumes
  // are compared rather than names, which keeps the test indifferent to the order of goods that
  // sold equally well.
  const firstPage = behind.rows?.map(({ saleNumber }) => saleNumber)
  const hottest = tops.hotSellingGoodsList?.slice(0, firstPage?.length)
  expect(hottest?.map(({ salesVolume }) => salesVolume)).toEqual(firstPage)
})
