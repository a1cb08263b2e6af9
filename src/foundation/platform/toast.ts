import { closeToast, showToast } from 'vant'
import { device } from '@/foundation/core/device'
import { pluginProxy, quietly } from '@/foundation/plugins'

const DURATION_MS = { long: 4000, short: 2000 }

interface ToastOptions {
  duration?: keyof typeof DURATION_MS
  position?: 'bottom' | 'center' | 'top'
}

// The native toast brings the app down on a till.
const nativeToast = () => (device.isCashRegister ? undefined : pluginProxy.toast)

let isHintTheLatest = false

/** A floating message that takes the place of the one before. */
export function toastShow(
  message: string,
  { duration = 'long', position = 'bottom' }: ToastOptions = {},
) {
  isHintTheLatest = false
  const native = nativeToast()
  if (native) {
    void quietly(native.hide())
    void quietly(native.show(message, duration, position))
    return
  }
  showToast({
    message,
    duration: DURATION_MS[duration],
    position: position === 'center' ? 'middle' : position,
    wordBreak: 'break-word',
  })
}

/** Says what to do first. It does not follow the user into the window where she does it. */
export function toastHint(message: string): void {
  toastShow(message)
  isHintTheLatest = true
}

export function hideHint(): void {
  if (!isHintTheLatest) return
  isHintTheLatest = false
  const native = nativeToast()
  if (native) void quietly(native.hide())
  else closeToast()
}
