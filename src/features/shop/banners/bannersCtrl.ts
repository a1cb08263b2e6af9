/*
 * Shows the shop's banners and lets the user add, delete and reorder them. Adding and reordering
 * both read the stored list afresh, change it and send it back whole through `store`, while
 * deleting names a single banner. While an order is being arranged, `imageSortList` holds a
 * separate copy, and its presence is what marks that mode. Each change reloads the list, whether
 * it succeeded or not.
 */
import { computed, ref } from 'vue'
import { AppContext, RIGHT_REFUSED } from '@/foundation/core/appContext'
import {
  checkRight,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { openCameraRoll } from '@/foundation/services/pictures/camera'
import { showActions } from '@/foundation/widgets'
import type { ShopBanner } from '../settingsTypes'
import { deleteBanner, getBanners, saveBanners, type StoredBanner, uploadBanner } from './api'

const MOST_BANNERS = 5

export function useBanners() {
  const imageInfoList = useLoad(getBanners)
  const banners = computed(() => imageInfoList.data.value ?? [])
  /** The order while the user arranges it. */
  const imageSortList = ref<StoredBanner[]>()
  const { saving, run } = useSave()
  const hideSort = () => (imageSortList.value = undefined)
  // While an order is being arranged, going back ends that and drops the new order.
  useScreen().endOnBack(() => !!imageSortList.value, hideSort)

  /** New banners get their ids by the reload. After a failure too: the answer alone may be lost. */
  async function store(list: readonly StoredBanner[]) {
    await withSpinner(saveBanners(list)).finally(imageInfoList.reload)
    // A failed save does not get here, so the arranged order stays on the screen for another try.
    toastShow('保存成功！')
    hideSort()
  }

  const addImage = () =>
    run(async () => {
      const [photo] = await openCameraRoll()
      const url = photo && (await uploadBanner(photo))
      if (!url) return
      // All are stored as one list, which a colleague may have changed meanwhile.
      const stored = await whileHere(getBanners())
      // The new banner goes behind the last one: after a `showOrder` of 4 it gets 5, and in an
      // empty list 1.
      const last = stored[stored.length - 1]
      const banner: ShopBanner = {
        title: '',
        type: 'adv',
        typeValue: 'onlyShow',
        showOrder: (last?.showOrder ?? 0) + 1,
        createTime: Date.now(),
        cid: AppContext.mainUserConfig?.cid ?? 0,
        imageUrl: `//${url}`,
      }
      await store([...stored, banner])
    })

  const deleImage = ({ id }: StoredBanner) =>
    run(async () => {
      if (!id) return toastShow('删除图片失败！')
      if (!(await showConfirm('您确认要删除图片么？', { buttons: ['取消', '确认'], danger: true })))
        return
      await withSpinner(deleteBanner(id)).finally(imageInfoList.reload)
      toastShow('删除图片成功！')
    })

  function reorderMenu(from: number, to: number) {
    const list = [...(imageSortList.value ?? [])]
    // The inner `splice` runs first, so `to` counts in the list without the moved banner: from 0
    // to 2 turns A, B, C into B, C, A.
    list.splice(to, 0, ...list.splice(from, 1))
    imageSortList.value = list
  }

  const saveOrder = () =>
    run(async () => {
      const question = '您确定要保存当前的排列顺序？'
      if (!(await showConfirm(question, { buttons: ['取消', '确认'] }))) return
      const stored = await whileHere(getBanners())
      const places = new Map(imageSortList.value?.map(({ id }, index) => [id, index]))
      // A banner that was added meanwhile has no place and goes to the end. Arranged as 7, 5 and
      // stored as 5, 7, 9, the result is 7, 5, 9. One deleted meanwhile does not return, as only
      // stored banners are sorted.
      const placeOf = ({ id }: StoredBanner) => places.get(id) ?? places.size
      const sorted = [...stored].sort((a, b) => placeOf(a) - placeOf(b))
      await store(sorted.map((banner, index) => ({ ...banner, showOrder: index + 1 })))
    })

  async function editImage(banner: StoredBanner) {
    if (!checkRight('shopConfigEdit', { toast: RIGHT_REFUSED })) return
    const count = banners.value.length
    if (count > MOST_BANNERS) return
    // Adding needs a free place and arranging at least two banners. Arranging starts on a copy, so
    // the shown list stays as it is until the save.
    await showActions([
      count < MOST_BANNERS && { text: '添加图片', run: addImage },
      count > 1 && { text: '调整顺序', run: () => (imageSortList.value = [...banners.value]) },
      { text: '删除图片', danger: true, run: () => deleImage(banner) },
    ])
  }

  return {
    load: imageInfoList,
    banners,
    saving,
    imageSortList,
    editImage,
    reorderMenu,
    saveOrder,
    mayAdd: computed(() => banners.value.length < MOST_BANNERS),
    // The inner `addImage` does not check the right; from the menu, `editImage` has done so
    // already.
    addImage: () => checkRight('shopConfigEdit', { toast: RIGHT_REFUSED }) && addImage(),
    hideSort,
  }
}
