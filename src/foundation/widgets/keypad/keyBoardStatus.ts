import { isRecord } from '@/foundation/core/keyValueStore'
import { keyFor, remembered } from '@/foundation/core/remembered'

export const keyBoardStatus = { SELF_KEY_BOARD: false, SYS_KEY_BOARD: true } as const

const NAME = 'key_board_status_key_'
const choice = remembered(NAME, { for: 'user', as: isRecord })

/** Whether the signed-in user prefers the phone's keyboard to the app's keypad on this device. */
export function getKeyBoardStatus(): boolean {
  return choice.value?.[keyFor('user', NAME)] === keyBoardStatus.SYS_KEY_BOARD
}

export function setKeyBoardStatus(status: boolean): void {
  choice.value = { [keyFor('user', NAME)]: status }
}
