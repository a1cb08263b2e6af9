/*
 * Pins how values are read, that arithmetic loses no digit, and how rounding and cutting differ,
 * mostly by comparing the written-out text of a `Big`, which shows digits that a float would hide.
 */
import { expect, test } from 'vitest'
import { cut, getDecimalPlaces, product, quotient, roundHalfUp, sum, toBig, toFixed } from './exact'

test.each([undefined, null, '', ' ', '-', '.', '12kg', NaN, Infinity])(
  '%j counts as 0',
  (value) => {
    expect(toBig(value).toFixed()).toBe('0')
  },
)

test.each([
  ['+5', '5'],
  [' 5. ', '5'],
  ['-.5', '-0.5'],
  [1.5e-7, '0.00000015'],
])('%j is read as %s', (value, read) => {
  expect(toBig(value).toFixed()).toBe(read)
})

test('sums, products and quotients round nothing', () => {
  expect(sum(Array(1000).fill(0.001)).toFixed()).toBe('1')
  expect(sum([0.1, 0.2, '0.3', 1.5e-7, -0.0001, null, Infinity]).toFixed()).toBe('0.59990015')
  // The second 4e10 would take the parts past 5e14, so it and 9e15 are added as `Big`, while
  // 0.0001 and 0.7 stay in parts.
  expect(sum([4e10, 4e10, 0.0001, 9e15, 0.7]).toFixed()).toBe('9000080000000000.7001')
  expect(product(19.9, '0.333', 0.85).toFixed()).toBe('5.632695')
  expect(quotient(0.3, 0.1).toFixed()).toBe('3')
  expect(quotient(5, 0).toFixed()).toBe('0')
})

// `toBe` tells -0 from 0, so the last row also proves that no negative zero comes out.
test.each([
  [1.005, 2, 1.01, 1, '1.01'],
  [-2.345, 2, -2.35, -2.34, '-2.35'],
  [2.5, 0, 3, 2, '3'],
  [-0.001, 2, 0, 0, '0.00'],
])('%d at %d places', (value, places, rounded, whenCut, text) => {
  expect(roundHalfUp(value, places)).toBe(rounded)
  expect(cut(value, places)).toBe(whenCut)
  expect(toFixed(value, places)).toBe(text)
})

test.each([
  [12, 0],
  ['1.50', 2],
  [1.5e-7, 8],
  [0.1 + 0.2, 17],
])('%j has %d places', (value, places) => {
  expect(getDecimalPlaces(value)).toBe(places)
})
