/*
 * Checks the helpers that read numbers out of texts and write them back, where signs and zeros
 * matter most.
 */
import { expect, test } from 'vitest'
import {
  extractFirstNumber,
  getPositiveInt,
  isNaN,
  padLeft,
  stripTrailingZeros,
} from './numberTexts'

test.each([
  ['12.500', '12.5'],
  ['-3.000', '-3'],
  ['+0.0', '0'],
  ['100', '100'],
  ['100.00', '100'],
  ['1.05', '1.05'],
])('%s is stripped to %s', (text, stripped) => {
  expect(stripTrailingZeros(text)).toBe(stripped)
})

// A minus counts before or after the currency sign; null is read as the text "null", which has no
// digit.
test.each([
  ['2箱6个', '2'],
  ['¥- 1,234.50', '-1234.50'],
  ['-¥12.00', '-12.00'],
  ['无', '0'],
  [null, '0'],
])('the first number of %j is %s', (cell, number) => {
  expect(extractFirstNumber(cell)).toBe(number)
})

test.each<[() => unknown, unknown]>([
  [() => padLeft(42, 4), '0042'],
  [() => padLeft('12345', 4), '12345'],
  [() => [0, '1.5', '', null, '2kg'].filter(isNaN), ['', null, '2kg']],
])('%s', (work, expected) => {
  expect(work()).toEqual(expected)
})

// -2.9 is cut towards zero to -2 before its sign goes.
test.each([
  ['7', 7],
  [-2.9, 2],
  ['abc', 0],
])('%j as a whole number is %d', (value, whole) => {
  expect(getPositiveInt(value)).toBe(whole)
})
