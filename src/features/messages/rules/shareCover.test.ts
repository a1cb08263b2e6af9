/*
 * Checks where texts and shop names are cut, and that those which fit stay whole.
 */
import { expect, it } from 'vitest'
import { handleShopName, handleStringLength } from './shareCover'

it.each([
  ['款'.repeat(30), 20, `${'款'.repeat(9)}...`],
  ['款'.repeat(10), 20, '款'.repeat(10)],
  ['a'.repeat(60), 50, `${'a'.repeat(21)}...`],
])('cuts %s to %d bytes', (text, length, expected) => {
  expect(handleStringLength(text, length)).toBe(expected)
})

// At 10 pixels a sign, 200 leaves 170 beside the dots. 17 signs still fit, so the loop steps on to
// 18. In 400 the limit of 25 ends it.
it.each([
  [9, 100, 9],
  [30, 200, 18],
  [60, 900, 60],
  [60, 400, 25],
])('fits a name of %d signs into %d pixels', (signs, room, shown) => {
  const name = '店'.repeat(signs)
  const fitted = handleShopName(name, room, (text) => text.length * 10)
  expect(fitted).toBe(shown === signs ? name : `${'店'.repeat(shown)}...`)
})
