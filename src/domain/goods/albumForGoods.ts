import { offered } from '@/foundation/platform'
import type { LibraryPicture } from '@/foundation/services'
import type { MediaItem } from './types'

/** What the cloud album does for the goods editor. */
export interface AlbumForGoods {
  choose(
    freePlaces: number,
    options?: { picturesOnly?: boolean; usedIds?: readonly number[] },
  ): Promise<{ pictures: LibraryPicture[]; video?: MediaItem }>
  /** Without a video, it uploads one. */
  editVideo(video: MediaItem | undefined, onSaved: (video: MediaItem) => unknown): Promise<void>
}

export const albumForGoods = async () => (await offered('albumForGoods')[0]?.())?.default
