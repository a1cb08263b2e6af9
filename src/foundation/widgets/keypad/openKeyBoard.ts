import { defineWindow } from '@/foundation/platform'
import type { KeypadOptions } from './keypadCtrl'

const openKeypadWindow = defineWindow(() => import('./KeypadWindow.vue'), { isBasic: true })

/**
 * Asks for a number, on the app's keypad or the phone's keyboard as the user prefers. Answers
 * nothing when she gives up or leaves it empty.
 */
export function openKeyBoard(options: KeypadOptions = {}): Promise<number | undefined> {
  return openKeypadWindow({ options })
}
