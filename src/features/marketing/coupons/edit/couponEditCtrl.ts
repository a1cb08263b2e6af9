/*
 * Holds the state of the coupon editor, for a new coupon or a copy of an existing one, and saves
 * it. The form, the chosen goods and the client categories are kept apart and joined only in
 * `save`, where booleans become 0 or 1. An empty choice means everything, both for goods and for
 * client categories. After saving, the screen is left first and `onSaved` is told afterwards.
 */
import { computed, reactive, ref, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { getDayBegin, getDayEnd, getOffsetDayBegin } from '@/foundation/core/time/dates'
import {
  confirmLeaving,
  defineWindow,
  liveStates,
  toastShow,
  useLoad,
  useSave,
  useScreen,
} from '@/foundation/platform'
import { chooseMany, useForm } from '@/foundation/widgets'
import { getClientItems } from '@/domain/goods/api/clientItems'
import type { ClientItem } from '@/domain/goods/types'
import { isCreateNewUserCoupon, saveCoupon } from '../api'
import { GoodsMode } from '../goods/api'
import { COUPON_TYPES, CouponStatus, CouponType, type CopiedCoupon, type Coupon } from '../types'
import { useActivityNotices } from '../../notices/noticeEntry'
import { crowdMessage } from './crowdMessage'

const openSelectCategoryModal = defineWindow(() => import('../goods/CouponCategoriesWindow.vue'))

const LIST = 'eventmenu.brdCouponList'
const USUAL_DAYS = 30

/**
 * The form as it is edited: the three switches are booleans here and become numbers when saved.
 * The picked amounts may be undefined until the user fills them in.
 */
interface CouponForm extends Pick<Coupon, 'minConsume' | 'benifitAmount' | 'grantCount'> {
  type: number
  couponName: string
  validBegin: number
  validEnd: number
  promotionMessage: string
  defaultJoinState: boolean
  isUseWechatShop: boolean
  isUseOfflineStore: boolean
}

const newForm = (): CouponForm => ({
  type: CouponType.normal,
  couponName: '',
  promotionMessage: '',
  validBegin: getDayBegin(Date.now()).getTime(),
  validEnd: getDayEnd(getOffsetDayBegin(Date.now(), USUAL_DAYS)).getTime(),
  defaultJoinState: false,
  isUseWechatShop: true,
  isUseOfflineStore: true,
})

/** A period that has begun, or is over, begins or ends now. */
function copyOf({ couponObj }: CopiedCoupon): CouponForm {
  // The promotion message is not taken over: a copy starts with an empty one, which the crowd text
  // fills if there is a crowd.
  const { couponName, type = CouponType.normal, minConsume, benifitAmount, grantCount } = couponObj
  const now = Date.now()
  return {
    couponName,
    type,
    minConsume,
    benifitAmount,
    grantCount,
    promotionMessage: '',
    validBegin: Math.max(couponObj.validBegin ?? 0, now),
    validEnd: Math.max(couponObj.validEnd ?? 0, now),
    defaultJoinState: couponObj.defaultJoinState === 1,
    isUseWechatShop: couponObj.isUseWechatShop === 1,
    isUseOfflineStore: couponObj.isUseOfflineStore === 1,
  }
}

const flag = (isOn: boolean) => (isOn ? 1 : 0)

export function useCouponEdit() {
  const screen = useScreen<'eventmenu.brdCouponEdit'>()
  const { copyCouponData: copied, crowdName, onSaved } = screen.params
  const couponObj = reactive(copied ? copyOf(copied) : newForm())
  // Empty means that the coupon holds for all goods, so a copy must arrive with the full list of a
  // limited coupon.
  const selectGoodsIds = ref<number[]>(copied?.selectGoodsIds ?? [])
  const showType = ref<number>(GoodsMode.items)
  /** None stands for all. */
  const clientItems = ref<Pick<ClientItem, 'id'>[]>(
    copied && copied.couponObj.allMemberItem !== 1
      ? copied.couponMemberItemIds.map((id) => ({ id }))
      : [],
  )
  const allClientItems = useLoad(() => getClientItems())

  const typesOptions = useLoad(async () => {
    // A failed check counts as no. In that case the type is set back to normal, as a copy may have
    // brought a type that is no longer among the options.
    if (await isCreateNewUserCoupon().catch(() => false)) return COUPON_TYPES
    couponObj.type = CouponType.normal
    return COUPON_TYPES.filter(({ value }) => value === CouponType.normal)
  })

  if (crowdName) {
    const { address } = AppContext.mainCompany ?? {}
    watch(
      () => {
        // Only these four fields are tracked. Writing the message below therefore does not set off
        // the watcher again, but a change of an amount or a date replaces what the user typed into
        // the message.
        const { minConsume, benifitAmount, validBegin, validEnd } = couponObj
        return crowdMessage(crowdName, { minConsume, benifitAmount, validBegin, validEnd }, address)
      },
      (message) => (couponObj.promotionMessage = message),
      { immediate: true },
    )
  }

  /** Ticking every category means all clients, too: also those without one, and categories to come. */
  const isForAll = computed(() => {
    const ids = new Set(clientItems.value.map(({ id }) => id))
    const all = allClientItems.data.value ?? []
    // The length check matters while the categories are loading: `every` is true for an empty
    // list, and a limited choice would pass for all. With categories 1, 2 and 3, choosing 1 and 2
    // is limited, choosing all three is not.
    return ids.size === 0 || (all.length > 0 && all.every(({ id }) => ids.has(id)))
  })
  const clientItemsText = computed(() => {
    if (isForAll.value) return '全部客户'
    // Ids whose category is not known, because the list is still loading or no longer has it, are
    // left out of the text.
    const names = clientItems.value.flatMap(
      ({ id }) => allClientItems.data.value?.find((item) => item.id === id)?.name ?? [],
    )
    return names.join('、')
  })

  async function openClientCategoryModal() {
    const items = await chooseMany<ClientItem>({
      title: '可领取的客户分类',
      allText: '全部客户',
      emptyText: '还没有客户分类',
      items: () => getClientItems(),
      key: ({ id }) => id,
      text: ({ name }) => name,
      selected: clientItems.value.map(({ id }) => id),
    })
    // Undefined leaves the choice as it was. An empty list is truthy and is taken over, which
    // means all clients.
    if (items) clientItems.value = items
  }

  async function chooseGoods() {
    const props = { selectGoodsIds: selectGoodsIds.value, showType: showType.value }
    // A window closed without a result keeps the goods chosen before.
    selectGoodsIds.value = (await openSelectCategoryModal(props)) ?? selectGoodsIds.value
  }

  // Has to be set before `save` leaves the screen, or the question about unsaved work would come
  // up after a successful save. Without chosen goods the question is not asked at all.
  let isSaved = false
  screen.beforeLeave(
    async () =>
      isSaved ||
      selectGoodsIds.value.length === 0 ||
      confirmLeaving('优惠券还没有保存，确认要退出？'),
  )

  /** Nobody can be told of a coupon that does not exist yet. */
  const notices = useActivityNotices('coupon', () => ({ name: couponObj.couponName }))
  void notices.getAuthInfo()

  const form = useForm()
  const { saving, run } = useSave()
  const save = () =>
    run(async (ticket) => {
      if (!form.validate()) return
      // Amounts left empty are sent as 0.
      const { minConsume = 0, benifitAmount = 0, grantCount = 0, ...rest } = couponObj
      const { defaultJoinState, isUseWechatShop, isUseOfflineStore } = rest
      // The copy of an expired coupon ends now, which reads as today.
      const validEnd = getDayEnd(rest.validEnd).getTime()
      // At least one place of use is required. Returning here leaves the screen open and nothing
      // is sent.
      if (!isUseWechatShop && !isUseOfflineStore) return toastShow('请选择优惠券在哪里使用')
      await saveCoupon(
        {
          ...rest,
          validEnd,
          minConsume,
          benifitAmount,
          grantCount,
          goodsIds: selectGoodsIds.value,
          defaultJoinState: flag(defaultJoinState),
          isUseWechatShop: flag(isUseWechatShop),
          isUseOfflineStore: flag(isUseOfflineStore),
          allMemberItem: flag(isForAll.value),
          clientItems: isForAll.value ? [] : clientItems.value.map(({ id }) => id),
        },
        ticket,
      )
      isSaved = true
      toastShow('保存成功', { duration: 'short' })
      // A copy was begun on another coupon's page.
      await (liveStates().includes(LIST) ? screen.backTo(LIST) : screen.back())
      // Tells the listener which tab the coupon belongs in. A copy of a running coupon begins at
      // the moment the editor opened, so by now it has begun and counts as running.
      const hasBegun = couponObj.validBegin <= Date.now()
      await onSaved?.(hasBegun ? CouponStatus.running : CouponStatus.notStarted)
    })

  return {
    couponObj,
    selectGoodsIds,
    showType,
    saving,
    save,
    chooseGoods,
    typesOptions: typesOptions.data,
    clientItemsText,
    openClientCategoryModal,
    notices,
  }
}
