import { getLocalStorageWidthUser, setLocalStorageWidthUser } from '@/core/accountStore'

/** Switches whose last position is where the next new goods item starts. */
type Switch = 'isOpenSinglePrice' | 'isOpenSkuSysAttrEnable'

export const wasSwitchedOn = (name: Switch) => getLocalStorageWidthUser(`${name}_`) === 'true'

export function rememberSwitch(name: Switch, isOn: boolean): void {
  setLocalStorageWidthUser(`${name}_`, JSON.stringify(isOn))
}
