/*
 * Supplies the banner that offers to tell a client over WeChat that goods have left.
 * `useClientNotice` gives the state as the text of its button, and that text is the key to both
 * tables below, so their keys must match it to the letter. A tap is logged first and then handed
 * on to the service.
 */
import { computed, watch } from 'vue'
import { RIGHT_REFUSED } from '@/foundation/core/appContext'
import { tip } from '@/foundation/core/remembered'
import { umengOnEventWithLabel } from '@/foundation/core/log'
import { checkRight, go } from '@/foundation/platform'
import { ClientNotice, useClientNotice } from '@/foundation/services/sharing/clientNotice'

const TITLE = '发货微信自动通知客户'
const PITCH = '自动分享，不用私聊，通知速度提升 90%！'
const TIP_LABEL = '出库单顶部弹窗'

/** By the text of its button. */
const BANNERS = {
  去授权: { title: TITLE, text: PITCH },
  邀请关注: { title: TITLE, text: '客户关注公众号，自动分享 发货信息' },
  开启通知: { title: TITLE, text: PITCH },
  已开启: { title: '已在公众号发送发货通知，提醒客户查收', text: '' },
}

/**
 * 已开启 has no entry, so a tap in that state is handed on without being logged.
 */
const TAP_EVENTS: Record<string, [id: string, label: string]> = {
  去授权: ['chuku_wechat_auth', '出库单授权公众号弹窗'],
  邀请关注: ['chuku_wechat_subscribe', '出库单邀请关注弹窗'],
  开启通知: ['chuku_wechat_notice_open', TIP_LABEL],
}

const isShowTips = tip('hideTipsUponStoreDetail', { for: 'company', closed: 'true' })

/** How far the official account is from telling this client by itself that her goods have left. */
export function useWechatNotice(clientId: () => number | undefined) {
  const {
    noticeServeButtonText: state,
    isAsking,
    clickNoticeServeButton,
  } = useClientNotice(ClientNotice.storeOut, clientId, openSalePush)
  // Logs a display when the client id changes to a real one while tips are on. An id that is there
  // from the start is not logged, as the watch does not run at once.
  watch(clientId, (id) => {
    if (id && isShowTips.value) umengOnEventWithLabel('chuku_tips_display', TIP_LABEL)
  })

  function openSalePush() {
    if (!checkRight('marketingManagementEdit', { toast: RIGHT_REFUSED })) return undefined
    return go('eventmenu.noticeSetting', { type: 'outbound_logistics' })
  }

  function noticeHandler() {
    const event = state.value && TAP_EVENTS[state.value]
    if (event) umengOnEventWithLabel(...event)
    return clickNoticeServeButton()
  }

  const banner = computed(
    () => state.value && { ...BANNERS[state.value], action: state.value, onTap: noticeHandler },
  )
  return { banner, isAsking, isShowTips }
}
