/*
 * Tests transfers through their endpoints, and through the books where a user's scope matters.
 * Each test opens its own shop and compares stock with what it was at the start, so the seeded
 * amounts do not matter. Covered are immediate and deferred moves, revoking, drafts, the limits
 * between shops and refusals.
 */
import { expect, test } from 'vitest'
import type { TransferHeader, WireTransferLine } from '@/features/stock/transfers/types'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { costPriceOf } from '../../books/cost'
import { bookDocument, documentsMadeFrom, readDocument } from '../../books/documents'
import { MILK_BATCHES, SPEAKER_SERIAL_NOS, STOREHOUSES } from '../../books/seed/fixed'
import { readBatchStock, readSerialNos, storeIn, storeOut } from '../../books/stock'
import { DIRECTION } from '../../books/types'
import { writeSetting } from '../../frame/settings'
import { testShop } from '../../testShop'
import { bookTransfer } from './book'

const BASE = '/admin/inner/storehouse/storeTransferOrder'
const { main, backRoom, south } = STOREHOUSES
const { water, milk, speaker } = GOODS

const line = (goods: { id: number; goodsSn: string; unitId: number }, quantity: number) => ({
  goodId: goods.id,
  goodsSn: goods.goodsSn,
  unitId: goods.unitId,
  quantity,
})
/**
 * Two boxes of 24 make 48 base units, the figure that the tests below expect.
 */
const TWO_BOXES = [{ ...line(water, 2), unitId: water.box.unitId }]
const SERIALS = SPEAKER_SERIAL_NOS.slice(0, 2).map((serialNo) => ({
  goodsSn: speaker.goodsSn,
  serialNo,
}))

/**
 * The setting decides whether goods move on committing or wait to be stored out and in, so it is
 * written before any transfer is sent.
 */
function shop({ isDeferred = false } = {}) {
  const { db, asOwner, asSalesperson } = testShop()
  writeSetting(db, 'woutOrWinStore', isDeferred ? 1 : 0)
  // `header` overrides the default storehouses, and `more` comes last so that it can replace the
  // empty serial list. Passing the header of an earlier reply changes that same transfer.
  const send = (goods: object[], header = {}, more = {}, action = 'storeTransfer', as = asOwner) =>
    as<Envelope<TransferHeader>>(`${BASE}/${action}.ac`, {
      storeTransferOrder: JSON.stringify({
        outStorehouseId: main.id,
        inStorehouseId: backRoom.id,
        ...header,
      }),
      goods: JSON.stringify(goods),
      goodsSerialnoList: '[]',
      ...more,
    })
  // Gives a column of the water's stock as a pair, main storehouse first, then back room. total()
  // yields 0 where there is no row.
  const figure = (name: string) =>
    [main, backRoom].map(({ id }) => {
      const sql = `SELECT total(${name}) FROM stock WHERE goodsId = ? AND storehouseId = ?`
      return db.value<number>(sql, water.id, id) ?? 0
    })
  // Taken once, when the shop opens; `moved` reports the difference from here.
  const [out = 0, into = 0] = figure('number')
  const moved = () => [(figure('number')[0] ?? 0) - out, (figure('number')[1] ?? 0) - into]
  const get = (orderNo: string) =>
    asOwner<{ order: TransferHeader; orderGoods: WireTransferLine[] }>(
      `${BASE}/storeTransferOrderGet.ac`,
      { orderNo },
    )
  return { db, asOwner, asSalesperson, send, figure, moved, get, before: { out, into } }
}

test('goods, batches and serial numbers move at their cost, and a revoke takes all back', async () => {
  const { db, asOwner, send, moved, get, before } = shop()
  const batchId = MILK_BATCHES.fresh.id
  const goods = [...TWO_BOXES, { ...line(milk, 5), batchId }, line(speaker, 2)]
  const { object } = await send(goods, {}, { goodsSerialnoList: JSON.stringify(SERIALS) })
  // What the back room holds of the fresh batch and of the speakers' serial numbers.
  const there = () => [
    readBatchStock(db, batchId, backRoom.id).number,
    readSerialNos(db, speaker.id, backRoom.id).length,
  ]
  expect([moved(), there()]).toEqual([
    [-48, 48],
    [5, 2],
  ])
  // The goods arrive at the cost they had, so both storehouses value them alike.
  expect(costPriceOf(db, water.id, backRoom.id)).toBe(costPriceOf(db, water.id, main.id))
  // The stock from before is still shown though the goods have moved since, because it was
  // recorded on committing.
  expect((await get(object.orderNo)).orderGoods[0]).toMatchObject({
    transferNumber: 48,
    rate: 24,
    outBeforeNumber: before.out,
    inBeforeNumber: before.into,
  })

  await asOwner(`${BASE}/orderDestroy.ac`, { orderNo: object.orderNo })
  expect([moved(), there()]).toEqual([
    [0, 0],
    [0, 0],
  ])
})

test('what has been sold on is not taken back where nothing may be sold below zero', async () => {
  const { db, asOwner, send, moved, before } = shop()
  const { orderNo } = (await send(TWO_BOXES)).object
  // One more than the back room had at first. After 48 arrive and these are sold 47 remain, so
  // taking 48 back would leave -1.
  const lines = [{ goodsId: water.id, unitQuantity: before.into + 1, direction: DIRECTION.out }]
  bookDocument(db, { kind: 'sale', storehouseId: backRoom.id, lines }, { id: 1 })
  const left = moved()
  const revoke = () => asOwner(`${BASE}/orderDestroy.ac`, { orderNo })
  // With 2 stock may not fall below zero; with 1, set further down, the same revoke succeeds.
  writeSetting(db, 'saleNegativeStore', 2)
  expect((await revoke()).content).toContain(`${water.name}】的库存不能为负数`)
  // The revocation is booked before the check refuses it, so this shows that a refusal undoes it.
  expect(moved()).toEqual(left)
  writeSetting(db, 'saleNegativeStore', 1)
  expect((await revoke()).statusCode).toBe(1)
})

test('no batch is taken back that has been sold on, however much there is of another', async () => {
  const { db, asOwner, send } = shop()
  const { old, fresh } = MILK_BATCHES
  // The fresh batch keeps the milk as a whole plentiful, so only a check for each batch can notice
  // that one of the old is missing.
  await send([{ ...line(milk, 50), batchId: fresh.id }])
  const { orderNo } = (await send([{ ...line(milk, 30), batchId: old.id }])).object
  const sold = { goodsId: milk.id, batchId: old.id, unitQuantity: 1, direction: DIRECTION.out }
  bookDocument(db, { kind: 'sale', storehouseId: backRoom.id, lines: [sold] }, { id: 1 })
  writeSetting(db, 'saleNegativeStore', 2)
  const { content } = await asOwner(`${BASE}/orderDestroy.ac`, { orderNo })
  expect(content).toContain(`${milk.name}】的批次库存不能为负数`)
  // 30 arrived and 1 was sold; the refused revoke took nothing away.
  expect(readBatchStock(db, old.id, backRoom.id).number).toBe(29)
})

test('with store-in and store-out, only what has left waits to come in', async () => {
  const { db, asOwner, send, moved, figure, get } = shop({ isDeferred: true })
  const { orderNo: orderSn, id } = (await send(TWO_BOXES)).object
  // Status, change in the main storehouse, change in the back room, and what waits to enter there.
  const state = async () => [(await get(orderSn)).order.status, ...moved(), figure('winNumber')[1]]
  expect(await state()).toEqual([3, 0, 0, 0])
  // Nothing has left yet, so there is nothing to take in, although the transfer is booked.
  expect((await asOwner(`${BASE}/inStoreByOneTime.ac`, { orderSn })).content).toContain(
    '没有待入库',
  )

  await asOwner(`${BASE}/outStoreByOneTime.ac`, { orderSn })
  // The goods are now in neither storehouse: 48 have left, and the back room shows them as
  // waiting.
  expect(await state()).toEqual([3, -48, 0, 48])
  expect(documentsMadeFrom(db, id, 'pendingIn')).toMatchObject([{ storehouseId: backRoom.id }])
  // Checks that the status filter in SQL agrees with the status in the header.
  const { rows } = await asOwner<RowsPage<TransferHeader>>(
    `${BASE}/storeTransferOrderListJSON.ac`,
    {
      status: 3,
    },
  )
  expect(rows).toMatchObject([{ orderNo: orderSn, transferNumber: 48, outNumber: 48, inNumber: 0 }])

  await asOwner(`${BASE}/inStoreByOneTime.ac`, { orderSn })
  expect(await state()).toEqual([2, -48, 48, 0])
  // Revoking after both steps returns the goods to where they came from and sets state 9.
  await asOwner(`${BASE}/orderDestroy.ac`, { orderNo: orderSn })
  expect(await state()).toEqual([9, 0, 0, 0])
})

test('each shop opens its own door', () => {
  const { db } = shop({ isDeferred: true })
  // A user who may change the documents of one store only.
  const memberOf = ({ storeId }: { storeId: number }) => ({ id: 1, scope: { edit: storeId } })
  const lines = [{ goodsId: water.id, unitQuantity: 1 }]
  const way = { outStorehouseId: main.id, inStorehouseId: south.id, lines }
  // The receiving shop may not start a transfer out of another's storehouse; further down, the
  // sending shop may not take goods in for the receiver.
  expect(() => bookTransfer(db, way, memberOf(south))).toThrow('其他门店')
  const id = bookTransfer(db, way, memberOf(main))
  storeOut(db, readDocument(db, id), memberOf(main))
  expect(() => storeIn(db, readDocument(db, id), memberOf(main))).toThrow('其他门店')
  // storeIn returns the id of the document it books, which is newer than the transfer.
  expect(storeIn(db, readDocument(db, id), memberOf(south))).toBeGreaterThan(id)
})

test('a draft moves nothing, and is committed once', async () => {
  const { send, moved } = shop()
  const { object: draft } = await send(TWO_BOXES, {}, {}, 'storeTransferOrderSave')
  expect(moved()).toEqual([0, 0])
  // Sending the draft's header back commits that draft and keeps its number, where a bare header
  // would make a new transfer.
  const { object: done } = await send(TWO_BOXES, draft)
  expect((await send(TWO_BOXES, done)).content).toContain('已不是草稿')
  expect([done.orderNo, moved()]).toEqual([draft.orderNo, [-48, 48]])
})

test('what cannot be moved is refused', async () => {
  const { db, send, asSalesperson, moved } = shop()
  writeSetting(db, 'saleNegativeStore', 2)
  const serials = { goodsSerialnoList: JSON.stringify(SERIALS) }
  // Each request breaks one rule: the same storehouse twice, 100 boxes or 2400 units, two serial
  // numbers for one speaker, and a user without the right. The pattern below expects the refusals
  // in this order.
  const replies = [
    await send(TWO_BOXES, { inStorehouseId: main.id }),
    await send([{ ...line(water, 100), unitId: water.box.unitId }]),
    await send([line(speaker, 1)], {}, serials),
    await send(TWO_BOXES, {}, {}, 'storeTransfer', asSalesperson),
  ]
  expect(replies.map(({ content }) => content).join()).toMatch(
    /不能相同.*库存不足.*序列号.*权限不足/,
  )
  expect(moved()).toEqual([0, 0])
})
