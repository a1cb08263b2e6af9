import { readonly, ref } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { localStore } from '@/foundation/core/keyValueStore'
import { pluginProxy } from '@/foundation/plugins'
import { lockApp } from './gesture/lockApp'
import { isGestureLockOn } from '@/foundation/session/gesture/lockStore'

const LOCK_AFTER_SECONDS = 60

const nowInSeconds = () => Math.round(Date.now() / 1000)

const isInBackground = ref(false)
export const isAway = readonly(isInBackground)

function onPause(): void {
  isInBackground.value = true
  localStore.set('timeStampToLock', String(nowInSeconds()))
}

function onResume(): void {
  const secondsAway = nowInSeconds() - Number(localStore.get('timeStampToLock'))
  if (AppContext.isSignedIn && isGestureLockOn() && secondsAway >= LOCK_AFTER_SECONDS)
    void lockApp()
  isInBackground.value = false
}

/** After a minute in the background, the gesture lock asks again. */
export function lockAfterAbsence(): void {
  pluginProxy.app.onPause(onPause)
  pluginProxy.app.onResume(onResume)
}
