import type {
  ClientItemPrice,
  Flag,
  GoodsExtra,
  GoodsVO,
  SkuDetail,
  SkuSpecValue,
} from '@/domain/goods/types'
import type { StorageLocations } from '@/domain/goods/types/stock'
import type { GoodsUnit, SkuUnit } from '@/domain/goods/types/units'
import type { User } from '../../frame/area'
import { IN_LIST, type Database } from '../../frame/database'
import { refuse } from '../../frame/replies'

/** A row of the view `goods`: one SKU, with the barcode and the prices of its main unit. */
export interface GoodsRow {
  id: number
  spuId: number
  goodsSn: string
  /** With its spec values; `originalName` is without them. */
  name: string
  originalName: string
  imgUrl: string
  specs: string
  remark: string
  blandId: number | null
  categoryId: number | null
  isOnSale: Flag
  skuEnable: Flag
  serialnoEnable: Flag
  batchEnable: Flag
  /** In hours. */
  shelfLife: number | null
  spuBarCode: string
  barCode: string
  /** 0 while no main unit was chosen. */
  unitId: number
  unit: string
  tradePrice: number
  factoryPrice: number
  lowestTradePrice: number | null
  weight: number | null
  warnNumberLow: number | null
  warnNumberTop: number | null
  wechatShopOnsaleStatus: Flag
  optimisticLockVersion: number
  createTime: number
  updateTime: number
}

export const findGoods = (db: Database, id: number) =>
  db.get<GoodsRow>('SELECT * FROM goods WHERE id = ?', id)

export const findGoodsBySn = (db: Database, goodsSn: string) =>
  db.get<GoodsRow>('SELECT * FROM goods WHERE goodsSn = ?', goodsSn)

export function skuIdsOf(db: Database, spuIds: number[]): number[] {
  const sql = `SELECT id FROM skus WHERE spuId ${IN_LIST} ORDER BY spuId, position`
  return db.all<{ id: number }>(sql, JSON.stringify(spuIds)).map((row) => row.id)
}

/** Reads rows that carry a `goodsId`, and gives the function that finds those of one SKU. */
function readBySku<Row>(db: Database, sql: string, ids: number[]): (goodsId: number) => Row[] {
  const bySku = new Map<number, Row[]>()
  for (const { goodsId, ...row } of db.all<Row & { goodsId: number }>(sql, JSON.stringify(ids))) {
    bySku.set(goodsId, [...(bySku.get(goodsId) ?? []), row as Row])
  }
  return (goodsId) => bySku.get(goodsId) ?? []
}

/** The spec values of these SKUs; as JSON text they are a SKU's `skuProperty`. */
export function readSpecValues(db: Database, ids: number[]) {
  const sql = `
    SELECT goodsId, specs.id AS pid, specs.name AS pname, specValues.id AS vid, specValues.name AS vname
    FROM skuSpecValues
    JOIN specs ON specs.id = skuSpecValues.propertyId
    JOIN specValues ON specValues.id = propertyValueId
    WHERE goodsId ${IN_LIST} ORDER BY specs.id`
  return readBySku<SkuSpecValue>(db, sql, ids)
}

/** The storage locations of these SKUs, for the warehouses in which they have any. */
export function readStorageLocations(db: Database, ids: number[]) {
  const sql = `
    SELECT goodsId, storehouseId, name
    FROM goodsStorageLocations JOIN storageLocations ON storageLocations.id = locationId
    WHERE goodsId ${IN_LIST} ORDER BY storehouseId, position`
  const rowsOf = readBySku<{ storehouseId: number; name: string }>(db, sql, ids)
  return (goodsId: number): StorageLocations[] => {
    const rows = rowsOf(goodsId)
    return [...new Set(rows.map((row) => row.storehouseId))].map((storehouseId) => ({
      storehouseId,
      storageLocationNames: rows
        .filter((row) => row.storehouseId === storehouseId)
        .map((row) => row.name),
    }))
  }
}

export type UnitRow = GoodsUnit & { goodsId: number }

/** The units of these SKUs with their prices and barcodes, the main unit first. */
export function readUnits(db: Database, ids: number[]) {
  const sql = `
    SELECT goodsUnits.id, goodsId, goodsSn, unitId, coalesce(units.name, '') AS unitName, main, rate,
      barCode, salePrice, factoryPrice, lowestTradePrice
    FROM goodsUnits JOIN skus ON skus.id = goodsId LEFT JOIN units ON units.id = unitId
    WHERE goodsId ${IN_LIST} ORDER BY goodsUnits.position`
  const rowsOf = readBySku<GoodsUnit>(db, sql, ids)
  return (goodsId: number): UnitRow[] =>
    rowsOf(goodsId).map((unit) => ({ ...unit, goodsId, unitId: unit.unitId || undefined }))
}

/** The prices of these SKUs by unit and client category. */
export function readClientPrices(db: Database, ids: number[]) {
  const sql = `
    SELECT goodsId, clientItemId, price, goodsSn, barCode, unitId, main
    FROM goodsClientPrices JOIN goodsUnits USING (goodsId, unitId) JOIN skus ON skus.id = goodsId
    WHERE goodsId ${IN_LIST} ORDER BY goodsUnits.position, clientItemId`
  const rowsOf = readBySku<ClientItemPrice>(db, sql, ids)
  return (goodsId: number): ClientItemPrice[] =>
    rowsOf(goodsId).map((price) => ({ ...price, unitId: price.unitId || undefined }))
}

/** Each record asks for its own columns: to take whole rows apart again costs more than to read them. */
const readColumns = <Row>(db: Database, columns: string, ids: number[]) =>
  db.all<Row>(
    `SELECT ${columns} FROM json_each(?) AS wanted
     JOIN goods ON goods.id = wanted.value JOIN spus ON spus.id = goods.spuId
     ORDER BY wanted.key`,
    JSON.stringify(ids),
  )

const GOODS_COLUMNS = `
  goods.id, spuId, goodsSn, goods.name, originalName, imgUrl, goods.specs, goods.remark, description,
  goods.blandId, categoryId, goods.spuBarCode, barCode, unit, tradePrice, factoryPrice, weight,
  isOnSale, goods.skuEnable, skuPriceEnable, skuSysAttrEnable, goods.serialnoEnable,
  goods.batchEnable, warnNumberLow, warnNumberTop, spus.showOrder, optimisticLockVersion,
  (SELECT json_group_array(categoryId ORDER BY position) FROM spuCategories
    WHERE spuId = spus.id) AS categoryIds`

type StoredGoods = Omit<GoodsVO, 'categoryIds'> & { categoryIds: string }

const EXTRA_COLUMNS = `
  goods.batchEnable, goods.shelfLife, shelfLifeType, expiredWarning, expiredWarningType,
  originAddress, startingAge, endAge, homeTextileType, sellPoint, postStatus, postContent,
  wechatShopOnsaleStatus`

const toGoodsVO = (
  row: StoredGoods,
  specValues: SkuSpecValue[],
  locations: StorageLocations[],
): GoodsVO => ({
  ...row,
  blandId: row.blandId ?? '',
  categoryId: row.categoryId ?? '',
  categoryIds: JSON.parse(row.categoryIds),
  categoryId2: '1',
  categoryId3: '1',
  weight: row.weight ?? '',
  skuProperty: specValues.length > 0 ? JSON.stringify(specValues) : undefined,
  storageLocationList: locations,
  storageLocationNames: locations.flatMap((entry) => entry.storageLocationNames).join(','),
})

/** Whole SKUs in the order of `ids`, in six queries however many they are. */
export function readSkus(db: Database, ids: number[]): SkuDetail[] {
  const specValuesOf = readSpecValues(db, ids)
  const locationsOf = readStorageLocations(db, ids)
  const unitsOf = readUnits(db, ids)
  const clientPricesOf = readClientPrices(db, ids)
  const extras = readColumns<Omit<GoodsExtra, 'id' | 'goodsSn'>>(db, EXTRA_COLUMNS, ids)
  return readColumns<StoredGoods>(db, GOODS_COLUMNS, ids).map((row, index) => ({
    goodsVO: toGoodsVO(row, specValuesOf(row.id), locationsOf(row.id)),
    goodsExtraVO: { id: row.id, goodsSn: row.goodsSn, ...extras[index] },
    goodsUnitList: unitsOf(row.id).map(({ id, goodsId, ...unit }) => unit),
    goodsClientItemList: clientPricesOf(row.id),
  }))
}

export function readSku(db: Database, id: number): SkuDetail {
  return readSkus(db, [id])[0] ?? refuse('商品不存在')
}

export const maySeePurchasePrices = (user: User) => user.can('goodsManPurchasePrice')

export function unitAsSeenBy<Unit extends SkuUnit>(user: User, unit: Unit): Unit {
  if (maySeePurchasePrices(user)) return unit
  return { ...unit, factoryPrice: undefined, lastFactoryPrice: undefined }
}

/** Purchase prices do not leave the back end for a user who may not see them. */
export function skuAsSeenBy(user: User, sku: SkuDetail): SkuDetail {
  if (maySeePurchasePrices(user)) return sku
  return {
    ...sku,
    goodsVO: { ...sku.goodsVO, factoryPrice: undefined },
    goodsUnitList: sku.goodsUnitList.map((unit) => unitAsSeenBy(user, unit)),
  }
}

/** Whoever changes SKUs outside the editor calls this, so that an open editor cannot undo it. */
export function raiseLockVersions(db: Database, ids: number[]): void {
  const sql = `UPDATE skus SET optimisticLockVersion = optimisticLockVersion + 1 WHERE id ${IN_LIST}`
  db.run(sql, JSON.stringify(ids))
}
