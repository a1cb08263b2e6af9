/*
 * Keeps the state and the actions of the screen that edits one flash sale. The draft is in `sale`,
 * the record it was last taken from in `opened`, and a guard tells whether the draft has changed
 * since then; `take` sets the three together. Loading ends in `show`, while saving and moving go
 * through `showStored`, which takes the reply first and then reads everything again. A save merges
 * the draft with what the cloud holds at that moment, with `opened` as the common base. Copying
 * reuses the same draft for a new sale.
 */
import { computed, ref, shallowRef } from 'vue'
import { FREE_SHIPPING, getFreightChoices } from '@/features/shop/freightApi'
import type { DeliveryFeeTemplet } from '@/features/shop/types'
import { getUserAccResource } from '@/foundation/core/appContext'
import { isRequestFailure } from '@/foundation/core/http'
import { refilled } from '@/foundation/core/http/sent'
import { getDayBegin } from '@/foundation/core/time/dates'
import {
  defineWindow,
  go,
  keepBoth,
  markStale,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { chooseOne, openKeyBoard, useUnsavedGuard } from '@/foundation/widgets'
import {
  getAllData,
  getFlashSale,
  getGoodsByGoodsSn,
  getUnitNames,
  moveFlashSale,
  removeFlashSale,
  saveFlashSale,
  takesPayments,
} from '../api'
import type { FlashPromotion, FlashSale } from '../types'
import { useActivityNotices } from '../../notices/noticeEntry'
import {
  copyOf,
  type FlashDraft,
  type FlashLine,
  FlashState,
  renewedLines,
  shownState,
  takenFigure,
  toDraft,
  toRecord,
  validateFlashSaleInfo,
} from '../../rules/flashSales'

const openPicker = defineWindow(() => import('./FlashGoodsWindow.vue'))
const openPromotion = defineWindow(() => import('./PromotionWindow.vue'))

const DAY = 86_400_000
const FORBIDDEN = 403
const FIGURES = {
  flashPrice: { title: '请输入秒杀价', places: 6 },
  quantity: { title: '请输入秒杀数量', places: 2 },
}

/** A flash sale can be written without the templates, so the screen stays as it is. */
async function tellTempletFailure(error: unknown): Promise<DeliveryFeeTemplet[]> {
  if (!isRequestFailure(error)) throw error
  if (error.status === FORBIDDEN) {
    const buttons = ['取消', '知道了'] as const
    await showConfirm('运费模板获取失败，请联系公司负责人授权', { buttons })
  } else {
    toastShow('获取运费模板失败，请稍后重试！')
  }
  // The load still succeeds, with free shipping as its one entry; a draft with another templet
  // then has no name to show.
  return [FREE_SHIPPING]
}

/**
 * A function and not a constant, so that each new draft has its own `lines` array and the current
 * time. The period runs from now for 86,400,000 ms, which is 24 hours.
 */
const newDraft = (): FlashDraft => ({
  name: '',
  goodsSn: '',
  restrictionQuantity: 0,
  autoOffline: 0,
  deliveryFeeTempletId: 0,
  beginTime: Date.now(),
  endTime: Date.now() + DAY,
  commodityName: '',
  isMultiSpec: false,
  lines: [],
})

/**
 * Named as groups for the merge in `toStore`: a begin time from one version and an end time from
 * another could make a period that nobody entered.
 */
const PERIOD = ['beginTime', 'endTime'] as const
const GOODS = ['goodsSn', 'goodsSnList', 'searchMode', 'flashSaleGoodsList', 'commodityVO'] as const

/**
 * The keys are also the actions that `move` sends, so renaming one changes the request.
 */
const QUESTIONS = {
  begin: { text: '上线活动后，秒杀活动将会展示给客户', button: '确定上线', done: '上线成功' },
  end: {
    text: '下线活动后，会导致客户无法查看 、参与活动',
    button: '确定下线',
    done: '下线成功',
  },
  stop: {
    text: '活动已开始，停止活动会导致客户无法抢购，且活动无法再继续上线。待支付订单仍然可以支付成功。',
    button: '确定停止',
    done: '停止成功',
  },
} as const

export function useFlashSaleEdit() {
  const screen = useScreen<'eventmenu.flashSaleEdit'>()
  const item = screen.params.detailInfo?.item
  const sale = ref(newDraft())
  // Stays empty for a new flash sale until its first save; `toStore` returns before reading it
  // while the draft has no id.
  let opened: Partial<FlashSale> = {}
  const promotion = shallowRef<FlashPromotion>({})
  // Passed as a getter because `take` and `copyFlashSale` replace the whole object in `sale`.
  const guard = useUnsavedGuard(() => sale.value)

  const mayEdit = getUserAccResource('marketingManagementEdit')
  /** Once online, it can only be taken offline again or stopped. */
  const editAble = computed(
    () => mayEdit && (!sale.value.state || sale.value.state === FlashState.offline),
  )
  const notices = useActivityNotices('flashSale', () => sale.value)

  // `opened` is derived from the new draft and not from `stored`, so it has been through the same
  // conversion as the record of a later save. The guard reads `sale`, so it may be marked saved
  // only after the assignment.
  function take(stored: FlashSale, unitName: Parameters<typeof toDraft>[1]) {
    sale.value = { ...toDraft(stored, unitName), state: shownState(stored, Date.now()) }
    opened = toRecord(sale.value)
    guard.markSaved()
  }

  async function show(saved: FlashSale) {
    const [data, nameOf] = await Promise.all([getAllData(saved), getUnitNames()])
    // After a save, the user may have gone on writing meanwhile, or begun a copy.
    if (!guard.isDirty.value) take(data.sale, nameOf)
    // The promotion is no part of the draft, so unsaved edits do not hold it back. The id is
    // compared so that a sale's promotion does not land on a copy begun during the request.
    if (sale.value.id === saved.id) promotion.value = data.promotion
    void notices.getAuthInfo()
    return sale.value
  }

  /** Should the rest not be read, the next save still knows that this flash sale exists. */
  function showStored(stored: FlashSale) {
    // The record carries unit ids without names, so the names are looked up in the lines on
    // screen; a unit not found there gets an empty name until `show` has read them all.
    const { lines } = sale.value
    take(stored, (id) => lines.find(({ unitId }) => unitId === id)?.unitName ?? '')
    return show(stored)
  }

  const load = useLoad(async () => (item ? show(item) : sale.value))
  // For a stored sale `show` does this, once the draft has the id by which planned notices are
  // counted.
  if (!item) void notices.getAuthInfo()

  const templets = useLoad(() => getFreightChoices().catch(tellTempletFailure))
  // An entry without an id counts as -1, so it does not match a draft that has no templet id
  // either.
  const templetName = computed(
    () =>
      templets.data.value?.find(({ id = -1 }) => id === sale.value.deliveryFeeTempletId)
        ?.templetName,
  )

  async function showDeliveryTemplet() {
    const chosen = await chooseOne({
      title: '运费模板',
      items: getFreightChoices,
      key: ({ id }) => id ?? '',
      text: (templet) => templet.templetName,
      selected: sale.value.deliveryFeeTempletId,
    })
    // Compared with undefined because 0 is a real choice, free shipping.
    if (chosen?.id !== undefined) sale.value.deliveryFeeTempletId = chosen.id
  }

  // Compares whole days. At 15:00, a begin of 09:00 today passes, since it is not before today's
  // midnight; an end on the same day passes too, whatever its hour. Without an end time only the
  // first test counts.
  function acceptsBegin(picked: number): boolean {
    const { endTime } = sale.value
    const isSound =
      picked >= getDayBegin(Date.now()).getTime() &&
      (!endTime || getDayBegin(picked) <= getDayBegin(endTime))
    if (!isSound) toastShow('开始时间不能小于当前时间,且不能大于结束时间')
    return isSound
  }

  function acceptsEnd(picked: number): boolean {
    // The later of the begin's day and today. With a begin on the 10th at 14:00 and today the 8th,
    // the earliest end is the 10th at 00:00; without a begin, today decides.
    const earliest = Math.max(
      ...[sale.value.beginTime ?? 0, Date.now()].map((time) => getDayBegin(time).getTime()),
    )
    if (picked < earliest) toastShow('结束时间应该大于开始时间')
    return picked >= earliest
  }

  async function openSelectGoods() {
    if (!getUserAccResource('commodityManView')) {
      return toastShow('无权限，请联系公司负责人授权')
    }
    const chosen = await openPicker({ ownGoodsSn: sale.value.goodsSn })
    if (chosen) Object.assign(sale.value, chosen)
  }

  /** One figure for one line, or for all lines of a unit. */
  async function setValue(lines: readonly FlashLine[], key: keyof typeof FIGURES) {
    if (!editAble.value) return
    // Several lines may hold different figures, so the keyboard then starts at 0 and not at the
    // figure of one of them.
    const value = lines.length === 1 ? lines[0]?.[key] : 0
    const typed = await openKeyBoard({ ...FIGURES[key], value, min: 0, confirmText: '确认' })
    // Closing the keyboard gives undefined, whereas a typed 0 is a figure and is written.
    if (typed === undefined) return
    for (const line of lines) line[key] = takenFigure(key, typed, sale.value.isMultiSpec)
  }

  const { saving, run } = useSave()

  function isValid(): boolean {
    const problem = validateFlashSaleInfo(sale.value, Date.now())
    if (problem) toastShow(problem)
    return !problem
  }

  /** A colleague may have changed the flash sale since it was opened. */
  async function toStore(edited: FlashSale): Promise<FlashSale> {
    if (!edited.id) return edited
    const told = refilled(await whileHere(getFlashSale(edited.id)), opened)
    // Goes to a draft and back so that it has the same form as `opened`; otherwise the conversion
    // alone could look like a colleague's change. The names can be blank, as a record has no field
    // for them.
    const stored = toRecord(toDraft(told, () => ''))
    // The cloud attaches the goods item as it is today: that a sale has moved its stock is no edit.
    const { commodityVO } = stored.goodsSn === opened.goodsSn ? opened : stored
    return keepBoth({ ...stored, commodityVO }, opened, edited, [PERIOD, GOODS])
  }

  const save = () =>
    isValid() &&
    run(async (ticket) => {
      const sent = await toStore(toRecord(sale.value))
      const saved = refilled(await withSpinner(saveFlashSale(sent, ticket)), sent)
      markStale('flashSales')
      toastShow('保存成功，记得上线活动喔')
      await showStored(saved)
    })

  // The checks on the draft come first, and the payment request is made only when they pass.
  async function mayBegin(): Promise<boolean> {
    if (!isValid()) return false
    // Starting sends only the action and the id, so unsaved edits would not be part of what goes
    // online.
    if (guard.isDirty.value) {
      toastShow('内容有修改，请先保存再上线')
      return false
    }
    if (await whileHere(takesPayments())) return true
    const question = '请先开启Brindle的余额支付或者微信支付'
    if (await showConfirm(question, { buttons: ['取消', '前往开启'] })) {
      await go('eventmenu.brdPaymentSet')
    }
    // Also after the trip to the payment settings: the user has to start the sale anew.
    return false
  }

  async function move(action: keyof typeof QUESTIONS) {
    const { id } = sale.value
    if (!id || (action === 'begin' && !(await mayBegin()))) return
    const { text, button, done } = QUESTIONS[action]
    const danger = action !== 'begin'
    if (!(await showConfirm(text, { buttons: ['取消', button], danger }))) return
    await run(async (ticket) => {
      const state = await withSpinner(moveFlashSale(action, id, ticket))
      markStale('flashSales')
      toastShow(done)
      // A reply without a state leaves the draft's own in place until `show` has read the sale
      // again.
      await showStored({ ...toRecord(sale.value), ...(state && { state }) })
    })
  }

  async function remove() {
    const { id } = sale.value
    const buttons = ['取消', '删除'] as const
    if (!id || !(await showConfirm('确认删除活动？', { buttons, danger: true }))) return
    await run(async (ticket) => {
      await withSpinner(removeFlashSale(id, ticket))
      // Without this, leaving the screen would still count edits to a sale that no longer exists
      // as unsaved. It follows the request, so a failed removal keeps them guarded.
      guard.markSaved()
      markStale('flashSales')
      toastShow('删除成功')
      await screen.back()
    })
  }

  function dropGoods(reason: string) {
    Object.assign(sale.value, { lines: [], commodityName: '', goodsSn: '' })
    toastShow(reason)
  }

  /** The goods as they are today, unless another flash sale has them. */
  async function renewGoods() {
    const { lines, isMultiSpec } = sale.value
    const [first] = lines
    if (!first) return toastShow('该商品异常,不存在goodsSn')
    const goods = await whileHere(getGoodsByGoodsSn(first.goodsSn))
    if (!goods) return
    // Only an explicit 0 means not listed; a missing flag counts as listed.
    const isListed = (isMultiSpec ? goods.spuOnSale : goods.isOnSale) !== 0
    if (isListed && goods.isFlashSaleGoods === 1) {
      return dropGoods('该商品已参与秒杀活动，同一商品无法同时参与两个活动')
    }
    if (!isListed) toastShow('该商品未上架')
    // Lines of goods with specs stay as they were copied. Unlisted goods are renewed as well,
    // after the toast.
    if (!isMultiSpec) sale.value.lines = renewedLines(goods, lines)
  }

  /** Turns what is shown into a new flash sale, which nobody has saved yet. */
  async function copyFlashSale() {
    // The copy is in place before the goods are read, so `renewGoods` changes its lines and not
    // those of the original.
    sale.value = copyOf(sale.value, Date.now())
    promotion.value = {}
    void notices.getAuthInfo()
    await renewGoods()
  }

  return {
    sale,
    promotion,
    load,
    editAble,
    mayEdit,
    notices,
    saving,
    templetName,
    showDeliveryTemplet,
    acceptsBegin,
    acceptsEnd,
    openSelectGoods,
    setValue,
    save,
    move,
    remove,
    copyFlashSale,
    promote: () => openPromotion({ sale: sale.value, promotion: promotion.value }),
  }
}
