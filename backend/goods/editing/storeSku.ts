/*
 * Stores the parts that hang on one SKU: units with their prices, client prices, storage locations
 * and media. Units and media are matched with the stored rows so that their record ids survive a
 * save, while client prices and locations are deleted and written anew. The SKU row must exist
 * before these functions are called, since they work with its id. Figures pass through figureOf,
 * and given keeps fields that were not sent out of the statement.
 */
import type { Figure, SavedMedia, SkuItem } from '@/domain/goods/types'
import type { StorageLocations } from '@/domain/goods/types/stock'
import type { UnitEntry } from '@/domain/goods/types/units'
import { hasBusinessData } from '../../books/stock'
import { refuse } from '../../frame/replies'
import { type Database, IN_LIST, type SqlValue } from '../../frame/database'

const MAX_LOCATIONS = 3

/** What a save leaves out of a row stays as it is, and in a new row as usual. */
export const given = (row: Record<string, SqlValue>) =>
  Object.fromEntries(Object.entries(row).filter(([, value]) => value !== undefined))

/** A figure that may be left out or empty, and is never negative. */
export function figureOf(figure: Figure | null | undefined, label: string) {
  if (figure === undefined) return undefined
  if (figure === '' || figure === null) return null
  const value = Number(figure)
  return Number.isFinite(value) && value >= 0 ? value : refuse(`${label}只能为0或正数`)
}

/** One that is emptied becomes 0. */
const priceOf = (price: Figure | undefined, label: string) =>
  price === undefined ? undefined : (figureOf(price, label) ?? 0)

interface StoredUnit {
  id: number
  unitId: number
  main: number
  rate: number
}

function checkUnits(db: Database, units: UnitEntry[]): void {
  if (units.filter((unit) => unit.main).length !== 1) refuse('请选择主单位！')
  // Units 5, 5 and 7 make a set of two, which is fewer than three, and are refused. Two entries
  // without a unitId count as the same unit as well.
  if (new Set(units.map((unit) => unit.unitId)).size < units.length) refuse('单位存在重复')
  for (const { unitId, unitName, main, rate } of units) {
    // An item with a single unit may leave it unnamed; storeUnits then stores unitId 0. With a
    // second unit every one must be named.
    if (main && unitId === undefined && units.length === 1) continue
    if (!db.value('SELECT id FROM units WHERE id = ?', unitId)) refuse(`单位（${unitName}）不存在`)
    // The main unit is the measure of the others, so its rate is exactly 1 and theirs at least 1.
    // Negating the whole condition also refuses a rate that is missing or not a number.
    if (!(main ? rate === 1 : rate >= 1)) refuse(`单位（${unitName}）的换算关系不正确`)
  }
}

/** The main unit's record stays when another unit takes its place. */
const isSameUnit = (stored: StoredUnit, sent: UnitEntry) =>
  sent.main ? stored.main === 1 : !stored.main && stored.unitId === sent.unitId

function dropOrCheckUnit(db: Database, goodsId: number, stored: StoredUnit, sent?: UnitEntry) {
  // The main record is never dropped, and an unchanged rate needs no check. A new rate and a
  // missing unit both require that the unit has no business data; the new rate itself is written
  // later by storeUnits.
  if (stored.main || sent?.rate === stored.rate) return
  if (hasBusinessData(db, goodsId, stored.unitId)) refuse('该单位已发生业务数据，不能修改！')
  if (!sent) db.run('DELETE FROM goodsUnits WHERE id = ?', stored.id)
}

/** Who may not see purchase prices cannot change them either. */
export function storeUnits(
  db: Database,
  goodsId: number,
  item: Pick<SkuItem, 'unitList' | 'goodsUnitRelatedList'>,
  setsCost: boolean,
): void {
  checkUnits(db, item.unitList)
  const before = db.all<StoredUnit>('SELECT * FROM goodsUnits WHERE goodsId = ?', goodsId)
  // Suppose 5 is the main unit and 7 the other, and they trade places. The main record matches the
  // sent main unit and will take unitId 7; the old record of 7 has no match and is dropped, if
  // unused; 5 is then inserted as a new record.
  for (const stored of before) {
    const sent = item.unitList.find((unit) => isSameUnit(stored, unit))
    dropOrCheckUnit(db, goodsId, stored, sent)
  }
  item.unitList.forEach((unit, position) => {
    // A relation is one step of the chain from this unit to the next. A unit from which no step
    // starts gets neither unitTo nor switchRate.
    const step = item.goodsUnitRelatedList.find((relation) => relation.unitFrom === unit.unitId)
    // Prices go through given, so one that was not sent keeps its stored value, and so does
    // factoryPrice for a user who may not set it. An emptied lowestTradePrice becomes null,
    // whereas the other two become 0.
    const row = {
      goodsId,
      position,
      main: unit.main,
      rate: unit.rate,
      unitId: unit.unitId ?? 0,
      unitTo: step?.unitTo,
      switchRate: step?.rate,
      barCode: unit.barCode || null,
      ...given({
        lowestTradePrice: figureOf(unit.lowestTradePrice, '最低销售价'),
        salePrice: priceOf(unit.salePrice, '售价'),
        factoryPrice: setsCost ? priceOf(unit.factoryPrice, '采购价') : undefined,
      }),
    }
    // The same test as in the first loop is used on the same list, so a record that was dropped
    // there cannot be picked for an update here.
    const stored = before.find((candidate) => isSameUnit(candidate, unit))
    if (stored) db.update('goodsUnits', stored.id, row)
    else db.insert('goodsUnits', row)
  })
}

export function storeClientPrices(db: Database, goodsId: number, item: SkuItem): void {
  db.run('DELETE FROM goodsClientPrices WHERE goodsId = ?', goodsId)
  for (const { unitId = 0, clientItemId, price: sent } of item.clientItemPriceList) {
    const price = figureOf(sent, '客户分类价格')
    // The loose comparison catches null and undefined together, so an empty price leaves no row. A
    // price of 0 is a real price and is stored.
    if (price != null) db.insert('goodsClientPrices', { goodsId, unitId, clientItemId, price })
  }
}

/** A name that the warehouse does not have yet becomes one of its storage locations. */
export function storeLocations(db: Database, goodsId: number, list: StorageLocations[]): void {
  db.run('DELETE FROM goodsStorageLocations WHERE goodsId = ?', goodsId)
  for (const { storehouseId, storageLocationNames } of list) {
    // Empty names and repeats go before the count: "A", "", "A", "B" are two locations, not four.
    // The limit holds for each entry of the list.
    const names = [...new Set(storageLocationNames.filter(Boolean))]
    if (names.length > MAX_LOCATIONS) refuse('商品在同一仓库中最多关联3个库位')
    names.forEach((name, position) => {
      const sql = 'SELECT id FROM storageLocations WHERE storehouseId = ? AND name = ?'
      // The search is limited to the warehouse, so the same name in two warehouses means two
      // different locations.
      const locationId =
        db.value<number>(sql, storehouseId, name) ??
        db.insert('storageLocations', { storehouseId, name })
      db.insert('goodsStorageLocations', { goodsId, locationId, position })
    })
  }
}

/** The media of a SKU, or without `goodsId` the main pictures. Relations that stay keep their ids. */
export function storeMedia(db: Database, spuId: number, goodsId: number | null, media: SavedMedia) {
  const owned = 'FROM goodsMedia WHERE spuId = ? AND goodsId IS ?'
  // A video that is already related returns its existing id and is not touched further.
  const keepVideo = ({ videoId }: SavedMedia['videos'][number]) =>
    db.value<number>(`SELECT id ${owned} AND videoId = ?`, spuId, goodsId, videoId) ??
    db.insert('goodsMedia', { spuId, goodsId, videoId })
  const keepPicture = ({ imgId, imgUrl }: SavedMedia['imgs'][number], showOrder: number) => {
    const id =
      db.value<number>(`SELECT id ${owned} AND imgId = ?`, spuId, goodsId, imgId) ??
      db.insert('goodsMedia', { spuId, goodsId, imgId, url: imgUrl })
    // New and existing pictures alike get their order from the sent list, and cover is true only
    // for the picture named as preview, so an earlier cover is cleared in the same pass.
    db.update('goodsMedia', id, { showOrder, cover: imgId === media.previewImg.imgId })
    return id
  }
  const kept = [...media.videos.map(keepVideo), ...media.imgs.map(keepPicture)]
  // What this owner has beyond the kept ids is deleted. It must come last, when new rows have ids
  // to be spared by; if nothing was sent, all media of the owner go.
  db.run(`DELETE ${owned} AND NOT id ${IN_LIST}`, spuId, goodsId, JSON.stringify(kept))
}
