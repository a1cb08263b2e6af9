import { readonly, ref } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { remembered } from '@/foundation/core/remembered'
import { pluginProxy } from '@/foundation/plugins'
import { lockApp } from './gesture/lockApp'
import { isGestureLockOn } from '@/foundation/session/gesture/lockStore'

const LOCK_AFTER_SECONDS = 60

const nowInSeconds = () => Math.round(Date.now() / 1000)

const isInBackground = ref(false)
export const isAway = readonly(isInBackground)

let pausedAt = 0
const timeStampToLock = remembered('timeStampToLock', { for: 'device' })

function onPause(): void {
  pausedAt = performance.now()
  isInBackground.value = true
  timeStampToLock.value = String(nowInSeconds())
}

/** The clock can be set back, and the page's own timer stands still while the phone sleeps. */
function wasAwayLong(): boolean {
  const byClock = nowInSeconds() - Number(timeStampToLock.value)
  const byTimer = (performance.now() - pausedAt) / 1000
  return !(byClock >= 0 && Math.max(byClock, byTimer) < LOCK_AFTER_SECONDS)
}

function onResume(): void {
  if (AppContext.isSignedIn && isGestureLockOn() && wasAwayLong()) void lockApp()
  isInBackground.value = false
}

/** After a minute in the background, the gesture lock asks again. */
export function lockAfterAbsence(): void {
  pluginProxy.app.onPause(onPause)
  pluginProxy.app.onResume(onResume)
}
