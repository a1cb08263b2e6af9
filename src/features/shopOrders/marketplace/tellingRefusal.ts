import { isRefused } from '@/foundation/core/http'
import { showAlert, withSpinner } from '@/foundation/platform'

/** Answers whether the service agreed. What it says against it is told in `words`. */
export async function succeeds(request: Promise<unknown>, words = (reason: string) => reason) {
  try {
    await withSpinner(request)
    return true
  } catch (error) {
    if (!isRefused(error)) throw error
    await showAlert(words(error.message))
    return false
  }
}
