/*
 * Checks a post and writes it with its pictures, goods and client categories. storePost runs every
 * check before its first write, finds out which goods item the post belongs to, stores the row and
 * then replaces the lists that hang on it. followOwnPost comes last, so that it meets the finished
 * post.
 */
import type { VisibleLevel } from '@/features/album/types'
import { type Database, IN_LIST } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { followOwnPost, MAX_POST_MEDIA, storePostGoods, storePostPictures } from '../../goods/posts'
import { findPost } from './read'

const MAX_TEXT = 300

export interface PostDraft {
  id?: number
  content: string
  status: number
  visibleLevel: VisibleLevel
  imgIds: number[]
  videoIds: number[]
  goodsIds: number[]
  clientItemIds: number[]
}

function requireAll(db: Database, table: string, ids: number[], name: string): void {
  const sql = `SELECT count(*) FROM ${table} WHERE id ${IN_LIST}`
  // Both sides count distinct ids: 4 sent twice gives 1 and 1 and passes, and an empty list gives
  // 0 and 0. The table name goes into the SQL as text, so it must be a fixed one.
  if (db.value(sql, JSON.stringify(ids)) !== new Set(ids).size) refuse(`${name}不存在或已被删除`)
}

function check(db: Database, post: PostDraft): void {
  const { content, imgIds, videoIds, visibleLevel, clientItemIds } = post
  // A line break counts as two letters.
  if (content.replaceAll('\n', '  ').length > MAX_TEXT) refuse(`动态内容不能超过${MAX_TEXT}字`)
  if (imgIds.length + videoIds.length === 0) refuse('请选择图片或视频')
  if (videoIds.length > 1) refuse('最多发布1个视频')
  if (imgIds.length + videoIds.length > MAX_POST_MEDIA) refuse('最多发布9个图片/视频')
  if (![0, 1, 2, 3].includes(visibleLevel)) refuse('可见范围不正确')
  if (visibleLevel === 2 && clientItemIds.length === 0) refuse('请选择客户分类')
  requireAll(db, 'pictures', imgIds, '图片')
  requireAll(db, 'videos', videoIds, '视频')
  requireAll(db, 'skus', post.goodsIds, '商品')
  requireAll(db, 'clientItems', clientItemIds, '客户分类')
}

/** A new post about one goods item that is not published becomes that item's own. */
function claimGoods(db: Database, goodsIds: number[]): number | undefined {
  const sql = `SELECT DISTINCT spuId FROM skus WHERE id ${IN_LIST}`
  // SKUs of the same goods item give one spuId and count as one item. Goods of two items, or none,
  // leave the post without an owner.
  const [only, ...others] = db.all<{ spuId: number }>(sql, JSON.stringify(goodsIds))
  if (!only || others.length > 0) return undefined
  // A closed post gives the goods item up to the new one. If an open post still holds it, the new
  // post is stored without a spuId.
  db.run('UPDATE posts SET spuId = NULL WHERE spuId = ? AND status = 0', only.spuId)
  return db.value('SELECT 1 FROM posts WHERE spuId = ?', only.spuId) ? undefined : only.spuId
}

export function storePost(db: Database, post: PostDraft, createTime = Date.now()): number {
  check(db, post)
  const { content, visibleLevel, goodsIds } = post
  // An edited post keeps its spuId, whatever goods it now lists.
  const spuId = post.id ? findPost(db, post.id).spuId : claimGoods(db, goodsIds)
  const id = post.id || db.insert('posts', { spuId, createTime })
  const [videoId] = post.videoIds
  db.update('posts', id, { content, visibleLevel, videoId, status: post.status !== 0 })
  storePostPictures(db, id, post.imgIds)
  storePostGoods(db, id, goodsIds)
  db.run('DELETE FROM postClientItems WHERE postId = ?', id)
  // Categories are kept for level 2 alone, so a change to another level clears them.
  for (const clientItemId of new Set(visibleLevel === 2 ? post.clientItemIds : [])) {
    db.insert('postClientItems', { postId: id, clientItemId })
  }
  if (spuId) followOwnPost(db, spuId)
  return id
}
