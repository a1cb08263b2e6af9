/*
 * Reads, relates, orders and marks as preview the pictures and videos of a SKU or of a goods item
 * with specs, and pages through and deletes the image history. Where an owner is passed, the
 * presence of a `spuId` key picks the endpoint and sometimes the shape of the request too. Replies
 * are checked here and turned into plain results, except in `setAlbumShowOrder`, which hands its
 * reply on unchecked.
 */
import { UNRELATED } from '../rules/draft/mediaList'
import type { MediaLists } from '../types/wire'
import { toMediaList } from './records'
import type { LibraryPicture } from '@/foundation/services/pictures/types'
import {
  accepted,
  diraServices,
  type Envelope,
  givenFields,
  pageOf,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import type { MediaItem } from '../types'

/** Whose pictures they are: a SKU's, or the main pictures of a goods item with specs. */
export type MediaOwner = { goodsId: number } | { spuId: number }

/** The lists stand at the top level. A refusal must not pass for goods without pictures. */
async function readMedia(path: string, params: MediaOwner): Promise<MediaItem[]> {
  type Reply = MediaLists & { statusCode: number; content: string }
  const reply = await diraServices.post<Reply>(path, undefined, { params })
  // Bare lists without a status skip the check. The result of `accepted` is dropped because the
  // lists stand beside the status, not in a payload.
  if (reply.statusCode != null) accepted(reply, '图片加载失败')
  return toMediaList(reply)
}

export const getGoodsMedia = (goodsId: number) =>
  readMedia('/admin/inner/goods/goodsMedias.ac', { goodsId })

/** The main pictures of a goods item with specs. */
export const getSpuMedia = (spuId: number) =>
  readMedia('/admin/inner/goods/goodsMediasBySpu.ac', { spuId })

/** Gives the id of the new relation. */
export async function relatePicture(owner: MediaOwner, { id: imgId, mediaId }: LibraryPicture) {
  type Reply = Envelope<{ id: number }>
  // The two endpoints name the picture differently: the first takes `mediaId` in the body, the
  // second the library picture's own `id` as `imgId` in the query.
  const request =
    'spuId' in owner
      ? diraServices.post<Reply>('/admin/inner/goods/relateSpuMedia.ac', { ...owner, mediaId })
      : diraServices.post<Reply>('/admin/inner/goods/album/relateAlbum.ac', undefined, {
          params: { ...owner, imgId },
        })
  // An accepted reply without an id gives `UNRELATED` instead of an error, so a caller must expect
  // that value.
  return accepted(await request)?.id ?? UNRELATED
}

export async function relateVideo(goodsId: number, { id: mediaId, sourceId }: MediaItem) {
  const body = { sourceId, type: 'video', goodsId, mediaId }
  accepted(await diraServices.post<Envelope>('/admin/inner/goods/relateMedia.ac', body))
}

export async function setPreviewImg(owner: MediaOwner, { imgId, url }: MediaItem): Promise<void> {
  const path =
    'spuId' in owner
      ? '/admin/inner/goods/album/setSpuPreviewImg.ac'
      : '/admin/inner/goods/album/setPreviewImg.ac'
  // This endpoint calls the SKU's id `goodId`, so the owner cannot simply be spread: `{ goodsId: 7
  // }` goes out as `goodId: 7`.
  const form = { imgId, imgUrl: url, ...('spuId' in owner ? owner : { goodId: owner.goodsId }) }
  accepted(await diraServices.postEncode<Envelope>(path, givenFields(form)))
}

/** The whole reply, because a refusal is told in words of its own. */
export function setAlbumShowOrder(owner: MediaOwner, pictures: MediaItem[]) {
  const path =
    'spuId' in owner
      ? '/admin/inner/goods/album/setSpuAlbumShowOrder.ac'
      : '/admin/inner/goods/album/setAlbumShowOrder.ac'
  // The array's order is what gets saved. `showOrder` counts from 0 and comes after the spread, so
  // it replaces any older position; the caller's items stay unchanged.
  const ordered = pictures.map((picture, showOrder) => ({ ...picture, showOrder }))
  return diraServices.post<Envelope>(path, ordered)
}

export async function getImgHistoryPage(page: number): Promise<RowsPage<LibraryPicture>> {
  const path = '/admin/file/img/hisImagineList.ac'
  const reply = await diraServices.postEncode<RowsPage<LibraryPicture>>(path, { page })
  const blank = { id: 0, mediaId: 0, name: '', url: '' }
  return pageOf(unlessRefused(reply), (sent) => filled<LibraryPicture>(blank, sent))
}

export async function delHisImagine(imgId: number): Promise<void> {
  const path = '/admin/file/img/delHisImagine.ac'
  accepted(await diraServices.post<Envelope>(path, undefined, { params: { imgId } }))
}
