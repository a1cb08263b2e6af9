import { ref, watch } from 'vue'
import { diraServices, type Envelope, unlessFailed } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { useScreen } from '@/foundation/platform'
import {
  getWechatPlatformAuthorizedInfo,
  inviteToFollow,
  openAuthorizationPrompt,
} from './officialAccount'

/** What is left to do until the official account tells a client by itself; it stands on a button. */
export type ClientNoticeState = '去授权' | '邀请关注' | '开启通知' | '已开启'

/** The events that a client can be told of, as the notice service numbers them. */
export const ClientNotice = { balance: 8, storeOut: 9 } as const

interface NoticeOf {
  clientId: number
  businessType: number
}

/** Whether the client follows the official account, and whether it tells her of such events. */
async function getPushFlags({ businessType, clientId }: NoticeOf) {
  type Flags = Sent<Record<'subscribe' | 'openPushEvent', boolean>>
  const reply = await diraServices.fullPathHttpPost<Envelope<Flags | null>>(
    `${ServerConfig.cloudServer}/push/wechat/zel/componentPushEventConfig/config/isOpenPushByEvent.ac`,
    undefined,
    { params: { businessType, clientId }, ignoreError: true },
  )
  return reply.object
}

async function getAuthInfo(notice: NoticeOf): Promise<ClientNoticeState> {
  if (!(await getWechatPlatformAuthorizedInfo())) return '去授权'
  const flags = await getPushFlags(notice)
  if (!flags?.subscribe) return '邀请关注'
  return flags.openPushEvent ? '已开启' : '开启通知'
}

/**
 * Follows the state of a client's notices, which other screens change. While it cannot be found out,
 * no next step is offered.
 */
export function useClientNotice(
  businessType: number,
  clientId: () => number | undefined,
  openSettings: () => unknown,
) {
  const noticeServeButtonText = ref<ClientNoticeState>()
  /** The first answer for this client is on its way, and has its place held. */
  const isAsking = ref(false)

  async function reload() {
    const id = clientId()
    const found = id && (await unlessFailed(getAuthInfo({ businessType, clientId: id })))
    noticeServeButtonText.value = found || noticeServeButtonText.value
  }
  async function load(id?: number) {
    isAsking.value = !!id
    await reload()
    isAsking.value = false
  }
  watch(clientId, load, { immediate: true })
  useScreen().onReturn(reload)

  function clickNoticeServeButton() {
    const state = noticeServeButtonText.value
    if (state === '去授权') return openAuthorizationPrompt()
    return state === '邀请关注' ? inviteToFollow('client') : openSettings()
  }

  return { noticeServeButtonText, isAsking, clickNoticeServeButton }
}
