/*
 * Runs the gesture screen, both for managing the pattern and for unlocking the app. Each finished
 * stroke goes from the GestureLock canvas to judgeStroke, which asks nextStep for the verdict,
 * keeps the count of wrong tries and paints the result. A step without an outcome clears the
 * canvas for another stroke; one with an outcome goes to conclude, which saves the change and
 * leaves, or signs the user out.
 */
import { onMounted, onScopeDispose, shallowRef, type ShallowRef } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { showConfirm, toastShow, useScreen } from '@/foundation/platform'
import { signOut } from '@/foundation/session/signOut'
import { GestureLock } from './gestureLock'
import { firstStep, nextStep, type GestureStep } from './gestureSteps'
import {
  countWrongTry,
  forgetWrongTries,
  readStoredPattern,
  wrongTries,
} from '@/foundation/session/gesture/lockStore'
import { digestOf, type Pattern } from './pattern'
import { setGestureLock } from '@/foundation/session/gesture/setGestureLock'

const TITLES = { set: '设置手势密码', reset: '修改手势密码', clear: '解锁', unlock: '解锁' }

/** How long the result of a stroke stays in view: before the next stroke, and before leaving. */
const RESULT_MS = 500
const FAREWELL_MS = 1000

export function useGestureLock(canvas: Readonly<ShallowRef<HTMLCanvasElement | null>>) {
  const { params, back } = useScreen<'gestureLock' | 'gestureUnLock'>()
  const mode = 'type' in params ? params.type : 'unlock'
  // Wrong tries are remembered outside this screen, so opening it again gives no new ones: after 3
  // of them, 2 are left. The other modes begin with the full number.
  const step = shallowRef(firstStep(mode, mode === 'unlock' ? wrongTries() : 0))

  let timer: number | undefined
  // A cleared timer leaves its pause unresolved for good, so nothing after it, such as leaving the
  // screen, runs once the scope is gone.
  onScopeDispose(() => clearTimeout(timer))
  const pause = (ms: number) => new Promise((resolve) => (timer = window.setTimeout(resolve, ms)))

  async function leave() {
    if (mode === 'unlock') AppContext.isLocked = false
    await back()
    // Called only once the way back is finished, so the callback does not run over the lock
    // screen.
    if ('onUnlocked' in params) params.onUnlocked()
  }

  const isSigningOut = shallowRef(false)
  async function signOutUnlocked() {
    isSigningOut.value = true
    await signOut(true).finally(() => (isSigningOut.value = false))
  }

  async function conclude(outcome: GestureStep['outcome'], pattern: Pattern) {
    if (outcome === 'lockedOut') {
      toastShow('密码错误次数过多，请重新登录')
      return signOutUnlocked()
    }
    if (outcome === 'turnedOff') void setGestureLock({ isEnableGesturePwd: false })
    if (outcome === 'patternChosen') {
      toastShow('手势密码设置成功', { duration: 'short' })
      void setGestureLock({ GestureLockPassword: digestOf(pattern), isEnableGesturePwd: true })
    }
    await pause(FAREWELL_MS)
    await leave()
  }

  async function judgeStroke(lock: GestureLock) {
    const pattern = lock.getGesturePassword()
    // The canvas takes no stroke while the stored pattern is read, so two strokes are not judged
    // at once.
    step.value = nextStep(step.value, pattern, await readStoredPattern())
    const { isRefused, outcome } = step.value
    // A lockout also has an outcome but is refused, so it counts as a wrong try. When unlocking, a
    // right drawing always has an outcome, so the other branch sees only wrong ones.
    if (outcome && !isRefused) forgetWrongTries()
    else if (mode === 'unlock') countWrongTry()
    lock.viewStatus(isRefused ? 'error' : 'success', { line: true, point: true })
    // Returns without a reset, so the canvas stays closed to strokes while the screen is left.
    if (outcome) return conclude(outcome, pattern)
    await pause(RESULT_MS)
    lock.reset()
  }

  onMounted(() => {
    if (!canvas.value) return
    const lock = new GestureLock(canvas.value).init()
    lock.gestureEnd = () => judgeStroke(lock)
  })

  async function forgetPwd() {
    const buttons = ['取消', '确认'] as const
    if (await showConfirm('忘记手势密码，需要重新登录', { buttons })) await signOutUnlocked()
  }

  return { title: TITLES[mode], needToUnLock: mode === 'unlock', step, forgetPwd, isSigningOut }
}
