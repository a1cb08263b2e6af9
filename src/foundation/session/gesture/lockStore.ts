import { ref } from 'vue'
import { isSwitchedOn } from '@/foundation/core/commonDataInterface'
import { localStore } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import { pluginProxy, quietly } from '@/foundation/plugins'

/** The user's configuration `gestureLockObj`. */
export interface GestureLockObj {
  isEnableGesturePwd?: unknown
  /** The pattern's digest, or from earlier versions the pattern itself. */
  GestureLockPassword?: unknown
}

const SWITCH_KEY = 'isEnableGesturePwd'
const PATTERN_KEY = 'GestureLockPassword'
/** Kept on the device, or a reload would give a stranger all her tries again. */
const WRONG_TRIES_KEY = 'gestureWrongTries'

const isOn = ref(localStore.get(SWITCH_KEY) === 'true')

export const isGestureLockOn = () => isOn.value

export const wrongTries = () => Number(localStore.get(WRONG_TRIES_KEY)) || 0
export const countWrongTry = () => localStore.set(WRONG_TRIES_KEY, String(wrongTries() + 1))
export const forgetWrongTries = () => localStore.remove(WRONG_TRIES_KEY)

/** Puts a lock in force on this device. A lock that names no pattern leaves the last one in place. */
export async function applyGestureLock(lock: GestureLockObj): Promise<void> {
  isOn.value = isSwitchedOn(lock.isEnableGesturePwd)
  localStore.set(SWITCH_KEY, String(isOn.value))
  // The next lock may be that of another user.
  if (!isOn.value) forgetWrongTries()
  if (!lock.GestureLockPassword) return
  await quietly(
    pluginProxy.secureStorage.set(PATTERN_KEY, JSON.stringify(lock.GestureLockPassword)),
  )
}

export async function readStoredPattern(): Promise<unknown> {
  return parseJson((await quietly(pluginProxy.secureStorage.get(PATTERN_KEY))) ?? '')
}
