import { endSession } from '@/foundation/core/appContext'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { umengOnEventWithLabel } from '@/foundation/core/log'
import { selectServer } from '@/foundation/core/serverConfig'
import { restart, showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { applyGestureLock } from './gesture/lockStore'
import { setGestureLock } from './gesture/setGestureLock'
import { startPicture, storageService } from './storageService'

/** Each marks the period in which a prompt has been shown already. */
const PROMPT_MARKERS = ['isPush-index', 'isPush-good', 'isPush-wholesale', 'isPush-paymentService']

function deleteAllCookies() {
  for (const cookie of document.cookie.split(';')) {
    const name = cookie.split('=')[0]?.trim()
    if (name) document.cookie = `${name}=; path=/; expires=${new Date(0).toUTCString()}`
  }
}

async function afterSignOut() {
  endSession()
  selectServer('webServer')
  deleteAllCookies()
  for (const key of PROMPT_MARKERS)
    remembered(key, { for: 'device', as: isRecord }).value = { startTime: 0, endTime: 0 }
  startPicture.value = undefined
  await applyGestureLock({ isEnableGesturePwd: false })
  await restart('signin')
  umengOnEventWithLabel('loginPage_loginOut', '点击【退出登录】按钮，进入【登录页面】')
}

/**
 * Ends on the sign-in screen, where only the account's name is remembered. For a user who no longer
 * knows her pattern, the lock is also turned off on the back end, or it would come back with her.
 */
export async function signOut(isCancelGesturePwd = false): Promise<void> {
  // First of all, so that restarting the app halfway does not sign in with the lock off.
  await storageService.setPassword('')
  if (isCancelGesturePwd) await withSpinner(setGestureLock({ isEnableGesturePwd: false }))
  await afterSignOut()
}

export async function askToSignOut(): Promise<void> {
  if (await showConfirm('确定要退出当前帐号吗？', { buttons: ['取消', '退出登录'] }))
    await signOut()
}

/** Leaves the demonstration account, and its server, for a shop of one's own. */
export async function goToRegisterInExperience(): Promise<void> {
  endSession()
  selectServer('webServer')
  deleteAllCookies()
  await restart('register', { phonePre: null, isFromEx: true })
  toastShow('您可以在本页面快速完成注册！')
}
