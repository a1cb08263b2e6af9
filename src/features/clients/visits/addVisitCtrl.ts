/*
 * Runs the form for a new client visit: a text, up to nine pictures and, for a visit of kind 1,
 * the position. `useVisitPlace` remembers the kind and the position switch and looks for the place
 * while both call for it. On saving, `useAddVisit` joins its `fields()` to the trimmed text and
 * the picture ids. The window closes only after the request has gone through.
 */
import { computed, reactive, ref, shallowReactive, watch } from 'vue'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { addPictures, type LibraryPicture } from '@/foundation/services'
import { usePositioning } from '@/foundation/services/map/position'
import { usePin } from '@/foundation/services/map/usePin'
import { includeEmoji } from '@/foundation/core/text/texts'
import { showConfirm, toastShow, useSave, useWindow } from '@/foundation/platform'
import { addVisit } from './api'

export const MAX_PICTURES = 9

const lastVisit = remembered('addReturnRecord_', { for: 'user', as: isRecord })

/** The kind of a visit and whether it records the position. */
function useVisitPlace() {
  // Anything but a stored 2 becomes 1, so a user without a record starts with a visit in person
  // and the position off.
  const visitType = ref(lastVisit.value?.visitType === 2 ? 2 : 1)
  const isUploadPosition = ref(lastVisit.value?.isUploadPosition === 1)
  watch([visitType, isUploadPosition], ([kind, isOn]) => {
    lastVisit.value = { isUploadPosition: Number(isOn), visitType: kind }
  })

  const { isLocating, getCurrentPosition, stop } = usePositioning()
  const { point, details, moveTo } = usePin()
  const address = computed(() => details.value?.formatted_address ?? '')
  const hasPlace = computed(() => visitType.value === 1 && isUploadPosition.value)

  async function locate() {
    const found = await getCurrentPosition()
    if (found) await moveTo(found)
  }
  // Runs at once too, so a remembered kind 1 with the switch on starts locating without a tap.
  watch(hasPlace, (isWanted) => (isWanted ? locate() : stop()), { immediate: true })

  /** What the visit is saved with. Before the first fix it has no position. */
  const fields = () => ({
    visitType: visitType.value,
    ...(hasPlace.value &&
      point.value && {
        latitude: point.value.lat,
        longitude: point.value.lng,
        address: address.value,
      }),
  })

  return { visitType, isUploadPosition, hasPlace, point, address, isLocating, locate, fields }
}

export function useAddVisit(clientId: number, close: () => void) {
  const content = ref('')
  const imgList = shallowReactive<LibraryPicture[]>([])
  const place = useVisitPlace()
  const { saving, run } = useSave()

  // Blanks alone count as empty, both for leaving without a question and for refusing to save.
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
    // Only the room that is left is asked for: with 4 pictures attached, `max` is 5.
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
      // If this throws, the window stays open and the text and pictures are still there for
      // another try.
      await addVisit(visit, ticket)
      toastShow('保存成功！')
      close()
    })
  }

  return { content, imgList, place: reactive(place), saving, attach, addRecord }
}
