/** Of a field that has the focus. An iPhone ignores `select()`. */
export function selectText(field: HTMLInputElement | HTMLTextAreaElement): void {
  field.setSelectionRange(0, field.value.length)
}
