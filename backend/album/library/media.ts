/*
 * Serves the media library, in which pictures and videos share one list: searching it, deleting
 * from it, naming the goods that show an item and taking a stored picture into the album. A media
 * id differs from the sourceId, which is the id in the pictures or videos table. The mediaGoods
 * view gets from one to the other by adding what mediaIdOf gives for 0, so mediaIdOf has to remain
 * a plain offset per type. Both the search and the goods lookups read that view.
 */
import type { AlbumMedia } from '@/features/album/types'
import { ALBUM_MODULE, findMedia, mediaIdOf } from '../../files/media'
import { type Area, type Call, endpoint } from '../../frame/area'
import { IN_LIST } from '../../frame/database'
import { readPage } from '../../frame/pages'
import { ok, refuse } from '../../frame/replies'
import { deletePicture } from '../../goods/editing/media'

const EDIT = 'goodsManEdit'

/** The goods that show a media item. A main picture stands for its goods item's first SKU. */
const schema = `
  CREATE VIEW mediaGoods AS
  SELECT DISTINCT coalesce(${mediaIdOf('video', 0)} + videoId, ${mediaIdOf('image', 0)} + imgId) AS mediaId,
    coalesce(goodsId, (SELECT id FROM skus WHERE spuId = goodsMedia.spuId ORDER BY position)) AS goodsId
  FROM goodsMedia;`

/**
 * Uses by goods are counted once for the whole list, not again for each media row. A filter bound
 * as NULL lets every row through; isReferGoods 1 keeps items with a count above 0, and 0 keeps the
 * unused. The period includes beginTime but not endTime, so adjoining periods share no item. An
 * imgIds list other than '[]' also shuts out videos, whose sourceId could equal a picture's.
 */
const FOUND = `
  WITH goodsUses AS MATERIALIZED (SELECT mediaId, count(*) AS uses FROM mediaGoods GROUP BY mediaId)
  SELECT media.*, coalesce(uses, 0) AS referGoodsCount,
    iif(type = 'video', (SELECT count(*) FROM posts WHERE videoId = sourceId),
      (SELECT count(*) FROM postPictures WHERE imgId = sourceId)) AS referShopPostCount
  FROM media LEFT JOIN goodsUses ON mediaId = id
  WHERE (:isReferGoods IS NULL OR (referGoodsCount > 0) = :isReferGoods)
    AND (:isReferShopPost IS NULL OR (referShopPostCount > 0) = :isReferShopPost)
    AND :type IN ('', type) AND :isAlbum
    AND (:imgIds = '[]' OR type = 'image' AND sourceId IN (SELECT value FROM json_each(:imgIds)))
    AND createTime >= coalesce(:beginTime, 0) AND (:endTime IS NULL OR createTime < :endTime)
    AND (:text = '' OR instr(lower(name), :text) OR id IN (
      SELECT mediaId FROM mediaGoods JOIN goods ON goods.id = goodsId
      WHERE instr(lower(goods.name || ' ' || goodsSn), :text)))
  ORDER BY createTime DESC, id DESC`

function listMedia(call: Call) {
  const { input } = call
  const numbers = ['isReferGoods', 'isReferShopPost', 'beginTime', 'endTime']
  // Without module flags the whole library is meant. With flags that lack ALBUM_MODULE, isAlbum is
  // false and the list comes out empty.
  const modules = input.list('moduleFlagList')
  const values = {
    ...Object.fromEntries(numbers.map((name) => [name, input.number(name)])),
    type: input.text('type'),
    isAlbum: modules.length === 0 || modules.includes(ALBUM_MODULE),
    imgIds: JSON.stringify(input.list('imgIdList').map(Number)),
    text: input.text('goodsInfo').trim().toLowerCase(),
  }
  return readPage<AlbumMedia>(call, FOUND, values, { size: input.number('pageSize') })
}

/** All of them, or none when one is in use. */
function deleteMedia({ db, input }: Call) {
  // The loop deletes as it goes and has no undo of its own, so "none" depends on a refusal rolling
  // back the whole call. An id that finds nothing is skipped, as happens to one named twice.
  for (const mediaId of input.list('mediaIds').map(Number)) {
    const media = findMedia(db, mediaId)
    if (!media) continue
    // Pictures go through the deletion that goods editing uses. For a video, goodsMedia is asked
    // first, and deleteUnlessUsed is tried only when no goods show it.
    const isDeleted =
      media.type === 'image'
        ? deletePicture(db, media.sourceId)
        : !db.value('SELECT 1 FROM goodsMedia WHERE videoId = ?', media.sourceId) &&
          db.deleteUnlessUsed('videos', 'id', media.sourceId)
    if (!isDeleted) refuse('已被商品或动态引用的图片/视频无法删除')
  }
  return ok()
}

const GOODS = `SELECT goods.id, goodsSn, name, imgUrl FROM mediaGoods JOIN goods ON goods.id = goodsId`

export const mediaArea: Area = {
  schema,
  endpoints: [
    endpoint('/file/media/selectMediaList.ac', listMedia),
    endpoint('/file/media/deleteMediaList.ac', EDIT, deleteMedia),
    endpoint('/admin/inner/goods/selectGoodsListByMediaId.ac', (call) =>
      readPage(
        call,
        `${GOODS} WHERE mediaId = :mediaId ORDER BY goods.id`,
        { mediaId: call.input.requiredNumber('mediaId') },
        { size: call.input.number('pageSize') },
      ),
    ),
    endpoint('/admin/inner/goods/selectGoodsListByMediaIdList.ac', ({ db, input }) => {
      const ids = JSON.stringify(input.list('mediaIds').map(Number))
      return ok(db.all(`${GOODS} WHERE mediaId ${IN_LIST} ORDER BY goods.id`, ids))
    }),
    endpoint('/admin/inner/v2/goods/uploadSpuImage.ac', EDIT, ({ db, input }) => {
      const imgUrl = input.text('imgUrl')
      const sql = 'SELECT id FROM pictures WHERE url = ?'
      const imgId = db.value<number>(sql, imgUrl) ?? refuse('图片不存在')
      // The picture must already be stored; moving it to ALBUM_MODULE is what lets a list filtered
      // by that module find it.
      db.update('pictures', imgId, { module: ALBUM_MODULE })
      return ok({ imgId, imgUrl, mediaId: mediaIdOf('image', imgId) })
    }),
  ],
}
