import DialogBox from './DialogBox.vue'
import PromptBox, { type PromptOptions } from './PromptBox.vue'
import { openDialog } from './windows'

interface DialogOptions {
  /** "提示" unless given; the empty text for none. */
  title?: string
  /** The last button does what cannot be undone. */
  danger?: boolean
}

/** Answers the tapped button's number, counting from 1, or 0 when the dialog was dismissed. */
export async function showChoice(
  message: string,
  buttons: readonly string[],
  { title = '提示', danger }: DialogOptions = {},
): Promise<number> {
  const texts = message ? { title, message } : { title: '提示', message: title }
  return (await openDialog(DialogBox, { ...texts, buttons, danger })) ?? 0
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

/** Answers the confirmed text without its outer blanks, or nothing. */
export function showPrompt(title: string, options: PromptOptions = {}) {
  return openDialog(PromptBox, { title, ...options })
}
