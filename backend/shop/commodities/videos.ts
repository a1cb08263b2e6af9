/*
 * Ties videos to SKUs and reads the one that a SKU has. Both endpoints find the SKU by goodsSn
 * first, then add or delete a row in goodsMedia; the video itself stays untouched. readVideo also
 * serves the commodity page and gives videoState 2 until readyTime has passed, then 1.
 */
import type { VideoRecord } from '@/features/album/types'
import { findGoodsBySn } from '../../books/catalogue/read'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'

const PATH = '/admin/shop/wechat/video'
const EDIT = 'commodityManEdit'

/** The goods' own video is the one that the shop shows. */
export const readVideo = (db: Database, goodsId: number) =>
  db.get<VideoRecord>(
    `SELECT videos.id, name, videos.url, titleImgUrl, ossVideoId, type, 1 AS state,
       iif(readyTime > ?, 2, 1) AS videoState
     FROM goodsMedia JOIN videos ON videos.id = videoId WHERE goodsId = ?`,
    Date.now(),
    goodsId,
  )

const goodsOf = ({ db, input }: Call) =>
  findGoodsBySn(db, input.text('goodsSn')) ?? refuse('不存在要绑定的商品')

function bind(call: Call) {
  const { db, input } = call
  const { id: goodsId, spuId } = goodsOf(call)
  // Keeps a SKU to one video, which readVideo counts on because it takes a single row.
  if (readVideo(db, goodsId)) refuse('该商品已绑定视频，请先解绑')
  const sql = 'SELECT id FROM videos WHERE id = ?'
  const videoId = db.value<number>(sql, input.requiredNumber('videoId')) ?? refuse('视频不存在')
  db.insert('goodsMedia', { spuId, goodsId, videoId })
  return ok()
}

function cancel(call: Call) {
  const { id } = goodsOf(call)
  const videoId = call.input.requiredNumber('videoId')
  const sql = 'DELETE FROM goodsMedia WHERE goodsId = ? AND videoId = ?'
  // The count of deleted rows decides: zero means that this pair was never bound.
  return call.db.run(sql, id, videoId) ? ok() : refuse('该商品没有绑定这个视频')
}

export const videoEndpoints = [
  endpoint(`${PATH}/bindGoodVideo.ac`, EDIT, bind),
  endpoint(`${PATH}/cancelGoodVideo.ac`, EDIT, cancel),
]
