import type { Directive } from 'vue'

function focus(element: HTMLElement, select?: boolean) {
  const field = element.querySelector('input, textarea') ?? element
  if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return
  // Scrolling to a field in a sheet that is still sliding in would shift the whole screen.
  field.focus({ preventScroll: true })
  if (select) field.select()
}

/** Focuses the field in an element whenever the value turns true; `.select` also selects its text. */
export const vFocus: Directive<HTMLElement, boolean | undefined, 'select'> = (element, binding) => {
  if (binding.value && !binding.oldValue) focus(element, binding.modifiers.select)
}
