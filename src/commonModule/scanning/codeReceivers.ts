import { toastShow } from '@/platform'
import { pluginProxy } from '@/plugins'
import { onKeyboardCode } from './keyboardWedge'

export interface CodeReceiver {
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
export function codesIn(received: string): string[] {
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

/** Codes that are typed while a window without a receiver is on top belong to that window. */
const wantsKeys = () => shownReceivers().some((each) => each.isOnTop() || each.isBusy())

let stopListening: (() => void) | undefined

function listen(): () => void {
  const releaseKeyboard = onKeyboardCode(wantsKeys, deliverCodes)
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
