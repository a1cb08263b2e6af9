/*
 * Checks the parts through the file names they give: the last part ends at the count, even for a
 * single row, and no rows give no parts.
 */
import { expect, test } from 'vitest'
import { exportParts, workbookName } from './exportParts'

test.each([
  [2500, 1000, '表(1-1000).xlsx 表(1001-2000).xlsx 表(2001-2500).xlsx'],
  [1000, 1000, '表(1-1000).xlsx'],
  [1001, 1000, '表(1-1000).xlsx 表(1001-1001).xlsx'],
  [700, 500, '表(1-500).xlsx 表(501-700).xlsx'],
  [0, 1000, ''],
])('%d rows in parts of %d', (count, size, names) => {
  const parts = exportParts(count, size)
  expect(parts.map((part) => workbookName('表', part)).join(' ')).toBe(names)
})
