import { AppContext } from '@/core/appContext'
import { isRecord, localStore } from '@/core/keyValueStore'

export const keyBoardStatus = { SELF_KEY_BOARD: false, SYS_KEY_BOARD: true } as const

const storeKey = () => `key_board_status_key_${AppContext.mainUserConfig?.userId ?? ''}`

/** Whether the signed-in user prefers the phone's keyboard to the app's keypad on this device. */
export function getKeyBoardStatus(): boolean {
  return localStore.getJson(storeKey(), isRecord)?.[storeKey()] === keyBoardStatus.SYS_KEY_BOARD
}

export function setKeyBoardStatus(status: boolean): void {
  localStore.setJson(storeKey(), { [storeKey()]: status })
}
