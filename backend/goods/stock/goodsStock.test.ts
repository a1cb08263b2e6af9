/*
 * Checks the stock books where stock is changed by hand: corrections, counts spread over batches,
 * and edited serial numbers. Each case sets up a shop of its own with `testShop`, changes it by an
 * endpoint or a booking function, and reads the books again to compare.
 */
import { expect, it } from 'vitest'
import type { SerialNoChange } from '@/domain/goods/types/stock'
import { bookDocument } from '../../books/documents'
import { MILK_BATCHES } from '../../books/seed/fixed'
import { bookCount, readBatchStock, readSerialNos, readStock } from '../../books/stock'
import { DIRECTION } from '../../books/types'
import { ACCOUNTS } from '../../session/accounts'
import { testShop } from '../../testShop'
import { findGoods } from '../../books/catalogue/read'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { readSerialRows, storeSerialNos } from './serialNos'

it('books a correction only with the right and a sound number, and raises no version', async () => {
  const { db, asOwner, asSalesperson } = testShop()
  const { id, goodsSn } = GOODS.chips
  const correct = (as: typeof asOwner, number: number) =>
    as('/admin/inner/storehouse/batchUpdateStoredNumber.ac', [{ goodsSn, storehouseId: 1, number }])
  // The whole row is kept and compared at the end, so a raised lock version would show as a
  // difference.
  const before = findGoods(db, id)

  // A `statusCode` of 0 is a refusal and 1 a success. Of the two numbers the owner sends, -1 is
  // refused and 0 is accepted.
  expect(await correct(asSalesperson, 5)).toMatchObject({ statusCode: 0 })
  expect(await correct(asOwner, -1)).toMatchObject({ statusCode: 0 })
  expect(await correct(asOwner, 0)).toMatchObject({ statusCode: 1 })
  expect(readStock(db, [id], 1)(id).number).toBe(0)
  expect(findGoods(db, id)).toEqual(before)
})

// 240 counted as 150 is 90 fewer: 40 come off the first batch and 50 off the second. With -30 and
// 200, a count of 180 adds 10 in all, but the oversold batch first rises to 0, so the other one
// gives up 20.
it.each([
  { held: [40, 200], counted: 150, left: [0, 150] },
  { held: [-30, 200], counted: 200, left: [0, 200] },
  { held: [-30, 200], counted: 180, left: [0, 180] },
  { held: [-30, 200], counted: 0, left: [0, 0] },
])('spreads $counted counted pieces over batches of $held', ({ held, counted, left }) => {
  const { db } = testShop()
  const { old } = MILK_BATCHES
  // Selling the difference brings the first batch to the wanted figure: from 40, a sale of 70
  // leaves -30.
  const sold = { goodsId: old.goodsId, batchId: old.id, unitQuantity: old.number - Number(held[0]) }
  const lines = [{ ...sold, direction: DIRECTION.out }]
  bookDocument(db, { kind: 'sale', storehouseId: 1, lines }, ACCOUNTS.owner)
  bookCount(db, [{ goodsId: old.goodsId, storehouseId: 1, number: counted }], ACCOUNTS.owner)
  const batches = Object.values(MILK_BATCHES).map(({ id }) => readBatchStock(db, id, 1).number)
  // The batches must add up to the stock of the SKU, so both are compared.
  expect([batches, readStock(db, [old.goodsId], 1)(old.goodsId).number]).toEqual([left, counted])
})

it('does not bring back a serial number that was sold while the editor was open', () => {
  const { db } = testShop()
  const goodsId = GOODS.speaker.id
  // Both numbers are in stock when the editor opens; the first is sold before it saves.
  const [sold = '', kept = ''] = readSerialNos(db, goodsId, 1)
  const lines = [{ goodsId, unitQuantity: 1, direction: DIRECTION.out, serialNos: [sold] }]
  bookDocument(db, { kind: 'sale', storehouseId: 1, isDeferred: 1, lines }, ACCOUNTS.owner)
  const store = (change: SerialNoChange['change'], ...serialNos: string[]) => {
    const changes = serialNos.map((serialNo) => ({
      storehouseId: 1,
      serialNo,
      remark: '样机',
      change,
    }))
    storeSerialNos(db, goodsId, changes, ACCOUNTS.owner)
  }

  // The remark goes to both, but the sold number must not get a row with it again.
  store('remarked', sold, kept)
  const remarked = readSerialRows(db, goodsId).filter((row) => row.remark)
  expect(remarked.map((row) => row.serialNo)).toEqual([kept])
  // A number in stock cannot be added twice, and one that was sold counts as existing too.
  expect(() => store('added', kept)).toThrow('已存在')
  expect(() => store('added', sold)).toThrow('已存在')
  // A new number is refused as well, because there would be more serial numbers than pieces in
  // stock.
  expect(() => store('added', 'NEW')).toThrow('不能超过库存数量')
})
