/*
 * Saves and deletes a goods item together with its SKUs. storeGoods first checks shape, lock
 * versions and rights, then writes the shared row, removes SKUs that are no longer sent, and
 * stores each remaining one with specs, units, prices, locations and media. Opening stock and the
 * post follow last, because they need the stored SKUs. A SKU with business data can be neither
 * removed nor deleted; the two cases differ in how they treat stock that is left.
 */
import type { GoodsSpuInfo, SkuItem } from '@/domain/goods/types'
import { bookOpeningStock, hasBusinessData, hasStock, removeOpeningStock } from '../../books/stock'
import { requireRight, type User } from '../../frame/area'
import type { Database } from '../../frame/database'
import { checkLockVersion, refuse } from '../../frame/replies'
import { publishGoods, unpublishGoods } from '../posts'
import {
  findGoods,
  findGoodsBySn,
  maySeePurchasePrices,
  skuIdsOf,
} from '../../books/catalogue/read'
import { storeSerialNos } from '../stock/serialNos'
import {
  figureOf,
  given,
  storeClientPrices,
  storeLocations,
  storeMedia,
  storeUnits,
} from './storeSku'

const MAX_SKUS = 600

function requireRow(db: Database, table: 'brands' | 'categories', id: number, label: string) {
  // The table name is put into the SQL directly, which the union type limits to two fixed names.
  // The id is bound as a parameter.
  return db.value<number>(`SELECT id FROM ${table} WHERE id = ?`, id) ?? refuse(`${label}不存在`)
}

/** What all SKUs have in common travels with each of them, and is read from the first. */
function spuRowOf(db: Database, info: GoodsSpuInfo, { goodModel, goodsExtra }: SkuItem) {
  const { specs, remark, description, showOrder, serialnoEnable, batchEnable, blandId } = goodModel
  const { shelfLifeType, expiredWarningType, originAddress, homeTextileType } = goodsExtra
  // Fields left undefined are dropped by given and keep their stored value. For the brand this
  // makes three cases: an id is checked and stored, an empty string becomes null and clears the
  // brand, and undefined changes nothing. The bar code is emptied for an item without specs.
  return given({
    specs,
    remark,
    description,
    showOrder,
    serialnoEnable,
    batchEnable,
    shelfLifeType,
    expiredWarningType,
    originAddress,
    homeTextileType,
    name: goodModel.name.trim() || refuse('请输入商品名称'),
    skuEnable: info.skuEnable,
    spuBarCode: info.skuEnable ? info.barCode : '',
    blandId: blandId
      ? requireRow(db, 'brands', blandId, '品牌')
      : blandId === ''
        ? null
        : undefined,
    skuPriceEnable: goodModel.skuPriceEnable,
    skuSysAttrEnable: goodModel.skuSysAttrEnable,
    shelfLife: figureOf(goodsExtra.shelfLife, '保质期'),
    expiredWarning: figureOf(goodsExtra.expiredWarning, '过期预警'),
    startingAge: figureOf(goodsExtra.startingAge, '年龄'),
    endAge: figureOf(goodsExtra.endAge, '年龄'),
    postStatus: goodsExtra.postStatus,
    postContent: goodsExtra.postContent,
    attributes: info.attributes && JSON.stringify(info.attributes),
    updateTime: Date.now(),
  })
}

function storeSpu(db: Database, info: GoodsSpuInfo, first: SkuItem): number {
  const row = spuRowOf(db, info, first)
  // The creation time is written only with a new row; an update sends the same row without it.
  const spuId = info.id ?? db.insert('spus', { ...row, createTime: Date.now() })
  if (info.id) db.update('spus', spuId, row)
  // A missing categoryIds leaves the categories alone, while an empty list removes them all. The
  // order of the list is kept as position, which readSpu sorts by.
  if (info.categoryIds) db.run('DELETE FROM spuCategories WHERE spuId = ?', spuId)
  info.categoryIds?.forEach((id, position) => {
    const categoryId = requireRow(db, 'categories', id, '分类')
    db.insert('spuCategories', { spuId, categoryId, position })
  })
  return spuId
}

/**
 * For a new SKU the number must be free. For a stored one it must be found and belong to that very
 * SKU, so changing it to another number is refused even if nobody uses that number.
 */
export function checkGoodsSn(db: Database, goodsSn: string, ownId?: number): void {
  if (!goodsSn) refuse('请输入货号')
  // Extended_Pictographic covers more than emoji faces: signs such as © and ® are refused too.
  if (/['"]|\p{Extended_Pictographic}/u.test(goodsSn)) refuse('货号不能包含特殊字符')
  const holder = findGoodsBySn(db, goodsSn)
  if (holder && holder.id !== ownId) refuse(`货号 ${goodsSn} 已被商品【${holder.name}】使用！`)
  if (ownId && !holder) refuse('商品编辑不可以修改货号')
}

/** A goods item without specs can join another one as a SKU, with its stock and its documents. */
function adopt(db: Database, spuId: number, goodsId: number): void {
  const stored = findGoods(db, goodsId) ?? refuse('商品不存在')
  // A SKU that already belongs to this item is the normal case of an update and needs nothing.
  if (stored.spuId === spuId) return
  if (stored.skuEnable) refuse('只能关联没有规格的商品')
  db.update('skus', goodsId, { spuId })
  // Media rows carry a spuId of their own. Without this step readMedia would no longer find the
  // pictures of the adopted SKU under its new item.
  db.run('UPDATE goodsMedia SET spuId = ? WHERE goodsId = ?', spuId, goodsId)
  db.run('DELETE FROM spus WHERE id = ?', stored.spuId)
}

function storeSkuRow(db: Database, spuId: number, item: SkuItem, position: number): number {
  // An update stores the sent version plus one, so 4 becomes 5; a SKU sent without a version gets
  // 0.
  const { id, goodsSn, isOnSale, optimisticLockVersion = -1 } = item.goodModel
  checkGoodsSn(db, goodsSn, id)
  const row = given({
    spuId,
    position,
    goodsSn,
    isOnSale,
    weight: figureOf(item.goodModel.weight, '重量'),
    warnNumberLow: figureOf(item.goodModel.warnNumberLow, '库存下限'),
    warnNumberTop: figureOf(item.goodModel.warnNumberTop, '库存上限'),
    wechatShopOnsaleStatus: item.goodsExtra.wechatShopOnsaleStatus,
  })
  if (!id) return db.insert('skus', row)
  // This must run before the update below. That update writes the new spuId, after which adopt
  // could no longer see which item the SKU came from.
  adopt(db, spuId, id)
  db.update('skus', id, { ...row, optimisticLockVersion: optimisticLockVersion + 1 })
  return id
}

/** A red SKU that is to be white from now on, though it may get a size besides. */
const TURNED_INTO_ANOTHER = `
  SELECT 1 FROM skuSpecValues AS held JOIN specValues AS sent ON sent.propertyId = held.propertyId
  WHERE goodsId = ? AND sent.id IN (SELECT value FROM json_each(?)) AND sent.id != propertyValueId`

function storeSpecValues(db: Database, goodsId: number, goodsSn: string, info: GoodsSpuInfo) {
  // Choices are matched by goods number, because a SKU that is only now inserted has no id in the
  // sent data.
  const values = info.spuSkuPropertyVOList.filter((value) => value.goodsSn === goodsSn)
  const ids = JSON.stringify(values.map(({ propertyValueId }) => Number(propertyValueId)))
  // The comparison needs the old values, so it has to come before the delete. Red replaced by
  // white shares the property colour and calls for an unused SKU; a size added to red has no held
  // value to differ from and passes.
  if (db.get(TURNED_INTO_ANOTHER, goodsId, ids)) requireUnused(db, goodsId)
  db.run('DELETE FROM skuSpecValues WHERE goodsId = ?', goodsId)
  for (const { propertyValueId } of values) {
    const sql = 'INSERT INTO skuSpecValues SELECT ?, propertyId, id FROM specValues WHERE id = ?'
    // The insert copies from specValues, so an unknown value id adds no row and the count 0 leads
    // to the refusal.
    if (!db.run(sql, goodsId, propertyValueId)) refuse('规格值不存在，请重新选择规格')
  }
}

/** Each save raises the version of every SKU, so any one of them shows that somebody was faster. */
function checkVersions(db: Database, items: SkuItem[]): void {
  for (const { id, optimisticLockVersion } of items.map((item) => item.goodModel)) {
    // SKUs without an id are new and have no version to compare.
    if (!id) continue
    const stored = db.value<number>('SELECT optimisticLockVersion FROM skus WHERE id = ?', id)
    checkLockVersion(stored ?? -1, optimisticLockVersion)
  }
}

function changesListing(db: Database, { goodModel, goodsExtra }: SkuItem): boolean {
  const { wechatShopOnsaleStatus: asked } = goodsExtra
  const sql = 'SELECT wechatShopOnsaleStatus FROM skus WHERE id = ?'
  // Both sides are reduced to true or false, so null, 0 and a SKU without a row all count as not
  // listed. Stored 1 and asked 0 is a change; a new SKU with 0 is not, and undefined asks for
  // nothing.
  return asked !== undefined && !db.value(sql, goodModel.id ?? 0) !== !asked
}

/**
 * Only business data stops the deletion here. Stock alone does not, which is why the path for
 * changed specs calls requireUnused first.
 */
function deleteSku(db: Database, goodsId: number): void {
  if (hasBusinessData(db, goodsId))
    refuse(`商品【${findGoods(db, goodsId)?.name}】已产生业务数据，不能删除`)
  removeOpeningStock(db, [goodsId])
  db.run('DELETE FROM skus WHERE id = ?', goodsId)
}

/** Stock goes with a goods item that is deleted on purpose, but not with a change of its specs. */
function requireUnused(db: Database, goodsId: number): void {
  const isUsed = hasBusinessData(db, goodsId)
  if (isUsed || hasStock(db, goodsId)) {
    const reason = isUsed ? '已产生业务数据' : '还有库存'
    const advice = '请在规格中重新选上，不再销售的可以停用'
    refuse(`商品【${findGoods(db, goodsId)?.name}】${reason}，不能移除。${advice}`)
  }
}

/**
 * An item without specs has exactly one SKU, one with specs up to 600. The first SKU speaks for
 * all in the rule that serial numbers and several units exclude each other.
 */
function checkShape({ goodsSkuInsertDTOList: items, skuEnable }: GoodsSpuInfo): SkuItem {
  if (items.length > (skuEnable ? MAX_SKUS : 1)) refuse('最多选择不超过600个单品')
  const first = items[0] ?? refuse('请选择规格')
  const hasSeveralUnits = first.unitList.length > 1
  if (first.goodModel.serialnoEnable && hasSeveralUnits) refuse('序列号和主辅单位不能同时开启')
  return first
}

/** Inserts or updates a goods item, and gives its SKUs back with their ids. */
export function storeGoods(db: Database, user: User, info: GoodsSpuInfo): SkuItem[] {
  const items = info.goodsSkuInsertDTOList
  const first = checkShape(info)
  // The list is taken before anything is written, so it holds only SKUs the item already had, and
  // not those adopted later in this save.
  const before = info.id ? skuIdsOf(db, [info.id]) : []
  if (info.id && before.length === 0) refuse('商品不存在')
  checkVersions(db, items)
  // The extra rights are asked for only when the save really touches opening stock or the listing,
  // so other edits need just the right of the endpoint.
  if (items.some((item) => item.goodsStoredList.length > 0)) requireRight(user, 'goodsStoredInit')
  if (items.some((item) => changesListing(db, item))) requireRight(user, 'commodityManEdit')

  const spuId = storeSpu(db, info, first)
  const kept = new Set(items.map((item) => item.goodModel.id))
  // With stored SKUs 1, 2 and 3 and sent ids 1, 3 and one new, SKU 2 is removed. Doing this before
  // the loop frees its goods number, which checkGoodsSn would otherwise report as taken if the new
  // SKU uses it.
  for (const goodsId of before.filter((id) => !kept.has(id))) {
    requireUnused(db, goodsId)
    deleteSku(db, goodsId)
  }
  storeMedia(db, spuId, null, info)
  const saved = items.map((item, position) => {
    // The row comes first, as the steps after it need its id. The position is the index in the
    // sent list.
    const id = storeSkuRow(db, spuId, item, position)
    storeSpecValues(db, id, item.goodModel.goodsSn, info)
    storeUnits(db, id, item, maySeePurchasePrices(user))
    storeClientPrices(db, id, item)
    storeLocations(db, id, item.storageLocationList)
    storeMedia(db, spuId, id, item)
    if (item.goodModel.serialnoEnable) storeSerialNos(db, id, item.serialNoList ?? [], user)
    return { ...item, goodModel: { ...item.goodModel, id, spuId } }
  })
  // Built from saved, not from items, because new SKUs have their ids only there. An empty or
  // missing number counts as 0.
  const openingStock = saved.flatMap(({ goodModel, goodsStoredList }) =>
    goodsStoredList.map(({ storehouseId, number }) => ({
      goodsId: goodModel.id,
      storehouseId,
      number: figureOf(number, '初始库存') ?? 0,
    })),
  )
  bookOpeningStock(db, openingStock, user)
  const { postStatus } = first.goodsExtra
  // A status of 1 or "1" publishes, 0 takes the post back, and undefined leaves it as it is.
  if (Number(postStatus)) publishGoods(db, spuId)
  else if (postStatus !== undefined) unpublishGoods(db, spuId)
  return saved
}

export function deleteGoods(db: Database, spuId: number): void {
  const ids = skuIdsOf(db, [spuId])
  if (ids.length === 0) refuse('商品不存在')
  // Each SKU passes the check for business data in deleteSku, and the shared row goes only after
  // all of them have.
  for (const goodsId of ids) deleteSku(db, goodsId)
  db.run('DELETE FROM spus WHERE id = ?', spuId)
}
