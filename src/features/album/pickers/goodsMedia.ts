/*
 * Lets the goods form choose media from the album and edit videos, translating the album's rows
 * into the form's own shape. The library's row and the video's record each hold only part of what
 * a goods video needs: the row has the media id, the record has cover and length. The two are
 * joined through the row's sourceId, which equals the record's id.
 */
import type { AlbumForGoods } from '@/domain/goods/albumForGoods'
import type { MediaItem } from '@/domain/goods/types'
import { unlessFailed } from '@/foundation/core/http'
import { identified } from '@/foundation/core/http/identified'
import { defineWindow, go, toastShow, whileHere, withSpinner } from '@/foundation/platform'
import { getMediaPage, getVideo } from '../api'
import type { AlbumMedia, VideoRecord } from '../types'

const openChooser = defineWindow(() => import('./AlbumChooser.vue'))

/** The library's row has neither cover nor length. */
const toGoodsVideo = (
  { id, sourceId, url, name }: AlbumMedia & { id: number },
  record?: VideoRecord,
): MediaItem => ({
  id,
  sourceId,
  name,
  type: 'video',
  videoUrl: url,
  url: record?.titleImgUrl ?? '',
  duration: record?.duration,
})

/** A video's record does not tell its media id. One that was just uploaded is among the newest. */
async function findNewVideo(record: VideoRecord): Promise<MediaItem | undefined> {
  // Only the first page of videos is searched, and a video that is not on it gives undefined.
  const { rows } = await getMediaPage(1, { type: 'video' })
  const media = rows.find(({ sourceId }) => sourceId === record.id)
  return media && toGoodsVideo(identified(media, 'id'), record)
}

export default {
  async choose(freePlaces, options) {
    // A chooser closed without a choice counts as no pictures and no video.
    const { pictures = [], video } = (await openChooser({ freePlaces, ...options })) ?? {}
    return {
      pictures: pictures.flatMap(({ id: mediaId, sourceId: id, name, url }) =>
        id && mediaId ? { id, mediaId, name, url } : [],
      ),
      video:
        video &&
        toGoodsVideo(
          identified(video, 'id'),
          video.sourceId ? await withSpinner(unlessFailed(getVideo(video.sourceId))) : undefined,
        ),
    }
  },

  async editVideo(item, onSaved) {
    const video = item && (await whileHere(getVideo(item.sourceId ?? item.videoId ?? 0)))
    // Without an item the editor opens empty for a new video; only an item whose record is not
    // found ends here.
    if (item && !video) return toastShow('未查询到相关视频!')
    await go('eventmenu.brdVideoEdit', {
      video,
      async onSaved(record) {
        const { name, titleImgUrl: url } = record
        // The same record keeps the goods item with its media id, and only name and cover are
        // renewed. Any other record is a new video whose media id must be looked up.
        const isSame = item && record.id === video?.id
        const saved = isSame ? { ...item, name, url: url ?? item.url } : await findNewVideo(record)
        await (saved ? onSaved(saved) : toastShow('视频已保存，请从云相册选择它'))
      },
    })
  },
} satisfies AlbumForGoods
