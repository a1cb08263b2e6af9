/*
 * Puts together everything the editor shows of one goods item: the shared data, the chosen specs,
 * the units and the SKUs with their media. readSpu refuses an unknown id first, then reads SKUs
 * and media in bulk and joins them in memory. SKUs and units pass through skuAsSeenBy and
 * unitAsSeenBy, so the reply depends on the user.
 */
import type { Sent } from '@/foundation/core/http/sent'
import type { SpuReply } from '@/domain/goods/types/wire'
import { mediaOf, readMedia } from './media'
import type { Brand, Category, ChosenSpec, Flag, Spec, SpecValue } from '@/domain/goods/types'
import type { User } from '../../frame/area'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import {
  readSkus,
  readUnits,
  skuAsSeenBy,
  skuIdsOf,
  unitAsSeenBy,
} from '../../books/catalogue/read'

interface SpuRow {
  skuEnable: Flag
  spuBarCode: string
  blandId: number | null
  attributes: string
}

/**
 * Collects the values used by at least one SKU and groups them under their spec. If the SKUs are
 * red S and red M, colour lists red once and size lists S and M; a spec without a chosen value is
 * dropped.
 */
function readChosenSpecs(db: Database, spuId: number): ChosenSpec[] {
  const values = db.all<SpecValue>(
    `SELECT * FROM specValues WHERE id IN (
       SELECT propertyValueId FROM skuSpecValues JOIN skus ON skus.id = goodsId WHERE spuId = ?)
     ORDER BY groupId, showOrder, id`,
    spuId,
  )
  return db
    .all<Spec>('SELECT * FROM specs ORDER BY id')
    .map(({ id, name }) => ({
      propertyId: id,
      propertyName: name,
      values: values.filter((value) => value.propertyId === id),
    }))
    .filter((spec) => spec.values.length > 0)
}

/**
 * readUnits is called with a list of SKUs and gives back a lookup by SKU id, hence the second
 * call. The goodsId is taken off, since the records stand for the whole item.
 */
export const readUnitRecords = (db: Database, user: User, id: number) =>
  readUnits(db, [id])(id).map(({ goodsId, ...unit }) => unitAsSeenBy(user, unit))

export function readSpu(db: Database, user: User, id: number): Sent<SpuReply> {
  const spu = db.get<SpuRow>('SELECT * FROM spus WHERE id = ?', id) ?? refuse('商品不存在')
  const skuIds = skuIdsOf(db, [id])
  // The media of the whole item are read once here and shared out below, so the number of queries
  // does not grow with the SKUs.
  const media = readMedia(db, id)
  const goodsSkuList = readSkus(db, skuIds).map((sku) => ({
    ...skuAsSeenBy(user, sku),
    ...mediaOf(media, sku.goodsVO.id),
  }))
  const categoryList = db.all<Category>(
    `SELECT categories.* FROM spuCategories JOIN categories ON categories.id = categoryId
     WHERE spuId = ? ORDER BY position`,
    id,
  )
  // All SKUs have the same units, so those of the first one fill unitList. The attributes are kept
  // as JSON text and must hold valid JSON, or the parse fails here.
  return {
    spuQueryVO: {
      id,
      skuEnable: spu.skuEnable,
      barCode: spu.spuBarCode,
      bland: db.get<Brand>('SELECT * FROM brands WHERE id = ?', spu.blandId),
      categoryList,
      attributes: JSON.parse(spu.attributes),
      specList: readChosenSpecs(db, id),
      unitList: readUnitRecords(db, user, skuIds[0] ?? 0),
    },
    goodsSkuList,
    skuQueryDTO: { goodsExtraVOList: goodsSkuList.map((sku) => sku.goodsExtraVO) },
  }
}
