/*
 * Tests stock counts from request to stock, by posting forms to the app and reading back stock,
 * batches and serial numbers. Each test starts with startedCount, which sets up a shop and opens
 * one count with a sub-order for the owner and another for the keeper. The helpers it returns tie
 * a user to a sub-order, so a test reads as who counts what. Several tests change units or book
 * trades between counting and committing, because a commit works with the units and the stock of
 * its own moment.
 */
import { expect, it } from 'vitest'
import type {
  CountHeader,
  DetailRow,
  SubOrder,
  WireCountGoods,
} from '@/features/stock/counts/types'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { bookDocument } from '../../books/documents'
import { MILK_BATCHES, SPEAKER_SERIAL_NOS } from '../../books/seed/fixed'
import {
  bookCount,
  bookSerialNos,
  readBatchStock,
  readSerialNos,
  readStock,
} from '../../books/stock'
import { DIRECTION } from '../../books/types'
import { writeSetting } from '../../frame/settings'
import { ACCOUNTS, type AccountName } from '../../session/accounts'
import { openSession } from '../../session/sessions'
import { testShop } from '../../testShop'

const { candle, chips, milk, speaker } = GOODS

/**
 * One shape for all answers, so that a test can read the field it expects without a cast. A single
 * answer fills only some of them.
 */
interface Reply {
  statusCode: number
  content: string
  object: CountHeader & SubOrder[]
  extraData: SubOrder[]
  rows: (CountHeader & DetailRow & WireCountGoods)[]
  sumNumber: number
}

async function startedCount() {
  const { db, app } = testShop()
  const as =
    (account: AccountName) =>
    async (action: string, fields: object = {}) => {
      // Objects and lists travel as JSON text inside a form field. JSON.stringify drops undefined
      // members, so a line counted without a batch sends no `batchId` at all.
      const form = Object.entries(fields).map(([name, value]) => [
        name,
        typeof value === 'object' ? JSON.stringify(value) : String(value),
      ])
      const response = await app.request(`/zel/admin/inner/storehouse/${action}.ac`, {
        method: 'POST',
        headers: { ZELSessionSID: openSession(db, ACCOUNTS[account].id) },
        body: new URLSearchParams(form),
      })
      return (await response.json()) as Reply
    }
  const [owner, keeper] = [as('owner'), as('keeper')]
  const storeOrder = (await owner('storeOrderSaveInit', { storeOrder: { storehouseId: 1 } })).object
  const { orderNo } = storeOrder

  const counter = (ask: typeof owner, affiliationId?: number) => ({
    change: (action: string, fields?: object) =>
      ask(action, { storeOrder, affiliationId, ...fields }),
    count: ({ goodsSn = '', unitId = 0 }, unitNumber: number, batchId?: number) =>
      ask('storeOrderDetailSave', {
        storeOrder,
        affiliationId,
        goods: [{ goodsSn, unitId, unitNumber, batchId }],
      }),
    draft: () =>
      ask('storeOrderTmpSaveDraft', { storeOrder, storeOrderAffiliation: { id: affiliationId } }),
    // The sum in main units as this user sees it, with their own pending changes and without those
    // of others.
    seen: async () => (await ask('storeOrderDetailGetMore', { storeOrderNo: orderNo })).sumNumber,
  })
  // The sub-order made with the count is listed first, so the keeper's new one is at index 1.
  const keepers = (await keeper('createStoreOrderAffiliation', { orderNo })).object[1]?.id
  const lastSeen = async () =>
    Math.max(...(await owner('storeOrderGet', { orderNo })).extraData.map((row) => row.updateTime))
  // Without a time, the commit uses the latest one on the server and is therefore not stale. A
  // test of staleness passes an earlier time.
  const commit = async (lastUpdateTime?: number, ask = owner) =>
    ask('confirmStoreOrder', { storeOrder, lastUpdateTime: lastUpdateTime ?? (await lastSeen()) })
  // `intruder` is the keeper's session with the owner's sub-order, a pair that the server has to
  // refuse.
  const ownersId = storeOrder.currentAffiliation?.id
  return {
    db,
    owner,
    keeper,
    orderNo,
    commit,
    lastSeen,
    hers: counter(owner, ownersId),
    his: counter(keeper, keepers),
    intruder: counter(keeper, ownersId),
    stockOf: (id: number) => readStock(db, [id], 1)(id).number,
  }
}

it('books the sum of the sub-orders, and a revoke takes back only the difference', async () => {
  const { db, owner, orderNo, hers, his, commit, stockOf } = await startedCount()
  // Sets the candles to a known 26, dated just before now so that the count under test comes
  // later.
  bookCount(db, [{ goodsId: candle.id, storehouseId: 1, number: 26 }], {
    id: 1,
    time: Date.now() - 9,
  })
  const untouched = stockOf(chips.id)
  await hers.count({ ...candle, ...candle.box }, 5)
  // Replaces the 5 boxes above. With 10 in a box, hers come to 2 × 10 + 1 = 21 and his to 3, so 24
  // are counted.
  await hers.count({ ...candle, ...candle.box }, 2)
  await hers.count(candle, 1)
  await his.count(candle, 3)
  await his.draft()
  // Entered after his draft and never saved, so the commit leaves it out and the chips keep their
  // stock.
  await his.count(chips, 0)
  await commit()
  expect([stockOf(candle.id), stockOf(chips.id)]).toEqual([24, untouched])
  // One row for the boxes and one for the pieces, 1 of hers and 3 of his. 24 counted against 26
  // held is a loss of 2, at 1.6 each.
  expect(await owner('storeOrderDetailListJSON', { storeOrderNo: orderNo })).toMatchObject({
    rows: [
      { quantity: 20, number: 26 },
      { quantity: 4, number: 26 },
    ],
    sumProfitNumber: -2,
    sumProfitAmount: -3.2,
  })

  // Selling 5 leaves 19. The revoke gives back the 2 that the count took out, which makes 21 and
  // not the earlier 26.
  const lines = [{ goodsId: candle.id, unitQuantity: 5, direction: -1 as const }]
  bookDocument(db, { kind: 'sale', storehouseId: 1, lines }, { id: 1 })
  await owner('destroyStoreOrder', { orderNo })
  expect(stockOf(candle.id)).toBe(21)
})

it('keeps unsaved changes with whoever made them, and lets nobody else touch them', async () => {
  const { hers, his, intruder } = await startedCount()
  await hers.count(chips, 4)
  await hers.draft()
  // Not saved, like the candle after it. She now sees 1 candle, while he still sees the 4 chips
  // she saved.
  await hers.change('storeOrderDetailGoodsDelete', { goodsSn: chips.goodsSn })
  await hers.count(candle, 1)
  expect([await hers.seen(), await his.seen()]).toEqual([1, 4])
  const tries = [
    await intruder.count(chips, 9),
    await intruder.change('deletePresentOrderDetailTmp'),
    await intruder.draft(),
  ]
  expect(tries.map((reply) => reply.statusCode)).toEqual([0, 0, 0])
  // Brings her back to the saved 4 chips.
  await hers.change('deletePresentOrderDetailTmp')
  expect(await hers.seen()).toBe(4)
})

it('refuses a commit that is stale, not allowed, below zero or repeated', async () => {
  const { db, keeper, hers, his, commit, lastSeen } = await startedCount()
  await hers.count(chips, -2)
  // Taken before his save, so a commit with this time is too old.
  const seen = await lastSeen()
  await his.count(candle, 1)
  await his.draft()
  expect((await commit(seen)).content).toContain('新的改动')
  // The time is fetched afresh here, so what stops the keeper is the missing right and not
  // staleness.
  expect((await commit(undefined, keeper)).content).toContain('权限不足')
  writeSetting(db, 'saleNegativeStore', 2)
  expect((await commit()).content).toContain('不能为负数')
  // Replaces the -2, so the next commit passes. The one after it fails because the count is no
  // longer a draft.
  await hers.count(chips, 0)
  expect([(await commit()).statusCode, (await commit()).statusCode]).toEqual([1, 0])
})

// Each row gives a change to the units, the numbers then shown per unit, and the stock after 3 are
// counted again in the first unit. Before the change, 2 boxes of 10 and 1 piece make 21. With
// another main unit, the 3 replace the 1 piece and the boxes stay: 20 + 3 = 23. With 12 in a box
// it is 24 + 3 = 27. Where the boxes are gone or their unit now means something else, all 21 show
// in the first unit, and the 3 replace them.
it.each([
  ['another main unit', 'UPDATE goodsUnits SET unitId = 99 WHERE main', [1, 20, 0], 23],
  ['a larger box', 'UPDATE goodsUnits SET rate = 12 WHERE rate = 10', [1, 24, 0], 27],
  ['no more boxes', 'DELETE FROM goodsUnits WHERE rate = 10', [21, 0], 3],
  [
    'pieces for another unit',
    `UPDATE goodsUnits SET unitId = iif(main, 99, ${candle.unitId}) WHERE rate < 50`,
    [21, 0, 0],
    3,
  ],
])('shows and books once what was counted of goods that have %s now', async (...change) => {
  const [, sql, shown, recounted] = change
  const { db, owner, orderNo, hers, commit, stockOf } = await startedCount()
  await hers.count({ ...candle, ...candle.box }, 2)
  await hers.count(candle, 1)
  // Each statement in the table has a WHERE clause, so this addition confines it to the candles.
  db.run(`${sql} AND goodsId = ?`, candle.id)

  const { rows } = await owner('storeOrderDetailGetMore', { storeOrderNo: orderNo })
  const [{ unitList = [] } = {}] = rows
  // A unit without a count comes as empty text, which Number turns into the 0 of the table.
  expect(unitList.map((unit) => Number(unit.number))).toEqual(shown)
  // No unit of the candles has this id, so the line is refused and leaves the count unchanged.
  const stale = await hers.count({ ...candle, unitId: 98 }, 1)
  expect(stale.content).toContain('单位已被修改')
  await hers.count({ ...candle, unitId: unitList[0]?.unitId }, 3)
  await commit()
  expect(stockOf(candle.id)).toBe(recounted)
})

it('shows what was booked, where a box holds more than when it was counted', async () => {
  const { db, hers, commit, stockOf } = await startedCount()
  await hers.count({ ...candle, ...candle.box }, 2)
  db.run('UPDATE goodsUnits SET rate = 12 WHERE rate = 10 AND goodsId = ?', candle.id)
  await commit()
  // 2 boxes at the present rate of 12 are 24, both in the list and in the stock. Were the list to
  // use the rate of the day of counting, it would say 20.
  expect([await hers.seen(), stockOf(candle.id)]).toEqual([24, 24])
})

it('changes only the counted batch', async () => {
  const { db, hers, commit } = await startedCount()
  const batches = () => [1, 2].map((id) => readBatchStock(db, id, 1).number)
  // The stock of the second batch before the count, which must be the same afterwards.
  const [, fresh] = batches()
  await hers.count(milk, 7, MILK_BATCHES.old.id)
  await commit()
  expect(batches()).toEqual([7, fresh])
})

const [first = '', ...others] = SPEAKER_SERIAL_NOS
const all = [first, ...others]
/**
 * 'NEW1' is not among the seeded numbers, so ticking it stands for a piece found while counting.
 */
const found = [first, 'NEW1']

// The wording of `way` steers the test: "sold" or "bought", "before" or "since", and a final
// "waits" decide which trade is booked and when. Reword a row with care. In "one sold since", 5
// are counted and ticked, the first one leaves, and 4 are booked. If that sale waits, the piece is
// still there and the stock stays 5. A purchase that waits has not arrived, so of 6 counted pieces
// 5 are booked.
it.each([
  { way: 'as many ticked', counted: 2, ticked: found, stock: 2, held: found },
  { way: 'fewer ticked', counted: 6, ticked: found, stock: 6, held: [...all, 'NEW1'] },
  { way: 'none ticked', counted: 4, ticked: [], stock: 4, held: all },
  { way: 'none left', counted: 0, ticked: [], stock: 0, held: [] },
  { way: 'one sold before', counted: 5, ticked: all, stock: 5, held: all },
  { way: 'one sold since', counted: 5, ticked: all, stock: 4, held: others },
  { way: 'one sold since, which waits', counted: 5, ticked: all, stock: 5, held: others },
  {
    way: 'one missing, and one sold before, which waits',
    counted: 4,
    ticked: all.slice(0, 4),
    stock: 4,
    held: others.slice(0, 3),
  },
  {
    way: 'one bought before, which waits',
    counted: 6,
    ticked: [...all, 'NEW1'],
    stock: 5,
    held: all,
  },
])('of $counted counted pieces, with $way, keeps the right serial numbers', async (row) => {
  const { db, owner, orderNo, hers, commit, stockOf } = await startedCount()
  const trade = () => {
    const isDeferred = row.way.endsWith('waits') ? 1 : 0
    const [kind, direction, serialNo] = row.way.includes('bought')
      ? (['purchase', DIRECTION.in, 'NEW1'] as const)
      : (['sale', DIRECTION.out, first] as const)
    const lines = [{ goodsId: speaker.id, unitQuantity: 1, direction, serialNos: [serialNo] }]
    bookDocument(db, { kind, storehouseId: 1, isDeferred, lines }, ACCOUNTS.owner)
  }
  const tick = () => {
    const goodsSerialnoList = row.ticked.map((serialNo) => ({ serialNo }))
    return hers.change('storeOrderGoodsSnSave', { goodsSn: speaker.goodsSn, goodsSerialnoList })
  }
  if (row.way.includes('before')) trade()
  await hers.count(speaker, row.counted)
  await tick()
  if (row.way.includes('since')) trade()
  // Ticks again after the trade. The sold number must keep the storehouse noted the first time, or
  // the commit would take it for a new piece.
  await tick()
  // Read after the trade, so the revoke has to undo the count and leave the trade in place.
  const before = readSerialNos(db, speaker.id, 1)
  await commit()
  expect([stockOf(speaker.id), readSerialNos(db, speaker.id, 1)]).toEqual([row.stock, row.held])
  await owner('destroyStoreOrder', { orderNo })
  expect(readSerialNos(db, speaker.id, 1)).toEqual(before)
})

it('lists a SKU that is counted in two batches with a row for each', async () => {
  const { owner, orderNo, hers } = await startedCount()
  await hers.count(chips, 1)
  for (const { id } of Object.values(MILK_BATCHES)) await hers.count(milk, 4, id)
  const { rows } = await owner('storeOrderDetailGetMore', { storeOrderNo: orderNo })
  // The milk is in two batches, so the list turns to one row per line, and the chips come first as
  // they were counted first.
  const batches = Object.values(MILK_BATCHES).map(({ batchSn }) => ({
    unitNumber: 4,
    batch: { batchSn },
  }))
  expect(rows).toMatchObject([{ unitNumber: 1 }, ...batches])
})

it('lists counts from the goods page, but no unsaved count and no booking of serial numbers', async () => {
  const { db, owner, orderNo, hers, commit } = await startedCount()
  const listed = async () => (await owner('storeOrderListJSON')).rows.map((row) => row.orderNo)
  // These three come with the shop. The count just started is not among them.
  expect(await listed()).toHaveLength(3)
  await hers.count(chips, 1)
  await commit()
  const serial = { goodsId: speaker.id, storehouseId: 1, number: -1, serialNos: ['MD880001'] }
  // Dated after the commit, yet it must not pass for the last count.
  bookSerialNos(db, serial, { id: 1, time: Date.now() + 1 })
  expect((await owner('getLastStoredOrder')).object.orderNo).toBe(orderNo)
  // A count booked from the goods page does get listed, so with the committed one there are 3 + 2
  // = 5. It is also the latest now, which is why the revoke below is refused.
  bookCount(db, [{ goodsId: chips.id, storehouseId: 1, number: 2 }], {
    id: 1,
    time: Date.now() + 2,
  })
  expect(await listed()).toHaveLength(5)
  expect((await owner('destroyStoreOrder', { orderNo })).content).toContain('最后一张')
})
