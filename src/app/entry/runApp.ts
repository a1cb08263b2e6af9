import { AppContext, endSession } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { onRequestFailure, type RequestError } from '@/foundation/core/http'
import { localStore } from '@/foundation/core/keyValueStore'
import { selectServer, ServerConfig } from '@/foundation/core/serverConfig'
import {
  interceptNavigation,
  offered,
  onBackButton,
  pressBack,
  Priority,
  reportFailure,
  restart,
} from '@/foundation/platform'
import { loadAhead } from '@/foundation/platform/loadOnDemand'
import { pluginProxy } from '@/foundation/plugins'
import { readAndAgreePopupWhenFirstOpen, restoreConsent } from './consent/consent'
import { backButtonEvent } from './appBackButton'
import { launch } from './launch/launch'
import { followOpeningLinks } from './openingLink'
import { loadGestureLock, loadSignIn } from './room'
import { holdScreensUntilConfigured, onAfterLogin } from '@/foundation/session/afterLogin'
import { lockAfterAbsence } from './resume'
import { chosenServerLine, takeServerLine } from '@/foundation/session/serverLines'
import { startApp } from '@/foundation/session/signIn'
import { storageService } from '@/foundation/session/storageService'

/** The maker's handheld terminals garble the usual font. */
function changeFontFamily(): void {
  const isAffected = /^TZ-M7 |^TZ-M9 Android/.test(device.description)
  if (device.platform === 'android' && isAffected) document.body.className = 'pdaFontFamily'
}

const UNAUTHORIZED = 401

/** Only the company's back end knows. A service beside it may refuse a user for reasons of its own. */
function leaveExpiredSession(error: RequestError, address: string): void {
  const hasEnded =
    error.status === UNAUTHORIZED && address.startsWith(`${ServerConfig.currentServer}/`)
  if (!hasEnded || !AppContext.isSignedIn) return
  endSession()
  selectServer('webServer')
  reportFailure(error)
  void restart('signin')
}

function installAppHandlers(): void {
  onBackButton(Priority.app, backButtonEvent)
  pluginProxy.app.onBackButton(pressBack)
  onRequestFailure((error, _options, address) => leaveExpiredSession(error, address))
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
  if (!localStore.get('appInstallTime')) {
    localStore.set('appInstallTime', String(Math.round(Date.now() / 1000)))
  }
  void pluginProxy.app.ready().then(changeFontFamily)

  await launch(() => (storageService.getDidTutorial() ? startApp() : restart('tutorial')))
  if (!AppContext.isSignedIn) void readAndAgreePopupWhenFirstOpen()
}
