/*
 * Serves the posts of the album: searching them, reading one, saving, closing, opening and
 * deleting. Reading needs the view right, and whatever changes a post needs the edit right.
 * savePost flattens the nested lists of the request into a plain draft, which storePost checks and
 * writes, and then answers with the post as read back. The short actions share changeOfPost, which
 * also keeps the goods' published state in step.
 */
import type { PostInfo, VisibleLevel } from '@/features/album/types'
import { type Area, type Call, endpoint } from '../../frame/area'
import { readPage } from '../../frame/pages'
import { ok } from '../../frame/replies'
import { followOwnPost } from '../../goods/posts'
import { findPost, readPost, type StoredPost, toPostRow } from './read'
import { storePost } from './store'

const POSTS = '/admin/inner/shoppost'
const VIEW = 'goodsShopPostView'
const EDIT = 'goodsManEdit'

/**
 * Ends inside its WHERE so that a search can add conditions with AND. It refers to posts.id of the
 * query around it and works only within one on posts.
 */
const ITS_GOODS = 'SELECT 1 FROM postGoods JOIN goods ON goods.id = goodsId WHERE postId = posts.id'

/**
 * The text may occur in the post itself or in the name or number of its goods. A filter bound as
 * NULL does not narrow the list; videoStatus 1 keeps posts with a video, 0 those without.
 */
const FOUND = `
  SELECT * FROM posts
  WHERE (instr(lower(content), :text) OR EXISTS (${ITS_GOODS} AND instr(lower(name || ' ' || goodsSn), :text)))
    AND status = coalesce(:status, status)
    AND (:videoStatus IS NULL OR (videoId IS NOT NULL) = :videoStatus)
    AND (:videoId IS NULL OR videoId = :videoId)
    AND (:imgId IS NULL OR id IN (SELECT postId FROM postPictures WHERE imgId = :imgId))
    AND (:goodsSn = '' OR EXISTS (${ITS_GOODS} AND goodsSn = :goodsSn))
    AND createTime >= coalesce(:beginTime, 0) AND (:endTime IS NULL OR createTime < :endTime)
  ORDER BY createTime DESC, id DESC`

function listPosts(call: Call) {
  const { db, input } = call
  const numbers = ['status', 'videoStatus', 'videoId', 'imgId', 'beginTime', 'endTime']
  const values = {
    ...Object.fromEntries(numbers.map((name) => [name, input.number(name)])),
    text: input.text('searchContent').trim().toLowerCase(),
    goodsSn: input.text('goodsSn'),
  }
  const page = readPage<StoredPost>(call, FOUND, values, { size: input.number('pageSize') })
  // Pictures and videos are looked up post by post, but just for the rows of the requested page.
  return { ...page, rows: page.rows.map((post) => toPostRow(db, post)) }
}

function savePost({ db, input }: Call) {
  const sent = input.jsonWith<Partial<PostInfo> & Pick<PostInfo, 'postVO'>>(
    {
      postVO: { id: 'number', content: 'text', status: 'number', visibleLevel: 'number' },
      postAlbumVOList: [{ imgId: 'number' }],
      shopPostVideoVOList: [{ videoId: 'number' }],
      postGoodsVOList: [{ goodsId: 'number' }],
      shopPostVisableClientItemVOList: [{ clientItemId: 'number' }],
    },
    'postVO',
  )
  // A list that was not sent becomes an empty one, and storePost replaces what was stored, so an
  // edit has to send the whole post. The cast to VisibleLevel checks nothing; a level such as 5 is
  // refused in storePost.
  const id = storePost(db, {
    id: sent.postVO.id,
    content: sent.postVO.content ?? '',
    status: Number(sent.postVO.status ?? 1),
    visibleLevel: Number(sent.postVO.visibleLevel ?? 0) as VisibleLevel,
    imgIds: (sent.postAlbumVOList ?? []).flatMap(({ imgId }) => imgId ?? []),
    videoIds: (sent.shopPostVideoVOList ?? []).flatMap(({ videoId }) => videoId ?? []),
    goodsIds: (sent.postGoodsVOList ?? []).flatMap(({ goodsId }) => goodsId ?? []),
    clientItemIds: (sent.shopPostVisableClientItemVOList ?? []).map((item) => item.clientItemId),
  })
  return ok(readPost(db, id))
}

const changeOfPost = (action: string, sql: string) =>
  endpoint(`${POSTS}/${action}.ac`, EDIT, ({ db, input }) => {
    // Read before the statement runs, since after a deletion spuId could no longer be found.
    // followOwnPost comes after it, to see the post as it now stands.
    const { id, spuId } = findPost(db, input.requiredNumber('postId'))
    db.run(`${sql} WHERE id = ?`, id)
    if (spuId) followOwnPost(db, spuId)
    return ok()
  })

export const postsArea: Area = {
  endpoints: [
    endpoint(`${POSTS}/getShopPostList.ac`, VIEW, listPosts),
    endpoint(`${POSTS}/getOneShopPost.ac`, VIEW, ({ db, input }) =>
      ok(readPost(db, input.requiredNumber('postId'))),
    ),
    endpoint(`${POSTS}/saveOrUpdatePost.ac`, EDIT, savePost),
    changeOfPost('closePost', 'UPDATE posts SET status = 0'),
    changeOfPost('openPost', 'UPDATE posts SET status = 1'),
    changeOfPost('deletePostInfo', 'DELETE FROM posts'),
  ],
}
