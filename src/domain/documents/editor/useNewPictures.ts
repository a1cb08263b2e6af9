import { toastShow, withSpinner } from '@/foundation/platform'
import type { EditedDocument, SavedDocument } from './types'

/** A new document gets its pictures with its first save. Later ones attach themselves. */
export function useNewPictures({ kind, saved, pictures }: EditedDocument) {
  let areAttached = saved.value !== undefined

  return {
    areAttached: () => areAttached,
    async attachTo(document: SavedDocument) {
      const imgIds = areAttached ? [] : pictures.value.map(({ imgId }) => imgId)
      try {
        if (imgIds.length > 0) await withSpinner(kind.picturesOf(document).attach(imgIds))
        areAttached = true
      } catch {
        toastShow('上传图片失败！')
      }
    },
  }
}
