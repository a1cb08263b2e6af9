import { AppContext } from '@/foundation/core/appContext'
import { localStore } from '@/foundation/core/keyValueStore'

const DEVICE_KEYS = {
  isContinuousScanMode: 'isContinuousScanModeLocalStorage',
  isSerialNumberSearch: 'isSerialNumberSearchLocalStorage',
}

export type ScanSwitch = keyof typeof DEVICE_KEYS

function keyOf(name: ScanSwitch): string {
  const userId = AppContext.mainUserConfig?.userId
  return userId ? `${DEVICE_KEYS[name]}_${userId}` : DEVICE_KEYS[name]
}

export const isScanSwitchOn = (name: ScanSwitch) => localStore.get(keyOf(name)) === '1'

export function setScanSwitch(name: ScanSwitch, isOn: boolean): void {
  localStore.set(keyOf(name), isOn ? '1' : '0')
}
