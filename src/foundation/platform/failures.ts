import type { App } from 'vue'
import { onRequestFailure, RequestError } from '@/foundation/core/http'
import { setDingTalkLog } from '@/foundation/core/log'
import { showAlert } from './windows/dialogs'
import { toastOutage, toastShow } from './toast'

export function messageOf(error: unknown): string {
  return error instanceof RequestError ? error.message : '出了点问题，请重试'
}

/** Tells the user of a failure, unless she has been told already. */
export function reportFailure(error: unknown): void {
  if (!(error instanceof RequestError)) {
    console.error(error)
    // As JSON an error would be empty.
    setDingTalkLog(String(error), error instanceof Error ? error.stack : undefined)
    toastShow(messageOf(error))
  } else if (!error.reported) {
    error.reported = true
    if (error.kind === 'unknownOutcome') void showAlert(error.message)
    else if (error.kind === 'refused') toastShow(error.message)
    else toastOutage(error.message)
  }
}

/** After this, a controller may let any failure pass: it ends in one message. */
export function reportAllFailures(app: App): void {
  app.config.errorHandler = reportFailure
  onRequestFailure((error, { ignoreError }) => ignoreError || reportFailure(error))
  window.addEventListener('unhandledrejection', (event) => {
    event.preventDefault()
    reportFailure(event.reason)
  })
}
