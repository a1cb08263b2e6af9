/*
 * Drives useBatchForm against the backend from connectShop, first with a batch number the line
 * brought along and then with another number that is typed in.
 */
import { expect, it } from 'vitest'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { MILK_BATCHES, STOREHOUSES } from '../../../../backend/books/seed/fixed'
import { connectShop } from '../../../../backend/connectShop'
import { DAY, HOUR } from '@/foundation/core/time/clock'
import { useBatchForm } from './batchFormCtrl'

const SHELF_LIFE = 180 * DAY
/** Later than those of any batch in the shop. */
const produceDate = Date.now() + SHELF_LIFE
/**
 * Production lies 180 days ahead and expiry 360 days ahead.
 */
const DATES = { produceDate, expireDate: produceDate + SHELF_LIFE }

it('a batch that its own draft has put on file takes other dates, and a typed number brings its own', async () => {
  const db = connectShop()
  const goods = { goodsId: GOODS.milk.id, batchSn: 'N2612' }
  const batchId = db.insert('batches', { ...goods, produceDate: null, expireDate: null })
  const { form, setDate, batchSnIsAdd } = useBatchForm({
    goodsSn: GOODS.milk.goodsSn,
    place: { storehouseId: STOREHOUSES.main.id },
    incoming: { kind: 'purchase', shelfLife: SHELF_LIFE / HOUR },
    batch: { batchSn: goods.batchSn, batchSnNumber: 0 },
  })
  // Only the expiry is entered; the production date follows from the shelf life of 4320 hours. The
  // stored batch has null dates, so the match proves that batchSnIsAdd took over its id alone.
  await setDate('expireDate', DATES.expireDate)
  await batchSnIsAdd()
  expect(form).toMatchObject({ batchId, ...DATES })

  const { id, batchSn } = MILK_BATCHES.fresh
  // This number differs from the one looked up last, so the known batch replaces id, stock and
  // dates.
  form.batchSn = batchSn
  await batchSnIsAdd()
  expect(form).toMatchObject({ batchId: id, batchSnNumber: 200 })
  expect(form.expireDate).toBeLessThan(DATES.expireDate)
})
