import { computed } from 'vue'
import type { PictureSource } from '@/foundation/services'
import { useFilters, useTicks } from '@/foundation/widgets'
import { byType } from '../rules/media'
import type { AlbumMedia, MediaQuery, PostPicture } from '../types'
import { uploadToAlbum } from './mediaActions'
import { REFER_FILTERS, type ReferFilters } from './referFilters'
import { useMediaList } from './useMediaList'

/** An item that is known from elsewhere than the library's list. */
export const knownMedia = (
  known: Pick<AlbumMedia, 'id' | 'type' | 'sourceId' | 'url'>,
): AlbumMedia => ({ name: '', ...known })

export const mediaOfPicture = ({ mediaId, imgId, imgUrl }: PostPicture) =>
  knownMedia({ id: mediaId, type: 'image', sourceId: imgId, url: imgUrl })

/**
 * Pictures and at most one video, in the order of ticking. What is `chosen` at the start stays so
 * whether or not its page is ever loaded.
 */
export function useMediaChoice(chosen: AlbumMedia[] = [], type?: MediaQuery['type']) {
  const filters = useFilters<ReferFilters>(
    () => ({}),
    () => REFER_FILTERS,
  )
  const list = useMediaList(() => ({ ...filters.values.value, type }))
  const ticks = useTicks(list)
  ticks.set(chosen)
  const pictures = computed(() => byType(ticks.selected.value).pictures)
  const video = computed(() => byType(ticks.selected.value).videos[0])

  function toggle(item: AlbumMedia) {
    if (item.type === 'video' && video.value && !ticks.has(item)) ticks.toggle(video.value)
    ticks.toggle(item)
  }

  /** What arrives is ticked. Answers whether anything did. */
  async function upload(source: PictureSource, max: number): Promise<boolean> {
    const uploaded = await uploadToAlbum(source, max)
    ticks.add(
      uploaded.map(({ id, mediaId, url }) =>
        knownMedia({ id: mediaId, type: 'image', sourceId: id, url }),
      ),
    )
    return uploaded.length > 0
  }

  const count = computed(() => ticks.selected.value.length)
  return {
    filters,
    isNarrowed: computed(() => filters.count.value > 0),
    list,
    selection: { has: ticks.has, toggle },
    add: ticks.add,
    pictures,
    video,
    count,
    upload,
  }
}
