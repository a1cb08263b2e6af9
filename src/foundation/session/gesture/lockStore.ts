import { AppContext } from '@/foundation/core/appContext'
import { isSwitchedOn } from '@/foundation/core/commonDataInterface'
import { remembered } from '@/foundation/core/remembered'
import { parseJson } from '@/foundation/core/text/texts'
import { pluginProxy, quietly } from '@/foundation/plugins'

/** The user's configuration `gestureLockObj`. */
export interface GestureLockObj {
  isEnableGesturePwd?: unknown
  /** The pattern's digest, or from earlier versions the pattern itself. */
  GestureLockPassword?: unknown
}

const isOn = remembered('isEnableGesturePwd', { for: 'device', as: ['true', 'false'] })
const PATTERN_KEY = 'GestureLockPassword'
/** Kept on the device, or a reload would give a stranger all her tries again. */
const tries = remembered('gestureWrongTries', { for: 'device' })

/** In the demonstration, the device's lock waits for the account that it guards. */
export const isGestureLockOn = () => isOn.value && !AppContext.isExperience

export const wrongTries = () => Number(tries.value) || 0
export const countWrongTry = () => (tries.value = String(wrongTries() + 1))
export const forgetWrongTries = () => (tries.value = undefined)

/** Puts a lock in force on this device. A lock that names no pattern leaves the last one in place. */
export async function applyGestureLock(lock: GestureLockObj): Promise<void> {
  isOn.value = isSwitchedOn(lock.isEnableGesturePwd)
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
