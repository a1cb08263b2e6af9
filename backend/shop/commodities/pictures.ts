/*
 * Manages the pictures the shop shows, kept in commodityPictures apart from those of the
 * catalogue. A row belongs to one commodity or, with a NULL commodityId, to the main pictures of
 * its goods item. The first visit copies the catalogue's pictures through takeOverPictures and
 * marks the commodity with hasOwnPictures. Most edits therefore start from ownerOf, which makes
 * sure of that copy before it names the owner. Deleting a picture or choosing a default also
 * raises a lock version and returns it.
 */
import type { CommodityPicture } from '@/features/shop/types'
import { findPicture } from '../../files/pictures'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'

const PATH = '/admin/shop/wechat'
const EDIT = 'commodityManEdit'
const MAX_PICTURES = 9

/** A commodity, or without one the main pictures of goods with specs. */
interface Owner {
  spuId: number
  commodityId: number | null
}

/**
 * IS rather than =, because commodityId is NULL for main pictures and = never matches NULL.
 */
const OWNED = 'spuId = :spuId AND commodityId IS :commodityId'

function ownerOf(db: Database, commodityId: number): Owner {
  const sql =
    'SELECT spuId FROM skus JOIN commodities ON goodsId = skus.id WHERE commodities.id = ?'
  const spuId = db.value<number>(sql, commodityId) ?? refuse('店铺商品不存在')
  takeOverPictures(db, spuId)
  return { spuId, commodityId }
}

/** From its first visit on, the shop has its own order and choice of the goods' pictures. */
export function takeOverPictures(db: Database, spuId: number): void {
  const SKUS = 'goodsId IN (SELECT id FROM skus WHERE spuId = :spuId)'
  // This must be read before the loop, which sets hasOwnPictures itself; read afterwards, it would
  // stop the main pictures from being copied.
  const hasOwn = db.value(`SELECT 1 FROM commodities WHERE hasOwnPictures AND ${SKUS}`, { spuId })
  // The cover is numbered 1 and the rest follow in their old order: A, B and C with B as cover
  // become B 1, A 2, C 3. The statement ends inside its WHERE so that each use can add its own
  // condition and limit.
  const taken = `
    INSERT INTO commodityPictures (spuId, commodityId, imgId, showOrder)
    SELECT spuId, :commodityId, imgId, row_number() OVER (ORDER BY cover DESC, showOrder, id)
    FROM goodsMedia WHERE spuId = :spuId AND imgId IS NOT NULL`
  const commodities = db.all<{ id: number; goodsId: number; skuEnable: number }>(
    `SELECT commodities.id, goodsId, skuEnable FROM commodities JOIN goods ON goods.id = goodsId
     WHERE NOT hasOwnPictures AND spuId = :spuId`,
    { spuId },
  )
  for (const { id: commodityId, goodsId, skuEnable } of commodities) {
    // With specs, a commodity takes only the pictures of its own SKU. Without them, it also takes
    // those that name no SKU, since coalesce lets these pass.
    const own = skuEnable ? 'goodsId = :goodsId' : 'coalesce(goodsId, :goodsId) = :goodsId'
    const values = { spuId, commodityId, goodsId, size: MAX_PICTURES }
    db.run(`${taken} AND ${own} LIMIT :size`, values)
    // The mark is set even if there was no picture to copy, so an empty album is not filled on a
    // later visit.
    db.update('commodities', commodityId, { hasOwnPictures: 1 })
  }
  // Main pictures are copied once, along with the first commodity of the goods. If a commodity is
  // added later, hasOwn is already set and they are not doubled.
  if (commodities[0]?.skuEnable && !hasOwn) {
    const values = { spuId, commodityId: null, size: MAX_PICTURES }
    db.run(`${taken} AND goodsId IS NULL LIMIT :size`, values)
  }
}

/** All pictures that the shop has of a goods item. */
export const readPictures = (db: Database, spuId: number) =>
  db
    .all<CommodityPicture & { goodsId: number | null }>(
      `SELECT commodityPictures.id, imgId, url, name, commodityId AS goodsId
       FROM commodityPictures JOIN pictures ON pictures.id = imgId
       WHERE spuId = ? ORDER BY showOrder, commodityPictures.id`,
      spuId,
    )
    .map((picture) => ({ ...picture, goodsId: picture.goodsId ?? undefined }))

/**
 * Relating a picture that the owner already has adds nothing and returns the existing row's id.
 */
function relate(db: Database, owner: Owner, imgId: number) {
  const { url } = findPicture(db, imgId) ?? refuse('图片不存在')
  const values = { ...owner }
  const found = db.value<number>(
    `SELECT id FROM commodityPictures WHERE ${OWNED} AND imgId = :imgId`,
    { ...values, imgId },
  )
  const count = `SELECT count(*) FROM commodityPictures WHERE ${OWNED}`
  // The limit holds only for a new picture, so one already in a full album of 9 can still be sent
  // again.
  if (!found && Number(db.value(count, values)) >= MAX_PICTURES) {
    refuse('已达图片数量上限,无法上传更多图片')
  }
  const last = `SELECT coalesce(max(showOrder), 0) FROM commodityPictures WHERE ${OWNED}`
  // A new picture goes last: after a highest order of 4 it gets 5, and in an empty album 1.
  const showOrder = Number(db.value(last, values)) + 1
  const id = found ?? db.insert('commodityPictures', { ...owner, imgId, showOrder })
  return ok({ id, imgId, imgUrl: url })
}

/**
 * Writes the change and the next lock version in one update, and returns that version so that the
 * client holds the current one.
 */
function raised(db: Database, commodityId: number, change: { defaultPic?: string } = {}) {
  const sql = 'SELECT optimisticLockVersion FROM commodities WHERE id = ?'
  const optimisticLockVersion = Number(db.value(sql, commodityId)) + 1
  db.update('commodities', commodityId, { ...change, optimisticLockVersion })
  return ok({ optimisticLockVersion })
}

function remove({ db, input }: Call) {
  const commodityId = input.requiredNumber('commodityId')
  const owner = ownerOf(db, commodityId)
  // The coalesce lets a commodity remove main pictures of its goods item as well as its own, but
  // not those of a sibling commodity.
  const deleted = db.run(
    `DELETE FROM commodityPictures WHERE id = :id AND spuId = :spuId
       AND coalesce(commodityId, :commodityId) = :commodityId`,
    { id: input.requiredNumber('albumId'), ...owner },
  )
  if (!deleted) refuse('图片不存在')
  const isDefault = !['', 'null'].includes(input.text('defaultPic'))
  return raised(db, commodityId, isDefault ? { defaultPic: '' } : {})
}

function setDefault({ db, input }: Call) {
  const commodityId = input.requiredNumber('id')
  const { spuId } = ownerOf(db, commodityId)
  const defaultPic = input.text('defaultPic')
  // The picture is known by its url, which must be among those the shop has for this goods item,
  // whichever commodity they belong to.
  const isOwn = readPictures(db, spuId).some(({ url }) => url === defaultPic)
  return isOwn ? raised(db, commodityId, { defaultPic }) : refuse('图片不存在')
}

const firstOf = (db: Database, spuId: number) =>
  db.value<number>(
    `SELECT commodities.id FROM commodities JOIN skus ON skus.id = goodsId
     WHERE spuId = ? ORDER BY position`,
    spuId,
  ) ?? refuse('店铺商品不存在')

/** The main pictures belong to no commodity, so that their cover is the one that stands first. */
function setMainDefault({ db, input }: Call) {
  const spuId = input.requiredNumber('spuId')
  const id = input.requiredNumber('id')
  // The chosen picture moves in front without renumbering the others: among 1, 2 and 3 it gets 0,
  // and the next one chosen gets -1. Orders may therefore be zero or negative.
  const changed = db.run(
    `UPDATE commodityPictures SET showOrder = (
       SELECT min(showOrder) - 1 FROM commodityPictures WHERE spuId = :spuId AND commodityId IS NULL)
     WHERE id = :id AND spuId = :spuId AND commodityId IS NULL`,
    { id, spuId },
  )
  // Main pictures carry no version of their own, so the first commodity of the goods has its
  // version raised for them.
  return changed ? raised(db, firstOf(db, spuId)) : refuse('图片不存在')
}

function setOrder({ db, input }: Call) {
  const sent = input.jsonList<{ id: number; showOrder: number }>({
    id: 'number',
    showOrder: 'number',
  })
  for (const { id, showOrder } of sent) {
    // Orders are stored as sent and may be equal; readPictures then sorts by id.
    db.run('UPDATE commodityPictures SET showOrder = ? WHERE id = ?', showOrder, id)
  }
  return ok()
}

export const pictureEndpoints = [
  endpoint(`${PATH}/commodity/relateCommodityAlbum.ac`, EDIT, ({ db, input }) =>
    relate(db, ownerOf(db, input.requiredNumber('goodsId')), input.requiredNumber('imgId')),
  ),
  endpoint(`${PATH}/v2/commodity/relateSpuCommodityAlbum.ac`, EDIT, ({ db, input }) => {
    const spuId = input.requiredNumber('spuId')
    // Called only for its copying. If the new picture went in first, the catalogue's main pictures
    // would be added after it on a later visit, beside the orders already given.
    ownerOf(db, firstOf(db, spuId))
    return relate(db, { spuId, commodityId: null }, input.requiredNumber('imgId'))
  }),
  endpoint(`${PATH}/commodity/deleteCommodityImgRelate.ac`, EDIT, remove),
  endpoint(`${PATH}/v2/commodity/setCommodityDefaultPic.ac`, EDIT, setDefault),
  endpoint(`${PATH}/v2/commodity/setSpuCommodityDefaultPic.ac`, EDIT, setMainDefault),
  endpoint(`${PATH}/commodity/setCommodityAlbumShowOrder.ac`, EDIT, setOrder),
]
