/*
 * Runs the client's batch functions against the backend, from the request to the books and back.
 * `openShop` sets up the company's settings and a shop, `sell` books or drafts a sale straight
 * into the books, and the client's functions then show what is offered. The cases cover stock held
 * by orders and drafts, goods without a batch, the default batch of a line, and the form in which
 * a batch is typed. The figures build on the two milk batches, `old` with 40 pieces and `fresh`
 * with 200.
 */
import { describe, expect, it, vi } from 'vitest'
import {
  getBatchGoodsStoredList,
  getEarliestBatchGoodsStoredList,
} from '@/domain/goods/api/batches'
import { type IncomingGoods, useBatchForm } from '@/domain/goods/batchWindow/batchFormCtrl'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { offerGoodsById } from '@/domain/lines/goodsDetails'
import { LineStore } from '@/domain/lines/store/lineStore'
import { CLIENT_PARTY, PLAIN_POLICY } from '@/domain/lines/rules/policy'
import { getOfferedSerialNos } from '@/domain/lines/serialNoApi'
import { createLineBatches, useLineBatches } from '@/domain/lines/useLineBatches'
import { bookDocument, readDocument } from '../../books/documents'
import { bookCount, readStock } from '../../books/stock'
import { DAY, MILK_BATCHES, STOREHOUSES } from '../../books/seed/fixed'
import { DIRECTION, type NewLine, STATE } from '../../books/types'
import { connectShop } from '../../connectShop'
import type { Database } from '../../frame/database'
import { writeSetting } from '../../frame/settings'
import { findGoods } from '../../books/catalogue/read'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { ACCOUNTS } from '../../session/accounts'

const { milk, speaker } = GOODS
const { old, fresh } = MILK_BATCHES
const storehouseId = STOREHOUSES.main.id

/**
 * The given settings come last, so a case can also switch batches off.
 */
function openShop(settings: typeof ServerConfig.companyConfigData = {}) {
  ServerConfig.companyConfigData = { goodsBatchEnable: 1, ...settings }
  return connectShop()
}

/**
 * The order number is returned because that is how a saved order makes itself known when it asks
 * for stock.
 */
function sell(db: Database, line: Omit<NewLine, 'direction'>, state: 1 | 2 = STATE.booked) {
  const lines = [{ ...line, direction: DIRECTION.out }]
  const id = bookDocument(db, { kind: 'sale', state, storehouseId, lines }, ACCOUNTS.owner)
  return db.value<string>('SELECT ordersSn FROM documents WHERE id = ?', id)
}

/**
 * Gives the bare numbers in the order of the list, so the place in the array tells which batch is
 * meant.
 */
async function batchStock(ordersSn?: string, isForSale = true) {
  const search = { goodsSn: milk.goodsSn, batchSn: '', page: 1 }
  const { rows } = await getBatchGoodsStoredList(search, { storehouseId, ordersSn, isForSale })
  return rows.map((row) => row.number)
}

it('offers a saved order what it holds itself, and nobody else', async () => {
  const db = openShop({ isSupportBatchStoreDeductionDraftOrder: 1 })
  // The sale empties `old`, and the draft holds 5 of the 200 in `fresh`.
  const sold = sell(db, { goodsId: milk.id, batchId: old.id, unitQuantity: 40 })
  const draft = sell(db, { goodsId: milk.id, batchId: fresh.id, unitQuantity: 5 }, STATE.draft)
  // `old` is at 0 and not listed; `fresh` shows 200 less the 5 of the draft.
  expect(await batchStock()).toEqual([195])
  // For the sale itself its own 40 count as free again, while the draft still holds its 5.
  expect(await batchStock(sold)).toEqual([40, 195])
  // The draft gets back its own 5, but not the 40 of the sale.
  expect(await batchStock(draft)).toEqual([200])
  // Where it is not for a sale, drafts hold nothing back.
  expect(await batchStock(undefined, false)).toEqual([200])
  // This takes `old` to -4, and the offer must stay as it was.
  sell(db, { goodsId: milk.id, batchId: old.id, unitQuantity: 4 })
  expect(await batchStock()).toEqual([195])

  const ordersSn = sell(db, { goodsId: speaker.id, unitQuantity: 1, serialNos: ['MD880001'] })
  const context = { partyId: 0, storehouseId }
  // One of five serial numbers is sold. Others see four, the order that sold it sees all five.
  expect(await getOfferedSerialNos(speaker.goodsSn, context)).toHaveLength(4)
  expect(await getOfferedSerialNos(speaker.goodsSn, { ...context, ordersSn })).toHaveLength(5)
})

it('sells what came without a batch from the initial one', async () => {
  const db = openShop()
  const { id: goodsId, goodsSn } = GOODS.chips
  // Taken before anything is booked, as the base for the figures below.
  const held = readStock(db, [goodsId], storehouseId)(goodsId).number
  const offered = async () => {
    const { rows } = await getBatchGoodsStoredList(
      { goodsSn, batchSn: '', page: 1 },
      { storehouseId },
    )
    return rows.map((row) => [row.batchSn, row.number])
  }
  // Drafted while the goods item has no batches yet, so that its line is stored without one.
  const draftSn = sell(db, { goodsId, unitQuantity: 1 }, STATE.draft)
  const { spuId } = findGoods(db, goodsId) ?? {}
  db.run('UPDATE spus SET batchEnable = 1 WHERE id = ?', spuId)
  // Switching batches on moves the whole stock to the initial batch. The draft takes nothing off,
  // since the setting for drafts is not on here.
  expect(await offered()).toEqual([['初始批次', held]])
  expect(readDocument(db, draftSn ?? '').lines[0]?.batchId).toBeNull()

  // A count that names no batch has to land in the initial one as well.
  bookCount(db, [{ goodsId, storehouseId, number: held + 5 }], ACCOUNTS.owner)
  expect(await offered()).toEqual([['初始批次', held + 5]])

  // The sale is booked while the company has batches switched off, so its line names none. Once
  // they are on again, its 2 pieces must still come off the initial batch: 5 - 2 = 3.
  writeSetting(db, 'goodsBatchEnable', 0)
  sell(db, { goodsId, unitQuantity: 2 })
  writeSetting(db, 'goodsBatchEnable', 1)
  expect(await offered()).toEqual([['初始批次', held + 3]])

  // A draft that waited for its payment is booked as it is.
  db.run('UPDATE documents SET state = 2 WHERE ordersSn = ?', draftSn)
  // The state was changed in the table directly, without a new booking, so the line still has no
  // batch. Its 1 piece comes off all the same: 3 - 1 = 2.
  expect(await offered()).toEqual([['初始批次', held + 2]])
})

it('offers a count also the batches that are used up or oversold, after the others', async () => {
  const db = openShop()
  // 43 out of 40 leaves -3.
  sell(db, { goodsId: milk.id, batchId: old.id, unitQuantity: 43 })
  const search = { goodsSn: milk.goodsSn, batchSn: '', page: 1 }
  const offered = async (zeroNumber?: boolean) => {
    const { rows } = await getBatchGoodsStoredList({ ...search, zeroNumber }, { storehouseId })
    return rows.map((row) => [row.batchId, row.number])
  }
  expect(await offered()).toEqual([[fresh.id, 200]])
  // `old` has the earlier production date, yet it comes last, because it has nothing left to give.
  expect(await offered(true)).toEqual([
    [fresh.id, 200],
    [old.id, -3],
  ])
})

it("keeps a line's batch only where the warehouse has it", async () => {
  openShop({ defaultEarliestBatchForOrder: 1 })
  const context = { partyId: 0, storehouseId }
  const store = new LineStore(PLAIN_POLICY)
  // The context is passed as a function, so the change of warehouse further down is seen without
  // building this anew.
  const { giveDefaultBatches, reloadBatches } = useLineBatches({ store, context: () => context })
  await offerGoodsById({ store, context }, [milk.id])
  // A line is found by its goods number and time stamp together.
  const key = { goodsSn: milk.goodsSn, timeStamp: store.lineOfUnit(milk.goodsSn)?.timeStamp ?? 0 }
  // Read afresh at each call, as the store may put another batch in its place.
  const batch = () => store.lineOf(key)?.batch

  store.setQuantity(key, 2)
  await giveDefaultBatches()
  expect(batch()).toMatchObject({ batchId: old.id, batchSnNumber: 40 })

  // The 1 is wrong on purpose: reloading must keep the chosen batch but correct its number to 200.
  store.setBatch(key, { batchSn: fresh.batchSn, batchSnNumber: 1 })
  await reloadBatches()
  expect(batch()).toMatchObject({ batchId: fresh.id, batchSnNumber: 200 })

  // One request fails. The line must keep its batch then, since a failure does not say that the
  // warehouse lacks it. The mock works once, so the next reload goes through.
  vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError('offline'))
  await expect(reloadBatches()).rejects.toThrow()
  expect(batch()?.batchId).toBe(fresh.id)

  // The south warehouse does not have this batch, so the line loses it.
  context.storehouseId = STOREHOUSES.south.id
  await reloadBatches()
  expect(batch()).toBeUndefined()
})

// A draft holds all 40 of `old`. With a client as its party the line must start with `fresh`;
// without one it may still take `old`.
it.each([
  ['a sale leaves to drafts', { party: CLIENT_PARTY }, fresh.id],
  ['a transfer takes also from drafts', {}, old.id],
])('%s what they hold of a batch', async (_kind, source, expected) => {
  const settings = { isSupportBatchStoreDeductionDraftOrder: 1, defaultEarliestBatchForOrder: 1 }
  const db = openShop(settings)
  sell(db, { goodsId: milk.id, batchId: old.id, unitQuantity: 40 }, STATE.draft)
  const context = { partyId: 0, storehouseId }
  // `source` is the one thing in which the two cases differ.
  const store = new LineStore({ ...PLAIN_POLICY, source })
  await offerGoodsById({ store, context }, [milk.id])
  store.setQuantity(store.lineOfUnit(milk.goodsSn)!, 2)
  await createLineBatches({ store, context: () => context }).giveDefaultBatches()
  expect(store.lines[0]?.batch?.batchId).toBe(expected)
})

// The second column lists the batches that are made to expire, the third the batch that must be
// offered.
it.each([
  ['the earliest', [], old.id],
  ['the earliest that has not expired', [old.id], fresh.id],
  ['the earliest where all have expired', [old.id, fresh.id], old.id],
])('a sale starts with %s', async (_which, expired, expected) => {
  const db = openShop()
  // A day in the past is enough to count as expired, whatever the warning time.
  for (const id of expired) db.update('batches', id, { expireDate: Date.now() - DAY })
  const offered = await getEarliestBatchGoodsStoredList([milk.goodsSn], { storehouseId })
  // One batch per goods number comes back, also where all have expired.
  expect(offered.map(({ batchId }) => batchId)).toEqual([expected])
})

describe('a typed batch', () => {
  // Months count from 0, so 2 is March. This is midnight in local time.
  const MARCH_5 = new Date(2020, 2, 5).getTime()

  // Opens a form for incoming milk with a shelf life of 48 hours. `enable` is the generation mode
  // of batch numbers.
  function openForm(enable: number, kind: IncomingGoods['kind'] = 'purchase') {
    const db = openShop({ batchSnGenerator: { enable } })
    const incoming = { kind, shelfLife: 48 }
    return { db, ...useBatchForm({ goodsSn: milk.goodsSn, place: { storehouseId }, incoming }) }
  }

  // Mode 0 suggests nothing, mode 1 writes the production date as digits, and mode 2 counts: "PC"
  // and a 1 padded to the 6 digits that are left of a length of 8.
  it.each([
    [0, ''],
    [1, '20200305'],
    [2, 'PC000001'],
  ])('in generation mode %d is numbered "%s"', async (enable, batchSn) => {
    const { form, setDate, suggestNumber } = openForm(enable)
    // The suggestion is asked for before there is a date, so in mode 1 the number can come only
    // from the date set next.
    await suggestNumber()
    // Expiry on 7 March less 48 hours gives 5 March as the production date.
    await setDate('expireDate', MARCH_5 + 2 * DAY)
    expect(form).toMatchObject({ batchSn, produceDate: MARCH_5 })
  })

  it('shares no generated number with another that is not saved either', async () => {
    const { form, suggestNumber } = openForm(2)
    await suggestNumber()
    // A second form opens while the number of the first is not on file. It must still get the next
    // one, since the count moves on when a number is handed out.
    const other = useBatchForm({ goodsSn: milk.goodsSn, place: {}, incoming: { kind: 'purchase' } })
    await other.suggestNumber()
    expect([form.batchSn, other.form.batchSn]).toEqual(['PC000001', 'PC000002'])
  })

  it('is the one batch of its production date, and asks when there are two', async () => {
    const { db, form, needsNumber, setDate } = openForm(1)
    // Both milk batches now have this date, so the form cannot pick one and asks for a number.
    db.run('UPDATE batches SET produceDate = ? WHERE goodsId = ?', MARCH_5, milk.id)
    await setDate('produceDate', MARCH_5)
    expect([form.batchSn, needsNumber.value]).toEqual(['', true])
    // With `old` moved away, `fresh` is the one match. Setting the same date again must look it up
    // anew.
    db.update('batches', old.id, { produceDate: 1 })
    await setDate('produceDate', MARCH_5)
    expect(form).toMatchObject({ batchId: fresh.id, batchSn: fresh.batchSn })
  })

  // Mode 0 must bring back the number that was typed, mode 1 the number of the corrected date.
  it.each([
    [0, 'TYPED'],
    [1, '20200306'],
  ])('gives up the batch of a date that is corrected, in mode %d', async (enable, batchSn) => {
    const { db, form, replacedNumber, setDate } = openForm(enable)
    db.update('batches', old.id, { produceDate: MARCH_5 })
    form.batchSn = 'TYPED'
    await setDate('produceDate', MARCH_5)
    // The batch found by its date pushes the typed number out of the form, and `replacedNumber`
    // keeps it for the way back.
    expect([form.batchId, replacedNumber.value]).toEqual([old.id, 'TYPED'])
    // No batch was made on 6 March, so the form must let go of the id too; otherwise the goods
    // would be booked into `old`.
    await setDate('produceDate', MARCH_5 + DAY)
    expect(form).toMatchObject({ batchId: undefined, batchSn, produceDate: MARCH_5 + DAY })
  })

  it('keeps its dates in a return when its number is a known one', async () => {
    const { form, mayChangeDates, batchSnIsAdd } = openForm(0, 'return')
    // A known number ties the form to that batch, whose dates are then fixed.
    form.batchSn = old.batchSn
    await batchSnIsAdd()
    expect([form.batchId, mayChangeDates.value]).toEqual([old.id, false])
    // An unknown number means a new batch, so the id goes and the dates can be changed again.
    form.batchSn = 'NEW'
    await batchSnIsAdd()
    expect([form.batchId, mayChangeDates.value]).toEqual([undefined, true])
  })
})
