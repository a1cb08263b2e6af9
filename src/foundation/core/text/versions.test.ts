/*
 * Checks how two versions are ordered, with and without the parts that only one has.
 */
import { expect, test } from 'vitest'
import { versionCompare } from './versions'

// Parts compare as numbers, so 10 beats 9. "x" gives NaN, which decides nothing, and the next part
// settles it.
test.each([
  ['5.31', '5.31.1', false, 0],
  ['5.31', '5.31.1', true, -1],
  ['5.10', '5.9', false, 1],
  ['5.x.2', '5.1.1-beta', false, 1],
])('%s against %s (complete: %s) gives %d', (a, b, complete, order) => {
  expect(versionCompare(a, b, complete)).toBe(order)
})
