/*
 * Makes two menu entries around the company's official account. Each entry first logs the tap with
 * the current state, then hands over to the sharing service and returns that call's result, so
 * whoever runs the entry can wait for it.
 */
import { setLog } from '@/foundation/core/log'
import { currentState } from '@/foundation/platform'
import {
  inviteToFollow,
  openAuthorizationPrompt,
} from '@/foundation/services/sharing/officialAccount'
import type { MenuItem } from '@/foundation/widgets'

function openinviteAttention() {
  setLog(currentState(), 'sale_open_inviteAttention', '点击【邀请关注】')
  return inviteToFollow('client')
}

function openWeChatService() {
  setLog(currentState(), 'sale_open_notification', '点击【开启通知】')
  return openAuthorizationPrompt()
}

/** How the order's client comes to hear of it through the company's official account. */
export const officialAccountItems = (): MenuItem[] => [
  { text: '邀请关注公众号', icon: 'wechat', run: openinviteAttention },
  { text: '公众号通知', icon: 'bell', run: openWeChatService },
]
