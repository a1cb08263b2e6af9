/*
 * Builds the rows that tell how a client follows the shop in WeChat and lets the user change it.
 * The assistant entry decides whether the first row invites her or ends her following, and fanId
 * decides whether the second opens her own fan or the whole list. Taps are logged for usage, and
 * the two guarded actions check the user's rights before they go on. After a successful unfollow,
 * 'clients' is marked stale so that screens listening for it can reload.
 */
import { getUserAccResource, RIGHT_REFUSED } from '@/foundation/core/appContext'
import { isRequestFailure } from '@/foundation/core/http'
import { setLog } from '@/foundation/core/log'
import {
  checkRight,
  currentState,
  go,
  markStale,
  showConfirm,
  toastShow,
  withSpinner,
} from '@/foundation/platform'
import {
  inviteToFollow,
  openAuthorizationPrompt,
} from '@/foundation/services/sharing/officialAccount'
import type { Detail } from '@/foundation/widgets'
import { unSubscribe } from '../followApi'
import { inviteClient } from '../inviteClient'
import type { Client } from '../types'
import type { ClientInfo } from './clientDetailCtrl'

function memberClient(client: Client) {
  setLog(currentState(), 'client_attention', '客户管理详情页邀请关注')
  return inviteClient(client)
}

async function unMemberClient(follow: NonNullable<ClientInfo['assistant']>): Promise<void> {
  // Logged before the right is checked and the question is asked, so refused and cancelled
  // attempts are counted too.
  setLog(currentState(), 'client_unSubscribe', '客户管理详情页解除关注')
  if (!checkRight('clientEdit', { toast: RIGHT_REFUSED })) return
  const question = '解除关注后，该用户无法查看Tavrel客户服务助手内的所有信息。是否确定？'
  const buttons = ['取消', '确定解除'] as const
  if (!(await showConfirm(question, { title: '温馨提示', buttons, danger: true }))) return
  try {
    await withSpinner(unSubscribe(follow))
  } catch (error) {
    // Only a failed request becomes a toast. Any other error is thrown on, so that a programming
    // mistake does not pass for a failed unfollow.
    if (!isRequestFailure(error)) throw error
    return toastShow('解除关注失败')
  }
  toastShow('解除关注成功', { duration: 'short' })
  // Reached only after the request succeeded, since the failure branch has already returned or
  // thrown.
  markStale('clients')
}

function openinviteAttention() {
  setLog(currentState(), 'client_open_inviteAttention', '点击【邀请关注】')
  return inviteToFollow('client')
}

function openWeChatService() {
  setLog(currentState(), 'authorized_official_account', '点击【授权公众号】')
  return openAuthorizationPrompt()
}

/** The fan that she is linked to, or all fans, to link her to one. */
function goToFansList({ client, fanId }: ClientInfo) {
  // Both rights are needed. Having only the right to view is answered with the refusal toast, and
  // no tap is logged then.
  const isAllowed =
    getUserAccResource('marketingManagementView') && getUserAccResource('marketingManagementEdit')
  if (!isAllowed) return toastShow(RIGHT_REFUSED)
  setLog(currentState(), 'client_related_fans', '点击【邀请关注】')
  // A linked fan is searched for by her id. Without one the client herself goes along, so that the
  // fans screen knows whom to link.
  const params = fanId ? { keyWord: fanId, useIdSearch: true } : { clientObj: client }
  return go('eventmenu.fansManagement', params)
}

/** How she follows the shop in WeChat. */
export function followRows(info: ClientInfo): Detail[] {
  const { client, assistant, fanId } = info
  return [
    {
      label: '关注店铺',
      text: assistant ? '已关注' : '邀请关注',
      onTap: () => (assistant ? unMemberClient(assistant) : memberClient(client)),
    },
    {
      label: '公众号粉丝',
      text: fanId ? '已关联' : '去关联',
      onTap: () => goToFansList(info),
    },
    { label: '公众号二维码', text: '邀请关注', onTap: openinviteAttention },
    { label: '公众号授权', text: '查看', onTap: openWeChatService },
  ]
}
