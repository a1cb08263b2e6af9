import type { LibraryPicture } from '@/foundation/services/pictures/types'
import { accepted, diraServices, type Envelope, type RowsPage } from '@/foundation/core/http'
import type { MediaItem } from '../types'

/** Whose pictures they are: a SKU's, or the main pictures of a goods item with specs. */
export type MediaOwner = { goodsId: number } | { spuId: number }

type LoadedItem = MediaItem & { goodsId?: number }

interface MediaReply {
  statusCode?: number
  content?: string
  goodsAlbumList?: LoadedItem[]
  goodsVideoList?: LoadedItem[]
  albumSpuVOList?: LoadedItem[]
  videoSpuVOList?: LoadedItem[]
}

/** Its lists stand at the top level. A refusal must not pass for a goods item without pictures. */
async function readMedia(path: string, params: MediaOwner): Promise<MediaReply> {
  const reply = await diraServices.post<MediaReply>(path, undefined, { params })
  const { statusCode = 1, content = '' } = reply
  return accepted({ statusCode, content, object: reply }, '图片加载失败')
}

function toMediaList(pictures: MediaItem[] = [], videos: MediaItem[] = []): MediaItem[] {
  const video = videos.slice(0, 1).map((item) => ({ ...item, url: item.titleImgUrl ?? '' }))
  return [...video, ...pictures.filter((picture) => picture.url)]
}

/** The video of a SKU, if it has one, and then its pictures. */
export async function getGoodsMedia(goodsId: number): Promise<MediaItem[]> {
  const reply = await readMedia('/admin/inner/goods/goodsMedias.ac', { goodsId })
  return toMediaList(reply.goodsAlbumList, reply.goodsVideoList)
}

export async function getSpuMedia(spuId: number) {
  const reply = await readMedia('/admin/inner/goods/goodsMediasBySpu.ac', { spuId })
  function ofSku(goodsId?: number): MediaItem[] {
    const isOwn = (item: LoadedItem) => item.goodsId === goodsId
    return toMediaList(reply.albumSpuVOList?.filter(isOwn), reply.videoSpuVOList?.filter(isOwn))
  }
  return { main: toMediaList(reply.goodsAlbumList, reply.goodsVideoList), ofSku }
}

/** Gives the id of the new relation. */
export async function relatePicture(owner: MediaOwner, { id: imgId, mediaId }: LibraryPicture) {
  type Reply = Envelope<{ id: number }>
  const request =
    'spuId' in owner
      ? diraServices.post<Reply>('/admin/inner/goods/relateSpuMedia.ac', { ...owner, mediaId })
      : diraServices.post<Reply>('/admin/inner/goods/album/relateAlbum.ac', undefined, {
          params: { ...owner, imgId },
        })
  return accepted(await request).id
}

export async function setPreviewImg(owner: MediaOwner, { imgId, url }: MediaItem): Promise<void> {
  const path =
    'spuId' in owner
      ? '/admin/inner/goods/album/setSpuPreviewImg.ac'
      : '/admin/inner/goods/album/setPreviewImg.ac'
  const form = { imgId, imgUrl: url, ...('spuId' in owner ? owner : { goodId: owner.goodsId }) }
  accepted(await diraServices.postEncode<Envelope>(path, form))
}

/** The whole reply, because a refusal is told in words of its own. */
export function setAlbumShowOrder(owner: MediaOwner, pictures: MediaItem[]) {
  const path =
    'spuId' in owner
      ? '/admin/inner/goods/album/setSpuAlbumShowOrder.ac'
      : '/admin/inner/goods/album/setAlbumShowOrder.ac'
  const ordered = pictures.map((picture, showOrder) => ({ ...picture, showOrder }))
  return diraServices.post<Envelope>(path, ordered)
}

export const getImgHistoryPage = (page: number) =>
  diraServices.postEncode<RowsPage<LibraryPicture>>('/admin/file/img/hisImagineList.ac', { page })

export async function delHisImagine(imgId: number): Promise<void> {
  const path = '/admin/file/img/delHisImagine.ac'
  accepted(await diraServices.post<Envelope>(path, undefined, { params: { imgId } }))
}
