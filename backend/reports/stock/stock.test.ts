/*
 * Checks the stock reports by comparing them with each other and with sums taken directly from the
 * tables. Each test reads all pages of a list through allRows and adds up a column with sumOf, so
 * a row that is lost or doubled by paging or grouping shows as a wrong total. Expected numbers are
 * mostly derived from the shop's data at run time, so they hold when the sample data change.
 */
import { expect, it } from 'vitest'
import { add } from '../../books/amounts'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { readDocument } from '../../books/documents'
import { STOREHOUSES, STORES } from '../../books/seed/fixed'
import { bookCount, bookSerialNos, storeOut } from '../../books/stock'
import { writeSetting } from '../../frame/settings'
import { ACCOUNTS } from '../../session/accounts'
import { grantOnly } from '../../session/rights'
import { bookTransfer } from '../../stock/transfers/book'
import { testShop } from '../../testShop'

type Row = Record<string, number>
type Page = { rows: Row[]; total: number }
type Ask = ReturnType<typeof testShop>['asOwner']

const { candle, chips, speaker, tissue } = GOODS
/**
 * A member that a row lacks counts as 0, so a misspelt name gives a sum of 0 rather than an error.
 */
const sumOf = (rows: Row[], member: string) => add(...rows.map((row) => row[member] ?? 0))

/**
 * Here total is the number of pages, not of rows. It is taken from the first answer, so nothing
 * may be booked while the pages are read.
 */
async function allRows(ask: Ask, path: string, query = {}) {
  const first = await ask<Page>(path, { ...query, page: 1 })
  const pages = [first.rows]
  for (let page = 2; page <= first.total; page++) {
    pages.push((await ask<Page>(path, { ...query, page })).rows)
  }
  return pages.flat()
}

const COUNTS = '/admin/inner/report/store/storeRecord'
/**
 * The middle parts of the list paths. All four group the same lines in different ways and must
 * reach the same totals.
 */
const COUNT_LISTS = ['Detail', 'GroupByOrder', 'GroupByGood', 'GroupByStorehouse']

// Three goods are counted with a loss, a surplus and no difference, so that each status occurs
// once.
it('tells alike from every side what counts have found', async () => {
  const { db, asOwner } = testShop()
  // Taken before the bookings, it keeps the sample shop's earlier counts out of the reports.
  const beginTime = Date.now()
  // Goods that were never in this warehouse have no stock row and count as 0.
  const held = (goodsId: number) =>
    db.value<number>('SELECT number FROM stock WHERE goodsId = ? AND storehouseId = 1', goodsId) ??
    0
  // The differences are -5, +2 and 0, together -3.
  const counted = [
    { goodsId: chips.id, number: held(chips.id) - 5 },
    { goodsId: tissue.id, number: held(tissue.id) + 2 },
    { goodsId: candle.id, number: held(candle.id) },
  ]
  bookCount(
    db,
    counted.map((entry) => ({ ...entry, storehouseId: 1 })),
    ACCOUNTS.owner,
  )
  // It counts nothing, though the books keep it beside the counts.
  const numbered = { goodsId: speaker.id, storehouseId: 1, number: 1, serialNos: ['NEW-1'] }
  bookSerialNos(db, numbered, ACCOUNTS.owner)

  // The counted numbers are 3 lower in all than the stock before, hence the 3 added back. The
  // serial number booked above would upset both totals if it were taken for a count.
  const numbers = { beforeNumber: add(...counted.map(({ number }) => number), 3), profitNumber: -3 }
  for (const list of COUNT_LISTS) {
    const rows = await allRows(asOwner, `${COUNTS}${list}ListJSON.ac`, { beginTime })
    const sums = ['beforeNumber', 'profitNumber'].map((member) => [member, sumOf(rows, member)])
    expect(Object.fromEntries(sums), list).toEqual(numbers)
  }
  // Status 2 asks for what is missing: of the three goods, only the one with -5 may remain.
  const lost = { beginTime, profitStatus: 2 }
  expect(await allRows(asOwner, `${COUNTS}DetailListJSON.ac`, lost)).toMatchObject([
    { goodsSn: chips.goodsSn, profitNumber: -5 },
  ])
  // No shop has this id, so the filter must leave nothing rather than be ignored.
  const elsewhere = { beginTime, storeId: 999 }
  expect(await allRows(asOwner, `${COUNTS}DetailListJSON.ac`, elsewhere)).toEqual([])
  expect(await asOwner(`${COUNTS}DetailListSum.ac`, { beginTime })).toMatchObject({
    goodsCount: 3,
    storeHouseCount: 1,
    sumprofitNumber: -3,
  })
  // The sales report keeps gains and losses apart: 2 and 5, where the sum above nets them to -3.
  const details = '/admin/inner/report/sale/queryBusinessDetailReportGoodsData.ac'
  expect(await asOwner(details, { beginTime })).toMatchObject({
    object: { surplusNumber: 2, missingNumber: 5 },
  })
})

// The same body is sent twice. The first change makes its version outdated, so the second gets
// 1404.
it('stores a write-off unless the count has changed meanwhile', async () => {
  const { asOwner } = testShop()
  const path = '/admin/inner/report/store/updateStoreOrderRemark.ac'
  const [count] = await allRows(asOwner, `${COUNTS}GroupByOrderListJSON.ac`)
  const sent = { ...count, remark: '核销：已赔' }
  expect(await asOwner(path, sent)).toMatchObject({ statusCode: 1 })
  expect(await asOwner(path, sent)).toMatchObject({ statusCode: 1404 })
  const [now] = await allRows(asOwner, `${COUNTS}GroupByOrderListJSON.ac`)
  expect(now).toMatchObject({ remark: '核销：已赔' })
})

it('gives the amount of transfers only where the company shows it', async () => {
  const { db, asOwner, asSalesperson } = testShop()
  const path = '/admin/inner/report/transfers/transfersRecordDetailListSum.ac'
  // Looks for the member itself, not its value: an amount that is hidden must be absent, not 0.
  const shown = async (ask: Ask) => 'transferAmountMoney' in (await ask<object>(path, {}))
  expect(await shown(asOwner)).toBe(false)
  writeSetting(db, 'storeTransferOrderPrice', 'factoryPrice')
  expect(await shown(asOwner)).toBe(true)
  // With the right to the report alone, she still gets no amount, although the company's setting
  // now shows it to the owner.
  grantOnly(db, ACCOUNTS.salesperson.id, ['tranfersReportView'])
  expect(await shown(asSalesperson)).toBe(false)
})

// One test for both directions. The names are those of the stock column for what waits, the
// report's column for what is done, and the sum for what waits.
it.each([
  ['out', 'Out', 'woutNumber', 'outNumber', 'woutNumCount'],
  ['in', 'In', 'winNumber', 'inNumber', 'winNumCount'],
] as const)('store-%s: what waits is what the stock says', async (way, name, waits, done, sum) => {
  const { db, asOwner } = testShop('warehouse')
  // Another shop's goods are on their way to the south.
  const between = { outStorehouseId: STOREHOUSES.main.id, inStorehouseId: STOREHOUSES.south.id }
  const lines = [{ goodsId: chips.id, unitQuantity: 7 }]
  const moving = bookTransfer(db, { ...between, lines }, ACCOUNTS.owner)
  // Only the sending side is completed, which leaves the 7 waiting to be stored in at the other
  // end.
  storeOut(db, readDocument(db, moving), ACCOUNTS.owner)
  const report = `/admin/inner/report/${way}Store/get${name}Store`
  // The expected numbers come from the tables: what waits from the stock, what is done from
  // completed store documents.
  const waiting = db.value<number>(`SELECT round(total(${waits}), 6) FROM stock`)
  const handed = db.value<number>(
    `SELECT round(total(quantity), 6) FROM documentLines JOIN documents ON documents.id = documentId
     WHERE kind = 'store${name}' AND state = 2`,
  )
  // Without this, the comparisons below would also pass if nothing were waiting at all.
  expect(waiting).toBeGreaterThan(0)
  for (const list of ['Detail', 'GroupByGood', 'GroupByOpposite']) {
    const rows = await allRows(asOwner, `${report}${list}ListJSON.ac`)
    expect([sumOf(rows, waits), sumOf(rows, done)], list).toEqual([waiting, handed])
  }
  expect(await asOwner(`${report}DetailListSum.ac`, {})).toMatchObject({ [sum]: waiting })
  // The sum for each shop must match the stock in its own warehouses, including the shop to which
  // the transfer is on its way.
  for (const { id } of Object.values(STORES)) {
    const there = `SELECT round(total(${waits}), 6) FROM stock
      JOIN storehouses ON storehouses.id = storehouseId WHERE storeId = ?`
    expect(await asOwner(`${report}DetailListSum.ac`, { storeId: id })).toMatchObject({
      [sum]: db.value(there, id),
    })
  }
  const transfers = await allRows(asOwner, `${report}DetailListJSON.ac`, { orderType: '3' })
  const opposites = await allRows(asOwner, `${report}GroupByOppositeListJSON.ac`)
  const unnamed = opposites.filter(({ oppositeName }) => String(oppositeName) === '')
  expect(sumOf(transfers, waits)).toBe(sumOf(unnamed, waits))
})

it('sums up each goods item as the books have it', async () => {
  const { db, asOwner } = testShop()
  const path = '/admin/inner/report/goodsSummary/goodsSummaryListJSON.ac'
  const rows = await allRows(asOwner, path)
  // One row for each SKU, also for those that have never been bought or sold.
  expect(rows).toHaveLength(db.value<number>('SELECT count(*) FROM skus') ?? 0)
  // The pattern takes in returns as well, and direction turns sales, which are negative in the
  // books, into positive numbers: 5 sold less 2 returned is -1 * (-5 + 2) = 3.
  const net = (kinds: string, direction: number) =>
    db.value(`SELECT round(total(${direction} * direction * quantity), 6) FROM documentLines
      JOIN documents ON documents.id = documentId WHERE state = 2 AND kind LIKE '${kinds}%'`)
  expect(sumOf(rows, 'saleNumber')).toBe(net('sale', -1))
  expect(sumOf(rows, 'purchaseNumber')).toBe(net('purchase', 1))
  expect(sumOf(rows, 'currentStoreNumber')).toBe(
    db.value('SELECT round(total(number), 6) FROM stock'),
  )
  // Sorts by a figure that is looked up in the stock rather than added up from lines. Checking the
  // first page is enough to see that the order is applied.
  const sorted = await asOwner<Page>(path, { sidx: 'availableNumber', sord: 'desc' })
  const numbers = sorted.rows.map((row) => row.availableNumber ?? 0)
  expect(numbers).toEqual(numbers.toSorted((a, b) => b - a))
})
