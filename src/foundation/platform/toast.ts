import { showToast } from 'vant'
import { device } from '@/foundation/core/device'
import { pluginProxy, quietly } from '@/foundation/plugins'

const DURATION_MS = { long: 4000, short: 2000 }

interface ToastOptions {
  duration?: keyof typeof DURATION_MS
  position?: 'bottom' | 'center' | 'top'
}

/** A floating message that takes the place of the one before. */
export function toastShow(
  message: string,
  { duration = 'long', position = 'bottom' }: ToastOptions = {},
) {
  // The native toast brings the app down on a till.
  const native = device.isCashRegister ? undefined : pluginProxy.toast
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
