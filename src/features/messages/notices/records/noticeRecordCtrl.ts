/*
 * Drives the screen of notice records: a paged list by push state, what opening a notice does, and
 * the actions offered for it. The starting state and business type come from the session store,
 * and the activity from the screen's parameters. A planned notice leads to the editor, any other
 * to a report of its recipients. Recipients and goods are shown through `showEntries`, each with
 * its own paged `load`.
 */
import { ref } from 'vue'
import { sessionStore } from '@/foundation/core/keyValueStore'
import { identified } from '@/foundation/core/http/identified'
import { joinFacts } from '@/foundation/core/text/texts'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { checkRight, go, useScreen, whileHere } from '@/foundation/platform'
import { usePagedList } from '@/foundation/widgets'
import { getGoodsByPushEventId, getOnePushEvent, getPushEventList, getRecordList } from '../api'
import type { NoticeRecipient, NoticeRow } from '../types'
import { configConstant, kindOf, typeOfBusiness } from '../../rules/noticeKinds'
import { type Entry, showEntries } from '../lists/entryList'
import { PushState } from '../noticeRows'

/**
 * The values are strings, as is `pushState` in the query, while the rows carry numbers that are
 * compared with `PushState` directly.
 */
const arrPlanItem = [
  { value: String(PushState.planned), text: '待发送' },
  { value: String(PushState.sent), text: '已发送' },
]

/**
 * Prefers the client's name, whereas the report below puts the nickname first and comes here only
 * when that is empty.
 */
const nameOf = ({ nickname, clientName }: NoticeRecipient) => clientName || nickname || '粉丝'

function toReported(recipient: NoticeRecipient): Entry {
  const { id, nickname, sendTime, state } = recipient
  // A missing state would read as not delivered, so the note below leaves the outcome out when
  // `state` is undefined.
  const outcome = state === 1 ? '已送达' : '未送达，公众号已解除授权'
  const time = dateFormat(sendTime, DATE_MINUTE)
  const note = joinFacts(time, state !== undefined && outcome)
  return { id, title: nickname || nameOf(recipient), note }
}

const toNotified = (recipient: NoticeRecipient): Entry => ({
  id: recipient.id,
  title: nameOf(recipient),
  note: `微信昵称：${recipient.nickname || '未授权'}`,
})

export function useNoticeRecords() {
  const screen = useScreen<'eventmenu.noticeRecord'>()
  const { toNoticePlan, activityId } = screen.params
  // Read once, when the screen is set up; an empty stored value becomes undefined.
  const businessType = sessionStore.get('businessType') || undefined
  const pushState = ref(sessionStore.get('pushState') || String(PushState.planned))

  const list = usePagedList({
    query: () => ({
      pushState: pushState.value,
      businessType,
      activityId: toNoticePlan ? activityId : undefined,
    }),
    load: getPushEventList,
    key: ({ id }) => id,
  })
  screen.onStale('notices', list.reload)

  /** Only a notice that is made by hand can be opened. */
  async function openNoticeRocordDetailList(notice: NoticeRow) {
    const type = typeOfBusiness(notice.businessType)
    // Ends silently before any request is made, because the editor is opened by type.
    if (!type || !kindOf(type).label) return
    const noticeItem = await whileHere(getOnePushEvent(identified(notice, 'id').id))
    // Spreading `false` adds nothing, so for goods the parameters hold `noticeItem` alone, without
    // a `type`.
    await go('eventmenu.noticeSetting', { ...(type !== 'goods' && { type }), noticeItem })
  }

  // Takes the title and the mapping first and the notice later, so that the report and the client
  // list share one loader and differ only in how a recipient is worded.
  const showRecipients =
    (title: string, toEntry: (recipient: NoticeRecipient) => Entry) => (notice: NoticeRow) =>
      showEntries({
        title,
        async load(page) {
          const { rows, total } = await getRecordList(page, identified(notice, 'id').id)
          return { rows: rows.map(toEntry), total }
        },
        emptyText: '没有粉丝收到这条通知',
      })

  const openReport = showRecipients('发送报告', toReported)
  const openNoticeRecordList = showRecipients('通知客户', toNotified)

  const openGoodsListModal = (notice: NoticeRow) =>
    showEntries({
      title: '通知的商品',
      async load(page) {
        const { rows, total } = await getGoodsByPushEventId(page, identified(notice, 'id').id)
        return {
          total,
          rows: rows.map(({ spuId, goodsName, defaultPic }) => ({
            id: spuId,
            title: goodsName,
            picture: defaultPic,
          })),
        }
      },
      emptyText: '没有商品',
    })

  /** What a notice told of; nothing for the kinds that have no page of their own. */
  function subjectOf(notice: NoticeRow): (() => Promise<unknown>) | undefined {
    const { businessType: kind, clientRange: clientTypeStatus } = notice
    // Goods must come before the check of `activityId`, since their list is found by the id of the
    // notice and needs no activity.
    if (kind === configConstant.goods.businessType) return () => openGoodsListModal(notice)
    // Missing, null and 0 all count as no activity.
    if (!notice.activityId) return undefined
    const given = { id: notice.activityId, name: notice.activityName ?? '' }
    if (kind === configConstant.flashSale.businessType) {
      return () => go('eventmenu.noticeSetting', { type: 'flashSale', flashSaleParams: given })
    }
    if (kind === configConstant.coupon.businessType) {
      // The coupon editor also gets the client range of this notice, under the name
      // `clientTypeStatus`; the flash sale gets only id and name.
      const couponParams = { clientTypeStatus, ...given }
      return () => go('eventmenu.noticeSetting', { type: 'coupon', couponParams })
    }
    return undefined
  }

  /** Nobody can have got a planned notice yet, so it has no report. */
  const open = (notice: NoticeRow) =>
    notice.pushState === PushState.planned
      ? checkRight('marketingManagementEdit') && openNoticeRocordDetailList(notice)
      : openReport(notice)

  /** There are none for a planned notice whose subject has no page of its own. */
  function actionsOf(notice: NoticeRow) {
    const gotoDetail = subjectOf(notice)
    const isGoods = notice.businessType === configConstant.goods.businessType
    // A notice without a `pushState` counts as sent, by the same test as in `open`.
    const isSent = notice.pushState !== PushState.planned
    // Conditions that fail leave `false` in the array, and the filter takes it out. A sent goods
    // notice keeps all three actions, a planned one only the last.
    return [
      isSent && { text: '发送报告', run: () => openReport(notice) },
      isSent && { text: '通知客户', run: () => openNoticeRecordList(notice) },
      !!gotoDetail && { text: isGoods ? '查看商品' : '设置活动通知', run: gotoDetail },
    ].filter((action) => action !== false)
  }

  return { arrPlanItem, pushState, list, open, actionsOf }
}
