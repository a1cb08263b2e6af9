/*
 * Checks that StepField shows 2 again, the value it was given, once 99 has been typed against a
 * maximum of 58 and the field is left.
 */
import { expect, test } from 'vitest'
import { createApp, h, nextTick } from 'vue'
import StepField from './StepField.vue'

test('a typed figure that is refused gives way to the one that holds', async () => {
  const root = document.createElement('div')
  createApp(() => h(StepField, { label: '宽度 mm', value: 2, min: 0, max: 58 })).mount(root)
  const input = root.querySelector('input')!
  input.value = '99'
  input.dispatchEvent(new Event('input'))
  await nextTick()
  input.dispatchEvent(new Event('blur'))
  await nextTick()
  expect(input.value).toBe('2')
})
