/*
 * Turns SKU ids into goods rows as they go over the wire, in three layers that build on one
 * another. The lowest gives a row for each unit of each SKU, the next keeps the main-unit rows and
 * adds storage locations, and the last widens those with totals and price ranges over the sibling
 * SKUs on sale. All three take the same context, which settles the storehouse and what the user
 * may see.
 */
import type { WireGoods } from '@/domain/lines/wire'
import { groupBy } from '@/foundation/core/collections/collections'
import { add } from '../books/amounts'
import { type GoodsRow, maySeePurchasePrices, readStorageLocations } from '../books/catalogue/read'
import { readStock } from '../books/stock'
import { type Database, IN_LIST } from '../frame/database'
import { goodsUnitRows, type OrderContext } from './offers'

/** Every unit of these SKUs, as the cloud sends it. */
export function unitRows(db: Database, ids: number[], context: OrderContext) {
  const rows = goodsUnitRows(db, ids, context)
  // Grouped before mapping, so that the main-unit row still carries the whole unit list after
  // skuRows has dropped the other rows.
  const unitsOf = groupBy(rows, (row) => row.goodId)
  return rows.map(({ mainUnitName, storageLocationName, ...row }) => {
    const units = unitsOf.get(row.goodId) ?? []
    return {
      ...row,
      id: row.goodId,
      unit: row.unitName,
      unitInfoList: units.map(({ unitId, unitName, rate, main }) => ({
        unitId,
        unitName,
        rate,
        main,
      })),
    } satisfies WireGoods
  })
}

/** The rows of a search: each SKU in its main unit, without the lowest prices. */
export function skuRows(db: Database, ids: number[], context: OrderContext): WireGoods[] {
  const locationsOf = readStorageLocations(db, ids)
  return unitRows(db, ids, context)
    .filter((row) => row.main)
    .map(
      ({
        lowestTradePrice,
        tradeLimitPrice,
        factoryLimitPrice,
        lastFactoryPrice,
        unitName,
        shelfLife,
        shelfLifeType,
        ...row
      }) => ({
        ...row,
        storageLocation: locationsOf(row.goodId).map(({ storehouseId, storageLocationNames }) => ({
          storehouseId,
          storageLocationNames,
        })),
      }),
    )
}

/** The goods items of these SKUs, each summed over its SKUs that are on sale. */
export function itemRows(db: Database, ids: number[], context: OrderContext): WireGoods[] {
  // The ids should name one SKU per goods item: two SKUs of one item would give two rows with the
  // same totals.
  const rows = skuRows(db, ids, context)
  // The order by position matters, because the item takes its name from the first SKU of its
  // group.
  const sql = `SELECT * FROM goods WHERE spuId ${IN_LIST} AND isOnSale = 1 ORDER BY spuId, position`
  const all = db.all<GoodsRow>(sql, JSON.stringify(rows.map((row) => row.spuId)))
  const stockOf = readStock(
    db,
    all.map((sku) => sku.id),
    context.storehouseId,
    context.user.scope.stock,
  )
  const skusOf = groupBy(all, (sku) => sku.spuId)
  return rows.map((row) => {
    const skus = skusOf.get(row.spuId ?? 0) ?? []
    // With SKUs at 12 and 15 holding 3 and 4 pieces, the item shows prices from 12 to 15 and a
    // stock of 7.
    const prices = skus.map((sku) => sku.tradePrice)
    const costs = skus.map((sku) => sku.factoryPrice)
    return {
      ...row,
      name: skus[0]?.originalName,
      spuNumber: add(...skus.map((sku) => stockOf(sku.id).number)),
      spuAvailableNumber: add(...skus.map((sku) => stockOf(sku.id).availableNumber)),
      skuMinTradePrice: Math.min(...prices),
      skuMaxTradePrice: Math.max(...prices),
      ...(maySeePurchasePrices(context.user) && {
        skuMinFactoryPrice: Math.min(...costs),
        skuMaxFactoryPrice: Math.max(...costs),
      }),
    }
  })
}
