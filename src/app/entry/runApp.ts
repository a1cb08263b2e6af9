import { AppContext } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { logBackPress } from '@/foundation/core/log'
import {
  currentState,
  fromHere,
  interceptNavigation,
  liveStates,
  offered,
  onBackButton,
  pressBack,
  Priority,
  restart,
  showConfirm,
} from '@/foundation/platform'
import { loadAhead } from '@/foundation/platform/loadOnDemand'
import { pluginProxy } from '@/foundation/plugins'
import { readAndAgreePopupWhenFirstOpen, restoreConsent } from './consent/consent'
import { watchForEndedSession } from './endedSession'
import { launch } from './launch/launch'
import { followOpeningLinks } from './openingLink'
import { loadGestureLock, loadSignIn } from './room'
import { holdScreensUntilConfigured, onAfterLogin } from '@/foundation/session/afterLogin'
import { lockAfterAbsence } from './resume'
import { chosenServerLine, takeServerLine } from '@/foundation/session/serverLines'
import { startApp } from '@/foundation/session/signIn'
import { storageService, appInstallTime } from '@/foundation/session/storageService'

/** The lock lies over other screens, but there is no way back past it. */
const isOnRootScreen = () => liveStates().length <= 1 || currentState() === 'gestureUnLock'

/** Acts when no screen, window or dialog has taken the press. */
async function backButtonEvent(): Promise<void> {
  logBackPress('run_backButtonEvent')
  if (!isOnRootScreen()) {
    await fromHere().back()
  } else if (await showConfirm('您确定要退出TavrelCorvio吗？', { buttons: ['取消', '退出'] })) {
    await pluginProxy.app.exitApp()
  }
}

/** The maker's handheld terminals garble the usual font. */
function changeFontFamily(): void {
  const isAffected = /^TZ-M7 |^TZ-M9 Android/.test(device.description)
  if (device.platform === 'android' && isAffected) document.body.className = 'pdaFontFamily'
}

function installAppHandlers(): void {
  onBackButton(Priority.app, backButtonEvent)
  pluginProxy.app.onBackButton(pressBack)
  watchForEndedSession()
  holdScreensUntilConfigured()
  for (const interceptor of offered('interceptors')) interceptNavigation(interceptor)
  // Locking and signing out hide the user's screens, and must not depend on the network.
  onAfterLogin(() => [loadGestureLock, loadSignIn].forEach(loadAhead))
  lockAfterAbsence()
  followOpeningLinks()
}

/** Everything from the loaded page to the first screen. */
export async function runApp(): Promise<void> {
  const line = chosenServerLine()
  if (line) takeServerLine(line)
  installAppHandlers()
  restoreConsent()
  appInstallTime.value ||= String(Math.round(Date.now() / 1000))
  void pluginProxy.app.ready().then(changeFontFamily)

  await launch(() => (storageService.getDidTutorial() ? startApp() : restart('tutorial')))
  if (!AppContext.isSignedIn) void readAndAgreePopupWhenFirstOpen()
}
