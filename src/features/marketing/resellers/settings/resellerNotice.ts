import { ref } from 'vue'
import { RIGHT_REFUSED } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { setLog } from '@/foundation/core/log'
import { checkRight, currentState, findScreen, goByName, useScreen } from '@/foundation/platform'
import {
  getWechatPlatformAuthorizedInfo,
  openAuthorizationPrompt,
} from '@/foundation/services/sharing/officialAccount'
import { isResellerNoticeOn } from '../api'

const EDITOR = 'eventmenu.noticeSetting'

/** The way to the notice that resellers get. Nothing before notices can be set up. */
export function useResellerNotice() {
  if (!findScreen(EDITOR)) return undefined
  const text = ref<'去授权' | '开启通知' | '已开启'>()

  async function getAuthInfo() {
    if (!(await getWechatPlatformAuthorizedInfo())) {
      text.value = '去授权'
      return
    }
    text.value = (await unlessFailed(isResellerNoticeOn())) ? '已开启' : '开启通知'
  }
  useScreen().onEnter(getAuthInfo)

  const log = (step: number, label: string) =>
    setLog(currentState(), `distributionPage-clickNoticeServeButton-${step}`, label)

  function clickNoticeServeButton() {
    if (text.value === '去授权') {
      if (!checkRight('marketingManagementEdit', { alert: RIGHT_REFUSED })) return undefined
      log(2, '点击【去授权】')
      return openAuthorizationPrompt()
    }
    log(3, '点击【开启通知】')
    return goByName(EDITOR, { type: 'distribution' })
  }

  return { text, clickNoticeServeButton }
}
