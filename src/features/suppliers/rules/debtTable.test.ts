/*
 * Checks the parts of a long list, with a short last part and without one.
 */
import { expect, it } from 'vitest'
import { exportPages } from './debtTable'

it.each([
  [2500, ['第1-1000条', '第1001-2000条', '第2001-2500条']],
  [2000, ['第1-1000条', '第1001-2000条']],
])('offers %i rows in parts', (records, texts) => {
  expect(exportPages(records, 1000).map(({ text }) => text)).toEqual(texts)
})
