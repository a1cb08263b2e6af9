/*
 * Checks that stored hours are shown in the chosen unit, and that zero hours or an unknown type
 * give the empty text.
 */
import { expect, test } from 'vitest'
import { shelfLife } from './shelfLife'

test.each([
  [48, 1, '48小时'],
  [36, 2, '1.5天'],
  [720, 3, '1月'],
  [17520, 4, '2年'],
  [0, 2, ''],
  [24, 9, ''],
])('%d hours of type %d read %j', (hours, shelfLifeType, text) => {
  expect(shelfLife({ shelfLife: hours, shelfLifeType })).toBe(text)
})
