import { showAlert, toastShow } from '@/foundation/platform'
import type { Refusal } from './rules/types'

/** Tells the user why a change was refused: `if (isTaken(store.stepQuantity(line, 1))) …` */
export function isTaken(refusal: Refusal | undefined): boolean {
  if (refusal?.isToast) toastShow(refusal.message, { duration: 'short', position: 'center' })
  else if (refusal) void showAlert(refusal.message)
  return !refusal
}
