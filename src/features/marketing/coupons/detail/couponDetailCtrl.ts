/*
 * Drives the page of one coupon: it loads the coupon, its goods and its client categories side by
 * side, and derives the texts shown for them. Copying gathers the same data into `copyCouponData`
 * and opens the editor with it. The goods arrive in the background, so whatever needs the full
 * list awaits `arrival` first. A copy is given up when the goods or categories of a limited coupon
 * cannot be established.
 */
import { computed, ref } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { forEachPage } from '@/foundation/core/http/allPages'

import { defineWindow, go, toastShow, useLoad, useScreen, whileHere } from '@/foundation/platform'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { type ApplicableGoods, getApplyCouponGoods } from '@/features/sales/pricingApi'
import { getApplyCouponMemberItem, getCoupon } from '../api'
import { type Coupon, CouponStatus } from '../types'
import { findShopGoods, GoodsMode } from '../goods/api'
import { useActivityNotices } from '../../notices/noticeEntry'

const openSelectCategoryModal = defineWindow(() => import('../goods/CouponCategoriesWindow.vue'))

const PAUSE_MS = 200
/**
 * How many goods numbers one lookup takes: 1200 of them go out as 500, 500 and 200.
 */
const GOODS_AT_ONCE = 500

/** A coupon's goods arrive page after page while the user reads. */
function useApplicableGoods(couponId: number) {
  const rows = ref<ApplicableGoods[]>([])
  // Undefined while pages are still arriving, then true when all came or false when reading broke
  // off. The rows read until then are kept.
  const isComplete = ref<boolean>()
  // Never rejects: both outcomes become a boolean, so `findGoods` and `showGoods` can await it
  // without a catch.
  const arrival = forEachPage(
    (page) => getApplyCouponGoods(page, couponId),
    (page) => rows.value.push(...page.rows),
    { pause: PAUSE_MS },
  ).then(
    () => (isComplete.value = true),
    () => (isComplete.value = false),
  )
  return { rows, isComplete, arrival }
}

export function useCouponDetail() {
  const { params } = useScreen<'eventmenu.brdCouponDetail'>()
  // What is left, such as the crowd and `onSaved`, goes on to the editor when the coupon is
  // copied.
  const { id, coupon, status: couponStatus, ...handedOver } = params
  const load = useLoad(() => getCoupon(id, coupon))
  const goods = useApplicableGoods(id)
  const clientItems = useLoad(async () => {
    const [all, ids] = await Promise.all([getClientItems(), getApplyCouponMemberItem(id)])
    return all.filter((item) => ids.includes(item.id))
  })

  const notices = useActivityNotices('coupon', () => {
    const { couponName: name = '', allMemberItem, validEnd: endTime } = load.data.value ?? {}
    // Until the coupon has loaded, `allMemberItem` is undefined and this gives 2, as for a limited
    // one.
    const clientTypeStatus = allMemberItem === 1 ? 1 : 2
    return { id, name, couponStatus, couponParams: { id, name, clientTypeStatus, endTime } }
  })
  void notices.getAuthInfo()

  // Gives an empty list for a coupon without goods rows, which stands for all goods, and undefined
  // when the goods could not be found. Callers must keep the two apart.
  async function findGoods(): Promise<number[] | undefined> {
    const isComplete = await goods.arrival
    const goodsSns = goods.rows.value.map(({ goodsSn }) => goodsSn).filter(Boolean)
    const found: number[] = []
    for (let start = 0; isComplete && start < goodsSns.length; start += GOODS_AT_ONCE) {
      const ids = await unlessFailed(findShopGoods(goodsSns.slice(start, start + GOODS_AT_ONCE)))
      // One batch that fails or finds nothing ends the search, even if earlier batches found
      // goods.
      if (!ids?.length) return undefined
      found.push(...ids)
    }
    // Without its goods a limited coupon would become one for everything.
    const isLost = goods.rows.value.length > 0 && found.length === 0
    return isComplete && !isLost ? found : undefined
  }

  /** None for a coupon that is for all; nothing when a limited one's categories are not known. */
  async function findClientItems({ allMemberItem }: Coupon): Promise<number[] | undefined> {
    if (allMemberItem === 1) return []
    // The first load may have failed or still be under way, so it is asked for again before giving
    // up.
    if (!clientItems.data.value) await clientItems.reload()
    const ids = clientItems.data.value?.map((item) => item.id)
    // An empty list for a limited coupon would read as all clients in the editor, so it becomes
    // undefined. It passes only if the coupon does not say whether it is limited.
    return ids?.length || allMemberItem === undefined ? ids : undefined
  }

  async function copyBrdCoupon() {
    const couponObj = load.data.value
    if (!couponObj) return
    if (goods.isComplete.value === undefined) toastShow('当前适用商品较多，正在复制数据，请稍等...')
    const [selectGoodsIds, couponMemberItemIds] = await whileHere(
      Promise.all([findGoods(), findClientItems(couponObj)]),
    )
    if (!selectGoodsIds) return toastShow('获取商品信息失败,请重试')
    if (!couponMemberItemIds) return toastShow('获取优惠券可领用户分类错误')
    const copyCouponData = { couponObj, couponMemberItemIds, selectGoodsIds }
    await go('eventmenu.brdCouponEdit', { ...handedOver, copyCouponData })
  }

  return {
    load,
    notices,
    copyBrdCoupon,
    /** No client is told of a coupon that she can no longer take. */
    isOpen: couponStatus !== CouponStatus.expired && couponStatus !== CouponStatus.ended,
    goodsText: computed(() => {
      if (goods.isComplete.value === undefined) return '正在读取…'
      const { length } = goods.rows.value
      if (!goods.isComplete.value) return length > 0 ? `${length} 个单品，未读完` : '读取失败'
      return length > 0 ? `${length} 个单品` : '全部商品'
    }),
    hasGoods: computed(() => goods.rows.value.length > 0),
    clientItemsText: computed(() => clientItems.data.value?.map(({ name }) => name).join('、')),
    async showGoods() {
      // Also goes on after a broken read, and then shows the goods that did arrive.
      await whileHere(goods.arrival)
      return openSelectCategoryModal({
        couponId: id,
        showType: GoodsMode.singles,
        selectGoodsIds: goods.rows.value.flatMap(({ goodsId }) => goodsId ?? []),
      })
    },
  }
}
