/*
 * Runs the coupon list screen: a status tab decides which coupons the paged list loads, and the
 * returned actions share, edit, open or end a coupon. The tab's status is the list's query, so
 * setting it is what brings up other coupons. The edit and detail screens are handed showNewCoupon
 * as onSaved, which sets the tab, reloads the list and may go straight on to the share window.
 */
import { nextTick, ref } from 'vue'
import { keyFor } from '@/foundation/core/remembered'
import { identified } from '@/foundation/core/http/identified'
import {
  checkRight,
  defineWindow,
  go,
  showConfirm,
  ticketOf,
  toastShow,
  useSave,
  useScreen,
  whileHere,
} from '@/foundation/platform'
import { showGuideOnce, usePagedList } from '@/foundation/widgets'
import { notingOnce } from '@/features/clients/contactNotes'
import { cancelCoupon, getCoupons } from '../api'
import type { CouponShareProps } from '../share/couponShareCtrl'
import { CouponStatus, CouponType, type ListedCoupon } from '../types'

const openGuide = defineWindow(() => import('./CouponGuide.vue'))
const openShareModal = defineWindow(() => import('../share/CouponShareWindow.vue'))

export const openCouponGuideModal = () => openGuide()

const END_QUESTION =
  '结束后该优惠券将不能被领取，但并不影响已领取的优惠券的使用，你确定进行此操作吗？'

export const STATUS_TABS = [
  { value: CouponStatus.running, text: '进行中' },
  { value: CouponStatus.notStarted, text: '未开始' },
  { value: CouponStatus.expired, text: '已过期' },
  { value: CouponStatus.ended, text: '已结束' },
]

export function useCouponList() {
  const screen = useScreen<'eventmenu.brdCouponList'>()
  const audience = screen.params
  const status = ref<CouponStatus>(CouponStatus.running)
  const list = usePagedList({
    query: () => status.value,
    load: getCoupons,
    key: ({ id }) => id,
  })
  screen.onStale('coupons', list.reload)
  void showGuideOnce(`${keyFor('company', '')}GuideModal`, openCouponGuideModal)

  // These maps belong to the screen and not to the window: each share window opened from here gets
  // the same two.
  const ticked: CouponShareProps['ticked'] = new Map()
  const tickedForSms: CouponShareProps['tickedForSms'] = new Map()
  const noteSharing = notingOnce(audience.isFromClientMasketingCenter, '分享优惠券')

  /** Whoever has come for a client of the marketing centre leaves a visit record by sharing. */
  function goShare(listed: ListedCoupon) {
    const coupon = identified(listed, 'id')
    void noteSharing()
    return openShareModal({ coupon, audience, ticked, tickedForSms })
  }

  /** A new coupon is offered for sharing at once, unless it is only for those who are still to come. */
  async function showNewCoupon(newStatus: CouponStatus) {
    status.value = newStatus
    // Vue runs the watchers waiting on the new status before this resolves, so starts is read
    // after them and the comparison below counts only what follows.
    await nextTick()
    const startsBefore = list.starts.value
    await whileHere(list.refresh())
    // Where the list could not be read, its first coupon is an older one.
    const [coupon] = list.starts.value > startsBefore ? list.rows.value : []
    if (coupon && coupon.type !== CouponType.newClients) await goShare(coupon)
  }

  function endCoupon(coupon: ListedCoupon) {
    const { id } = identified(coupon, 'id')
    // The right and the question come before the request, so a refusal at either leaves the coupon
    // and the list untouched. The ticket's name carries the id, which keeps ending one coupon
    // apart from ending another.
    return useSave().run(
      async (ticket) => {
        if (!checkRight('marketingManagementEdit')) return
        if (!(await showConfirm(END_QUESTION, { buttons: ['取消', '确定'] }))) return
        toastShow(await cancelCoupon(id, ticket))
        await list.refresh()
      },
      ticketOf(`coupon end ${id}`),
    )
  }

  return {
    status,
    list,
    endCoupon,
    goShare,
    // Goes by the open tab and not by a single coupon, as the tab's status is what the rows were
    // asked for.
    isShared: () =>
      status.value === CouponStatus.running || status.value === CouponStatus.notStarted,
    goEdit: () => go('eventmenu.brdCouponEdit', { ...audience, onSaved: showNewCoupon }),
    goDetail(listed: ListedCoupon) {
      const coupon = identified(listed, 'id')
      // The coupon's own values come after the spread, so they win over screen params of the same
      // name.
      return go('eventmenu.brdCouponDetail', {
        ...audience,
        id: coupon.id,
        coupon,
        status: status.value,
        onSaved: showNewCoupon,
      })
    },
  }
}
