/*
 * Checks the reports against a small shop that testShop builds anew for each test. Some tests run
 * the SQL of groupLines or sumLines directly on the database; others ask the report endpoints as
 * the owner or as a salesperson. Most expectations set one figure against another way of reaching
 * it, such as the sum of a list's rows against the report's own total, so they hold whatever the
 * shop contains. Tests about rights first call grantOnly, which leaves the salesperson only the
 * rights it is given.
 */
import { expect, it } from 'vitest'
import { add, multiply } from '../books/amounts'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { readDocument } from '../books/documents'
import { groupLines, type LineQuery, sumLines } from '../books/lineReport'
import { CLIENTS } from '../books/seed/fixed'
import type { Database } from '../frame/database'
import { bookPurchase } from '../purchases/seed/bookPurchase'
import { bookSale, seedLine } from '../sales/seed/bookSale'
import { ACCOUNTS } from '../session/accounts'
import { grantOnly } from '../session/rights'
import { testShop } from '../testShop'

const SALES = '/admin/inner/report/sale'
const STATISTICS = '/report-zel/sale/goods'
const LISTS = ['saleGroupByGoodListJSON', 'saleDetailListJSON', 'saleGroupByOrderListJSON']
const GROUPS = ['line', 'order', 'goods', 'client', 'saler', 'salerStore', 'store'] as const
const MORE_GROUPS = ['category', 'brand', 'handler', 'supplier', 'day'] as const

/**
 * A query as the owner whose `can` agrees to everything, so no right narrows the figures. With
 * `counts: 'out'`, goods that leave the shop count above 0 and returned goods below 0.
 */
const everything = (filters = {}): LineQuery => ({
  kinds: ['sale', 'saleReturn'],
  counts: 'out',
  user: { id: ACCOUNTS.owner.id, userName: '', name: '', scope: {}, can: () => true },
  filters,
})

interface Figures {
  quantity: number
  trueAmount: number
  grossProfit: number
}

/**
 * Runs the grouped query and adds its rows up again, so the result should not depend on the group.
 * The order is quantity, amount, profit, and the caller reads them by index.
 */
function totalsBy(db: Database, query: LineQuery, group: Parameters<typeof groupLines>[1]) {
  const { sql, values } = groupLines(query, group, ['quantity', 'trueAmount', 'grossProfit'])
  const rows = db.all<Figures>(sql, values)
  const total = (measure: keyof Figures) => add(...rows.map((row) => row[measure]))
  return [total('quantity'), total('trueAmount'), total('grossProfit')]
}

it('counts returns below 0, at the cost of the day', () => {
  const { db } = testShop()
  const book = (kind: 'sale' | 'saleReturn', quantity: number) => {
    const lines = [seedLine({ ...GOODS.chips, price: 12 }, quantity)]
    bookSale(db, { kind, lines, clientId: CLIENTS.plain.id, wipeZero: 1 }, ACCOUNTS.owner)
  }
  // Changes only lines that are already booked, as the two documents follow later. The expected
  // profit shows that both of them take up this cost of 7.5.
  db.run('UPDATE documentLines SET guessedCost = 7.5 WHERE goodsId = ?', GOODS.chips.id)
  book('sale', 10)
  book('saleReturn', 2)
  // Comes after the booking on purpose: a later price must not reach back. At 9 apiece the 8
  // pieces would cost 72 and leave a profit of 24 instead of 36.
  db.run('UPDATE goodsUnits SET factoryPrice = 9')
  const query = everything({ clientId: CLIENTS.plain.id })
  // 10 sold less 2 returned are 8 pieces, and 8 × 12 = 96. They cost 8 × 7.5 = 60, which leaves
  // 36, and 36 / 96 is 37.5 percent. The return lowers the sums but adds nothing to orderCount.
  expect(
    sumLines(db, query, 'quantity', 'trueAmount', 'grossProfit', 'grossProfitRate', 'orderCount'),
  ).toEqual({ quantity: 8, trueAmount: 96, grossProfit: 36, grossProfitRate: 37.5, orderCount: 1 })
})

it('counts for each buyer of a goods item the documents that her row opens', async () => {
  const { db, asOwner } = testShop()
  const lines = [seedLine({ ...GOODS.chips, price: 12 }, 1)]
  for (const kind of ['sale', 'saleReturn'] as const) {
    bookSale(db, { kind, lines, clientId: CLIENTS.plain.id }, ACCOUNTS.owner)
  }
  const ask = async <Row>(path: string, clientId?: number) => {
    const sent = { goodsSn: GOODS.chips.goodsSn, clientId }
    return (await asOwner<{ resultObject: Row }>(`${STATISTICS}/${path}.ac`, sent)).resultObject
  }
  type Buyers = { rows: { clientId: number; orderCount: number }[] }
  const { rows } = await ask<Buyers>('getClientGoodsSaleVolumeListByClient')
  // If the client has no row, orderCount is undefined and the comparison below fails, instead of
  // the test breaking off here.
  const { orderCount } = rows.find(({ clientId }) => clientId === CLIENTS.plain.id) ?? {}
  const documents = await ask<object[]>('getGoodsSaleDateListByClient', CLIENTS.plain.id)
  // The sale and the return both count here, unlike in the orderCount of sumLines above, because
  // the row opens a list that shows both documents.
  expect([orderCount, documents.length]).toEqual([2, 2])

  // This sale names no client. Such sales are asked for with clientId 0, and their rows carry a
  // fixed name for the anonymous buyer.
  bookSale(db, { lines }, ACCOUNTS.owner)
  const [unnamed] = await ask<object[]>('getGoodsSaleDateListByClient', 0)
  expect(unnamed).toMatchObject({ clientName: '匿名客户' })
})

// The expected sums are worked out in TypeScript from the documents themselves, so a join in the
// report's SQL that drops or doubles lines shows up as a difference in that group.
it('comes to the documents’ own lines, however they are grouped', () => {
  const { db } = testShop()
  const sql = `SELECT id FROM documents WHERE kind IN ('sale', 'saleReturn') AND state = 2`
  const lines = db.all<{ id: number }>(sql).flatMap(({ id }) => readDocument(db, id).lines)
  // In an empty shop all the sums would be 0 and agree without proving anything.
  expect(lines.length).toBeGreaterThan(100)
  // The direction is that of the stock, so it is negated to count sales above 0: a line of 3
  // pieces with direction -1 adds 3, and one with direction 1 takes 3 away.
  const quantity = add(...lines.map((line) => -line.direction * line.quantity))
  const trueAmount = add(...lines.map((line) => -line.direction * line.trueAmount))
  const cost = add(
    ...lines.map((line) => multiply(-line.direction * line.quantity, line.costPrice, 12)),
  )
  for (const group of [...GROUPS, ...MORE_GROUPS]) {
    const totals = totalsBy(db, everything(), group)
    expect(totals[0], group).toBeCloseTo(quantity, 4)
    expect(totals[1], group).toBeCloseTo(trueAmount, 4)
    // Profit is compared to one decimal place fewer than the other two sums, which leaves room for
    // the rounding of the costs. A difference must stay below 0.0005 here, and below 0.00005
    // above.
    expect(totals[2], group).toBeCloseTo(add(trueAmount, -cost), 3)
  }
})

it('sorts by known columns only, and by several', async () => {
  const { asOwner } = testShop()
  const sorted = async (sidx: string, sord: string) => {
    const path = `${SALES}/saleGroupByOrderListJSON.ac`
    type Row = { salerName: string; quantity: number }
    return (await asOwner<{ rows: Row[] }>(path, { sidx, sord })).rows
  }
  // This text names no column that the report knows, so the rows must come in the same order as
  // for an empty sidx.
  const usual = await sorted('(SELECT passwordHash FROM staff), state; --', 'desc')
  expect(usual).toEqual(await sorted('', ''))
  // Several columns arrive in one sidx. The earlier ones bring their direction along, and sord
  // belongs to the last, so this asks for salerName descending and then quantity ascending.
  const rows = await sorted('salerName desc, quantity', 'asc')
  expect(rows).not.toEqual(usual)
  // After slice(1) the index is that of the row before: index 0 pairs rows[1] with rows[0].
  for (const [index, row] of rows.slice(1).entries()) {
    const before = rows[index]
    // Quantities need to rise only within one salesperson. Where the name changes, the second
    // column starts afresh, so that pair passes.
    expect(before?.salerName === row.salerName ? before.quantity <= row.quantity : true).toBe(true)
  }
})

it.each(LISTS)('%s gives one client’s sales to who may see clients, without cost', async (list) => {
  const { db, asSalesperson } = testShop()
  const ask = (sent: object) => asSalesperson<{ rows?: object[] }>(`${SALES}/${list}.ac`, sent)
  grantOnly(db, ACCOUNTS.salesperson.id, ['clientView'])
  // Without a client the request is refused, so the reply has no rows at all, not an empty list.
  expect((await ask({})).rows).toBeUndefined()
  const { rows } = await ask({ clientId: CLIENTS.debtor.id })
  // An empty list would pass the next check without showing that cost is left out.
  expect(rows).not.toHaveLength(0)
  // Searches the names of the members too, so a cost of null would also fail. The pattern covers
  // grossProfitRate as well.
  expect(JSON.stringify(rows)).not.toMatch(/cost|grossProfit/)
})

const PROFIT = '/admin/inner/report/profit'
const PROFIT_TABS = ['Goods', 'Store', 'OrdersSn', 'Client', 'GoodsCategory', 'GoodsBland', 'Saler']

it('every profit tab has the same sums, without cost for who may not see it', async () => {
  const { db, asOwner, asSalesperson } = testShop()
  type Reply = { object: { rows: object[]; summary: Record<string, number | null> } }
  // The quantity is taken out because it only shows that the shop has sales; the tabs are compared
  // by amount and profit.
  const { quantity, ...sums } = sumLines(db, everything(), 'quantity', 'trueAmount', 'grossProfit')
  expect(quantity).toBeGreaterThan(0)
  for (const tab of PROFIT_TABS) {
    const { object } = await asOwner<Reply>(`${PROFIT}/getProfitReportBy${tab}.ac`, {})
    expect(object.summary, tab).toMatchObject({
      totalTrueAmount: sums.trueAmount,
      totalGrossProfit: sums.grossProfit,
    })
  }
  grantOnly(db, ACCOUNTS.salesperson.id, ['saleReportView'])
  const { object } = await asSalesperson<Reply>(`${PROFIT}/getProfitReportByGoods.ac`, {})
  // Here the members stay in the row and are null, whereas the sale lists above leave them out
  // entirely.
  expect(object.rows[0]).toMatchObject({ cost: null, grossProfit: null, grossProfitRate: null })
  expect(object.summary.totalPurchaseAmount).toBeNull()
})

it('lists goods by how they sell, with those that do not sell at all', async () => {
  const { asOwner } = testShop()
  type Row = { sn: string; saleNumber: number; storeNumber: number }
  const ask = async (list: string, sent: object) =>
    (await asOwner<{ object: { rows: Row[] } }>(`${SALES}/${list}.ac`, sent)).object.rows
  const hot = await ask('queryHotSellGoodsList', { isQueryByGoods: true })
  // toSorted returns a copy, so the order received is compared with the same numbers sorted from
  // high to low.
  expect(hot.map((row) => row.saleNumber)).toEqual(
    hot.map((row) => row.saleNumber).toSorted((a, b) => b - a),
  )
  // A column that is asked for replaces the order by sales, and without a sord it runs upwards.
  const [first] = await ask('queryHotSellGoodsList', { isQueryByGoods: true, sidx: 'sn' })
  expect(first).toMatchObject({ sn: 'SP00001' })
  // The flag leaves out goods without stock, so the first row is one that lies in the warehouse
  // and has sold nothing.
  const [slowest] = await ask('queryPoorlySellGoodsList', { isNotShowNoStoreNumber: true })
  expect(slowest).toMatchObject({ saleNumber: 0 })
  expect(slowest?.storeNumber).not.toBe(0)
  const sold = { isNotShowNoSaleNumber: true }
  expect((await ask('queryPoorlySellGoodsList', sold))[0]?.saleNumber).not.toBe(0)
})

const SALE_LISTS = [
  ...LISTS,
  ...['Client', 'Saler', 'SalerComStore', 'StorehouseComStore'].map(
    (dimension) => `saleGroupBy${dimension}ListJSON`,
  ),
]

interface SoldRow extends Figures {
  clientId: number | null
}

it('gives the sale report’s sums in every dimension, under any filter', async () => {
  const { asOwner } = testShop()
  // The page must hold all the rows, since the test adds up only what it receives. A businessType
  // of -1 selects neither a kind nor sales without a client, so it narrows nothing until a filter
  // below replaces it.
  const saved = { orderStatus: 2, businessType: -1, sidx: 'quantity', sord: 'asc', pageSize: 5000 }
  for (const filter of [{}, { clientIsNull: true }, { businessType: 2 }, { payType: 'cash' }]) {
    const asked = { ...saved, ...filter }
    type Sums = { sumQuantity: number; sumTrueAmount: number; sumGrossProfit: number }
    const sums = await asOwner<Sums>(`${SALES}/saleDetailListSum.ac`, asked)
    for (const list of SALE_LISTS) {
      const { rows } = await asOwner<{ rows: SoldRow[] }>(`${SALES}/${list}.ac`, asked)
      // Makes sure that the filter finds something in each list; otherwise sums of 0 would agree.
      expect(rows, list).not.toHaveLength(0)
      expect(add(...rows.map((row) => row.quantity)), list).toBeCloseTo(sums.sumQuantity, 4)
      expect(add(...rows.map((row) => row.trueAmount)), list).toBeCloseTo(sums.sumTrueAmount, 4)
      expect(add(...rows.map((row) => row.grossProfit)), list).toBeCloseTo(sums.sumGrossProfit, 3)
    }
  }
})

it('finds the lines of one colour and size', async () => {
  const { db, asOwner } = testShop()
  const clientId = CLIENTS.plain.id
  // One line for each variant of the shirt, so that the filter has others to leave out.
  const lines = GOODS.shirt.skuIds.map((id) => seedLine({ ...GOODS.shirt, id }, 1))
  bookSale(db, { kind: 'sale', lines, clientId }, ACCOUNTS.owner)
  const asked = { clientId, color: '红', size: 'M' }
  const { rows } = await asOwner<{ rows: object[] }>(`${SALES}/saleDetailListJSON.ac`, asked)
  // An array in toMatchObject must also match in length, so exactly one line may come back.
  expect(rows).toMatchObject([{ goodsId: GOODS.shirt.skuIds[1] }])
})

// The two choices of a filter must split the orders between them without overlap or remainder.
it.each([
  ['debtStatus', [1, 2]],
  ['sourceTerminal', [1, 3]],
])('every order is found under one %s', async (filter, choices) => {
  const { asOwner } = testShop()
  const count = async (asked: object) =>
    (await asOwner<{ records: number }>(`${SALES}/saleGroupByOrderListJSON.ac`, asked)).records
  const counts = await Promise.all(choices.map((choice) => count({ [filter]: choice })))
  // Both choices need orders of their own. A filter that was ignored would pass this, but the sum
  // below would then be twice the number of orders.
  expect(Math.min(...counts)).toBeGreaterThan(0)
  expect(add(...counts)).toBe(await count({}))
})

// The member that a row carries and the filter that it leads to can differ in name: storeId means
// the salesperson's shop in one list and the warehouse's in another.
it.each([
  ['saler', 'saleGroupBySaler', 'salerId', 'salerId'],
  ['the salesperson’s shop', 'saleGroupBySalerComStore', 'storeId', 'salerStoreId'],
  ['the warehouse’s shop', 'saleGroupByStorehouseComStore', 'storeId', 'storehouseStoreId'],
] as const)('leads from a row of %s to the same sum', async (_, list, member, filter) => {
  const { asOwner } = testShop()
  type Row = Figures & Record<typeof member, number | null>
  const { rows } = await asOwner<{ rows: Row[] }>(`${SALES}/${list}ListJSON.ac`, {})
  for (const row of rows) {
    // A row without a salesperson or shop has null there, and 0 is how the filter asks for such
    // sales.
    const asked = { [filter]: row[member] ?? 0 }
    const sums = await asOwner(`${SALES}/saleDetailListSum.ac`, asked)
    expect(sums).toMatchObject({ sumTrueAmount: row.trueAmount })
  }
})

it('counts purchases as the overview does, and returns where only they are asked for', async () => {
  const { db, asOwner } = testShop()
  const lines = [seedLine({ ...GOODS.chips, price: 5 }, 1)]
  // Makes sure there is at least one return, so that leaving returns out of the usual count makes
  // a difference.
  bookPurchase(db, { kind: 'purchaseReturn', lines }, ACCOUNTS.owner)
  const count = async (itemType?: number) => {
    const path = '/admin/inner/report/purchase/purchaseDetailListSum.ac'
    return (await asOwner<{ sumOrdersCount: number }>(path, { itemType })).sumOrdersCount
  }
  const kept = (kind: string) =>
    db.value<number>('SELECT count(*) FROM documents WHERE kind = ? AND state = 2', kind)
  const [purchases, returns] = [kept('purchase'), kept('purchaseReturn')]
  // Without an itemType the count is the same as for 1, purchases alone. Returns are counted only
  // for 2.
  expect([await count(), await count(1), await count(2)]).toEqual([purchases, purchases, returns])
})

it('sets what was bought beside what was sold, and withholds sales without their right', async () => {
  const { db, asOwner, asSalesperson } = testShop()
  type Row = { goodsSn: string; purchaseQuantity?: number; saleQuantity?: number }
  const path = '/admin/inner/report/purchaseVsSale/purchaseVsSaleListJSON.ac'
  const { rows } = await asOwner<{ rows: Row[] }>(path, {})
  // A row may lack one of the two sides, for goods that were only bought or only sold, and counts
  // as 0 there.
  const total = (member: 'purchaseQuantity' | 'saleQuantity') =>
    add(...rows.map((row) => row[member] ?? 0))
  const purchases = await asOwner('/admin/inner/report/purchase/purchaseDetailListSum.ac', {})
  expect(purchases).toMatchObject({ sumQuantity: total('purchaseQuantity') })
  expect(total('saleQuantity')).toBeCloseTo(sumLines(db, everything(), 'quantity').quantity, 4)
  grantOnly(db, ACCOUNTS.salesperson.id, ['purchaseReportView'])
  // The whole reply is searched as text, so the member must be missing everywhere and not merely
  // be null.
  expect(JSON.stringify(await asSalesperson(path, {}))).not.toContain('saleQuantity')
})
