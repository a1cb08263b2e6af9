/*
 * Holds the pictures attached to one document and lets the user add, remove and view them. Both
 * add and remove end in show, which replaces the list and reports it to onChanged. With stored,
 * the back end is changed first and the list follows; without it, the change stays in the list and
 * the caller learns of it through onChanged.
 */
import { computed, shallowRef } from 'vue'
import { addPictures, viewPictures } from '..'
import { showConfirm, toastShow, useScreen, withSpinner } from '@/foundation/platform'
import type { AttachedPicture } from './types'

const USUAL_MAX_PICTURES = 9

export function useSaleUploadPicture() {
  const { params } = useScreen<'eventmenu.saleUploadPicture'>()
  const { stored, texts, maxPicsCounts = USUAL_MAX_PICTURES } = params
  const pictures = shallowRef(params.imgList)
  const room = computed(() => maxPicsCounts - pictures.value.length)

  function show(imgList: AttachedPicture[]) {
    pictures.value = imgList
    params.onChanged?.(imgList)
  }

  async function add() {
    // A colleague may have added pictures to a saved document meanwhile.
    if (stored) show(await withSpinner(stored.list()))
    // Room is counted after the reload, so a colleague's pictures take their share: with a maximum
    // of 9 and 7 reloaded, 2 may be added.
    if (room.value <= 0) return toastShow(texts?.full ?? `上传图片数量已达到${maxPicsCounts}张`)
    const uploaded = await addPictures({
      module: 'orderImage',
      max: room.value,
      cameraText: texts?.camera,
    })
    // Holds the maximum even if more pictures come back than were asked for: with room for 2, the
    // third is dropped.
    const added = uploaded.slice(0, room.value).map(({ id, url }) => ({ imgId: id, imgUrl: url }))
    if (added.length === 0) return
    if (!stored) return show([...pictures.value, ...added])
    await withSpinner(stored.attach(added.map(({ imgId }) => imgId)))
    // A record may know its pictures by other numbers than the library does.
    show(await withSpinner(stored.list()))
  }

  async function remove({ imgId }: AttachedPicture) {
    if (!(await showConfirm('确定删除这张图片吗？', { buttons: ['取消', '删除'], danger: true })))
      return
    // A rejected removal leaves by this await, so the picture stays in the list.
    if (stored) await withSpinner(stored.remove(imgId))
    show(pictures.value.filter((picture) => picture.imgId !== imgId))
  }

  const view = (index: number) =>
    viewPictures({ urls: pictures.value.map(({ imgUrl }) => imgUrl), index })

  return { pictures, maxPicsCounts, add, remove, view }
}
