/*
 * Drives the screen that adds, edits, revokes and shares one limited-time discount. The listed row
 * in the screen's params gives the terms and a load fetches the goods; without a row, the terms
 * are defaults. Edits live in `activity` and in the units of `goodsGroup`, while `opened` keeps
 * the discounts as loaded. Saving checks the form, merges it with the cloud's present state in
 * `toStore`, sends the result, and then leaves the screen or shows the goods that were refused.
 */
import { computed, reactive, shallowReactive, shallowRef } from 'vue'
import { AppContext, getUserAccResource, RIGHT_REFUSED } from '@/foundation/core/appContext'
import { accepted, StatusCode } from '@/foundation/core/http'
import { allPages } from '@/foundation/core/http/allPages'
import { refilled } from '@/foundation/core/http/sent'
import { isOn, toFlag } from '@/foundation/core/numbers/flags'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getDayBegin, parseDate } from '@/foundation/core/time/dates'
import {
  checkRight,
  confirmLeaving,
  defineWindow,
  keepBothInParts,
  markStale,
  showConfirm,
  toastHint,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { openKeyBoard } from '@/foundation/widgets'
import { spreadActivity } from '../../activityCards'
import {
  destroyActivityRecord,
  getDiscounts,
  getGoodsItems,
  getGoodsOfDiscount,
  saveDiscount,
} from '../api'
import type { DiscountGoods, DiscountRow, UnitDiscount, UnitGroup } from '../types'
import { useActivityNotices } from '../../notices/noticeEntry'
import {
  currentPrice,
  dearerGoods,
  discountForPrice,
  discountPrice,
  goodsNamed,
  unitDiscounts,
} from '../../rules/discounts'

const EDIT = 'marketingManagementEdit'
const DAY = 86_400_000
const CLOSED = { revoked: 0, ended: 4 }
/** Not begun, and running. */
const OPEN = [2, 3]

const pickGoods = defineWindow(() => import('./DiscountGoodsWindow.vue'))
const showClosedGoods = defineWindow(() => import('./ClosedGoodsWindow.vue'))

interface EditedActivity {
  name: string
  beginTime?: number
  endTime?: number
  synWechatShop?: boolean
  synOfflineStore?: boolean
}

function startOf(item?: DiscountRow): EditedActivity {
  const today = getDayBegin(Date.now()).getTime()
  // A new activity runs from the start of today for seven days: begun on the 1st, it ends as the
  // 8th begins.
  const times = { beginTime: today, endTime: today + 7 * DAY }
  if (!item) return { name: '', ...times, synWechatShop: true, synOfflineStore: true }
  return {
    name: item.activityName,
    beginTime: parseDate(item.validBegin)?.getTime(),
    endTime: parseDate(item.validEnd)?.getTime(),
    synWechatShop: isOn(item.synWechatShop),
    synOfflineStore: isOn(item.synOfflineStore),
  }
}

/**
 * Begin and end are merged as one part, lest one user's begin be paired with another's end.
 */
const PERIOD = ['beginTime', 'endTime'] as const
/**
 * Unit 5 of item 7 has the key "7/5". Without a unit it is "7/", so the row can still be matched.
 */
const unitKey = ({ spuId, unitId }: UnitDiscount) => `${spuId}/${unitId ?? ''}`

/** Each unit's discount is watched by itself, so that a change draws one row of thousands anew. */
const watched = (goods: DiscountGoods): DiscountGoods => ({
  ...goods,
  units: goods.units.map((unit) => shallowReactive({ ...unit })),
})

export function useDiscountEdit() {
  const screen = useScreen<'eventmenu.promotionEdit'>()
  const { item, scanGoods } = screen.params
  const activityId = item?.id
  const activity = reactive(startOf(item))
  const goodsGroup = shallowRef<DiscountGoods[]>([])
  // This is a ref because revoking changes it while the screen is open. `isEnded` is settled once,
  // from the row as listed.
  const isDestroy = shallowRef(item?.status === CLOSED.revoked)
  const isEnded = item?.status === CLOSED.ended
  const editAble = computed(() => getUserAccResource(EDIT) && !isDestroy.value && !isEnded)
  const places = ServerConfig.pricePrecision

  let opened: UnitDiscount[] = []
  const load = useLoad(async () => {
    const goods = item
      ? await getGoodsOfDiscount(activityId)
      : await getGoodsItems(scanGoods ? [scanGoods.spuId] : [])
    // The form gets copies of the units and the snapshot is taken from the originals, so typing a
    // discount does not change what counts as opened.
    goodsGroup.value = goods.map(watched)
    opened = unitDiscounts(goods)
    return goods
  })

  const notices = useActivityNotices('discount', () => ({ id: activityId, name: activity.name }))
  void notices.getAuthInfo()

  let mayLeave = false
  screen.beforeLeave(async () => {
    // A user who cannot edit has nothing to lose and is not asked.
    if (mayLeave || !editAble.value) return true
    return confirmLeaving('确认要退出活动编辑页吗?')
  })

  async function changeDiscount(group: UnitGroup) {
    const typed = await openKeyBoard({
      title: '商品折扣（%）',
      hint: `现价 ${currentPrice(group).join(' ~ ')}`,
      value: group.activityDiscount,
      places: 2,
      unit: '%',
    })
    // The comparison with `undefined` lets a typed 0 through; a keyboard closed without an answer
    // changes nothing.
    if (typed !== undefined) group.activityDiscount = typed
  }

  /** Only a unit whose SKUs cost the same can be given a price. */
  async function changePrice(group: UnitGroup) {
    const [price, highest] = currentPrice(group)
    // With the single price 20, `highest` is undefined and a price can be typed. With 20 and 25,
    // or no price at all, the keyboard for per cent opens instead.
    if (price === undefined || highest !== undefined) return changeDiscount(group)
    const typed = await openKeyBoard({
      title: '商品价格',
      hint: `现价 ${price}`,
      value: discountPrice(group, places)[0],
    })
    if (typed === undefined) return
    // The unit holds per cent alone, so a typed price has to be converted: 17 for a unit that
    // costs 20 is a discount of 85.
    const { activityDiscount, isExact } = discountForPrice(typed, price, places)
    group.activityDiscount = activityDiscount
    if (!isExact) toastShow('折扣只支持保留2位小数，已为您自动换算')
  }

  async function addGoods() {
    const picked = await pickGoods({ chosen: goodsGroup.value })
    if (!picked) return
    // Goods that were there before keep their objects, and with them the discounts typed so far.
    // Only new ones are wrapped, and those no longer picked drop out.
    const kept = new Map(goodsGroup.value.map((goods) => [goods.spuId, goods]))
    goodsGroup.value = picked.map((goods) => kept.get(goods.spuId) ?? watched(goods))
  }

  function removeGoods(removed: DiscountGoods) {
    goodsGroup.value = goodsGroup.value.filter((goods) => goods !== removed)
  }

  /** The cloud has refused these goods: the user may take them out at once. */
  async function activityRecordCloseGoods(closed: readonly DiscountGoods[]) {
    if (!(await showClosedGoods({ goods: closed }))) return
    goodsGroup.value = goodsGroup.value.filter((goods) => !closed.includes(goods))
  }

  async function leave(message: string) {
    markStale('discounts')
    toastShow(message, { duration: 'short' })
    // This has to be set before going back, or `beforeLeave` would ask about an activity that is
    // already saved.
    mayLeave = true
    await screen.back()
  }

  const { saving, run } = useSave()

  /** A colleague may have changed the activity or its goods since it was opened. */
  async function toStore() {
    // The terms are copied before the cloud is asked, so typing during the wait does not reach
    // this save.
    const edited = { row: item, terms: { ...activity }, goodsList: unitDiscounts(goodsGroup.value) }
    if (!item?.id) return edited
    // The present row is found by its id in the lists of both open states. They are read along
    // with the goods, to keep the wait short.
    const lists = OPEN.map((status) => allPages((page) => getDiscounts(page, status)))
    const [goods, ...listed] = await whileHere(Promise.all([getGoodsOfDiscount(item.id), ...lists]))
    const row = listed.flat().find(({ id }) => id === item.id)
    // Where it is no longer listed, the cloud says why it cannot be saved.
    if (!row) return edited
    const { lay, layRows, ask } = keepBothInParts()
    // Three versions meet here: the row as it is now, as it was opened, and as the user left it.
    // The goods below are merged likewise, unit by unit.
    const terms = lay(startOf(refilled(row, item)), startOf(item), edited.terms, [PERIOD], item)
    const goodsList = layRows(unitDiscounts(goods), opened, edited.goodsList, unitKey)
    await ask()
    // The row just read goes along for its `optimisticLockVersion`. The version from opening would
    // be out of date once a colleague has saved.
    return { row, terms, goodsList }
  }

  function save() {
    const { name, beginTime, endTime, synWechatShop, synOfflineStore } = activity
    if (!name.trim()) return toastHint('请填写活动名称')
    if (!beginTime || !endTime) return toastHint('请完善活动时间')
    if (endTime <= beginTime) return toastHint('结束时间应该大于开始时间')
    if (endTime <= Date.now()) return toastHint('结束时间不能小于等于当前时间')
    // Only two clear noes stop the save; a flag that is `undefined` passes.
    if (synWechatShop === false && synOfflineStore === false)
      return toastHint('请选择活动在哪里生效')
    if (goodsGroup.value.length === 0) return toastHint('请添加参与活动的商品')
    const dearer = dearerGoods(goodsGroup.value).map((goods) => goods.name)
    const question = `${dearer.join('、')}的折扣大于100%，会比现价贵，是否继续？`
    return run(async (ticket) => {
      if (dearer.length > 0 && !(await showConfirm(question))) return
      const { row, terms, goodsList } = await toStore()
      const reply = await saveDiscount(
        {
          ...(row && { id: row.id, optimisticLockVersion: row.optimisticLockVersion }),
          activityName: terms.name.trim(),
          validBegin: terms.beginTime ?? beginTime,
          validEnd: terms.endTime ?? endTime,
          synWechatShop: toFlag(terms.synWechatShop),
          synOfflineStore: toFlag(terms.synOfflineStore),
          goodsList,
        },
        ticket,
      )
      const { statusCode, object } = reply
      // This comes before `accepted`, which would end the save with a plain error. If none of the
      // goods named is in the form, the refusal goes on to `accepted` after all.
      if (statusCode !== StatusCode.success && Array.isArray(object)) {
        const closed = goodsNamed(goodsGroup.value, object)
        if (closed.length > 0) return activityRecordCloseGoods(closed)
      }
      accepted(reply)
      await leave('保存成功')
    })
  }

  const revocation = useSave()

  const cancelActivity = () =>
    revocation.run(async (ticket) => {
      // An activity that was never saved has no id, and so nothing to revoke.
      if (!activityId || !checkRight(EDIT, { toast: RIGHT_REFUSED })) return
      const buttons = ['取消', '撤销'] as const
      if (!(await showConfirm('确认要撤销此活动吗?', { buttons, danger: true }))) return
      await withSpinner(destroyActivityRecord(activityId, ticket))
      // `editAble` follows this at once: the screen stays open but can no longer be edited, and
      // leaving it asks nothing.
      isDestroy.value = true
      markStale('discounts')
      toastShow('撤销成功')
    })

  const spread = () => {
    const page = `goPage=discountList`
    const ids = `activityIds=${activityId}&cid=${AppContext.mainUserConfig?.cid}`
    return spreadActivity({
      title: activity.name,
      picture: 'discountShareWxBg.png',
      path: `${page}&${ids}`,
      ownPath: `${page}&shareModal=true&${ids}`,
    })
  }

  return {
    activityId,
    activity,
    goodsGroup,
    editAble,
    isDestroy,
    isEnded,
    load,
    notices,
    places,
    editPerson: item?.updaterName,
    changeDiscount,
    changePrice,
    addGoods,
    removeGoods,
    saving,
    save,
    cancelActivity,
    spread,
  }
}
