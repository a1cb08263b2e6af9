/*
 * Runs the screen on which one shop goods item is edited. Loading fills a reactive draft and keeps
 * a snapshot of it; the field handlers write to the draft, and the unsaved guard watches its saved
 * form. Saving reads the stored state again, merges it with the snapshot and the edits, sends the
 * result and loads everything anew. `run` guards saving and synchronising together.
 */
import { computed, reactive, ref, shallowRef, toRef } from 'vue'
import type { VideoRecord } from '@/features/album/types'
import { confirmOneFreeOfFreight } from '@/domain/goods/weightNotice'
import { getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import {
  checkRight,
  defineWindow,
  go,
  markStale,
  showAlert,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { editDescription, useUnsavedGuard } from '@/foundation/widgets'
import { getCommodity, getCommodityClientItems, saveCommodity } from '../commodityApi'
import { chargesByWeight, FREE_SHIPPING, getFreightChoices } from '../freightApi'
import { changeListing } from '../goodsApi'
import { pickFreight } from '../pickers/freight'
import {
  type CommodityDraft,
  toDraft,
  toSave,
  validateMinimum,
  validateRestrictionQuantity,
} from '../rules/commodityDraft'
import { VISIBLE_LEVELS } from '../rules/shopGoodsQuery'
import { getShopLabels, type ShopLabel } from '../shopLabels'
import { pickSyncParts, syncQuestion } from '../syncParts'
import type { CommoditySave, DeliveryFeeTemplet } from '../types'
import { choosePhotoWithHistory } from './commodityAlbum'
import { keepBothCommodities } from './keepBothCommodities'
import { useGoodsVideo } from './useGoodsVideo'

const openVisibility = defineWindow(() => import('../goodsList/VisibilityWindow.vue'))

interface Editor {
  /**
   * Missing until the first load is done, so code outside the load has to allow for that.
   */
  draft?: CommodityDraft
  video: Partial<VideoRecord>
}

/** What the user edits. Pictures and the video are stored at once, and are no unsaved change. */
const unsaved = ({ draft }: Editor) => draft && toSave(draft)
/**
 * A change of picture raises a SKU's version without being an edit. `JSON.stringify` leaves out
 * keys for which this gives undefined, at whatever depth they stand.
 */
const withoutVersions = (key: string, value: unknown) =>
  key === 'optimisticLockVersion' ? undefined : value

export function useShopGoodsEdit() {
  const screen = useScreen<'eventmenu.brdGoodsEdit'>()
  const editor = reactive<Editor>({ video: {} })
  const labels = shallowRef<ShopLabel[]>([])
  const templets = shallowRef<DeliveryFeeTemplet[]>([])
  const { isDirty, markSaved } = useUnsavedGuard(() =>
    JSON.stringify(unsaved(editor), withoutVersions),
  )

  // Serves the first load and the second look before saving. Failing to get the client ids does
  // not fail the whole; `chooseVisibility` asks for them again.
  async function read() {
    const info = await getCommodity(screen.params)
    const clientItemIds = await unlessFailed(getCommodityClientItems(info.commodityVO.id))
    return { draft: toDraft(info, clientItemIds), video: info.goodVideoInfo }
  }

  let opened: CommoditySave | undefined
  const load = useLoad(async () => {
    // Nothing is assigned until the three requests are done, so a failed load leaves the former
    // draft in place.
    const [{ draft, video }, names, choices] = await Promise.all([
      read(),
      getShopLabels(),
      unlessFailed(getFreightChoices()),
    ])
    labels.value = names
    // When the freight choices could not be had, those of an earlier load stay.
    templets.value = choices ?? templets.value
    editor.draft = draft
    editor.video = video
    // The common base for the merge in `saveBrdGoods`. It must come from the fresh draft, before
    // the user touches it, or her edits would not count as changes.
    opened = toSave(draft)
    // Has to follow the assignment of the draft, since the guard reads the editor.
    markSaved()
    return editor as Editor & { draft: CommodityDraft }
  })

  // Locked until the first `onEnter` has looked at the right.
  const isLocked = ref(true)
  // A new sign-in may have changed it while this screen lay below another.
  screen.onEnter(() => (isLocked.value = !getUserAccResource('commodityManEdit')))

  const { openVideo } = useGoodsVideo(toRef(editor, 'video'), () => ({
    goodsSn: editor.draft?.commodityVO.goodsSn ?? '',
    name: editor.draft?.commodityVO.name ?? '',
  }))

  /** The tap that ends an entry may be the one on "save": it must not save without what was refused. */
  let isRefused = false
  // When a tap on "save" takes the focus from a field, mousedown comes first, then the check, then
  // the click. The listener set here misses that mousedown, so the click still finds `isRefused`
  // set. Capturing lets it hear the next one even if an element stops the event.
  function refuse(problem: string) {
    isRefused = true
    toastShow(problem, { position: 'center' })
    // The next tap comes after she was told.
    window.addEventListener('mousedown', () => (isRefused = false), { once: true, capture: true })
  }

  const places = () => ServerConfig.quantityPrecision
  function checkMinimum(draft: CommodityDraft) {
    const { commodityVO } = draft
    const { minimum, restrictionQuantity: limit } = commodityVO
    const [checked, problem] = validateMinimum(minimum, limit, places())
    // The checked value replaces the entry even when there is a problem to tell; a missing one
    // becomes 0.
    commodityVO.minimum = checked ?? 0
    if (problem) refuse(problem)
  }
  function checkLimit(draft: CommodityDraft) {
    const { commodityVO } = draft
    const { minimum, restrictionQuantity: limit } = commodityVO
    const [checked, problem] = validateRestrictionQuantity(limit, minimum, places())
    // Unlike the minimum, a missing limit stays missing and does not turn into 0.
    commodityVO.restrictionQuantity = checked
    if (problem) refuse(problem)
  }

  /** Nothing when the back end told neither of a template nor that there is none. */
  const freight = computed(() => {
    // Without a template id, a flag of 0 means free shipping and a missing flag leaves the choice
    // unknown. An id that is not among the loaded templates gives undefined too.
    const { deliveryFeeTempletId: id, isDeliveryFee } = editor.draft?.commodityVO ?? {}
    if (!id) return isDeliveryFee === 0 ? FREE_SHIPPING : undefined
    return templets.value.find((templet) => templet.id === id)
  })
  async function openFreightSelectModal({ commodityVO }: CommodityDraft) {
    const templet = await pickFreight(freight.value)
    if (!templet) return
    // Both fields change together, as `freight` reads them together. A template with id 12 gives
    // 12 and 1; one without an id gives null and 0, which reads as free shipping.
    commodityVO.deliveryFeeTempletId = templet.id || null
    commodityVO.isDeliveryFee = templet.id ? 1 : 0
  }

  const visibility = computed(
    () =>
      VISIBLE_LEVELS.find(({ value }) => value === editor.draft?.commodityVO.visibleLevel)?.text,
  )
  async function chooseVisibility(draft: CommodityDraft) {
    const { id, visibleLevel } = draft.commodityVO
    // Asked for when the load could not get it. An empty list counts as known and is not fetched
    // again.
    draft.clientItemIdList ??= await whileHere(getCommodityClientItems(id))
    const { clientItemIdList } = draft
    const chosen = await openVisibility({
      current: { visibleLevel: visibleLevel ?? 0, clientItemIdList },
    })
    if (!chosen) return
    draft.commodityVO.visibleLevel = chosen.visibleLevel
    draft.clientItemIdList = chosen.clientItemIdList
  }

  async function describe({ commodityVO }: CommodityDraft) {
    const html = commodityVO.description ?? ''
    const choosePictures = choosePhotoWithHistory
    const edited = await editDescription({ title: '图文详情', html, choosePictures })
    // Undefined means the editor was left without a result; an empty text is a real edit and
    // clears the description.
    if (edited !== undefined) commodityVO.description = edited
  }

  async function goToGoodsDetail({ goodsVo }: CommodityDraft) {
    if (!checkRight('goodsManView')) return
    const { id, spuId } = goodsVo
    if (!id || !spuId) return toastShow('没有相关联的商品信息')
    return getUserAccResource('goodsManEdit')
      ? go('eventmenu.goodEdit', { id, spuId })
      : go('eventmenu.goodScanMain', { code: id })
  }

  const { saving, run } = useSave()

  // The reload replaces the draft, hence the refusal while there are unsaved edits. The list is
  // marked stale before it, so a failing reload cannot hide the change from the list.
  const synchronise = ({ commodityVO }: CommodityDraft) =>
    run(async () => {
      // The goods are loaded anew afterwards.
      if (isDirty.value) return toastShow('请先保存修改，再同步商品')
      if (!commodityVO.spuId) return toastShow('没有相关联的商品信息')
      const parts = await pickSyncParts()
      if (!parts || !(await showConfirm(syncQuestion(parts.text)))) return
      await withSpinner(changeListing(2, [commodityVO.spuId], parts.synType))
      markStale('shopGoods')
      await withSpinner(load.reload())
      toastShow('同步成功', { duration: 'short' })
    })

  /** Goods without a weight would be delivered free. */
  async function passesWeightCheck(draft: CommodityDraft): Promise<boolean> {
    const { skus, goodsVo, commodityVO } = draft
    const { deliveryFeeTempletId: id } = commodityVO
    // One SKU with a weight of 0 or none is enough to go on to the question; a goods item without
    // SKUs passes.
    if (!id || skus.every(({ weight }) => weight)) return true
    // When the template is not among the loaded ones, its bare id is passed instead.
    if (!(await whileHere(chargesByWeight(freight.value ?? { id })))) return true
    return confirmOneFreeOfFreight(goodsVo.skuEnable === 1 && goodsVo.skuSysAttrEnable === 1)
  }

  const saveBrdGoods = () =>
    run(async (ticket) => {
      const { draft } = editor
      if (!draft) return
      // Swallows this one tap and resets the flag, so the next tap can save the corrected value.
      if (isRefused) return void (isRefused = false)
      if (!draft.commodityVO.name?.trim()) return toastShow('请填写商品名称')
      if (!(await passesWeightCheck(draft))) return
      // Taken before the requests, so what is typed while they run is not part of this save.
      const edited = toSave(draft)
      const stored = toSave((await whileHere(read())).draft)
      const whole = await keepBothCommodities(stored, opened ?? stored, edited)
      await withSpinner(saveCommodity(whole, ticket))
      // Comes before the reload: should that fail, the saved edits no longer count as unsaved. The
      // reload then fetches the new versions and sets a new base for the next merge.
      markSaved()
      markStale('goods')
      await withSpinner(load.reload())
      await showAlert('保存成功')
    })

  return {
    load,
    labels,
    isLocked,
    saving,
    freight,
    visibility,
    checkMinimum,
    checkLimit,
    openFreightSelectModal,
    chooseVisibility,
    describe,
    openVideo,
    goToGoodsDetail,
    synchronise,
    saveBrdGoods,
  }
}
