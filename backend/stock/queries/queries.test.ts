/*
 * Checks the stock, journal, batch, warehouse and location endpoints by calling them as a user
 * would, with documents booked directly through the books where a case needs them. Each test opens
 * a shop through `shop()`, whose helpers unwrap the two shapes of reply: `rowsOf` for a page of
 * rows and `objectOf` for an envelope. Several tests rest on amounts in the seed data, so a change
 * there can break them.
 */
import { expect, test } from 'vitest'
import type { StorehouseRecord } from '@/domain/company/types'
import type { BatchSums, ListedBatch } from '@/domain/goods/types/batches'
import type { JournalRecord, JournalStatistics } from '@/features/stock/journal/types'
import type { LocatedGoods, StorageLocation } from '@/features/stock/locations/types'
import {
  BUSINESS_ITEMS,
  type SerialMovement,
  type StockRow,
  type StockSummary,
} from '@/features/stock/queries/types'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { bookDocument, readDocument, revokeDocument } from '../../books/documents'
import { MILK_BATCHES, STOREHOUSES } from '../../books/seed/fixed'
import { bookCount, bookSerialNos, readSerialNos, readStock, storeOut } from '../../books/stock'
import { DIRECTION } from '../../books/types'
import { ACCOUNTS } from '../../session/accounts'
import { grantOnly } from '../../session/rights'
import { testShop } from '../../testShop'

const STOCK = '/admin/inner/storehouse'
const JOURNAL = `${STOCK}/record/goodsStoredRecord`
const LOCATIONS = '/admin/inner/storageLocation'
const { main, backRoom } = STOREHOUSES
const owner = { id: ACCOUNTS.owner.id }

function shop() {
  const opened = testShop()
  const rowsOf = async <Row>(path: string, sent: object = {}) =>
    (await opened.asOwner<RowsPage<Row>>(path, sent)).rows
  const objectOf = async <Payload>(path: string, sent: object = {}) =>
    (await opened.asOwner<Envelope<Payload>>(path, sent)).object
  return { ...opened, rowsOf, objectOf }
}

test('search and journal follow a pending sale, its store-out and the revoke', async () => {
  const { db, rowsOf, objectOf } = shop()
  const asked = { goodsSn: GOODS.unused.goodsSn, storehouseId: main.id }
  // Gives the document read back rather than its id, because storing out needs the ids of its
  // lines.
  const book = (kind: 'purchase' | 'sale', unitQuantity: number, isDeferred: 0 | 1) => {
    const direction = kind === 'sale' ? DIRECTION.out : DIRECTION.in
    const lines = [{ goodsId: GOODS.unused.id, unitQuantity, direction }]
    const id = bookDocument(db, { kind, storehouseId: main.id, isDeferred, lines }, owner)
    return readDocument(db, id)
  }
  // In order: stock, available stock, balance after the latest movement, and the sum of what went
  // out.
  async function figures() {
    const [row] = await rowsOf<StockRow>(`${STOCK}/goodsStoredListJSON.ac`, asked)
    const [latest] = await rowsOf<JournalRecord>(`${JOURNAL}ListJSONNew.ac`, asked)
    const sums = await objectOf<JournalStatistics>(`${JOURNAL}StatisticsJSON.ac`, asked)
    return [row?.number, row?.availableNumber, latest?.numberStored, sums.inventoryDecrease]
  }

  book('purchase', 50, 0)
  // A deferred sale moves nothing yet but reserves its 10, so 50 are there, 40 are available and
  // the journal stays at 50.
  const sale = book('sale', 10, 1)
  expect(await figures()).toEqual([50, 40, 50, 0])
  // Stores out 4 of the 10: 46 remain, and with 6 still to go out 40 stay available.
  const out = storeOut(db, sale, owner, new Map(sale.lines.map(({ id }) => [id, 4])))
  expect(await figures()).toEqual([46, 40, 46, 4])
  revokeDocument(db, readDocument(db, out), owner)
  // The revoke takes the store-out out of the journal; a counter-movement would have left the
  // decrease at 4.
  expect(await figures()).toEqual([50, 40, 50, 0])
})

test('what was stored out costs what its sale does, also once its purchase was entered anew', async () => {
  const { db, rowsOf } = shop()
  const { id: goodsId, goodsSn } = GOODS.unused
  const buy = (trueAmount: number) => {
    const lines = [{ goodsId, unitQuantity: 10, direction: DIRECTION.in, trueAmount }]
    return bookDocument(db, { kind: 'purchase', storehouseId: main.id, lines }, owner)
  }
  // 10 for 6000 make 600 each, the cost at the moment of the store-out. After the revoke the same
  // 10 are bought for 60, so 6 each.
  const wrong = buy(6000)
  const lines = [{ goodsId, unitQuantity: 4, direction: DIRECTION.out }]
  const order = { kind: 'sale', storehouseId: main.id, isDeferred: 1, lines } as const
  storeOut(db, readDocument(db, bookDocument(db, order, owner)), owner)
  revokeDocument(db, readDocument(db, wrong), owner)
  buy(60)
  const asked = { goodsSn, businessItem: BUSINESS_ITEMS.storeOut.value }
  const [row] = await rowsOf<JournalRecord>(`${JOURNAL}ListJSONNew.ac`, asked)
  // The 4 pieces count as -4 × 6 = -24, so the cost follows the new purchase and not the 600 of
  // the time.
  expect(row).toMatchObject({ costPrice: 6, totalCost: -24 })
})

test('a lost piece is one movement and takes no serial number along, and a changed number is none', async () => {
  const { db, rowsOf, objectOf } = shop()
  const { id: goodsId, goodsSn } = GOODS.speaker
  const asked = { goodsSn, storehouseId: main.id }
  const movements = () => rowsOf<JournalRecord>(`${JOURNAL}ListJSONNew.ac`, asked)
  const before = await movements()
  const held = readSerialNos(db, goodsId, main.id)
  const number = readStock(db, [goodsId], main.id)(goodsId).number - 1
  // The seed must hold one serial number for each piece, or the steps below would prove nothing.
  expect(held).toHaveLength(number + 1)

  bookCount(db, [{ goodsId, storehouseId: main.id, number }], owner)
  // A count gives only a number, so it can't tell which piece is lost and leaves the serial
  // numbers alone.
  expect(readSerialNos(db, goodsId, main.id)).toEqual(held)
  const change = { goodsId, storehouseId: main.id, number: -1, serialNos: held.slice(0, 1) }
  bookSerialNos(db, change, owner)
  // `toMatchObject` also compares the length of arrays, so exactly one movement has joined the
  // earlier ones.
  expect(await movements()).toMatchObject([{ number: -1, numberStored: number }, ...before])
  expect(await objectOf(`${JOURNAL}StatisticsJSON.ac`, asked)).toMatchObject({
    inventoryDecrease: 1,
  })
})

test('the whole journal adds up to the whole stock, in units too', async () => {
  const { asOwner, objectOf } = shop()
  const { totalQuantity } = await asOwner<StockSummary>(`${STOCK}/getGoodsStoredSumData.ac`, {})
  const sums = await objectOf<JournalStatistics>(`${JOURNAL}StatisticsJSON.ac`)
  expect(sums.changeNumber).toBe(totalQuantity)
  const opening = { goodsSn: GOODS.water.goodsSn, businessItem: 1 }
  // With 24 bottles to a case, 500 are 20 × 24 + 20. Opening stock shows no document number, hence
  // the empty `ordersSn`.
  expect(await objectOf(`${JOURNAL}ExportDataJSON.ac`, opening)).toMatchObject([
    { number: 500, numberAndUnit: '20箱20瓶', ordersSn: '' },
  ])
})

test('no cost reaches a user who may only see stock', async () => {
  const { db, asOwner, asSalesperson } = shop()
  grantOnly(db, ACCOUNTS.salesperson.id, ['goodsStoredView'])
  const paths = [`${STOCK}/goodsStoredListJSON`, `${STOCK}/getGoodsStoredSumData`]
  for (const path of [...paths, `${JOURNAL}ListJSONNew`, `${JOURNAL}ExportDataJSON`]) {
    // The owner's reply has to contain costs first; otherwise their absence for the salesperson
    // would mean nothing.
    expect(JSON.stringify(await asOwner(`${path}.ac`, {}))).toMatch(/totalCost|totalPurchaseAmount/)
    const told = JSON.stringify(await asSalesperson(`${path}.ac`, {}))
    // Makes sure that data came back and not a refusal, which would have no costs either.
    expect(told).toMatch(/goodsSn|totalQuantity/)
    expect(told).not.toMatch(/Cost|Price|Amount/)
  }
})

test('warnings name what is beyond a limit, and sold-out goods only when asked', async () => {
  const { db, rowsOf } = shop()
  // These goods have a stock of 0, so a lower limit of 1 puts them below it.
  db.update('skus', GOODS.unused.id, { warnNumberLow: 1 })
  const warned = (sent: object) =>
    rowsOf<StockRow & { number: number }>(`${STOCK}/goodsStoredWarnListJSON.ac`, sent)
  const seeded = await warned({ existsNumber: 1, zeroNumber: 0 })
  // The fallbacks 0 and Infinity keep goods in stock without that limit from counting as a hit.
  expect(seeded.some((row) => row.number < (row.warnNumberLow ?? 0))).toBe(true)
  expect(seeded.some((row) => row.number > (row.warnNumberTop ?? Infinity))).toBe(true)
  expect(seeded.map((row) => row.goodsId)).not.toContain(GOODS.unused.id)
  expect(await warned({ existsNumber: 0, zeroNumber: 1 })).toMatchObject([{ number: 0 }])
})

test('home shows the stock, its cost and the warnings that the lists open with', async () => {
  const { db, asOwner, rowsOf, objectOf } = shop()
  // Both goods are below 9000, but only the stopped ones get a piece into stock; the unused ones
  // stay at 0 and fall outside `opening`. The home figure has to make the same choice.
  for (const { id } of [GOODS.unused, GOODS.stopped]) db.update('skus', id, { warnNumberLow: 9000 })
  const stopped = { goodsId: GOODS.stopped.id, unitQuantity: 1, direction: DIRECTION.in }
  bookDocument(db, { kind: 'purchase', storehouseId: main.id, lines: [stopped] }, owner)
  const opening = { existsNumber: 1, zeroNumber: 0 }
  const warned = await rowsOf(`${STOCK}/goodsStoredWarnListJSON.ac`, opening)
  const sums = await asOwner<StockSummary>(`${STOCK}/getGoodsStoredSumData.ac`, opening)
  // The span is almost empty, yet the full stock is expected: these figures don't depend on the
  // period.
  const span = { beginTime: 0, endTime: 1 }
  expect(await objectOf('/admin/inner/report/overview/goodsOverview.ac', span)).toMatchObject({
    storeWarnCount: warned.length,
    storeTotalNumber: sums.totalQuantity,
    storeCostPriceTotal: sums.totalPurchaseAmount,
  })
})

test('a batch that was sold beyond its stock counts, and one at 0 is hidden', async () => {
  const { db, rowsOf, objectOf } = shop()
  const { id: goodsId, goodsSn } = GOODS.milk
  const { old, fresh } = MILK_BATCHES
  const sell = (batchId: number, unitQuantity: number) => {
    const lines = [{ goodsId, batchId, unitQuantity, direction: DIRECTION.out }]
    bookDocument(db, { kind: 'sale', storehouseId: main.id, lines }, owner)
  }
  // Sells 4 more than the old batch holds, which leaves -4, and then exactly what the fresh one
  // holds, which leaves 0.
  sell(old.id, old.number + 4)
  sell(fresh.id, fresh.number)
  const asked = { goodsSn, storehouseId: main.id }
  const path = '/admin/inner/batch/getBatchGoodsStored'
  expect(await rowsOf(`${path}List.ac`, asked)).toMatchObject([{ batchId: old.id, number: -4 }])
  expect(await objectOf(`${path}SumData.ac`, asked)).toMatchObject({ batchStoredSum: -4 })
  expect(readStock(db, [goodsId], main.id)(goodsId).number).toBe(-4)
})

test('batches are found by their number or state, and summed alike', async () => {
  const { rowsOf, objectOf } = shop()
  const path = '/admin/inner/batch/getBatchGoodsStored'
  // The key is sent in all four fields though it is a batch number, so a match in one of them has
  // to be enough.
  const key = MILK_BATCHES.old.batchSn.toLowerCase()
  const words = { goodsName: key, goodsSn: key, barCode: key, searchBatchSn: key }
  expect(await rowsOf(`${path}List.ac`, words)).toMatchObject([{ goodsName: GOODS.milk.name }])
  const expired = await rowsOf<ListedBatch>(`${path}List.ac`, { batchGoodsState: 3 })
  // Guards the sum below, which would also agree if no batch were found.
  expect(expired).toHaveLength(2)
  const sums = await objectOf<BatchSums>(`${path}SumData.ac`)
  expect(sums.expireBatchStoredSum).toBe(expired.reduce((sum, row) => sum + row.number, 0))
})

test('a category finds the serial numbers of its own goods only', async () => {
  const { db, objectOf } = shop()
  const sql = `SELECT id, pid FROM categories WHERE name = '小家电'`
  const { id, pid } = db.get<{ id: number; pid: number }>(sql) ?? {}
  const path = '/admin/inner/goods/goodssn/goodsSnRecordListJSON.ac'
  const pagesOf = async (categoryIdsStr?: number) =>
    (await objectOf<RowsPage<SerialMovement>>(path, { categoryIdsStr })).total
  expect(await pagesOf(id)).toBeGreaterThan(0)
  // The parent category has no goods with serial numbers of its own, and those of its
  // subcategories don't count.
  expect(await pagesOf(pid)).toBe(0)
})

test('a warehouse needs a free name, and goes only while unused', async () => {
  const { asOwner, objectOf } = shop()
  const record = { storehouseName: '冷库', administratorId: 1, showOrder: 100, storeId: null }
  const save = `${STOCK}/storehouseAddorUpdate.ac`
  const { id, storeId } = await objectOf<StorehouseRecord>(save, record)
  expect(storeId).toBeNull()
  expect((await asOwner(save, record)).statusCode).toBe(2)
  await asOwner(`${LOCATIONS}/saveStorageLocation.ac`, { name: 'L1', storehouseId: id })
  // The location inside does not count as use, so this warehouse can go; the main one is in use
  // and is refused.
  expect((await asOwner(`${STOCK}/storehouseDelete.ac`, { id })).statusCode).toBe(1)
  expect((await asOwner(`${STOCK}/storehouseDelete.ac`, { id: main.id })).statusCode).toBe(0)
})

test('a location holds the set that was sent last, and a copy takes only its name', async () => {
  const { asOwner, rowsOf, objectOf } = shop()
  const named = { name: 'A-01' }
  const find = (storehouseId: number) =>
    rowsOf<StorageLocation>(`${LOCATIONS}/queryStorageLocationList.ac`, { ...named, storehouseId })
  const goodsOf = async (storehouseId: number) => {
    const [location] = await find(storehouseId)
    return objectOf<LocatedGoods[]>(`${LOCATIONS}/getStorageLocationGoods.ac`, { id: location?.id })
  }
  const { goodsSn } = GOODS.chips
  await asOwner(`${LOCATIONS}/saveStorageLocationGoods.ac`, { id: 1, goodsSns: [goodsSn] })
  const copy = { storehouseId: backRoom.id, storageLocationNames: [named.name] }
  // The name is free in the back room the first time; the second time nothing is left to copy, and
  // the call is refused.
  expect((await asOwner(`${LOCATIONS}/copyStorageLocation.ac`, copy)).statusCode).toBe(1)
  expect((await asOwner(`${LOCATIONS}/copyStorageLocation.ac`, copy)).statusCode).toBe(0)
  // Main still has the chips and the copy is empty, as links to goods are not copied.
  expect([await goodsOf(main.id), await goodsOf(backRoom.id)]).toMatchObject([[{ goodsSn }], []])
  // The location goes although goods still lie in it.
  await asOwner(`${LOCATIONS}/batchDelete.ac`, { storageLocationIds: [1] })
  expect(await find(main.id)).toEqual([])
})
