/*
 * Reads posts from the database and shapes them for replies. findPost gets the bare row or
 * refuses; toPostRow adds pictures and video for lists, while readPost builds the full form for
 * editing, with goods and client categories too. Both take the media from the same two helpers.
 */
import type {
  PostClientItem,
  PostGoods,
  PostInfo,
  PostRow,
  PostVideo,
} from '@/features/album/types'
import { mediaIdOf } from '../../files/media'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'

/**
 * The fields that begin with shop are left out because no column holds them; toPostRow fills them
 * in.
 */
export type StoredPost = Omit<PostRow, `shop${string}`> & { id: number; videoId: number | null }

export const findPost = (db: Database, id: number) =>
  db.get<StoredPost>('SELECT * FROM posts WHERE id = ?', id) ?? refuse('动态不存在或已被删除')

const PICTURES = `
  SELECT imgId, url AS imgUrl FROM postPictures JOIN pictures ON id = imgId
  WHERE postId = ? ORDER BY position`

const picturesOf = (db: Database, postId: number) =>
  db
    .all<{ imgId: number; imgUrl: string }>(PICTURES, postId)
    .map((picture) => ({ ...picture, mediaId: mediaIdOf('image', picture.imgId) }))

/**
 * A post has at most one video. With a null videoId the comparison matches no row, so the list is
 * empty.
 */
const videosOf = (db: Database, videoId: number | null) =>
  db.all<PostVideo>(
    'SELECT id AS videoId, url AS videoUrl, titleImgUrl FROM videos WHERE id = ?',
    videoId,
  )

export const toPostRow = (db: Database, { videoId, ...post }: StoredPost): PostRow => ({
  ...post,
  shopPostAlbumVOList: picturesOf(db, post.id),
  shopPostVideoVOList: videosOf(db, videoId),
})

export function readPost(db: Database, postId: number): PostInfo {
  const { id, content, status, visibleLevel, videoId } = findPost(db, postId)
  const postAlbumVOList = picturesOf(db, id)
  const shopPostVideoVOList = videosOf(db, videoId)
  // The cover is the first picture by position, or else the video's title picture. A post with
  // neither gets undefined.
  const imgUrl = postAlbumVOList[0]?.imgUrl ?? shopPostVideoVOList[0]?.titleImgUrl
  return {
    postVO: { id, content, status, visibleLevel, imgUrl },
    postAlbumVOList,
    shopPostVideoVOList,
    postGoodsVOList: db.all<PostGoods>(
      `SELECT goodsId, goodsSn, name AS goodsName, imgUrl FROM postGoods JOIN goods ON id = goodsId
       WHERE postId = ? ORDER BY postGoods.position`,
      id,
    ),
    shopPostVisableClientItemVOList: db.all<PostClientItem>(
      `SELECT clientItemId, name AS clientItemName
       FROM postClientItems JOIN clientItems ON id = clientItemId WHERE postId = ?`,
      id,
    ),
  }
}
