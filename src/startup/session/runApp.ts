/*
 * Starts the app: it picks the server line, installs the handlers for navigation, back button and
 * failed requests, restores the consent and then opens the first screen. The order matters, since
 * the server must be set and the handlers must listen before startApp runs. A session that expires
 * later is ended here too, with a return to the sign-in screen.
 */
import { AppContext, endSession } from '@/core/appContext'
import { device } from '@/core/device'
import { isOwnServer, onRequestFailure, type RequestError } from '@/core/http'
import { selectServer } from '@/core/serverConfig'
import {
  interceptNavigation,
  onBackButton,
  pressBack,
  Priority,
  reportFailure,
  restart,
} from '@/platform'
import { loadAhead } from '@/platform/loadOnDemand'
import { pluginProxy } from '@/plugins'
import { readAndAgreePopupWhenFirstOpen, restoreConsent } from '../consent/consent'
import { backButtonEvent } from '../navigation/appBackButton'
import { rerouteHomeTextileOrders } from '../navigation/homeTextile'
import { followOpeningLinks } from '../navigation/openingLink'
import { loadGestureLock, loadSignIn } from '../screens'
import { holdScreensUntilConfigured, onAfterLogin } from './afterLogin'
import { lockAfterAbsence } from './resume'
import { chosenServerLine, takeServerLine } from './serverLines'
import { startApp } from './signIn'
import { storageService } from './storageService'

/** The maker's handheld terminals garble the usual font. */
function changeFontFamily(): void {
  // The space after the model is part of the match, so a longer model number with the same
  // beginning keeps the usual font.
  const isAffected = /^TZ-M7 |^TZ-M9 Android/.test(device.description)
  if (device.platform === 'android' && isAffected) document.body.className = 'pdaFontFamily'
}

const UNAUTHORIZED = 401

function leaveExpiredSession(error: RequestError, address: string): void {
  // A 401 from a foreign address says nothing about this session, and without a signed-in user
  // there is none to end.
  if (error.status !== UNAUTHORIZED || !AppContext.isSignedIn || !isOwnServer(address)) return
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
  interceptNavigation(rerouteHomeTextileOrders)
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
  // Not awaited, so the first screen does not wait for the plugins.
  void pluginProxy.app.ready().then(changeFontFamily)

  // The tutorial comes first until the device remembers that it was done. Only then does startApp
  // decide where to go.
  await (storageService.getDidTutorial() ? startApp() : restart('tutorial'))
  if (!AppContext.isSignedIn) void readAndAgreePopupWhenFirstOpen()
}
