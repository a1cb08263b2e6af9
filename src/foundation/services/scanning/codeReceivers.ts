import { toastShow } from '@/foundation/platform'
import { onKeyboardCode, type KeyUse } from '@/foundation/platform/keyboard/keyboardWedge'
import { pluginProxy } from '@/foundation/plugins'

interface CodeReceiver {
  /** Its screen is the current one, though a window may lie over it. */
  isShown(): boolean
  isOnTop(): boolean
  /** It is still dealing with earlier codes. */
  isBusy(): boolean
  take(code: string): void
}

/** Newest first. */
let receivers: CodeReceiver[] = []

const shownReceivers = () => receivers.filter((receiver) => receiver.isShown())

/** Scanners also send blanks, NULs and zeros, to keep their connection alive. */
function codesIn(received: string): string[] {
  return received
    .replace(/\0/g, '')
    .split(/[\r\n]+/)
    .map((line) => line.trim())
    .filter((code) => !/^[0.]*$/.test(code))
}

/** Hands what any scanner sent to the screen or window that waits for codes. */
export function deliverCodes(received: string): void {
  for (const code of codesIn(received)) {
    const shown = shownReceivers()
    const receiver = shown.find((each) => each.isOnTop()) ?? shown.find((each) => each.isBusy())
    if (receiver) receiver.take(code)
    else if (shown.length > 0) toastShow('请先关闭当前窗口再扫码')
  }
}

function keyUse(field?: Element): KeyUse {
  const shown = shownReceivers()
  if (shown.some((each) => each.isOnTop())) return 'alone'
  // A text field of a window may want the code. A price or a quantity never does.
  const isInNumber = shown.length > 0 && field?.matches('.decimal-input')
  return isInNumber || shown.some((each) => each.isBusy()) ? 'shared' : 'unwanted'
}

let stopListening: (() => void) | undefined

function listen(): () => void {
  const releaseKeyboard = onKeyboardCode({ keyUse, hear: deliverCodes })
  const releaseScanHead = pluginProxy.hardwareScanner?.onCode(deliverCodes)
  return () => {
    releaseKeyboard()
    releaseScanHead?.()
  }
}

export function addReceiver(receiver: CodeReceiver): () => void {
  if (receivers.length === 0) stopListening = listen()
  receivers = [receiver, ...receivers]
  return () => {
    receivers = receivers.filter((each) => each !== receiver)
    if (receivers.length === 0) stopListening?.()
  }
}
