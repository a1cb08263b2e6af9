/*
 * Turns the SKUs on file into opening stock, then books two account balances, one client's debt
 * and one deposit. Fixed goods get set amounts and the others get drawn ones. Batches are inserted
 * while the entries are built, since an entry carries its `batchId`. The warehouses must be
 * registered before this runs, or the stock booking refuses.
 */
import type { Database } from '../../frame/database'
import { momentOf, wallClock } from '../../frame/days'
import { type Random, seededRandom } from '../../frame/random'
import type { GoodsRow } from '../catalogue/read'
import { GOODS } from '../catalogue/seed/fixedGoods'
import { bookDocument } from '../documents'
import { clientMoneyDocument, setOpeningBalance, setOpeningDebt } from '../money'
import { bookOpeningStock } from '../stock'
import type { Actor } from '../types'
import {
  CLIENTS,
  DAY,
  FIXED_OPENING_STOCK,
  LAST_FIXED_GOODS_ID,
  MILK_BATCHES,
  SETTLEMENT_ACCOUNTS,
  SPEAKER_SERIAL_NOS,
  STOREHOUSES,
} from './fixed'

type Sku = Pick<GoodsRow, 'id' | 'batchEnable' | 'serialnoEnable' | 'shelfLife' | 'factoryPrice'>
type Entries = Parameters<typeof bookOpeningStock>[1]

const HOUR = DAY / 24

function insertBatch(db: Database, sku: Sku, batchSn: string, ageInDays: number, id?: number) {
  const produceDate = momentOf(wallClock().startOf('day').subtract(ageInDays, 'day'))
  // Shelf life counts in hours here: 4,320 adds 180 days. With none, or 0, the batch has no expiry
  // date.
  const expireDate = sku.shelfLife ? produceDate + sku.shelfLife * HOUR : null
  return db.insert('batches', { id, goodsId: sku.id, batchSn, produceDate, expireDate })
}

function fixedStock(db: Database, sku: Sku): Entries {
  const place = { goodsId: sku.id, storehouseId: STOREHOUSES.main.id }
  if (sku.id === GOODS.unused.id) return []
  if (sku.serialnoEnable) {
    return [{ ...place, number: SPEAKER_SERIAL_NOS.length, serialNos: SPEAKER_SERIAL_NOS }]
  }
  if (!sku.batchEnable) return [{ ...place, number: FIXED_OPENING_STOCK }]
  // These batch ids are given, so a second batch-managed SKU among the fixed goods would insert
  // ids 1 and 2 again.
  return Object.values(MILK_BATCHES).map(({ id, batchSn, ageInDays, number }) => ({
    ...place,
    number,
    batchId: insertBatch(db, sku, batchSn, ageInDays, id),
  }))
}

function randomStock(db: Database, sku: Sku, random: Random): Entries {
  const place = { goodsId: sku.id, storehouseId: STOREHOUSES.main.id }
  if (sku.serialnoEnable) {
    const number = random.integer(3, 12)
    // The SKU's id keeps numbers apart between SKUs: three pieces of SKU 90 get SN90-1001 to
    // SN90-1003.
    const serialNos = Array.from({ length: number }, (_, index) => `SN${sku.id}-${1001 + index}`)
    return [{ ...place, number, serialNos }]
  }
  if (sku.batchEnable) {
    const batchId = insertBatch(db, sku, `PC${sku.id}01`, random.integer(120, 140))
    return [{ ...place, number: random.integer(5, 30) * 10, batchId }]
  }
  if (random.chance(0.04)) return []
  const elsewhere = [STOREHOUSES.backRoom, STOREHOUSES.south].filter(() => random.chance(0.3))
  // A draw of 12 gives 120 pieces at a factory price of 14, but 24 at 15.
  return [
    // Nobody keeps hundreds of winter coats.
    { ...place, number: random.integer(12, 80) * (sku.factoryPrice < 15 ? 10 : 2) },
    ...elsewhere.map(({ id }) => ({ ...place, storehouseId: id, number: random.integer(6, 90) })),
  ]
}

export function seedOpeningBooks(db: Database, actor: Actor): void {
  // The constant seed and the order by id make the draws repeatable. One more draw for a SKU
  // shifts the figures of those after it.
  const random = seededRandom(11)
  const skus = db.all<Sku>(
    'SELECT id, batchEnable, serialnoEnable, shelfLife, factoryPrice FROM goods ORDER BY id',
  )
  const entries = skus.flatMap((sku) =>
    sku.id <= LAST_FIXED_GOODS_ID ? fixedStock(db, sku) : randomStock(db, sku, random),
  )
  bookOpeningStock(db, entries, actor)

  const { cash, bank } = SETTLEMENT_ACCOUNTS
  setOpeningBalance(db, cash.id, 2000, actor)
  setOpeningBalance(db, bank.id, 50_000, actor)
  // This is the opening part of the 800 that `CLIENTS` says she owes.
  setOpeningDebt(db, { clientId: CLIENTS.debtor.id, needAmount: 200, remark: '旧账本结转' }, actor)
  const deposit = { clientId: CLIENTS.prepaid.id, accountId: cash.id, amount: 50 }
  bookDocument(db, clientMoneyDocument({ kind: 'deposit', ...deposit }), actor)
}
