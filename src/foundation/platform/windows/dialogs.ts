import { device } from '@/foundation/core/device'
import { sleep } from '@/foundation/core/time/clock'
import { pluginProxy, quietly, type DialogsPlugin } from '@/foundation/plugins'
import { DOUBLE_TAP_MS, nativeDialogs, noteCover } from '../doubleTap'
import DialogBox from './DialogBox.vue'
import PromptBox, { type PromptOptions } from './PromptBox.vue'
import { dialogs, openDialog } from './windows'

interface DialogOptions {
  /** "提示" unless given; the empty text for none. */
  title?: string
  /** The main button's number, where it is not the second. */
  main?: number
  /** The last button does what cannot be undone. */
  danger?: boolean
}

const MAX_NATIVE_BUTTONS = 3

/** On HarmonyOS the app draws its dialogs itself, as in a browser. */
const dialogsOfPhone = () => (device.platform === 'harmony' ? undefined : pluginProxy.dialogs)

let openNatively = 0

/** The user is being told or asked something. */
export const isDialogOpen = () => dialogs.length > 0 || openNatively > 0

/**
 * The app cannot keep a double tap from the phone's own dialogs, whose buttons lie at one place. So
 * one that follows another waits until the second half would have come.
 */
async function askNatively<Answer>(ask: () => Promise<Answer>) {
  const early = nativeDialogs.answeredAt + DOUBLE_TAP_MS - performance.now()
  if (early > 0) await sleep(early)
  openNatively++
  noteCover()
  return quietly(ask()).finally(() => {
    openNatively--
    nativeDialogs.answeredAt = performance.now()
  })
}

/** Answers the tapped button's number, counting from 1, or 0 when the dialog was dismissed. */
export async function showChoice(
  message: string,
  buttons: readonly string[],
  { title = '提示', ...looks }: DialogOptions = {},
): Promise<number> {
  const texts = message ? { title, message } : { title: '提示', message: title }
  const native = dialogsOfPhone()
  if (native && buttons.length <= MAX_NATIVE_BUTTONS) {
    const ask = () => native.confirm(texts.message, texts.title || '提示', buttons)
    return (await askNatively(ask)) ?? 0
  }
  return (await openDialog(DialogBox, { ...looks, ...texts, buttons })) ?? 0
}

export async function showAlert(
  message: string,
  { title, button = '确定' }: { title?: string; button?: string } = {},
): Promise<void> {
  await showChoice(message, [button], { title })
}

/** Answers whether the second, confirming button was tapped. */
export async function showConfirm(
  message: string,
  options: DialogOptions & { buttons?: readonly [refuse: string, confirm: string] } = {},
): Promise<boolean> {
  return (await showChoice(message, options.buttons ?? ['取消', '确定'], options)) === 2
}

/** Asks before work is left unsaved. It is lost, unless `danger` is false. */
export const confirmLeaving = (question: string, danger = true) =>
  showConfirm(question, { buttons: ['取消', '继续退出'], danger })

/** A native prompt closes on every answer, so it opens again with what is wrong. */
async function promptNatively(
  native: DialogsPlugin,
  title: string,
  options: PromptOptions,
): Promise<string | undefined> {
  const { message = '', buttons = ['取消', '确定'], defaultText = '', check } = options
  const answer = await askNatively(() => native.prompt(message, title, buttons, defaultText))
  if (answer?.buttonIndex !== buttons.length) return undefined
  const text = answer.input1.trim()
  const problem = check?.(text)
  if (!problem) return text
  return promptNatively(native, title, { ...options, message: problem, defaultText: text })
}

/** Answers the confirmed text without its outer blanks, or nothing. */
export function showPrompt(title: string, options: PromptOptions = {}) {
  const native = dialogsOfPhone()
  // A native prompt has no number keyboard and no limit on the length, and cannot stay open to save.
  const isPlain =
    !options.inputmode && !options.maxlength && !options.rows && !options.save && !options.isSecret
  if (native && isPlain) return promptNatively(native, title, options)
  return openDialog(PromptBox, { title, ...options })
}
