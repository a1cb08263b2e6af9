import {
  accepted,
  diraServices,
  type Envelope,
  type FormFields,
  unlessRefused,
} from '@/foundation/core/http'
import { type AttachedRow, toAttachedPicture } from '@/foundation/services/attachments/rows'
import type { StoredPictures } from '@/foundation/services/attachments/types'

export type PicturePaths = Record<'list' | 'attach' | 'remove', string>

/** The pictures of the company's library that are attached to one saved document. */
export function storedPictures(paths: PicturePaths, orderId: number): StoredPictures {
  const post = <Reply>(path: string, form?: FormFields, ignoreError = false) =>
    diraServices.postEncode<Reply>(path, form, { params: { orderId }, ignoreError })
  return {
    /** A document is shown without them too, so a failure is only its caller's to tell. */
    async list() {
      const reply = await post<{ rows: AttachedRow[] }>(paths.list, undefined, true)
      const { rows } = unlessRefused(reply)
      return (rows ?? []).map(toAttachedPicture)
    },
    async attach(imgIds) {
      accepted(await post<Envelope>(paths.attach, { imgIds: imgIds.join(',') }), '上传图片失败！')
    },
    async remove(imgId) {
      accepted(await post<Envelope>(paths.remove, { imgId }))
    },
  }
}
