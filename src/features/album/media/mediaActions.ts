/*
 * Common media actions for the library, the posts and the pickers: upload, save to the phone and
 * share. Uploads mark the media lists stale so that they load again. Sharing first settles the
 * target and then hands it to a callback, which lets callers send one picture or many the same
 * way.
 */
import { device } from '@/foundation/core/device'
import { markStale, toastShow } from '@/foundation/platform'
import {
  addPictures,
  type LibraryPicture,
  type PictureSource,
  saveImageToAlbum,
  type ViewedItem,
  type ViewerAction,
} from '@/foundation/services'
import { downPictureQuality, getAlbummType } from '@/foundation/services/pictures/addresses'
import { WatermarkUse } from '@/foundation/services/pictures/watermark'
import { saveVideoToAlbum } from '@/foundation/services/video/saveVideo'
import {
  type PictureTarget,
  sendPictures,
  shareToChosen,
} from '@/foundation/services/sharing/sheet/targets'
import type { PostPicture, PostVideo } from '../types'

export async function uploadToAlbum(source: PictureSource, max: number): Promise<LibraryPicture[]> {
  if (max < 1) toastShow('已达图片数量上限,无法上传更多图片')
  const uploaded = await addPictures({ module: 'goodsAlbum', source, max })
  // An upload that brought nothing leaves the lists as they are.
  if (uploaded.length > 0) markStale('albumMedia')
  return uploaded
}

/** Saves the pictures to the phone, then the video. Answers whether all were saved. */
export async function downloadPhotos(imgUrls: string[], videoUrl?: string): Promise<boolean> {
  // Empty addresses are dropped first, so a list of nothing else counts as no pictures.
  const pictures = imgUrls.filter(Boolean).map((url) => downPictureQuality(url))
  if (pictures.length === 0 && !videoUrl) {
    toastShow('请选择要下载的内容！')
    return false
  }
  const arePicturesSaved = pictures.length === 0 || (await saveImageToAlbum(pictures))
  // The video is tried even when saving the pictures failed, because their result is looked at
  // last. Pictures failed and video saved gives false.
  return (!videoUrl || (await saveVideoToAlbum(videoUrl))) && arePicturesSaved
}

/**
 * Only the first video is taken; an empty list makes it undefined, and the pictures are saved
 * alone.
 */
export const downloadPost = (pictures: PostPicture[], [video]: PostVideo[]) =>
  downloadPhotos(
    pictures.map(({ imgUrl }) => imgUrl),
    video?.videoUrl,
  )

/** iOS brings a choice of its own. */
export async function shareToPictureTarget(share: (to: PictureTarget) => unknown): Promise<void> {
  // On iOS the callback runs at once with 'friend', without the list of targets shown elsewhere.
  await (device.platform === 'ios'
    ? share('friend')
    : shareToChosen(['friend', 'Timeline', 'qq'], share))
}

function multiPictureSharing(url: string, to: PictureTarget) {
  const picture = getAlbummType(url, 'albumxlarge', { setting: WatermarkUse.download })
  return sendPictures([picture], to, undefined, '正在初始化图片，请稍等...')
}

export const SHARE_PICTURE: ViewerAction = {
  text: '分享',
  icon: 'share-o',
  // The address comes from the item being viewed, so this one action can be shared by all
  // pictures.
  run: (_viewer, { url }) => shareToPictureTarget((to) => multiPictureSharing(url, to)),
}

/** A post's video stands before its pictures. */
export const mediaOfPost = (pictures: PostPicture[], videos: PostVideo[]): ViewedItem[] => [
  ...videos.map(({ titleImgUrl, videoUrl }) => ({ url: titleImgUrl, videoUrl })),
  ...pictures.map(({ imgUrl }) => ({ url: imgUrl, actions: [SHARE_PICTURE] })),
]
