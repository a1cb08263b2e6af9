/*
 * Sets or adjusts the prices of many SKUs from one list of entries. `changePrices` first has
 * `checkEntry` test each entry, then reads units and client prices, and works out a price for the
 * main unit of each SKU. `setPrice` writes that price, multiplied by the rate of the unit, to the
 * main unit and, if the entry asks for it, to the other units.
 */
import {
  type AdjustedPriceEntry,
  type BatchPriceRequest,
  type FixedPriceEntry,
  PriceType,
} from '@/domain/goods/types/list'
import { add, divide, multiply, pricePrecisionOf } from '../../books/amounts'
import { type Call, requireRight } from '../../frame/area'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { findGoods, readClientPrices, readUnits, type UnitRow } from '../../books/catalogue/read'

type Entry = FixedPriceEntry | AdjustedPriceEntry

/**
 * These three types are columns of `goodsUnits`. Any other type is taken for the id of a client
 * item, whose prices lie in `goodsClientPrices`.
 */
const COLUMNS = new Map<number, 'factoryPrice' | 'salePrice' | 'lowestTradePrice'>([
  [PriceType.purchase, 'factoryPrice'],
  [PriceType.sale, 'salePrice'],
  [PriceType.lowest, 'lowestTradePrice'],
])

function adjust(base: number, { calculateType, adjustPrice }: AdjustedPriceEntry, places: number) {
  if (calculateType === 'add') return add(base, adjustPrice)
  if (calculateType === 'sub') return add(base, -adjustPrice)
  if (calculateType === 'mul') return multiply(base, adjustPrice, places)
  // Any other kind of calculation is a division, so a divisor of 0 is refused first.
  return adjustPrice ? divide(base, adjustPrice, places) : refuse('除数不能为0')
}

function setPrice(db: Database, unit: UnitRow, priceType: number, price: number): void {
  const column = COLUMNS.get(priceType)
  if (column) return db.update('goodsUnits', unit.id, { [column]: price })
  // REPLACE lets one statement serve both a first price and a changed one. A unit without a
  // `unitId` is stored under 0.
  const sql =
    'REPLACE INTO goodsClientPrices (goodsId, unitId, clientItemId, price) VALUES (?,?,?,?)'
  db.run(sql, unit.goodsId, unit.unitId ?? 0, priceType, price)
}

function checkEntry({ db, user }: Call, entry: Entry): void {
  // An adjustment also reads its base price, so the right to that type is needed too. Otherwise a
  // purchase price could be copied into a sale price by someone who may not see it.
  const types = 'oldPriceType' in entry ? [entry.priceType, entry.oldPriceType] : [entry.priceType]
  if (types.includes(PriceType.purchase)) requireRight(user, 'goodsManPurchasePrice')
  if (types.some((type) => type !== PriceType.purchase))
    requireRight(user, 'goodsManWholesalePrice')
  const isKnown = (type: number) =>
    COLUMNS.has(type) || db.get('SELECT 1 FROM clientItems WHERE id = ?', type)
  if (!types.every(isKnown)) refuse('价格类型不存在')
  const value = 'priceNew' in entry ? entry.priceNew : entry.adjustPrice
  // Turns away a missing number as well as NaN and infinity.
  if (!Number.isFinite(value)) refuse('价格不正确')
}

/** Every adjustment starts from the price before the request. One whose base is unset is skipped. */
export function changePrices(call: Call, ids: number[], { priceList }: BatchPriceRequest): void {
  const { db } = call
  // Every entry is checked before the first price is written.
  for (const entry of priceList) checkEntry(call, entry)
  const places = pricePrecisionOf(db)
  // Read before the loop writes anything. With a sale price of 10, an entry that sets it to 12 and
  // a second that sets the lowest price to sale minus 1 give 9, not 11.
  const unitsOf = readUnits(db, ids)
  const clientPricesOf = readClientPrices(db, ids)

  function newPrice(main: UnitRow, entry: Entry): number | undefined {
    if ('priceNew' in entry) return entry.priceNew
    const column = COLUMNS.get(entry.oldPriceType)
    const base = column
      ? main[column]
      : clientPricesOf(main.goodsId).find(
          (price) => price.main && price.clientItemId === entry.oldPriceType,
        )?.price
    // Compares with null loosely, so null and undefined count as unset while a base of 0 is still
    // adjusted.
    return base == null ? undefined : adjust(Number(base), entry, places)
  }

  for (const id of ids) {
    const units = unitsOf(id)
    const main = units.find((unit) => unit.main)
    for (const entry of priceList) {
      const price = main && newPrice(main, entry)
      // Also skips a SKU that has no main unit.
      if (price === undefined) continue
      if (price < 0) refuse(`【${findGoods(db, id)?.name}】调整后的价格小于0`)
      for (const unit of units.filter((each) => each.main || entry.synUnitPrice)) {
        // A main price of 2.5 becomes 60 for a unit with a rate of 24.
        setPrice(db, unit, entry.priceType, multiply(price, unit.rate, places))
      }
    }
  }
}
