import type { LibraryPicture } from '@/foundation/services'
import { showAlert, toastShow, withSpinner } from '@/foundation/platform'
import {
  type MediaOwner,
  relatePicture,
  relateVideo,
  setAlbumShowOrder,
  setPreviewImg,
} from '../../api/media'
import { type SkuDraft, skusOf } from '../../rules/draft/goodsDraft'
import {
  inOrderOf,
  isVideo,
  picturesOf,
  UNRELATED,
  withCover,
  withPicture,
  withVideo,
} from '../../rules/draft/mediaList'
import { markGoodsStale } from '../../staleMarks'
import type { MediaItem } from '../../types'
import type { GoodsEditor } from '../editor'

type Change = (media: MediaItem[]) => MediaItem[]

/** One media list of the editor: of a SKU, of the goods item's main pictures, or one for a batch. */
export interface Album {
  media: () => MediaItem[]
  change: (change: Change) => void
  /** Where the back end holds this list, it hears of new pictures and of the cover at once. */
  stored?: { owner: MediaOwner; change: (change: Change) => void }
}

function albumIn<Key extends string>(holder: Record<Key, MediaItem[]>, key: Key): Album {
  return { media: () => holder[key], change: (change) => (holder[key] = change(holder[key])) }
}

function storedAs(owner: MediaOwner, spuId: number, copy: Album): Album['stored'] {
  return {
    owner,
    change(change) {
      copy.change(change)
      markGoodsStale({ spuId, change: 'updated' })
    },
  }
}

export const looseAlbum = (holder: Pick<SkuDraft, 'imgList'>) => albumIn(holder, 'imgList')

export function skuAlbum({ stored }: GoodsEditor, sku: SkuDraft): Album {
  const twin = stored && skusOf(stored).find(({ id }) => id === sku.id)
  if (!stored?.spuId || !twin?.id) return looseAlbum(sku)
  return {
    ...looseAlbum(sku),
    stored: storedAs({ goodsId: twin.id }, stored.spuId, looseAlbum(twin)),
  }
}

/** The pictures of the goods item as a whole. */
export function mainAlbum(editor: GoodsEditor): Album {
  const { draft, stored } = editor
  if (!draft.multSpecIsOpen) return skuAlbum(editor, draft.single)
  const album = albumIn(draft, 'imgSpList')
  if (!stored?.spuId || !stored.multSpecIsOpen) return album
  const { spuId } = stored
  return { ...album, stored: storedAs({ spuId }, spuId, albumIn(stored, 'imgSpList')) }
}

function changeBoth(album: Album, change: Change): void {
  album.change(change)
  album.stored?.change(change)
}

export async function selPreview(album: Album, item: MediaItem): Promise<void> {
  if (isVideo(item)) return toastShow('视频无法设置为主图')
  const asCover: Change = (media) => withCover(media, item.imgId)
  if (!album.stored || item.id === UNRELATED) return album.change(asCover)
  await withSpinner(setPreviewImg(album.stored.owner, item))
  changeBoth(album, asCover)
}

/** The first picture of a list becomes its cover. One that it holds is not related again. */
export async function addToAlbum(album: Album, pictures: LibraryPicture[]): Promise<void> {
  for (const picture of pictures) {
    const { id: imgId, mediaId, name, url } = picture
    if (album.media().some((item) => item.imgId === imgId)) continue
    const id = album.stored ? await relatePicture(album.stored.owner, picture) : UNRELATED
    const item = { id, imgId, mediaId, name, url }
    changeBoth(album, (media) => withPicture(media, item))
    if (picturesOf(album.media()).length === 1) await selPreview(album, item)
  }
}

/** Only a SKU's video can be related at once. That of the main pictures goes with the save. */
export async function setVideo(album: Album, video: MediaItem): Promise<void> {
  const owner = album.stored?.owner
  const asFirst: Change = (media) => withVideo(media, video)
  if (!owner || 'spuId' in owner) return album.change(asFirst)
  const isRelated = album.media().some((item) => isVideo(item) && item.id === video.id)
  if (!isRelated) await relateVideo(owner.goodsId, video)
  changeBoth(album, asFirst)
}

/** With a refusal the new order stays in the editor, and goes with the next save. */
export async function saveSortGoodsImgsByGoodEdit(
  album: Album,
  sorted: MediaItem[],
): Promise<void> {
  const inOrder: Change = (media) => inOrderOf(media, sorted)
  album.change(inOrder)
  if (!album.stored) return
  const { statusCode, content } = await withSpinner(setAlbumShowOrder(album.stored.owner, sorted))
  if (statusCode === 1) album.stored.change(inOrder)
  else await showAlert(content ? `图片排序失败,${content}` : '图片排序失败')
}
