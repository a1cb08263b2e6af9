import { accepted, diraServices, type Envelope, type FormFields } from '@/foundation/core/http'
import type { AttachedPicture, StoredPictures } from '@/foundation/services/attachments/types'

export type PicturePaths = Record<'list' | 'attach' | 'remove', string>

/** Its address stands under either name. */
type PictureRow = AttachedPicture & { url: string }

/** The pictures of the company's library that are attached to one saved document. */
export function storedPictures(paths: PicturePaths, orderId: number): StoredPictures {
  const post = <Reply>(path: string, form?: FormFields) =>
    diraServices.postEncode<Reply>(path, form, { params: { orderId } })
  return {
    async list() {
      const { rows } = await post<{ rows: PictureRow[] }>(paths.list)
      return (rows ?? []).map(({ imgId, url, imgUrl }) => ({
        imgId: imgId ?? 0,
        imgUrl: url ?? imgUrl ?? '',
      }))
    },
    async attach(imgIds) {
      accepted(await post<Envelope>(paths.attach, { imgIds: imgIds.join(',') }), '上传图片失败！')
    },
    async remove(imgId) {
      accepted(await post<Envelope>(paths.remove, { imgId }))
    },
  }
}
