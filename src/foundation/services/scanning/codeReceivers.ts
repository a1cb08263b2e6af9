import { computed, ref, watch } from 'vue'
import { toastShow } from '@/foundation/platform'
import { isBusy } from '@/foundation/platform/busy'
import { onKeyboardCode, type KeyUse } from '@/foundation/platform/keyboard/keyboardWedge'
import { isOpeningScreen } from '@/foundation/platform/navigation'
import { pluginProxy } from '@/foundation/plugins'

/** A code, and when the scanner read it. */
export interface ReadCode {
  code: string
  readAt: number
}

interface CodeReceiver {
  /** Its screen is the current one, though a window may lie over it. */
  isShown(): boolean
  isOnTop(): boolean
  /** It is still dealing with earlier codes. */
  isBusy(): boolean
  /** It takes codes ahead of all others, also of a screen that is being opened. */
  comesFirst?: boolean
  /** It only keeps codes, and the Enter that ends them, from doing anything where none is wanted. */
  ignoresAll?: boolean
  take(code: string, readAt: number): void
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

/** Codes that wait for a screen or window: the user has tapped, and scans for what she will see next. */
let early: ReadCode[] = []
const awaitedWindows = ref(0)
const isOpening = computed(() => isOpeningScreen.value || awaitedWindows.value > 0)

/** Under the spinner, too, a screen may be on its way: some open only once the back end allows it. */
const mayOpen = () =>
  isOpening.value || (isBusy.value && shownReceivers().every(({ ignoresAll }) => ignoresAll))

/** Gives the function that says that the window is there, or will not come. */
export function awaitWindow(): () => void {
  awaitedWindows.value++
  let isAwaited = true
  return () => {
    if (isAwaited) awaitedWindows.value--
    isAwaited = false
  }
}

export function deliverCode({ code, readAt }: ReadCode): void {
  const shown = shownReceivers()
  const first = shown.find((each) => each.comesFirst)
  if (!first && mayOpen()) return void early.push({ code, readAt })
  const receiver =
    first ?? shown.find((each) => each.isOnTop()) ?? shown.find((each) => each.isBusy())
  if (receiver) receiver.take(code, readAt)
  else if (shown.length > 0) toastShow('请先关闭当前窗口再扫码')
}

function deliverEarlyCodes(): void {
  const waited = early
  early = []
  waited.forEach(deliverCode)
}
// By then the new screen or window is drawn, and whatever takes codes in it is there.
watch(isOpening, (is) => is || deliverEarlyCodes(), { flush: 'post' })
// Whoever has waited under the spinner opens the screen right after it.
watch(isBusy, (is) => is || setTimeout(deliverEarlyCodes))

/** Hands what any scanner sent to the screen or window that waits for codes. */
export function deliverCodes(received: string): void {
  for (const code of codesIn(received)) deliverCode({ code, readAt: Date.now() })
}

const NUMBER_FIELDS =
  '.decimal-input, .prompt-field[inputmode="decimal"], .prompt-field[inputmode="numeric"]'

function keyUse(field?: Element): KeyUse {
  const shown = shownReceivers()
  if (shown.some((each) => each.isOnTop()) || (mayOpen() && !field)) return 'alone'
  // A text field of a window may want the code. Elsewhere the user must hear that it was not taken.
  const isForField = field && !field.matches(NUMBER_FIELDS)
  const isHeard = shown.length > 0 && !isForField
  return isHeard || shown.some((each) => each.isBusy()) ? 'shared' : 'unwanted'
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
