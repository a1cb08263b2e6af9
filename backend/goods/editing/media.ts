/*
 * Reads and changes the pictures and videos attached to goods, and the picture library they are
 * chosen from. An owner is a pair of spuId and goodsId, where a null goodsId stands for the item's
 * main pictures; skuOwner and spuOwner build it from a checked id, and the statements on an
 * owner's media filter by it. For reading, readMedia fetches the rows of the whole item once and
 * mediaOf picks out one owner's share. The edit endpoints write at once, separately from a save of
 * the goods item.
 */
import { uniqueArray } from '@/foundation/core/collections/collections'
import type { LibraryPicture } from '@/foundation/services/pictures/types'
import type { MediaItem } from '@/domain/goods/types'
import { findMedia, mediaIdOf, type MediaType } from '../../files/media'
import { findPicture } from '../../files/pictures'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, paging, refuse, rowsPage } from '../../frame/replies'
import { findGoods, readSkus } from '../../books/catalogue/read'

const HISTORY_PAGE_SIZE = 24

/** A SKU, or without `goodsId` the main pictures of a goods item with specs. */
interface Owner {
  spuId: number
  goodsId: number | null
}

/**
 * Pictures and videos share one table. A row with a videoId is a video and gets videoUrl,
 * titleImgUrl and duration from the join; on a picture these are null.
 */
interface MediaRow extends Owner {
  id: number
  imgId: number
  url: string
  videoId: number | null
  videoUrl: string | null
  titleImgUrl: string | null
  duration: number | null
  cover: number
}

/**
 * IS, unlike =, also matches null with null, so the same condition serves SKUs and main pictures.
 * The parameters must come in the order spuId, goodsId.
 */
const OWNED = 'spuId = ? AND goodsId IS ?'

/**
 * The spuId is looked up, not taken from the caller, so the two halves of an owner belong
 * together.
 */
function skuOwner(db: Database, goodsId: number): Owner {
  return { spuId: (findGoods(db, goodsId) ?? refuse('商品不存在')).spuId, goodsId }
}

function spuOwner(db: Database, id: number): Owner {
  const spuId = db.value<number>('SELECT id FROM spus WHERE id = ?', id) ?? refuse('商品不存在')
  return { spuId, goodsId: null }
}

/**
 * The LEFT JOIN keeps pictures, which have no video. Rows with the same showOrder fall back to the
 * order of their ids, so the result is stable.
 */
export const readMedia = (db: Database, spuId: number) =>
  db.all<MediaRow>(
    `SELECT goodsMedia.*, videos.url AS videoUrl, titleImgUrl, duration
     FROM goodsMedia LEFT JOIN videos ON videos.id = videoId
     WHERE spuId = ? ORDER BY showOrder, goodsMedia.id`,
    spuId,
  )

/**
 * Type is 1 for the cover and undefined otherwise, so JSON leaves it out for the other pictures.
 * The id is that of the relation, while imgId is that of the picture.
 */
const picturesOf = (rows: MediaRow[]) =>
  rows
    .filter((row) => !row.videoId)
    .map(({ id, imgId, url, cover }) => {
      const type = cover ? (1 as const) : undefined
      return { id, imgId, mediaId: mediaIdOf('image', imgId), url, imgUrl: url, type }
    })

/**
 * Returning an empty list drops picture rows and, in the same step, proves to TypeScript that
 * videoId is a number.
 */
const videosOf = (rows: MediaRow[]) =>
  rows.flatMap(({ videoId, videoUrl, titleImgUrl, duration }) =>
    videoId
      ? { id: mediaIdOf('video', videoId), sourceId: videoId, videoUrl, titleImgUrl, duration }
      : [],
  )

/**
 * Passing null selects only the main pictures, not the pictures of all SKUs.
 */
export function mediaOf(rows: MediaRow[], goodsId: number | null) {
  const own = rows.filter((row) => row.goodsId === goodsId)
  return { goodsAlbumList: picturesOf(own), goodsVideoList: videosOf(own) }
}

function skuPicturesOf(db: Database, rows: MediaRow[]) {
  const pictures = rows.filter((row) => !row.videoId)
  // Main pictures have a null goodsId, which becomes an empty list and vanishes. SKUs without
  // pictures never enter the list, so they are not read.
  const skuIds = uniqueArray(pictures.flatMap((row) => row.goodsId ?? []))
  return readSkus(db, skuIds).flatMap(({ goodsVO }) => {
    const { id: goodsId, goodsSn, optimisticLockVersion, skuProperty } = goodsVO
    // Each picture is repeated with the data of its SKU, lock version included: two pictures of
    // one SKU give two entries with the same goodsSn.
    return picturesOf(pictures.filter((row) => row.goodsId === goodsId)).map(
      ({ type, imgUrl }) => ({
        type,
        imgUrl,
        goodsId,
        goodsSn,
        optimisticLockVersion,
        skuProperty,
      }),
    )
  })
}

function findRelation(db: Database, { spuId, goodsId }: Owner, imgId: number) {
  const sql = `SELECT id FROM goodsMedia WHERE ${OWNED} AND imgId = ?`
  return db.value<number>(sql, spuId, goodsId, imgId)
}

/**
 * Relating a picture twice is harmless: the existing relation is found and its id returned, with
 * its place unchanged.
 */
function relate(db: Database, owner: Owner, imgId: number) {
  const { url } = findPicture(db, imgId) ?? refuse('图片不存在')
  // A new picture goes to the end. With orders 0, 1 and 2 it gets 3; for an owner without media
  // max is null, and coalesce makes it 0.
  const sql = `SELECT coalesce(max(showOrder) + 1, 0) FROM goodsMedia WHERE ${OWNED}`
  const showOrder = db.value<number>(sql, owner.spuId, owner.goodsId)
  const id =
    findRelation(db, owner, imgId) ?? db.insert('goodsMedia', { ...owner, imgId, url, showOrder })
  return ok({ id })
}

function setCover(db: Database, owner: Owner, imgId: number) {
  const id = findRelation(db, owner, imgId) ?? refuse('图片不存在')
  // One statement sets and clears: with relations 4, 5 and 6 and id 5, cover becomes 0, 1, 0. So
  // an owner has no second cover after this call.
  db.run(`UPDATE goodsMedia SET cover = (id = ?) WHERE ${OWNED}`, id, owner.spuId, owner.goodsId)
  return ok()
}

function setOrder({ db, input }: Call) {
  // The list has the full shape of a media item, but only id and showOrder are used. The id is
  // that of the relation, so SKU and main pictures can share this handler.
  for (const { id, showOrder } of input.jsonList<MediaItem & { showOrder: number }>({
    id: 'number',
    imgId: 'number',
    name: 'text',
    mediaId: 'number',
    showOrder: 'number',
  })) {
    db.run('UPDATE goodsMedia SET showOrder = ? WHERE id = ?', showOrder, id)
  }
  return ok()
}

function readHistory({ db, input }: Call) {
  const page = paging(input.number('page'), HISTORY_PAGE_SIZE)
  const library = "FROM media WHERE type = 'image'"
  // In the reply id is the picture's own id and mediaId that of the library entry. Sorting by id
  // after createTime keeps entries of the same moment from changing places between pages.
  const sql = `SELECT sourceId AS id, id AS mediaId, name, url ${library}
    ORDER BY createTime DESC, id DESC LIMIT ? OFFSET ?`
  const count = db.value<number>(`SELECT count(*) ${library}`) ?? 0
  return rowsPage(db.all<LibraryPicture>(sql, page.size, page.offset), count, page)
}

/** False, and nothing is deleted, while the picture is in use. */
export function deletePicture(db: Database, imgId: number): boolean {
  const { id, url } = findPicture(db, imgId) ?? refuse('图片不存在')
  // Goods and documents refer to a picture by its id, categories and video titles only by its URL,
  // so both have to be searched.
  const uses = `
    SELECT 1 FROM goodsMedia WHERE imgId = :id
    UNION SELECT 1 FROM documentImages WHERE imgId = :id
    UNION SELECT 1 FROM categories WHERE imgUrl = :url
    UNION SELECT 1 FROM videos WHERE titleImgUrl = :url`
  // The delete is tried only if no use was found, and its own result decides the reply in that
  // case.
  return !db.value(uses, { id, url }) && db.deleteUnlessUsed('pictures', 'id', id)
}

function deleteFromLibrary({ db, input }: Call) {
  if (!deletePicture(db, input.requiredNumber('imgId'))) refuse('该图片正在使用中，无法删除')
  return ok()
}

function sourceIdOf({ db, input }: Call, type: MediaType): number {
  const media = findMedia(db, input.requiredNumber('mediaId'))
  // Library ids cover pictures and videos alike. Comparing the type keeps a video from being
  // related as a picture, or the other way round; an unknown id meets the same refusal.
  return media?.type === type ? media.sourceId : refuse('图片/视频不存在或已被删除')
}

/** A SKU has one video, so this one takes the place of another. */
function relateVideo(call: Call) {
  const { db, input } = call
  const owner = skuOwner(db, input.requiredNumber('goodsId'))
  const videoId = sourceIdOf(call, 'video')
  // The caller names the video twice, by mediaId and by sourceId, and both must lead to the same
  // one before the old video is removed.
  if (videoId !== input.number('sourceId')) refuse('视频不存在')
  // The delete comes first, as it would otherwise take the new row too. Pictures have a null
  // videoId and stay.
  db.run(
    `DELETE FROM goodsMedia WHERE ${OWNED} AND videoId IS NOT NULL`,
    owner.spuId,
    owner.goodsId,
  )
  return ok({ id: db.insert('goodsMedia', { ...owner, videoId }) })
}

const EDIT = 'goodsManEdit'

/** None of them raises a lock version: an editor that is open sends them itself. */
export const mediaEndpoints = [
  endpoint('/admin/inner/goods/goodsMedias.ac', ({ db, input }) => {
    const { spuId, goodsId } = skuOwner(db, input.requiredNumber('goodsId'))
    return mediaOf(readMedia(db, spuId), goodsId)
  }),
  endpoint('/admin/inner/goods/goodsMediasBySpu.ac', ({ db, input }) => {
    const rows = readMedia(db, spuOwner(db, input.requiredNumber('spuId')).spuId)
    return { ...mediaOf(rows, null), albumSpuVOList: skuPicturesOf(db, rows) }
  }),

  endpoint('/admin/inner/goods/album/relateAlbum.ac', EDIT, ({ db, input }) =>
    relate(db, skuOwner(db, input.requiredNumber('goodsId')), input.requiredNumber('imgId')),
  ),
  endpoint('/admin/inner/goods/relateSpuMedia.ac', EDIT, (call) =>
    relate(
      call.db,
      spuOwner(call.db, call.input.requiredNumber('spuId')),
      sourceIdOf(call, 'image'),
    ),
  ),
  endpoint('/admin/inner/goods/relateMedia.ac', EDIT, relateVideo),
  endpoint('/admin/inner/goods/album/setPreviewImg.ac', EDIT, ({ db, input }) =>
    setCover(db, skuOwner(db, input.requiredNumber('goodId')), input.requiredNumber('imgId')),
  ),
  endpoint('/admin/inner/goods/album/setSpuPreviewImg.ac', EDIT, ({ db, input }) =>
    setCover(db, spuOwner(db, input.requiredNumber('spuId')), input.requiredNumber('imgId')),
  ),
  endpoint('/admin/inner/goods/album/setAlbumShowOrder.ac', EDIT, setOrder),
  endpoint('/admin/inner/goods/album/setSpuAlbumShowOrder.ac', EDIT, setOrder),

  endpoint('/admin/file/img/hisImagineList.ac', EDIT, readHistory),
  endpoint('/admin/file/img/delHisImagine.ac', EDIT, deleteFromLibrary),
]
