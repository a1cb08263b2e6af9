/*
 * Puts together prices and stock for the units an order may take. Readers that return a function
 * have read their rows for the whole list of SKUs beforehand, so the function itself is a mere
 * lookup. There are two results: `clientPriceRows` tells what one client pays, from her category
 * and her last purchases, and `goodsUnitRows` joins the facts of a SKU to each of its units and
 * decides by settings and rights which prices are filled in.
 */
import type { GoodsFacts, GoodsUnitRow } from '@/domain/lines/rules/types'
import { multiply } from '../books/amounts'
import type { ClientRow } from '../books/clients'
import { costPriceOf, lastPurchasePrice } from '../books/cost'
import { readStock } from '../books/stock'
import type { User } from '../frame/area'
import { readSetting } from '../frame/settings'
import {
  type GoodsRow,
  maySeePurchasePrices,
  readSpecValues,
  readStorageLocations,
  readUnits,
} from '../books/catalogue/read'
import { type Database, IN_LIST } from '../frame/database'

/**
 * The slash keeps goods 1 with unit 23 apart from goods 12 with unit 3. A missing unit counts as
 * 0, so goods 7 alone is "7/0".
 */
export const unitKey = (goodsId: number, unitId = 0) => `${goodsId}/${unitId}`

/**
 * The query must select `goodsId` and `unitId`, which the type only asserts. Where rows share a
 * unit the last one wins, so the order of the query matters to the result.
 */
function readByUnit<Row>(db: Database, sql: string, ...params: (string | number | null)[]) {
  const rows = db.all<Row & { goodsId: number; unitId: number }>(sql, ...params)
  return new Map(rows.map((row) => [unitKey(row.goodsId, row.unitId), row]))
}

/** Gives the function that says whether one of these SKUs earns and takes the client's points. */
export function readPointGoods(db: Database, client: ClientRow | undefined, goodsIds: number[]) {
  // The table lists exceptions: goods found here take no part in the client's point rule.
  const sql = `SELECT goodsId FROM goodsWithoutPoints WHERE pointRuleId = ? AND goodsId ${IN_LIST}`
  const rows = db.all<{ goodsId: number }>(sql, client?.pointRuleId, JSON.stringify(goodsIds))
  const left = new Set(rows.map((row) => row.goodsId))
  // Without a rule no goods take part. An id that was not in `goodsIds` would pass as no
  // exception, so ask only about those.
  return (goodsId: number) => Boolean(client?.pointRuleId) && !left.has(goodsId)
}

function readClientOffers(db: Database, client: ClientRow, goodsIds: number[]) {
  const ids = JSON.stringify(goodsIds)
  // A client without a category is bound as null, which equals nothing in SQL, so she gets no
  // category prices.
  const categoryPrices = readByUnit<{ price: number }>(
    db,
    `SELECT goodsId, unitId, price FROM goodsClientPrices JOIN clientItems ON id = clientItemId
     WHERE priceStatus = 1 AND clientItemId = ? AND goodsId ${IN_LIST}`,
    client.clientItem ?? null,
    ids,
  )
  // Of the rows of one unit the map keeps the last, which is the latest sale.
  const lastPrices = readByUnit<{ price: number; truePrice: number; isCleared: number }>(
    db,
    `SELECT goodsId, unitId, price, truePrice, documentLines.id IN clearedLastPrices AS isCleared
     FROM documents CROSS JOIN documentLines ON documents.id = documentId
     WHERE clientId = ? AND +kind = 'sale' AND state = 2 AND isGift = 0 AND +goodsId ${IN_LIST}
     ORDER BY businessTime, documentLines.id`,
    client.id,
    ids,
  )
  // Cleared prices go only after the map has settled on the latest sale. Left out in the query
  // instead, they would bring back the sale before: after sales at 10 and then 9, with the 9
  // cleared, there must be no last price, not 10.
  for (const [key, { isCleared }] of lastPrices) if (isCleared) lastPrices.delete(key)
  const takesPoints = readPointGoods(db, client, goodsIds)
  // Prices are undefined where the client has none for that unit. `clientPriceTerms` tests the
  // point state for 1, so both must change together.
  return (goodsId: number, unitId: number) => ({
    clientItemPrice: categoryPrices.get(unitKey(goodsId, unitId))?.price,
    clientPrice: lastPrices.get(unitKey(goodsId, unitId))?.price,
    clientTruePrice: lastPrices.get(unitKey(goodsId, unitId))?.truePrice,
    clientPointState: takesPoints(goodsId) ? 1 : 2,
  })
}

/** What these SKUs cost a client, unit by unit, apart from limited-time discounts. */
export function clientPriceRows(db: Database, client: ClientRow, goodsIds: number[]) {
  const unitsOf = readUnits(db, goodsIds)
  const offerOf = readClientOffers(db, client, goodsIds)
  // Ids are taken as they come, so one listed twice gives its units twice.
  return goodsIds.flatMap((goodsId) =>
    unitsOf(goodsId).map(({ goodsSn, unitId = 0, salePrice }) => ({
      goodsSn,
      unitId,
      tradePrice: Number(salePrice),
      ...offerOf(goodsId, unitId),
    })),
  )
}

/**
 * What all units of a SKU have in common; `goodsUnitRows` copies it into each of their rows.
 */
type Facts = GoodsFacts & Pick<GoodsUnitRow, 'remark' | 'shelfLife' | 'shelfLifeType'>

function readGoodsFacts(
  db: Database,
  goodsIds: number[],
  { storehouseId, user }: OrderContext,
): Facts[] {
  // The key of `json_each` is the place in the list, so rows keep the order asked for. An id
  // without goods drops out in the join.
  const sql = `
    SELECT goods.*, (SELECT shelfLifeType FROM spus WHERE id = goods.spuId) AS shelfLifeType,
      (SELECT json_group_array(categoryId) FROM spuCategories
      WHERE spuId = goods.spuId) AS categoryIds
    FROM json_each(?) AS wanted JOIN goods ON goods.id = wanted.value ORDER BY wanted.key`
  const stockOf = readStock(db, goodsIds, storehouseId, user.scope.stock)
  const specValuesOf = readSpecValues(db, goodsIds)
  const locationsOf = readStorageLocations(db, goodsIds)
  type Row = GoodsRow & { categoryIds: string; shelfLifeType: number }
  return db.all<Row>(sql, JSON.stringify(goodsIds)).map((goods) => {
    const { id, spuId, goodsSn, name, specs, remark, batchEnable, serialnoEnable } = goods
    const location = locationsOf(id).find((entry) => entry.storehouseId === storehouseId)
    // A shelf life of 0 or null adds neither of its two keys, as spreading such a value adds
    // nothing. Categories arrive as JSON text and are parsed here.
    return {
      goodId: id,
      spuId,
      goodsSn,
      name,
      specs,
      remark,
      batchEnable,
      serialnoEnable,
      ...stockOf(id),
      ...(goods.shelfLife && { shelfLife: goods.shelfLife, shelfLifeType: goods.shelfLifeType }),
      skuProperty: goods.skuEnable ? JSON.stringify(specValuesOf(id)) : undefined,
      imagine: goods.imgUrl,
      categoryIds: JSON.parse(goods.categoryIds),
      mainUnitName: goods.unit,
      storageLocationName: location?.storageLocationNames.join(',') ?? '',
    }
  })
}

/** Who asks, and for which order. Without a warehouse the stock is that of all she may see. */
export interface OrderContext {
  /**
   * Her scope bounds the stock that is counted, her rights the prices that are told.
   */
  user: User
  clientId?: number
  storehouseId?: number
  /** A transfer may ask what the goods have cost in that warehouse. */
  asksCost?: boolean
}

/** Every unit of these SKUs, in their order, with stock and the catalogue's prices. */
export function goodsUnitRows(db: Database, ids: number[], context: OrderContext) {
  // Repeats would double the rows. The first place counts: 3, 1, 3 gives the units of 3 and then
  // those of 1.
  const goodsIds = [...new Set(ids)]
  const unitsOf = readUnits(db, goodsIds)
  const seesCost = maySeePurchasePrices(context.user)
  // With the mode off this is the mode's own empty value, which matches none of the names compared
  // below, so no limit is told.
  const floor = readSetting(db, 'salesLimitPricingMode') && readSetting(db, 'salesLimitPricingType')
  const tellsLastPrice =
    floor === 'lastFactoryPrice' ||
    (readSetting(db, 'saleOrderShowLastPurchasePrice') === 1 &&
      context.user.can('purchaseOrderPurchasePrice'))
  // The price is scaled to the unit: 2.5 at a rate of 12 gives 30. Undefined passes through
  // unmultiplied.
  const lastFactoryPriceOf = (goodsId: number, rate: number) => {
    const price = tellsLastPrice ? lastPurchasePrice(db, goodsId) : undefined
    return price && multiply(price, rate)
  }
  const { asksCost, storehouseId } = context
  // A cost belongs to one warehouse, so without one there is nothing to tell, even to a user who
  // may see it.
  const costOf = (goodsId: number) =>
    asksCost && seesCost && storehouseId ? costPriceOf(db, goodsId, storehouseId) : undefined

  // `lowestTradePrice` is tested for null first because `Number(null)` is 0, which would turn a
  // missing limit into a limit of zero.
  return readGoodsFacts(db, goodsIds, context).flatMap((facts) =>
    unitsOf(facts.goodId).map(({ unitId = 0, unitName, main, rate, ...unit }) => ({
      ...facts,
      unitId,
      unitName,
      main,
      rate,
      barCode: unit.barCode ?? '',
      tradePrice: Number(unit.salePrice),
      lowestTradePrice: unit.lowestTradePrice == null ? undefined : Number(unit.lowestTradePrice),
      factoryPrice: seesCost ? Number(unit.factoryPrice) : undefined,
      storeCostPrice: costOf(facts.goodId),
      lastFactoryPrice: lastFactoryPriceOf(facts.goodId, rate),
      tradeLimitPrice: floor === 'tradePrice' ? Number(unit.salePrice) : undefined,
      factoryLimitPrice: floor === 'factoryPrice' ? Number(unit.factoryPrice) : undefined,
    })),
  )
}
