/*
 * Types each text into a mounted field with two decimal places, and checks both what the field
 * shows and the number its model receives.
 */
import { expect, it } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import DecimalInput from './DecimalInput.vue'

it.each([
  ['3,5', '3,5', 3.5],
  ['1,234.5', '1234.5', 1234.5],
  ['1,234,567', '1234567', 1234567],
  ['0,125', '0.12', 0.12],
  ['１２。5', '12.5', 12.5],
  ['1.2,5', '1.25', 1.25],
])('%s typed key by key shows as %s and means %d', async (keys, shown, meant) => {
  const value = ref<number | null>()
  const host = document.createElement('div')
  const app = createApp(() =>
    h(DecimalInput, {
      modelValue: value.value,
      places: 2,
      'onUpdate:modelValue': (typed?: number | null) => (value.value = typed),
    }),
  )
  app.mount(host)
  const field = host.querySelector('input')!
  for (const key of keys) {
    // The key is added to what the field shows now, so a text rewritten after one key is what the
    // next key continues.
    field.value += key
    field.dispatchEvent(new Event('input'))
    await nextTick()
  }
  expect([field.value, value.value]).toEqual([shown, meant])
  app.unmount()
})
