/*
 * Holds the limits of a post and turns whatever a screen hands over into the shape a post is
 * stored in. `newPost` is the main path: it brings pictures, video and goods to one form, drops
 * repeats and cuts to the limit. The text helpers share one way of counting, so the counter and
 * the cut agree. The functions keep no state, and times are compared with a `now` that the caller
 * gives.
 */
import { uniqueArray } from '@/foundation/core/collections/collections'
import { DAY, HOUR, MINUTE } from '@/foundation/core/time/clock'
import type {
  AlbumMedia,
  HandedPicture,
  HandedVideo,
  PostGoods,
  PostInfo,
  PostPicture,
  PostStart,
  PostVideo,
  RelationGoods,
} from '../types'

/**
 * Pictures and the video share these places.
 */
export const MAX_POST_MEDIA = 9
export const MAX_POST_TEXT = 300

/** In the order of their levels. */
export const VISIBLE_LEVELS = [
  { level: 0, text: '所有人可见' },
  { level: 1, text: '仅会员可见', note: '注册客户可见' },
  { level: 2, text: '仅指定客户分类可见' },
  { level: 3, text: '仅分享可见', note: '仅能从分享链接查看' },
] as const

/** A line feed counts 2. */
const unitsOf = (text: string) => text.replace(/\n/g, '  ').length

/**
 * Capped for display: 299 signs and a line feed make 301 units and read as 300.
 */
export const textLength = (text: string) => Math.min(unitsOf(text), MAX_POST_TEXT)

/** As much of the text as a post holds, without cutting an emoji in two. */
export function withinLimit(text: string): string {
  // Spreading goes by code point, so a surrogate pair stays whole. `left` never grows again: once
  // a sign does not fit, it is negative and everything after is dropped too, even a shorter sign.
  let left = MAX_POST_TEXT
  return [...text].filter((sign) => (left -= unitsOf(sign)) >= 0).join('')
}

export function formatMsgTime(time: number, now: number): string {
  const age = now - time
  // Upper bounds are inclusive, so exactly one hour reads as 60 minutes. A time ahead of `now`
  // gives a negative age, which `Math.max` lifts to 1.
  if (age <= HOUR) return `${Math.max(1, Math.floor(age / MINUTE))}分钟前`
  if (age <= DAY) return `${Math.floor(age / HOUR)}小时前`
  if (age <= 15 * DAY) return `${Math.floor(age / DAY)}天前`
  const date = new Date(time)
  const year = date.getFullYear() === new Date(now).getFullYear() ? '' : `${date.getFullYear()}-`
  // Parts are not padded: seven past nine reads 9:7.
  return `${year}${date.getMonth() + 1}-${date.getDate()} ${date.getHours()}:${date.getMinutes()}`
}

/** A goods picture may have a `type` too, but a number. Its `id` is that of its relation. */
export const isMedia = (item: HandedPicture | HandedVideo): item is AlbumMedia =>
  'type' in item && (item.type === 'image' || item.type === 'video')

export function toPostPicture(picture: HandedPicture): PostPicture {
  if (isMedia(picture)) {
    return { imgId: picture.sourceId, imgUrl: picture.url, mediaId: picture.id }
  }
  const { imgId, imgUrl, url, mediaId } = picture
  return { imgId, imgUrl: imgUrl || url || '', mediaId }
}

export const toPostVideo = (video: HandedVideo): PostVideo => ({
  videoId: video.videoId ?? video.sourceId,
  videoUrl: video.videoUrl ?? video.url ?? '',
  titleImgUrl: video.titleImgUrl ?? '',
})

function goodsOf(related?: RelationGoods): PostGoods[] {
  // The listed SKUs stand in for the goods that holds them. Without any, that goods is used
  // itself, and a missing `related` is dropped below for having no `goodsId`.
  const named = related?.skuRelationGoodsList?.length ? related.skuRelationGoodsList : [related]
  return named.flatMap((goods) => {
    if (!goods?.goodsId) return []
    const { goodsId, goodsSn, goodsName, imgUrl } = goods
    return { goodsId, goodsSn, goodsName, imgUrl }
  })
}

/** The first of each goods number stays. */
export const withGoods = (listed: PostGoods[], more: PostGoods[]) =>
  uniqueArray([...listed, ...more], 'goodsSn')

/** The picture that stands for a post in lists and on cards. */
export const coverOf = ({ postAlbumVOList, shopPostVideoVOList }: PostInfo) =>
  postAlbumVOList[0]?.imgUrl || shopPostVideoVOList[0]?.titleImgUrl

export function newPost(start: PostStart): PostInfo {
  const videos = start.videoList ? [toPostVideo(start.videoList)] : []
  // The order matters: of equal addresses the first stays, and the cut at the end takes from the
  // last list first.
  const handed = [start.imgsSpList, start.imgsList, start.skuGoodsImg].flatMap((list) => list ?? [])
  const pictures = uniqueArray(handed.map(toPostPicture), 'imgUrl').filter(({ imgUrl }) => imgUrl)
  return {
    postVO: { content: '', status: 1, visibleLevel: 0 },
    postAlbumVOList: pictures.slice(0, MAX_POST_MEDIA - videos.length),
    shopPostVideoVOList: videos,
    postGoodsVOList: withGoods([], goodsOf(start.relationGoodsList)),
    shopPostVisableClientItemVOList: [],
  }
}
