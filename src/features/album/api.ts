/*
 * Talks to the back end about album media, posts, their view figures and videos. Replies pass
 * through `filled` or small converters that supply defaults for absent fields, so callers can use
 * lists and texts without checking them. Paged requests go through `unlessRefused` and `pageOf`,
 * and saves carry the caller's ticket. A post read with `getOneShopPost` is meant to be handed
 * back whole to `savePost`, including fields that this code does not name.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { coverOf } from './rules/posts'
import type {
  AlbumMedia,
  MediaQuery,
  PostClientItem,
  PostGoods,
  PostInfo,
  PostPicture,
  PostQuery,
  PostRow,
  PostVideo,
  VideoRecord,
  ViewSummary,
} from './types'

const POSTS = '/admin/inner/shoppost'
const VIDEOS = '/admin/shop/wechat/video'
const MEDIA_PAGE_SIZE = 48
const POST_PAGE_SIZE = 10

/**
 * Repeats the parameter for each id: 4 and 7 give `mediaIds=4&mediaIds=7`. No ids give an empty
 * string.
 */
const mediaIdsParam = (ids: number[]) => ids.map((id) => `mediaIds=${id}`).join('&')

const BLANK_MEDIA: AlbumMedia = { type: 'image', url: '', name: '' }

export async function getMediaPage(page: number, query: MediaQuery) {
  const params = { page, pageSize: MEDIA_PAGE_SIZE }
  const path = '/file/media/selectMediaList.ac'
  const reply = await diraServices.post<RowsPage<AlbumMedia>>(path, query, { params })
  return pageOf(unlessRefused(reply), (sent) => filled(BLANK_MEDIA, sent))
}

export async function deleteMediaList(ids: number[]): Promise<void> {
  const path = `/file/media/deleteMediaList.ac?${mediaIdsParam(ids)}`
  accepted(await diraServices.post<Envelope>(path, {}))
}

/** Goods that were found from media have `id` and `name`; those of a post, the longer names. */
type SentGoods = PostGoods & { id: number; name: string }

/**
 * Brings both forms to the post's names. A found item with `id` 5 and `name` "Cup" becomes
 * `goodsId` 5 and `goodsName` "Cup"; where both forms are present, the longer names win.
 */
const toGoods = (sent: Sent<SentGoods>): PostGoods => ({
  goodsId: sent.goodsId ?? sent.id ?? undefined,
  goodsSn: sent.goodsSn ?? '',
  goodsName: sent.goodsName ?? sent.name ?? '',
  imgUrl: sent.imgUrl ?? '',
})

export async function getGoodsOfMedia(page: number, mediaId: number) {
  const params = { page, pageSize: MEDIA_PAGE_SIZE, mediaId }
  const path = '/admin/inner/goods/selectGoodsListByMediaId.ac'
  const reply = await diraServices.post<RowsPage<SentGoods>>(path, {}, { params })
  return pageOf(unlessRefused(reply), toGoods)
}

/**
 * Asks for the first page only, so at most 48 goods are requested however many media are given. A
 * reply without a list gives an empty array.
 */
export async function getGoodsOfMediaList(ids: number[]): Promise<PostGoods[]> {
  const path = `/admin/inner/goods/selectGoodsListByMediaIdList.ac?page=0&pageSize=${MEDIA_PAGE_SIZE}`
  const reply = await diraServices.post<Envelope<SentGoods[]>>(`${path}&${mediaIdsParam(ids)}`, {})
  return (reply.object ?? []).map(toGoods)
}

const toPicture = (sent: Sent<PostPicture>) => filled<PostPicture>({ imgUrl: '' }, sent)

const toVideo = (sent: Sent<PostVideo>) =>
  filled<PostVideo>({ videoUrl: '', titleImgUrl: '' }, sent)

/** Makes a goods picture one of the album. The cloud takes its address as it is, not encoded. */
export async function uploadSpuImage(imgUrl: string): Promise<PostPicture | undefined> {
  const path = `/admin/inner/v2/goods/uploadSpuImage.ac?imgUrl=${imgUrl}`
  // `object` is read directly, without `accepted`, so a reply that lacks it gives undefined and
  // the caller has to handle that.
  const { object } = await diraServices.get<Envelope<PostPicture>>(path)
  return object ? toPicture(object) : undefined
}

/**
 * The two lists are taken out first because they need converting item by item; a missing one
 * becomes an empty array.
 */
const toRow = ({ shopPostAlbumVOList, shopPostVideoVOList, ...sent }: Sent<PostRow>): PostRow => ({
  ...filled<Omit<PostRow, `shop${string}`>>({ content: '' }, sent),
  shopPostAlbumVOList: (shopPostAlbumVOList ?? []).map(toPicture),
  shopPostVideoVOList: (shopPostVideoVOList ?? []).map(toVideo),
})

export async function getShopPostList(
  page: number,
  search: Partial<PostQuery>,
  pageSize = POST_PAGE_SIZE,
) {
  const path = `${POSTS}/getShopPostList.ac`
  const params = { page, pageSize }
  const reply = await diraServices.post<RowsPage<PostRow>>(path, search, { params })
  return pageOf(unlessRefused(reply), toRow)
}

/**
 * Sends the post's id as a query parameter with no body. A refused action surfaces through
 * `accepted`, for reading a post as well as for closing, opening and deleting it.
 */
const askAboutPost = async <Payload>(action: string, postId: number) =>
  accepted(
    await diraServices.post<Envelope<Payload>>(`${POSTS}/${action}.ac`, undefined, {
      params: { postId },
    }),
  )

/**
 * Supplies the empty lists that let `getOneShopPost` map over each list even if the back end left
 * it out.
 */
const BLANK_POST: PostInfo = {
  postVO: { content: '' },
  postAlbumVOList: [],
  shopPostVideoVOList: [],
  postGoodsVOList: [],
  shopPostVisableClientItemVOList: [],
}

export async function getOneShopPost(postId: number): Promise<PostInfo> {
  const sent = await askAboutPost<PostInfo>('getOneShopPost', postId)
  const post = filled(BLANK_POST, sent)
  // Each list is converted over the filled post, so other fields sent along survive until the
  // save. Goods take their defaults from `toGoods` but keep extra fields such as `id` and
  // `optimisticLockVersion`, and client categories without a `clientItemId` are dropped. If
  // `postVO` is missing, the requested id and an empty text stand in.
  return Object.assign(post, {
    postVO: filled<PostInfo['postVO']>({ id: postId, content: '' }, sent?.postVO),
    postAlbumVOList: post.postAlbumVOList.map(toPicture),
    shopPostVideoVOList: post.shopPostVideoVOList.map(toVideo),
    // The rows go back whole, with ids of their own.
    postGoodsVOList: post.postGoodsVOList.map((goods) => filled(toGoods(goods), goods)),
    shopPostVisableClientItemVOList: post.shopPostVisableClientItemVOList.flatMap((item) =>
      item.clientItemId
        ? filled<PostClientItem>({ clientItemId: item.clientItemId, clientItemName: '' }, item)
        : [],
    ),
  })
}

export const closePost = (postId: number) => askAboutPost<unknown>('closePost', postId)
export const openPost = (postId: number) => askAboutPost<unknown>('openPost', postId)
export const deletePostInfo = (postId: number) => askAboutPost<unknown>('deletePostInfo', postId)

/** Gives the post's id. */
export async function savePost(post: PostInfo, ticket: SaveTicket): Promise<number | undefined> {
  const path = `${POSTS}/saveOrUpdatePost.ac`
  // The stored cover may be a picture that has since left the post.
  const postVO = { ...post.postVO, imgUrl: coverOf(post) }
  // A copy, so the caller's post keeps its old cover even after a successful save.
  const body = { ...post, postVO }
  const reply = await diraServices.post<Envelope<PostInfo>>(path, body, { ticket })
  // For an existing post the known id serves when the reply names none; for a new post the result
  // is then undefined.
  return accepted(reply)?.postVO?.id ?? post.postVO.id
}

interface ViewPeriod {
  beginTime: number
  endTime: number
}

/**
 * A reply without figures gives an empty object, which leaves them unknown instead of showing them
 * as 0.
 */
export async function getAlbumViews(period: ViewPeriod): Promise<ViewSummary> {
  const path = `${POSTS}/getCidShopPostSummaryReportInfo.ac`
  return accepted(await diraServices.post<Envelope<ViewSummary>>(path, period)) ?? {}
}

export async function getPostViews(shopPostId: number, period: ViewPeriod): Promise<ViewSummary> {
  const reply = await diraServices.post<RowsPage<ViewSummary>>(
    `${POSTS}/getShopPostViewInfo.ac?page=0`,
    { ...period, searchType: 3, shopPostId },
  )
  // An empty `rows` means zero views, whereas absent `rows` give an empty object, so unknown
  // figures are not passed off as 0.
  const { rows } = unlessRefused(reply)
  // A post that nobody has seen has no row.
  return rows?.length === 0 ? { postViewCount: 0, viewClientCount: 0 } : (rows?.[0] ?? {})
}

const toVideoRecord = (sent: Sent<VideoRecord>) => filled<VideoRecord>({}, sent)

export async function getVideo(id: number): Promise<VideoRecord | undefined> {
  const path = `${VIDEOS}/getVideoList.ac`
  const reply = await diraServices.postEncode<RowsPage<VideoRecord>>(path, { page: 1, id })
  // Filtering by id leaves the wanted video first; an empty page gives undefined.
  return pageOf(unlessRefused(reply), toVideoRecord).rows[0]
}

export async function getVideoPage(page: number): Promise<RowsPage<VideoRecord>> {
  const path = `${VIDEOS}/getVideoList.ac`
  const reply = await diraServices.postEncode<RowsPage<VideoRecord>>(path, { page })
  return pageOf(unlessRefused(reply), toVideoRecord)
}

/** Nothing while the back end has not heard of the upload. */
export async function getVideoByOssVideoId(ossVideoId: string): Promise<VideoRecord | undefined> {
  const reply = await diraServices.postEncode<Envelope<VideoRecord>>(
    `${VIDEOS}/getVideoByOssVideoId.ac`,
    {},
    { params: { ossVideoId } },
  )
  // Converted only if present, since `toVideoRecord` would turn a missing video into an empty
  // record that looks like a found one.
  return reply.object ? toVideoRecord(reply.object) : undefined
}

export async function saveOrUpdateVideo(video: VideoRecord, ticket: SaveTicket) {
  const path = `${VIDEOS}/saveOrUpdateVideo.ac`
  const reply = await diraServices.post<Envelope<VideoRecord>>(path, video, { ticket })
  // If the reply brings no record, the video that was sent is returned, without anything the back
  // end may have assigned.
  return toVideoRecord(accepted(reply) ?? video)
}
