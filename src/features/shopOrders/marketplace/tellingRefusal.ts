import { isRefused } from '@/foundation/core/http'
import { showAlert, withSpinner } from '@/foundation/platform'

/** What the service answers if it agrees. What it says against a request is told in `words`. */
export async function agreed<Answer>(
  request: Promise<Answer>,
  words = (reason: string) => reason,
): Promise<{ answer: Answer } | undefined> {
  try {
    return { answer: await withSpinner(request) }
  } catch (error) {
    if (!isRefused(error)) throw error
    await showAlert(words(error.message))
    return undefined
  }
}
