import type { MediaItem } from '../../types'

export const MAX_PICTURES = 9

/** The relation id of a picture that only the next save will join to its goods. */
export const UNRELATED = -1

export function isVideo(item: MediaItem): boolean {
  const marks = [item.videoId, item.videoUrl, item.titleImgUrl, item.duration, item.videoDuration]
  return item.type === 'video' || marks.some((mark) => mark !== undefined)
}

export const picturesOf = (media: MediaItem[]) => media.filter((item) => !isVideo(item))

/** For the viewer. A goods item's video is saved only when it can be played. */
export const toViewed = (item: MediaItem) => ({
  url: item.url,
  videoUrl: isVideo(item) ? (item.videoUrl ?? '') : undefined,
})

/** The one video stands first. */
export const withVideo = (media: MediaItem[], video: MediaItem) => [video, ...picturesOf(media)]

export function withCover(media: MediaItem[], imgId?: number): MediaItem[] {
  return media.map((item) =>
    isVideo(item) ? item : { ...item, type: item.imgId === imgId ? 1 : undefined },
  )
}

export function withPicture(media: MediaItem[], picture: MediaItem): MediaItem[] {
  return media.some((item) => item.imgId === picture.imgId) ? media : [...media, picture]
}

/** When the cover goes, the first picture takes its place. */
export function withoutItem(media: MediaItem[], gone: MediaItem): MediaItem[] {
  const left = media.filter((item) => item !== gone)
  return gone.type === 1 ? withCover(left, picturesOf(left)[0]?.imgId) : left
}

/** The video stays in front, and pictures that `sorted` does not name go to the end. */
export function inOrderOf(media: MediaItem[], sorted: MediaItem[]): MediaItem[] {
  const pictures = picturesOf(media)
  const named = sorted.flatMap(({ imgId }) => pictures.filter((item) => item.imgId === imgId))
  return [...media.filter(isVideo), ...named, ...pictures.filter((item) => !named.includes(item))]
}
