/*
 * Checks that a known accuracy is shown unchanged, an empty one stays empty, and an unknown text,
 * here `cent`, falls to the last option, `fen`.
 */
import { expect, it } from 'vitest'
import { toParameters } from '../parameters'
import { wipeZeroRows } from './selling'

it.each([
  ['', ''],
  ['jiao', 'jiao'],
  ['cent', 'fen'],
])('shows the accuracy "%s", by which orders are rounded, as "%s"', (configValue, value) => {
  const edited = toParameters([
    { configKey: 'saleAutoWipeZeroEnable', configValue: '1' },
    { configKey: 'saleAutoWipeZeroAccuracy', configValue },
  ])
  expect(wipeZeroRows({ edited }, 'sale')).toContainEqual(
    expect.objectContaining({ label: '精确度', value }),
  )
})
