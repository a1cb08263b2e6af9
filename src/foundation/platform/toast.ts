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

let latest: string | undefined
let latestHint: string | undefined
let inPlace: { message: string; until: number } | undefined

/** A floating message that takes the place of the one before. An empty one shows nothing. */
export function toastShow(
  message: string,
  { duration = 'long', position = 'bottom' }: ToastOptions = {},
) {
  if (!message) return
  if (message === inPlace?.message && performance.now() < inPlace.until) return
  latest = message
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

/** Takes a message back, unless another has taken its place. */
function withdrawToast(message: string): void {
  if (message !== latest) return
  latest = undefined
  const native = nativeToast()
  if (native) void quietly(native.hide())
  else closeToast()
}

/** Requests that were sent side by side fail within this time of each other. */
const SAME_FAILURE_MS = 500

/** The page shows this failure, so no toast need repeat it. */
export function toldInPlace(message: string): void {
  withdrawToast(message)
  inPlace = { message, until: performance.now() + SAME_FAILURE_MS }
}

/** Says what to do first. It does not follow the user into the window where she does it. */
export function toastHint(message: string): void {
  toastShow(message)
  latestHint = message
}

export function hideHint(): void {
  if (latestHint) withdrawToast(latestHint)
}
