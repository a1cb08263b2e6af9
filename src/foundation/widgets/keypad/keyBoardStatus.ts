import { userKey } from '@/foundation/core/accountStore'
import { isRecord, localStore } from '@/foundation/core/keyValueStore'

export const keyBoardStatus = { SELF_KEY_BOARD: false, SYS_KEY_BOARD: true } as const

const storeKey = () => userKey('key_board_status_key_')

/** Whether the signed-in user prefers the phone's keyboard to the app's keypad on this device. */
export function getKeyBoardStatus(): boolean {
  return localStore.getJson(storeKey(), isRecord)?.[storeKey()] === keyBoardStatus.SYS_KEY_BOARD
}

export function setKeyBoardStatus(status: boolean): void {
  localStore.setJson(storeKey(), { [storeKey()]: status })
}
