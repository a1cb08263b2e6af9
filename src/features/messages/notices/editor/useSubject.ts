/*
 * Lets the user choose what a notice tells of, be it goods, a live room or activities, and the
 * period of its receipts. Chosen activities go into the form, rename the notice unless it keeps
 * its name, and for coupons lead on to a proposal of client categories. A window left without an
 * answer changes nothing.
 */
import { DATE_MINUTE, dateFormat, getDayBegin, getDayEnd } from '@/foundation/core/time/dates'
import { unlessFailed } from '@/foundation/core/http'
import { checkRight, toastShow, whileHere, withSpinner } from '@/foundation/platform'
import { chooseOne, pickDate } from '@/foundation/widgets'
import { getApplyCouponMemberItemId } from '@/features/marketing/coupons/api'
import { getCompanyliveInfo } from '../api'
import type { LiveRoom } from '../types'
import type { NoticeType } from '../../rules/noticeKinds'
import { type ChosenActivity, defaultName, type NoticeConfig } from '../../rules/notices'
import { type ActivityType, pickActivities } from '../lists/activities'
import { tickEntries } from '../lists/entryList'
import { useGoodsList } from '../lists/goods'

async function openLiveInfoModal(chosen: readonly ChosenActivity[]) {
  const rooms = await whileHere(getCompanyliveInfo())
  const room = await chooseOne<LiveRoom>({
    title: '选择直播间',
    items: rooms,
    key: ({ roomid }) => roomid,
    text: ({ name }) => name,
    note: ({ start_time }) => `${dateFormat(start_time, DATE_MINUTE)} 开播`,
    selected: chosen[0]?.activityId,
    emptyText: '还没有直播间，请先在小程序里创建',
  })
  // The room takes the shape of an activity, so that `form.activities` can hold it like the
  // others. The list has one room at most.
  return room && [{ activityId: room.roomid, activityName: room.name }]
}

/** What a notice tells of. */
export function useSubject(type: NoticeType, form: NoticeConfig, keepsName: () => boolean) {
  async function openGoodsListModal() {
    if (!checkRight('goodsManView', { toast: '没有查看商品权限,请联系管理员处理' })) return
    const selected = form.selectGoodsSns
    const ids = await tickEntries({ title: '选择商品', use: useGoodsList, selected })
    // Kept as texts, whatever type the window answers with; `dropStopped` compares them as such.
    form.selectGoodsSns = ids?.map(String) ?? selected
  }

  /** Proposes the client categories that may have the chosen coupons. */
  async function getAllClientItems() {
    const coupons = form.activities
    // One coupon for all members is enough. With flags 0 and 1 the proposal is all clients, and no
    // categories are asked for.
    if (coupons.some(({ allMemberItem }) => allMemberItem)) {
      form.selectClientType = 'allClient'
      return
    }
    const couponIds = coupons.map(({ activityId }) => activityId)
    // When the lookup brings nothing, the categories are emptied and do not stay as they were.
    const itemIds = await unlessFailed(getApplyCouponMemberItemId(...couponIds))
    // Those of the coupons before may not be allowed these.
    Object.assign(form, { selectClientType: 'clienType', selectClientTypeIds: itemIds ?? [] })
  }

  async function openActivityListModal() {
    // A type other than `live` has to be a key of the activity sources, because the cast below
    // keeps the compiler from checking it.
    const chosen =
      type === 'live'
        ? await openLiveInfoModal(form.activities)
        : await pickActivities(type as ActivityType, form.activities)
    if (!chosen) return
    form.activities = chosen
    if (!keepsName()) form.pushName = defaultName(type, chosen)
    // Has to follow the assignment above, since the proposal is made from `form.activities`.
    if (type === 'coupon') await withSpinner(getAllClientItems())
  }

  async function setReceiptStartTime() {
    const day = await pickDate({ date: form.receiptStartTime })
    if (!day) return
    // The end is stored as the last moment of its day, so a start on that same day passes. Without
    // an end there is nothing to cross.
    const isCrossed = form.receiptEndTime && form.receiptEndTime < day.getTime()
    if (isCrossed) return toastShow('起始时间不得晚于结束时间！')
    form.receiptStartTime = getDayBegin(day).getTime()
  }

  async function setReceiptEndTime() {
    const day = await pickDate({ date: form.receiptEndTime })
    if (!day) return
    // Stretched to the end of the day before it is compared, so that a period of one day is
    // allowed: a start at 00:00 on the 10th lies before the end of the 10th.
    const end = getDayEnd(day).getTime()
    const isCrossed = form.receiptStartTime && form.receiptStartTime > end
    if (isCrossed) return toastShow('结束时间不得早于起始时间！')
    form.receiptEndTime = end
  }

  return {
    openGoodsListModal,
    openActivityListModal,
    getAllClientItems,
    setReceiptStartTime,
    setReceiptEndTime,
  }
}
