import { computed, ref } from 'vue'
import { companyKey } from '@/foundation/core/accountStore'
import { RIGHT_REFUSED } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { localStore } from '@/foundation/core/keyValueStore'
import { umengOnEventWithLabel } from '@/foundation/core/log'
import { checkRight, findScreen, goByName, useLoad, useScreen } from '@/foundation/platform'
import { getWechatPlatformAuthorizedInfo } from '@/foundation/services/sharing/officialAccount'
import { getPushFlags } from './noticeApi'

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

const TAP_EVENTS: Record<string, [id: string, label: string]> = {
  去授权: ['chuku_wechat_auth', '出库单授权公众号弹窗'],
  邀请关注: ['chuku_wechat_subscribe', '出库单邀请关注弹窗'],
  开启通知: ['chuku_wechat_notice_open', TIP_LABEL],
}

async function getAuthInfo(clientId: number): Promise<keyof typeof BANNERS> {
  const isAuthorized = await getWechatPlatformAuthorizedInfo()
  const flags = await unlessFailed(getPushFlags(clientId))
  if (!isAuthorized) return '去授权'
  if (!flags?.subscribe) return '邀请关注'
  return flags.openPushEvent ? '已开启' : '开启通知'
}

/** How far the official account is from telling this client by itself that her goods have left. */
export function useWechatNotice(clientId?: number) {
  const hiddenKey = companyKey('hideTipsUponStoreDetail')
  const { data: state, reload } = useLoad(async () =>
    clientId ? getAuthInfo(clientId) : undefined,
  )
  useScreen().onReturn(reload)
  const isShowTips = ref(!!clientId && !localStore.get(hiddenKey))
  if (isShowTips.value) umengOnEventWithLabel('chuku_tips_display', TIP_LABEL)

  const needsAccount = computed(() => state.value === '去授权' || state.value === '邀请关注')
  const destination = () =>
    needsAccount.value ? 'eventmenu.weChatPlatform' : 'eventmenu.noticeSetting'

  function noticeHandler() {
    const isAllowed =
      needsAccount.value || checkRight('marketingManagementEdit', { toast: RIGHT_REFUSED })
    if (!state.value || !isAllowed) return
    const event = TAP_EVENTS[state.value]
    if (event) umengOnEventWithLabel(...event)
    return goByName(destination(), { type: 'outbound_logistics' })
  }

  function hideTips() {
    isShowTips.value = false
    localStore.set(hiddenKey, 'true')
  }

  const banner = computed(() => {
    const onTap = findScreen(destination()) ? noticeHandler : undefined
    return state.value && { ...BANNERS[state.value], action: state.value, onTap }
  })
  return { banner, isShowTips, hideTips }
}
