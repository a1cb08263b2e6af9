/*
 * Checks what a field keeps after a keystroke; a result of 7, the last accepted value, means that
 * the typed text was refused.
 */
import { expect, test } from 'vitest'
import { validateInputNumberFn, validateInputNumberFnPlus } from './numberInput'

test.each([
  ['12.345', undefined, '12.34'],
  ['5.5', 0, '5.'],
  ['-', 2, '-'],
  ['', 2, ''],
  ['1.2.3', 2, '7'],
  ['1e3', 2, '7'],
  ['1.x', 2, '7'],
])('typing %j at precision %s leaves %j', (typed, precision, left) => {
  expect(validateInputNumberFn(typed, 7, precision)).toBe(left)
})

test.each([
  ['-1', '0'],
  ['1000', '999'],
  ['1.50', '1.50'],
  ['', null],
])('typing %j between 0 and 999 leaves %j', (typed, left) => {
  // Bounds replace the text only outside the range, so "1.50" keeps its zero.
  expect(validateInputNumberFnPlus(typed, 7, 2, 0, 999)).toBe(left)
})
