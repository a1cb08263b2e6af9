import { showToast } from 'vant'

const DURATION_MS = { long: 3500, short: 2000 }

interface ToastOptions {
  duration?: keyof typeof DURATION_MS
  position?: 'bottom' | 'center' | 'top'
}

/** A floating message that takes the place of the one before. */
export function toastShow(
  message: string,
  { duration = 'long', position = 'bottom' }: ToastOptions = {},
) {
  showToast({
    message,
    duration: DURATION_MS[duration],
    position: position === 'center' ? 'middle' : position,
    wordBreak: 'break-word',
  })
}
