/*
 * Manages the media of a post in the form: choosing, ordering, removing and viewing. The post
 * itself holds the state, with pictures and video in separate lists, and the displayed items are
 * derived from both with the video in front. Choosing anew replaces the pictures and adds the
 * goods that belong to newly chosen media.
 */
import { computed } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { go, withSpinner } from '@/foundation/platform'
import { type ViewedItem, viewPictures } from '@/foundation/services'
import { openVideoPlayer, VideoState } from '@/foundation/services/video/playVideo'
import { getGoodsOfMediaList, getVideo } from '../api'
import { mediaOfPost } from '../media/mediaActions'
import { isMedia, toPostPicture, toPostVideo, withGoods } from '../rules/posts'
import type { PostInfo, PostStart, PostVideo } from '../types'

/**
 * Items that are not library media, or that have no id, are skipped, as no goods can be looked up
 * for them.
 */
export const mediaIdsOf = ({ imgsList = [], videoList }: PostStart) =>
  [...imgsList, videoList].flatMap((item) => (item && isMedia(item) && item.id) || [])

/** A post can do without them, so a failure adds none. */
export const relatedGoodsOf = async (mediaIds: number[]) =>
  (mediaIds.length > 0 && (await unlessFailed(getGoodsOfMediaList(mediaIds)))) || []

/** The library's list tells no covers. A post without one has no picture on its card. */
export async function withCover(video: PostVideo): Promise<PostVideo> {
  const { videoId, titleImgUrl } = video
  // The record is fetched only when the cover is missing, and if that fails the video is kept
  // without one.
  const record = videoId && !titleImgUrl ? await unlessFailed(getVideo(videoId)) : undefined
  return record?.titleImgUrl ? { ...video, titleImgUrl: record.titleImgUrl } : video
}

export function usePostMedia(post: PostInfo) {
  async function take(chosen: PostStart) {
    // Must be read before the pictures are replaced below, or no picture would count as new.
    const before = post.postAlbumVOList.map(({ mediaId }) => mediaId)
    const video = chosen.videoList && toPostVideo(chosen.videoList)
    post.postAlbumVOList = (chosen.imgsList ?? []).map(toPostPicture)
    // The post's own record of its video has the cover.
    if (video?.videoId !== post.shopPostVideoVOList[0]?.videoId) {
      // Also clears the list when the new choice has no video but the post had one.
      post.shopPostVideoVOList = video ? [video] : []
    }
    const added = mediaIdsOf(chosen).filter((id) => !before.includes(id))
    const videos = Promise.all(post.shopPostVideoVOList.map(withCover))
    const [goods, covered] = await withSpinner(Promise.all([relatedGoodsOf(added), videos]))
    post.postGoodsVOList = withGoods(post.postGoodsVOList, goods)
    post.shopPostVideoVOList = covered
  }

  const backAndChoosePic = () =>
    go('eventmenu.brdShopPhotoAlbumGalleryRelease', {
      fromOtherImgsList: post.postAlbumVOList,
      fromOtherVideoList: post.shopPostVideoVOList,
      onChosen: take,
    })

  const items = computed(() => mediaOfPost(post.postAlbumVOList, post.shopPostVideoVOList))

  /** The video stays in front. */
  function move(from: number, to: number) {
    const { postAlbumVOList: pictures, shopPostVideoVOList: videos } = post
    // Positions count the video too, so a position below the number of videos is the video, which
    // does not move.
    if (from < videos.length) return
    // The inner splice takes the picture out before the outer one puts it in. With one video and
    // pictures A, B, C, moving 3 to 1 takes C from index 2 and inserts it at 0, giving C, A, B. A
    // target of 0 also ends at the front of the pictures.
    pictures.splice(Math.max(0, to - videos.length), 0, ...pictures.splice(from - videos.length, 1))
  }

  function remove({ url, videoUrl }: ViewedItem) {
    // Having a videoUrl is what marks the video. Pictures are matched by address, so two with the
    // same address go together.
    if (videoUrl !== undefined) post.shopPostVideoVOList = []
    else post.postAlbumVOList = post.postAlbumVOList.filter(({ imgUrl }) => imgUrl !== url)
  }

  function view(item: ViewedItem) {
    // In a viewed item url is the picture or cover and videoUrl the video, so the names are
    // swapped for the player.
    const { url: titleImgUrl, videoUrl: url } = item
    return url === undefined
      ? viewPictures({ items: items.value, index: items.value.indexOf(item) })
      : openVideoPlayer({ video: { url, titleImgUrl, videoState: VideoState.normal } })
  }

  return { items, backAndChoosePic, move, remove, view }
}
