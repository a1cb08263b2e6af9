/*
 * Writes one goods item with all that hangs on it. `insertGoods` adds the `spus` row and its
 * category, then `insertSku` runs once for each variant, or once in all when there are none, and
 * calls `insertUnits` for the units and client prices. Brands, categories and spec values are
 * looked up by name and must already be in the database. Numbers and barcodes are derived from the
 * SKU's id.
 */
import type { Database, SqlValue } from '../../../frame/database'
import { libraryPictureOf } from '../drawings'
import { barCodeOf, goodsSnOf, unitIdOf } from './fixedGoods'

export interface SeedUnit {
  unit: string
  price: number
  /**
   * How many main units it holds, 1 if left out. With a `via` it must still be the full number, as
   * the purchase price is reckoned from it.
   */
  rate?: number
  /** The unit that it converts to, where that is not the main unit. */
  via?: { unit: string; rate: number }
  lowestTradePrice?: number
  /** For the client categories 1, 2, … */
  clientPrices?: number[]
}

export interface SeedGoods {
  name: string
  /**
   * For one main unit; larger units multiply it by their rate.
   */
  cost: number
  units: [main: SeedUnit, ...others: SeedUnit[]]
  category?: string
  brand?: string
  picture?: string
  /** The names of the spec values of each SKU. */
  variants?: string[][]
  spu?: Record<string, SqlValue>
  /**
   * Columns for each SKU of the goods, written over the defaults.
   */
  sku?: Record<string, SqlValue>
}

/**
 * Takes off the drift of binary fractions: 1.1 * 24 is 26.400000000000002 and becomes 26.4.
 */
export const cents = (amount: number) => Math.round(amount * 100) / 100

function insertUnits(db: Database, goodsId: number, { units, cost }: SeedGoods): void {
  units.forEach(({ unit, price, rate = 1, via, lowestTradePrice, clientPrices = [] }, position) => {
    const unitId = unitIdOf(unit)
    // What the unit converts to in one step. The candle's box has no `via` and becomes 10 of the
    // main unit; its case becomes 5 boxes. The main unit itself gets neither column.
    const step = via ?? { unit: units[0].unit, rate }
    db.insert('goodsUnits', {
      goodsId,
      unitId,
      position,
      rate,
      lowestTradePrice,
      ...(position > 0 && { unitTo: unitIdOf(step.unit), switchRate: step.rate }),
      main: position === 0,
      barCode: barCodeOf(goodsId, position),
      salePrice: price,
      factoryPrice: cents(cost * rate),
    })
    clientPrices.forEach((price, index) => {
      db.insert('goodsClientPrices', { goodsId, unitId, clientItemId: index + 1, price })
    })
  })
}

function insertSku(db: Database, spuId: number, goods: SeedGoods, values: string[], position = 0) {
  // The id is chosen before the insert because `goodsSn` is made from it. An empty table starts at
  // 1.
  const id = (db.value<number>('SELECT max(id) FROM skus') ?? 0) + 1
  db.insert('skus', { id, spuId, position, goodsSn: goodsSnOf(id), ...goods.sku })
  for (const name of values) {
    // Copies the value's id and its spec in one go. A name that no spec value has adds no row and
    // raises no error.
    const sql = 'INSERT INTO skuSpecValues SELECT ?, propertyId, id FROM specValues WHERE name = ?'
    db.run(sql, id, name)
  }
  insertUnits(db, id, goods)
  return id
}

export function insertGoods(db: Database, goods: SeedGoods, createTime: number): void {
  const { name, brand, category, picture, variants } = goods
  const spuId = db.insert('spus', {
    name,
    skuEnable: variants !== undefined,
    blandId: db.value<number>('SELECT id FROM brands WHERE name = ?', brand ?? ''),
    createTime,
    updateTime: createTime,
    ...goods.spu,
  })
  // A category name that is not found adds no row, which leaves the goods unclassified in the
  // search.
  const sql = 'INSERT INTO spuCategories SELECT ?, id, 0 FROM categories WHERE name = ?'
  db.run(sql, spuId, category ?? '')
  variants?.forEach((values, position) => insertSku(db, spuId, goods, values, position))
  // Stays undefined for goods with variants, so their picture belongs to the goods as a whole and
  // not to one SKU.
  const goodsId = variants ? undefined : insertSku(db, spuId, goods, [])
  if (!picture) return
  const { id: imgId, url } = libraryPictureOf(db, picture)
  db.insert('goodsMedia', { spuId, goodsId, imgId, url, cover: 1 })
}
