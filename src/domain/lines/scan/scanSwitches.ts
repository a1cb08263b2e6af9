import { userKey } from '@/foundation/core/accountStore'
import { localStore } from '@/foundation/core/keyValueStore'

const DEVICE_KEYS = {
  isContinuousScanMode: 'isContinuousScanModeLocalStorage',
  isSerialNumberSearch: 'isSerialNumberSearchLocalStorage',
}

export type ScanSwitch = keyof typeof DEVICE_KEYS

const keyOf = (name: ScanSwitch) => userKey(`${DEVICE_KEYS[name]}_`)

export const isScanSwitchOn = (name: ScanSwitch) => localStore.get(keyOf(name)) === '1'

export function setScanSwitch(name: ScanSwitch, isOn: boolean): void {
  localStore.set(keyOf(name), isOn ? '1' : '0')
}
