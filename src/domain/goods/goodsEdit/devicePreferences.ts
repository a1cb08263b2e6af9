import { getLocalStorageWidthUser, setLocalStorageWidthUser } from '@/foundation/core/accountStore'

/** Switches whose last position is where the next new goods item starts. */
type Switch = 'isOpenSinglePrice_' | 'isOpenSkuSysAttrEnable_'

export const wasSwitchedOn = (key: Switch) => getLocalStorageWidthUser(key) === 'true'

export function rememberSwitch(key: Switch, isOn: boolean): void {
  setLocalStorageWidthUser(key, JSON.stringify(isOn))
}
