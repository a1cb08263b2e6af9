/*
 * Works out the label of the notice button and where a click on it leads. The label is asked for
 * on every entry to the screen, so it follows changes made elsewhere. A click goes by the label
 * shown and does not ask again.
 */
import { ref } from 'vue'
import { RIGHT_REFUSED } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { setLog } from '@/foundation/core/log'
import { checkRight, currentState, go, useScreen } from '@/foundation/platform'
import {
  getWechatPlatformAuthorizedInfo,
  openAuthorizationPrompt,
} from '@/foundation/services/sharing/officialAccount'
import { isResellerNoticeOn } from '../api'

/** The way to the notice that resellers get. */
export function useResellerNotice() {
  const text = ref<'去授权' | '开启通知' | '已开启'>()

  async function getAuthInfo() {
    // Without an authorization the second question is not asked.
    if (!(await getWechatPlatformAuthorizedInfo())) return '去授权'
    return (await isResellerNoticeOn()) ? '已开启' : '开启通知'
  }
  useScreen().onEnter(async () => {
    // If the check yields nothing, the earlier label stays.
    text.value = (await unlessFailed(getAuthInfo())) ?? text.value
  })

  const log = (step: number, label: string) =>
    setLog(currentState(), `distributionPage-clickNoticeServeButton-${step}`, label)

  function clickNoticeServeButton() {
    if (text.value === '去授权') {
      if (!checkRight('marketingManagementEdit', { alert: RIGHT_REFUSED })) return undefined
      log(2, '点击【去授权】')
      return openAuthorizationPrompt()
    }
    // Every label but the first leads here, and so does a click before any label is known.
    log(3, '点击【开启通知】')
    return go('eventmenu.noticeSetting', { type: 'distribution' })
  }

  return { text, clickNoticeServeButton }
}
