/*
 * Checks which way of sharing is kept after a choice, how the stored text is read back, and at how
 * many lines a picture becomes too long.
 */
import { expect, it } from 'vitest'
import { isTooLongFor, keptAfter, readKeptKind } from './shareKinds'

it.each([
  [1, true, 1],
  [1, false, undefined],
  [5, true, undefined],
] as const)('after kind %i, ticked %s, keeps %s', (kind, isTicked, kept) => {
  expect(keptAfter(kind, isTicked)).toBe(kept)
})

// '5' is a real kind but not one that can be kept. 'toString' becomes NaN, where a lookup by key
// in a plain object would have found an inherited method.
it.each([
  [undefined, 0],
  ['4', 4],
  ['5', 0],
  ['toString', 0],
])('reads the kept kind %s as %i', (stored, kind) => {
  expect(readKeptKind(stored)).toBe(kind)
})

it('takes an order of 400 lines, and of any length as a card or into the album', () => {
  expect(isTooLongFor(1, 400)).toBe(false)
  expect([1, 2, 3, 4, 5].map((kind) => isTooLongFor(kind as 1, 401))).toEqual([
    ...[true, false, true, false, false],
  ])
})
