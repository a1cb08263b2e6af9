import type { Directive } from 'vue'
import { device } from '@/foundation/core/device'
import { selectText } from '@/foundation/core/selectText'
import { keyboardShow } from '@/foundation/platform'

export function focus(element: HTMLElement, select?: boolean) {
  const field = element.querySelector('input, textarea') ?? element
  if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return
  // Scrolling to a field in a sheet that is still sliding in would shift the whole screen.
  field.focus({ preventScroll: true })
  if (select) selectText(field)
  // Android's web view brings up the keyboard only for a field that the user tapped.
  if (device.platform === 'android') keyboardShow()
}

/** Focuses the field in an element whenever the value turns true; `.select` also selects its text. */
export const vFocus: Directive<HTMLElement, boolean | undefined, 'select'> = (element, binding) => {
  if (binding.value && !binding.oldValue) focus(element, binding.modifiers.select)
}
