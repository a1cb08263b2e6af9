/*
 * Reads the SKUs of all asked goods items at once, then their spec values and units, and returns a
 * function that builds the options of one goods item from what was read. The caller can go through
 * its list without a query per row. The result is a picture of the moment of reading and does not
 * follow later changes.
 */
import type { SkuOption } from '@/domain/goods/types/list'
import { groupBy } from '@/foundation/core/collections/collections'
import {
  type GoodsRow,
  maySeePurchasePrices,
  readSpecValues,
  readUnits,
} from '../books/catalogue/read'
import type { User } from '../frame/area'
import { type Database, IN_LIST } from '../frame/database'

type SkuRow = Pick<
  GoodsRow,
  'id' | 'spuId' | 'goodsSn' | 'isOnSale' | 'skuEnable' | 'serialnoEnable'
>

/** Every unit of every SKU of these goods items, the main unit of a SKU first. */
export function readSkuOptions(db: Database, user: User, spuIds: number[]) {
  const sql = `
    SELECT id, spuId, goodsSn, isOnSale, skuEnable, serialnoEnable FROM goods
    WHERE spuId ${IN_LIST} ORDER BY position`
  const skus = db.all<SkuRow>(sql, JSON.stringify(spuIds))
  const ids = skus.map(({ id }) => id)
  const [specValuesOf, unitsOf] = [readSpecValues(db, ids), readUnits(db, ids)]
  const seesCost = maySeePurchasePrices(user)

  // A unit without an id counts as 0, so SKU 70 gets the key `70_0`. For a user who may not see
  // purchase prices, the `factoryPrice` key is absent altogether.
  const optionsOf = ({ id: goodId, spuId, ...sku }: SkuRow): SkuOption[] =>
    unitsOf(goodId).map((unit) => ({
      ...sku,
      goodId,
      idUnitId: `${goodId}_${unit.unitId ?? 0}`,
      unitId: unit.unitId ?? 0,
      unitName: unit.unitName,
      main: unit.main,
      rate: unit.rate,
      barCode: unit.barCode ?? '',
      tradePrice: unit.salePrice ?? 0,
      lowestTradePrice: unit.lowestTradePrice ?? null,
      ...(seesCost && { factoryPrice: unit.factoryPrice }),
      skuProperty: JSON.stringify(specValuesOf(goodId)),
    }))
  const bySpu = groupBy(skus, ({ spuId }) => spuId)
  // A goods item without SKUs gives an empty list. The order by `position` carries over from the
  // query.
  return (spuId: number) => (bySpu.get(spuId) ?? []).flatMap(optionsOf)
}
