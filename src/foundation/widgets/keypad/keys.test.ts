/*
 * Plays key sequences through `pressKey`, and checks how typed or pasted text is read, cut and
 * written. Each sequence begins with no text over a value of 5, so digits replace the 5 while
 * steps count on from it.
 */
import { expect, it } from 'vitest'
import { plainDigits } from '@/foundation/core/numbers/numberInput'
import { cutToPlaces, isTypeable, numberText, typedValue } from '../numbers/typedNumber'
import { pressKey } from './keys'

const signed = { places: 2, negative: true }

it.each([
  ['3', '3', signed],
  ['3 C', '', signed],
  ['0 0', '0', signed],
  ['0 7', '7', signed],
  ['0 .', '0.', signed],
  ['- . .', '-0.', signed],
  ['- 0 7', '-7', signed],
  ['1 2 -', '-12', signed],
  ['1 2 - -', '12', signed],
  ['- < <', '', signed],
  ['++', '6', signed],
  ['C --', '-1', signed],
  ['1 . 1 --', '0.1', signed],
  ['1 . 2 3 4', '1.23', signed],
  ['6 9 0 1 2 3 4 5 6 7 8 9 2', '690123456', signed],
  ['2 1 . 7', '21.', { places: 0 }],
  ['- 1 -- --', '0', { places: 2 }],
])('over an initial 5, the keys %s enter "%s"', (keys, entered, format) => {
  let text: string | undefined
  for (const key of keys.split(' ')) {
    // The 5 counts only until a key leaves a text. `C` leaves an empty one, not undefined, so `C
    // --` gives -1 and not 4.
    text = pressKey(text, key, format, text === undefined ? 5 : typedValue(text))
  }
  expect(text).toBe(entered)
})

it.each([
  ['¥1,234.50', 1234.5],
  ['１２。５', 12.5],
  ['.5', 0.5],
  ['-0.', 0],
  ['-', undefined],
])('reads the typed %s as %s', (typed, value) => {
  expect(isTypeable(plainDigits(typed), signed)).toBe(true)
  expect(typedValue(plainDigits(typed))).toBe(value)
})

it.each([
  ['12.345', 2, '12.34'],
  ['-12.3', 2, '-12.3'],
  ['21.7', 0, '21.'],
])('cuts the pasted %s to %s places', (pasted, places, kept) => {
  // Digits are dropped, not rounded, and the point stays even with no places: 21.7 becomes `21.`.
  expect(cutToPlaces(pasted, places)).toBe(kept)
})

it('writes a tiny number without an exponent', () => {
  expect(numberText(0.0000001)).toBe('0.0000001')
})
