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

interface Timed {
  message: string
  until: number
}

let latest: string | undefined
let latestHint: string | undefined
let inPlace: Timed | undefined
/** A short message tells what was done, such as "收款成功！". */
let done: Timed | undefined

const whileShown = (timed?: Timed) =>
  timed && performance.now() < timed.until ? timed.message : undefined

function show(message: string, { duration = 'long', position = 'bottom' }: ToastOptions = {}) {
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

/** A floating message that takes the place of the one before. An empty one shows nothing. */
export function toastShow(message: string, options: ToastOptions = {}) {
  if (!message || message === whileShown(inPlace)) return
  latest = message
  const isShort = options.duration === 'short'
  done = isShort ? { message, until: performance.now() + DURATION_MS.short } : undefined
  show(message, options)
}

/**
 * For a request without an answer. It joins what was just done: when the line breaks after a save, and
 * the list behind it fails to load, the user would else take the save for failed, and enter it again.
 */
export function toastOutage(message: string): void {
  if (!message || message === whileShown(inPlace)) return
  latest = message
  const before = whileShown(done)
  show(before ? `${before}\n${message}` : message)
}

/** Something new begins, and may fail itself. */
export const forgetDone = () => void (done = undefined)

/** Takes a message back, unless another has taken its place. */
function withdrawToast(message: string): void {
  if (message !== latest) return
  latest = undefined
  const before = whileShown(done)
  const native = nativeToast()
  if (before && before !== message) show(before, { duration: 'short' })
  else if (native) void quietly(native.hide())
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
