/*
 * Decides what happens when the server refuses the session of a signed-in user. If no work can be
 * lost, she goes straight to the sign-in screen. Otherwise she is asked first, and may renew the
 * session in place, sign out or carry on; a renewal that is itself refused leads to the password
 * window.
 */
import { AppContext, endSession } from '@/foundation/core/appContext'
import { isRefused, onSessionRefused, type RequestError } from '@/foundation/core/http'
import { selectServer } from '@/foundation/core/serverConfig'
import {
  defineWindow,
  reportFailure,
  restart,
  showChoice,
  toastShow,
  withSpinner,
} from '@/foundation/platform'
import { toldInPlace } from '@/foundation/platform/toast'
import { mayHoldWork } from '@/foundation/platform/visits'
import { renewSession } from '@/foundation/session/signIn'
import { signOut } from '@/foundation/session/signOut'

const mayLoseWork = () => !AppContext.isExperience && mayHoldWork()

function leaveForSignIn(error: RequestError): void {
  endSession()
  selectServer('webServer')
  reportFailure(error)
  void restart('signin')
}

const LEAVE = 1
const STAY = 0

const askForPassword = defineWindow(() => import('@/features/settings/parts/PasswordWindow.vue'))

/**
 * Without a typed password the session is renewed from what the device holds. A false answer ends
 * in the sign-in screen, while an error is left to the caller.
 */
async function renew(ended: RequestError, typed?: string): Promise<void> {
  if (await renewSession(typed)) toastShow('已重新登录，请再试一次')
  else leaveForSignIn(ended)
}

/** Her password was changed on another device. What she has entered on this one waits for the new one. */
async function renewByHand(ended: RequestError, refusal: RequestError): Promise<void> {
  const isRenewed = await askForPassword({
    title: '重新登录',
    message: `${refusal.message}\n输入当前密码后，可以继续刚才的操作。`,
    refuseText: '退出登录',
    confirmText: '登录',
    // renew also resolves after it has left for the sign-in screen, so true means only that the
    // matter is settled.
    submit: (digest) => renew(ended, digest).then(() => true),
  })
  // Compared with false itself, so that closing the window without an answer does not sign her
  // out.
  if (isRenewed === false) await signOut()
}

/** The device may sign her in again, as it does at a start. Dismissed, it is asked at the next request. */
async function offerNewSession(ended: RequestError): Promise<void> {
  toldInPlace(ended.message)
  const question = '登录已失效。重新登录后，可以继续刚才的操作'
  const answer = await showChoice(question, ['退出登录', '重新登录'])
  if (answer === STAY) return
  if (answer === LEAVE) return signOut()
  try {
    await withSpinner(renew(ended))
  } catch (error) {
    if (isRefused(error)) await renewByHand(ended, error)
    else reportFailure(error)
  }
}

/**
 * Several requests may be refused at about the same time. While this is set, the later ones raise
 * no second question; it is cleared even if asking fails.
 */
let isAsking = false

async function onSessionEnded(error: RequestError): Promise<void> {
  if (!mayLoseWork()) return leaveForSignIn(error)
  isAsking = true
  await offerNewSession(error).finally(() => (isAsking = false))
}

export function watchForEndedSession(): void {
  onSessionRefused((error) => {
    if (AppContext.isSignedIn && !isAsking) void onSessionEnded(error)
  })
}
