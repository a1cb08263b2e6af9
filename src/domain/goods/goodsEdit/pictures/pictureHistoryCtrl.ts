/*
 * Runs the picture history, where a tap chooses a picture or, while `isDeleting` is on, deletes it
 * after a question. The choice is capped at `max` and kept apart from the paged list, so a
 * deletion has to clear both and then tell the caller.
 */
import { ref, shallowRef } from 'vue'
import type { LibraryPicture } from '@/foundation/services'
import { showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { usePagedList } from '@/foundation/widgets'
import { delHisImagine, getImgHistoryPage } from '../../api/media'
import { MAX_PICTURES } from '../../rules/draft/mediaList'

const DELETE_QUESTION =
  '已被商品云相册引用的图片将无法删除，删除图片后商品描述、系统公告等文本中引用该图片的地方将无法正确显示图片，是否确认删除？'

export function usePictureHistory(max: number, onDeleted: (imgId: number) => void) {
  const list = usePagedList({ load: getImgHistoryPage, key: (picture) => picture.id })
  // The ref is shallow, so each change must assign a new array; a push would not be noticed.
  const chosen = shallowRef<LibraryPicture[]>([])
  const isDeleting = ref(false)

  // Compared by id, as a reloaded page may bring a new object for the same picture.
  const isChosen = ({ id }: LibraryPicture) => chosen.value.some((picture) => picture.id === id)

  function unchoose({ id }: LibraryPicture): void {
    chosen.value = chosen.value.filter((picture) => picture.id !== id)
  }

  function toggle(picture: LibraryPicture): void {
    if (isChosen(picture)) unchoose(picture)
    else if (chosen.value.length < max) chosen.value = [...chosen.value, picture]
    else toastShow(`最多添加${MAX_PICTURES}张图片`)
  }

  async function delImgHis(picture: LibraryPicture): Promise<void> {
    const options = { buttons: ['取消', '确认删除'], danger: true } as const
    if (!(await showConfirm(DELETE_QUESTION, options))) return
    // If the request fails, the steps below are skipped and the picture stays listed, chosen and
    // in the goods.
    await withSpinner(delHisImagine(picture.id))
    toastShow('删除成功！')
    list.remove(picture.id)
    // This also frees its place under `max`.
    unchoose(picture)
    onDeleted(picture.id)
  }

  const tap = (picture: LibraryPicture) => (isDeleting.value ? delImgHis(picture) : toggle(picture))

  return { list, chosen, isChosen, isDeleting, tap }
}
