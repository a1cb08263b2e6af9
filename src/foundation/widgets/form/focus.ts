import type { Directive } from 'vue'
import { device } from '@/foundation/core/device'
import { keyboardShow } from '@/foundation/platform'

export function focus(element: HTMLElement) {
  const field = element.querySelector('input, textarea') ?? element
  if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return
  // Scrolling to a field in a sheet that is still sliding in would shift the whole screen.
  field.focus({ preventScroll: true })
  // Android's web view brings up the keyboard only for a field that the user tapped.
  if (device.platform === 'android') keyboardShow()
}

/** Focuses the field in an element whenever the value turns true. */
export const vFocus: Directive<HTMLElement, boolean | undefined> = (element, binding) => {
  if (binding.value && !binding.oldValue) focus(element)
}
