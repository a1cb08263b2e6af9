import {
  accepted,
  diraServices,
  type Envelope,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type {
  AlbumMedia,
  MediaQuery,
  PostGoods,
  PostInfo,
  PostPicture,
  PostQuery,
  PostRow,
  PostVideo,
  VideoRecord,
  ViewSummary,
} from './types'

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    albumMedia: undefined
    albumPosts: undefined
    /** It stands at the top of the feed. */
    newAlbumPost: undefined
  }
}

const POSTS = '/admin/inner/shoppost'
const VIDEOS = '/admin/shop/wechat/video'
const MEDIA_PAGE_SIZE = 48
const POST_PAGE_SIZE = 10

async function pageOf<Wire, Row>(
  page: number,
  request: Promise<Sent<RowsPage<Wire>>>,
  toRow: (sent: Sent<Wire>) => Row,
): Promise<RowsPage<Row>> {
  const { rows, total } = unlessRefused(await request)
  return { rows: (rows ?? []).map(toRow), page, total: total ?? 0 }
}

const mediaIdsParam = (ids: number[]) => ids.map((id) => `mediaIds=${id}`).join('&')

const BLANK_MEDIA: AlbumMedia = {
  ...{ id: 0, type: 'image', url: '', sourceId: 0, createTime: 0, name: '' },
  ...{ referShopPostCount: 0, referGoodsCount: 0 },
}

export function getMediaPage(page: number, query: MediaQuery) {
  const params = { page, pageSize: MEDIA_PAGE_SIZE }
  return pageOf<AlbumMedia, AlbumMedia>(
    page,
    diraServices.post('/file/media/selectMediaList.ac', query, { params }),
    (sent) => filled(BLANK_MEDIA, sent),
  )
}

export async function deleteMediaList(ids: number[]): Promise<void> {
  const path = `/file/media/deleteMediaList.ac?${mediaIdsParam(ids)}`
  accepted(await diraServices.post<Envelope>(path, {}))
}

/** Goods that were found from media have `id` and `name`; those of a post, the longer names. */
type SentGoods = PostGoods & { id: number; name: string }

const toGoods = (sent: Sent<SentGoods>): PostGoods => ({
  goodsId: sent.goodsId ?? sent.id ?? 0,
  goodsSn: sent.goodsSn ?? '',
  goodsName: sent.goodsName ?? sent.name ?? '',
  imgUrl: sent.imgUrl ?? '',
})

export function getGoodsOfMedia(page: number, mediaId: number) {
  const params = { page, pageSize: MEDIA_PAGE_SIZE, mediaId }
  return pageOf<SentGoods, PostGoods>(
    page,
    diraServices.post('/admin/inner/goods/selectGoodsListByMediaId.ac', {}, { params }),
    toGoods,
  )
}

export async function getGoodsOfMediaList(ids: number[]): Promise<PostGoods[]> {
  const path = `/admin/inner/goods/selectGoodsListByMediaIdList.ac?page=0&pageSize=${MEDIA_PAGE_SIZE}`
  type Reply = Sent<Envelope<SentGoods[]>>
  const reply = await diraServices.post<Reply>(`${path}&${mediaIdsParam(ids)}`, {})
  return (reply.object ?? []).map(toGoods)
}

const toPicture = (sent: Sent<PostPicture>) => filled<PostPicture>({ imgId: 0, imgUrl: '' }, sent)

const toVideo = (sent: Sent<PostVideo>) =>
  filled<PostVideo>({ videoId: 0, videoUrl: '', titleImgUrl: '' }, sent)

/** Makes a goods picture one of the album. The cloud takes its address as it is, not encoded. */
export async function uploadSpuImage(imgUrl: string): Promise<PostPicture | undefined> {
  const path = `/admin/inner/v2/goods/uploadSpuImage.ac?imgUrl=${imgUrl}`
  const { object } = await diraServices.get<Sent<Envelope<PostPicture>>>(path)
  return object ? toPicture(object) : undefined
}

const BLANK_POST = { content: '', status: 1, visibleLevel: 0 } as const

const toRow = (sent: Sent<PostRow>): PostRow => ({
  ...filled<Omit<PostRow, `shop${string}`>>({ ...BLANK_POST, id: 0, createTime: 0 }, sent),
  shopPostAlbumVOList: (sent.shopPostAlbumVOList ?? []).map(toPicture),
  shopPostVideoVOList: (sent.shopPostVideoVOList ?? []).map(toVideo),
})

export function getShopPostList(
  page: number,
  search: Partial<PostQuery>,
  pageSize = POST_PAGE_SIZE,
) {
  const params = { page, pageSize }
  return pageOf<PostRow, PostRow>(
    page,
    diraServices.post(`${POSTS}/getShopPostList.ac`, search, { params }),
    toRow,
  )
}

const askAboutPost = async <Payload>(action: string, postId: number) =>
  accepted(
    await diraServices.post<Envelope<Payload>>(`${POSTS}/${action}.ac`, undefined, {
      params: { postId },
    }),
  )

export async function getOneShopPost(postId: number): Promise<PostInfo> {
  const sent = await askAboutPost<Sent<PostInfo> | null>('getOneShopPost', postId)
  return {
    postVO: filled<PostInfo['postVO']>({ ...BLANK_POST, id: postId }, sent?.postVO),
    postAlbumVOList: (sent?.postAlbumVOList ?? []).map(toPicture),
    shopPostVideoVOList: (sent?.shopPostVideoVOList ?? []).map(toVideo),
    postGoodsVOList: (sent?.postGoodsVOList ?? []).map(toGoods),
    shopPostVisableClientItemVOList: (sent?.shopPostVisableClientItemVOList ?? []).map((item) =>
      filled({ clientItemId: 0, clientItemName: '' }, item),
    ),
  }
}

export const closePost = (postId: number) => askAboutPost<unknown>('closePost', postId)
export const openPost = (postId: number) => askAboutPost<unknown>('openPost', postId)
export const deletePostInfo = (postId: number) => askAboutPost<unknown>('deletePostInfo', postId)

/** Gives the post's id. */
export async function savePost(post: PostInfo, ticket: SaveTicket): Promise<number | undefined> {
  type Reply = Envelope<Sent<PostInfo> | null>
  const reply = await diraServices.post<Reply>(`${POSTS}/saveOrUpdatePost.ac`, post, { ticket })
  return accepted(reply)?.postVO?.id ?? post.postVO.id
}

interface ViewPeriod {
  beginTime: number
  endTime: number
}

const NO_VIEWS: ViewSummary = { postViewCount: 0, viewClientCount: 0 }

export async function getAlbumViews(period: ViewPeriod): Promise<ViewSummary> {
  const path = `${POSTS}/getCidShopPostSummaryReportInfo.ac`
  const reply = await diraServices.post<Envelope<Sent<ViewSummary> | null>>(path, period)
  return filled(NO_VIEWS, accepted(reply))
}

export async function getPostViews(shopPostId: number, period: ViewPeriod): Promise<ViewSummary> {
  const reply = await diraServices.post<Sent<RowsPage<ViewSummary>>>(
    `${POSTS}/getShopPostViewInfo.ac?page=0`,
    { ...period, searchType: 3, shopPostId },
  )
  return filled(NO_VIEWS, unlessRefused(reply).rows?.[0])
}

/** What the app does not know of a video stays in its record, and goes back with the save. */
const toVideoRecord = (sent?: Sent<VideoRecord> | null) =>
  filled<VideoRecord>({ name: '', ossVideoId: '', titleImgUrl: '', state: 0 }, sent)

export async function getVideo(id: number): Promise<VideoRecord | undefined> {
  type Reply = Sent<RowsPage<VideoRecord>>
  const reply = await diraServices.postEncode<Reply>(`${VIDEOS}/getVideoList.ac`, { page: 1, id })
  const sent = reply.rows?.[0]
  return sent && toVideoRecord(sent)
}

export const getVideoPage = (page: number): Promise<RowsPage<VideoRecord>> =>
  pageOf<VideoRecord, VideoRecord>(
    page,
    diraServices.postEncode(`${VIDEOS}/getVideoList.ac`, { page }),
    toVideoRecord,
  )

/** Nothing while the back end has not heard of the upload. */
export async function getVideoByOssVideoId(ossVideoId: string): Promise<VideoRecord | undefined> {
  const reply = await diraServices.postEncode<Sent<Envelope<VideoRecord>> | null>(
    `${VIDEOS}/getVideoByOssVideoId.ac`,
    {},
    { params: { ossVideoId } },
  )
  return reply?.object ? toVideoRecord(reply.object) : undefined
}

export async function saveOrUpdateVideo(video: VideoRecord, ticket: SaveTicket) {
  type Reply = Envelope<Sent<VideoRecord> | null>
  const path = `${VIDEOS}/saveOrUpdateVideo.ac`
  return toVideoRecord(accepted(await diraServices.post<Reply>(path, video, { ticket })) ?? video)
}
