/*
 * Stores the scan switches as '1' or '0' on the device, under a key with the user's id if there is
 * one. A switch that was never set reads as off.
 */
import { AppContext } from '@/core/appContext'
import { localStore } from '@/core/keyValueStore'

export type ScanSwitch = 'isContinuousScanMode' | 'isSerialNumberSearch'

function keyOf(name: ScanSwitch): string {
  const userId = AppContext.mainUserConfig?.userId
  return userId ? `${name}LocalStorage_${userId}` : `${name}LocalStorage`
}

export const isScanSwitchOn = (name: ScanSwitch) => localStore.get(keyOf(name)) === '1'

export function setScanSwitch(name: ScanSwitch, isOn: boolean): void {
  localStore.set(keyOf(name), isOn ? '1' : '0')
}
