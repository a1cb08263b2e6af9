/*
 * Supplies the goods, categories and client prices from which a batch share is put together.
 * `readUnitRows` yields a flat row for each SKU in each unit, and `listGoods` folds these rows
 * into one entry per `spuId`. The id of such a row, taken from `goodsUnits`, is the common key:
 * the client prices carry it as `skuId`, and a kept share stores its prices under it.
 */
import type { CategoryCount } from '@/features/messages/batchShare/types'
import type { SentGoods } from '@/features/messages/rules/batchPrices'
import { groupBy } from '@/foundation/core/collections/collections'
import { readSpecValues } from '../../books/catalogue/read'
import type { Call } from '../../frame/area'
import { type Database, IN_LIST } from '../../frame/database'
import { ok } from '../../frame/replies'

/**
 * One SKU in one unit. A SKU with two units makes two rows that differ in `id`, unit and perhaps
 * price, but share `goodsId`.
 */
interface UnitRow {
  /** Of the SKU in this unit. */
  id: number
  goodsId: number
  spuId: number
  goodsSn: string
  name: string
  imgUrl: string
  skuEnable: 0 | 1
  /**
   * The status in the shop, not the `goods.isOnSale` by which the query filters. Rows with 0 do
   * occur here, and callers who need goods on sale in the shop must filter them.
   */
  isOnSale: 0 | 1
  unitId: number
  unitName: string
  main: number
  rate: number
  price: number
}

/** Each SKU in each of its units, at the shop's own price where it has one. */
export const readUnitRows = (db: Database, spuIds: readonly (number | string)[]) =>
  db.all<UnitRow>(
    `SELECT goodsUnits.id, goods.id AS goodsId, spuId, goodsSn, originalName AS name, imgUrl, skuEnable,
       wechatShopOnsaleStatus AS isOnSale, goodsUnits.unitId, coalesce(units.name, '') AS unitName,
       main, rate, coalesce(own.price, salePrice) AS price
     FROM goods JOIN goodsUnits ON goodsUnits.goodsId = goods.id
     LEFT JOIN units ON units.id = goodsUnits.unitId
     LEFT JOIN commodities ON commodities.goodsId = goods.id
     LEFT JOIN commodityUnits AS own
       ON own.commodityId = commodities.id AND own.unitId = goodsUnits.unitId
     WHERE goods.isOnSale AND spuId ${IN_LIST} ORDER BY goods.position, goodsUnits.position`,
    JSON.stringify(spuIds.map(Number)),
  )

/**
 * Turns a unit id of 0 into null for both fields, so that goods without a unit don't show an empty
 * name.
 */
const unitOf = ({ unitId, unitName }: UnitRow) =>
  unitId ? { unitId, unitName } : { unitId: null, unitName: null }

export function listGoods({ db, input }: Call) {
  const rows = readUnitRows(db, input.list('spuIds'))
  const specValuesOf = readSpecValues(
    db,
    rows.map(({ goodsId }) => goodsId),
  )
  // The list repeats a `spuId` for each of its rows, which `IN` takes as one.
  const categories = db.all<{ spuId: number; categoryId: number }>(
    `SELECT spuId, categoryId FROM spuCategories WHERE spuId ${IN_LIST} ORDER BY position`,
    JSON.stringify(rows.map(({ spuId }) => spuId)),
  )
  const categoriesOf = groupBy(categories, ({ spuId }) => spuId)
  // Two SKUs in two units each arrive as four rows and leave as one entry. Its `goodUnitList`
  // holds the two units of the first SKU, and its `commoditySkuList` holds all four rows if specs
  // are enabled, or none.
  const goods = [...groupBy(rows, ({ spuId }) => spuId).values()].flatMap((units) => {
    const [first] = units
    if (!first) return []
    // The first row speaks for the whole entry: its SKU gives the default number, the trade price
    // and the picture, and its `skuEnable` decides under which key the picture goes.
    const { goodsId, spuId, goodsSn: defaultGoodsSn, name: goodsName, skuEnable } = first
    // Without a category the list is empty and `categoryId` becomes -1, the same value that
    // `countByCategory` uses.
    const categoryIds = (categoriesOf.get(spuId) ?? []).map(({ categoryId }) => categoryId)
    // A SKU repeats its number in each unit, so the set keeps the joined text free of repeats.
    const numbers = new Set(units.map(({ goodsSn }) => goodsSn))
    return {
      goodsId,
      spuId,
      goodsName,
      skuEnable,
      defaultGoodsSn,
      goodsSn: [...numbers].join(','),
      categoryId: categoryIds[0] ?? -1,
      categoryIds,
      isOnSale: units.some(({ isOnSale }) => isOnSale) ? 1 : 0,
      tradePrice: first.price,
      [skuEnable ? 'spuImgUrl' : 'imgUrl']: first.imgUrl,
      goodUnitList: units
        .filter((unit) => unit.goodsId === goodsId)
        .map((unit) => ({
          id: unit.id,
          goodsSn: defaultGoodsSn,
          ...unitOf(unit),
          main: !!unit.main,
          unitRelated: !!unit.unitId,
          rate: unit.rate,
          price: unit.price,
        })),
      commoditySkuList: skuEnable
        ? units.map((unit) => ({
            skuId: unit.id,
            goodsSn: unit.goodsSn,
            ...unitOf(unit),
            unitMain: !!unit.main,
            price: unit.price,
            skuProperty: JSON.stringify(specValuesOf(unit.goodsId)),
          }))
        : [],
    } satisfies Partial<Record<keyof SentGoods | 'goodsId' | 'defaultGoodsSn', unknown>>
  })
  return ok(goods)
}

/** The shop's goods under each category of the first level; those without any stand under -1. */
export function countByCategory({ db }: Call) {
  // `below` leads each category to its root. DISTINCT then counts goods once under a root even if
  // they lie in two of its subcategories, while goods under two roots appear in both groups.
  const counts = db.all<CategoryCount>(`
    WITH RECURSIVE below (id, root) AS (
      SELECT id, id FROM categories WHERE pid = 0
      UNION SELECT categories.id, root FROM categories JOIN below ON pid = below.id
    ), held AS (
      SELECT DISTINCT coalesce(root, -1) AS categoryId, commodities.id, goodsId, goodsSn, skus.spuId
      FROM commodities JOIN skus ON skus.id = goodsId
      LEFT JOIN spuCategories ON spuCategories.spuId = skus.spuId
      LEFT JOIN below ON below.id = categoryId
    )
    SELECT categoryId, group_concat(id) AS commodityIds, group_concat(goodsId) AS goodsIds,
      group_concat(goodsSn) AS goodsSns, group_concat(spuId) AS spuIds
    FROM held GROUP BY categoryId`)
  return ok(counts)
}

/** What a client category pays. It has no price where the catalogue has none for it. */
export function listClientPrices({ db, input }: Call) {
  // The unit has to match as well as the goods, since a price holds for one unit only.
  const prices = db.all<{ goodsSn: string; skuId: number; price: number }>(
    `SELECT goodsSn, goodsUnits.id AS skuId, goodsClientPrices.price
     FROM goodsClientPrices JOIN skus ON skus.id = goodsClientPrices.goodsId
     JOIN goodsUnits ON goodsUnits.goodsId = skus.id AND goodsUnits.unitId = goodsClientPrices.unitId
     WHERE clientItemId = ? AND goodsSn ${IN_LIST}`,
    input.requiredNumber('clientItemId'),
    JSON.stringify(input.list('goodsSns')),
  )
  return ok(prices)
}
