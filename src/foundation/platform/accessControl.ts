import { getUserAccResource, RIGHT_REFUSED } from '@/foundation/core/appContext'
import type { Right } from '@/foundation/core/constants/rights'
import { showAlert } from './windows/dialogs'
import { toastShow } from './toast'

/** Where a screen has words of its own for the refusal. */
export type Refusal = { toast: string } | { alert: string }

/** Tells whether the user holds the right, and tells her when she does not. */
export function checkRight(right?: Right, refusal: Refusal = { alert: RIGHT_REFUSED }): boolean {
  if (getUserAccResource(right)) return true
  if ('toast' in refusal) toastShow(refusal.toast)
  else void showAlert(refusal.alert)
  return false
}
