import { expect, test } from 'vitest'
import type { StockRow } from '../../types/list'
import { shownStockRows, type StoreType, totalStoreNum, withStoredFlags } from './stockPanel'

const figures: [name: string, number: number | '', status?: number][] = [
  ['never', ''],
  ['closed', 900, 0],
  ['owing', -1],
  ['low', 5.1],
  ['empty', 0],
  ['fine', 50.2],
  ['full', 120],
]
const rows = figures.map(([storehouseName, number, status = 1], storehouseId): StockRow => {
  const others = { availableNumber: number, woutNumber: number, winNumber: number }
  return { storehouseId, storehouseName, status, number, ...others }
})

test.each<[Partial<StoreType>, low: number | null, shown: string, total: number]>([
  [{}, 10, 'full fine low empty owing never', 174.3],
  [{ hideDisable: false }, 10, 'full fine low empty owing never closed', 1074.3],
  [{ hideNull: true }, 10, 'full fine low empty owing', 174.3],
  [{ hideZero: true }, 10, 'full fine low owing never', 174.3],
  [{ isWarning: true }, 10, 'full low empty owing', 174.3],
  [{ isWarning: true }, 0, 'full owing', 174.3],
  [{ isWarning: true }, null, 'full', 174.3],
  [{ val: 'woutNumber' }, 10, 'full fine low', 174.3],
])('%j with the low bound %s lists %s', (flags, warnNumberLow, shown, total) => {
  const type: StoreType = { val: 'number', text: '', hideDisable: true, ...flags }
  const listed = shownStockRows(rows, type, { warnNumberLow, warnNumberTop: 100 })
  expect(listed.map((row) => row.storehouseName).join(' ')).toBe(shown)
  expect(totalStoreNum(rows, type, 2)).toBe(total)
})

test('of what is stored, only the flags that a type offers count', () => {
  const stored = [null, { val: 'woutNumber', text: '旧名', hideDisable: false, hideZero: true }]
  expect(withStoredFlags(stored)[2]).toEqual({
    val: 'woutNumber',
    text: '待出库',
    hideDisable: false,
  })
})
