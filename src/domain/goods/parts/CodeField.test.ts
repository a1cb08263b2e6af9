/*
 * Mounts the code field in a small host app and plays input events on it, checking the text shown,
 * the code stored and the caret after each one.
 */
import { expect, it } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import CodeField from './CodeField.vue'

it('takes full-width digits as ASCII, once the input method is done, and leaves the caret', async () => {
  const code = ref('AB')
  const host = document.createElement('div')
  // Stands in for a form that refuses apostrophes: it then answers with the former code, and
  // otherwise stores and returns the new one.
  const accept = (typed: string) => (typed.includes("'") ? code.value : (code.value = typed))
  const app = createApp(() => h(CodeField, { label: '货号', code: code.value, accept }))
  app.mount(host)
  const field = host.querySelector('input')!
  async function type(text: string, event: Event) {
    field.value = `A${text}B`
    // The caret is put right after the typed text, before the B.
    field.setSelectionRange(1 + text.length, 1 + text.length)
    field.dispatchEvent(event)
    await nextTick()
    return [field.value, code.value, field.selectionStart]
  }

  const composing = new InputEvent('input', { isComposing: true })
  // During composition the raw text stays in the field and the code stays AB. The caret is at 9:
  // one for the A and eight typed characters.
  expect(await type("hong'se１", composing)).toEqual(["Ahong'se１B", 'AB', 9])
  expect(await type('（红）１', new Event('compositionend'))).toEqual(['A（红）1B', 'A（红）1B', 5])
  // The refused apostrophe goes, and the caret moves back from 6 to 5.
  expect(await type("（红）1'", new InputEvent('input'))).toEqual(['A（红）1B', 'A（红）1B', 5])

  // An iPhone before iOS 16.4 leaves it to the composition to tell.
  const untold = new InputEvent('input')
  Reflect.deleteProperty(untold, 'isComposing')
  // With no flag on the event, this start is the only sign that the letters are not final.
  field.dispatchEvent(new Event('compositionstart'))
  expect(await type('hong', untold)).toEqual(['AhongB', 'A（红）1B', 5])
  expect(await type('红', new Event('compositionend'))).toEqual(['A红B', 'A红B', 2])
  expect(await type('绿', untold)).toEqual(['A绿B', 'A绿B', 2])
  app.unmount()
})
