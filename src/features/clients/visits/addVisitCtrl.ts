import { reactive, ref, shallowReactive } from 'vue'
import { addPictures, type LibraryPicture } from '@/foundation/services'
import { includeEmoji } from '@/foundation/core/text/texts'
import { showConfirm, toastShow, useSave, useWindow } from '@/foundation/platform'
import { addVisit } from './api'
import { useVisitPlace } from './useVisitPlace'

export const MAX_PICTURES = 9

export function useAddVisit(clientId: number, close: () => void) {
  const content = ref('')
  const imgList = shallowReactive<LibraryPicture[]>([])
  const place = useVisitPlace()
  const { saving, run } = useSave()

  const isEmpty = () => !content.value.trim() && imgList.length === 0

  useWindow().beforeDismiss(
    async () =>
      isEmpty() ||
      showConfirm('请确认不保存编辑内容退出页面', {
        title: '确认退出',
        buttons: ['取消', '确认'],
        danger: true,
      }),
  )

  async function attach() {
    imgList.push(
      ...(await addPictures({ module: 'clientVisit', max: MAX_PICTURES - imgList.length })),
    )
  }

  function addRecord() {
    if (isEmpty()) return toastShow('回访记录不可为空！')
    if (includeEmoji(content.value)) return toastShow('保存数据中存在不支持的特殊字符，请检查！')
    const imgIds = imgList.map(({ id }) => id)
    const visit = { clientId, content: content.value.trim(), imgIds, ...place.fields() }
    return run(async (ticket) => {
      await addVisit(visit, ticket)
      toastShow('保存成功！')
      close()
    })
  }

  return { content, imgList, place: reactive(place), saving, attach, addRecord }
}
