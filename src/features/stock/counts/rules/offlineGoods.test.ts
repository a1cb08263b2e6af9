/*
 * Checks the records made from downloaded rows: which unit a barcode stands for, and how specs
 * join the name.
 */
import { expect, it } from 'vitest'
import { type OfflineRow, splitOffLastSku, toOfflineRecords } from './offlineGoods'

const sku = { goodsSn: 'A', name: 'T恤', barCode: ' 100 ', isOnSale: 1 } as const
const box: OfflineRow = { ...sku, unitId: 2, rate: 12, main: 0, unitBarCode: '200' }
const piece: OfflineRow = { ...sku, unitId: 1, rate: 1, main: 1, unitBarCode: '' }

it('joins a SKU that a page cuts, so that its own barcode counts a piece and not a box', () => {
  // A waits although its box has come. Made into records alone, the box would stand in for the
  // missing main row and claim 100 as unit 2.
  const { whole, waiting } = splitOffLastSku([{ goodsSn: 'Z' }, box])
  expect(whole).toEqual([{ goodsSn: 'Z' }])
  const records = toOfflineRecords([...waiting, piece], 1)
  expect(
    records.map(({ barCode, unitId, goods }) => [barCode, unitId, goods.unitList.length]),
  ).toEqual([
    ['100', 1, 2],
    ['200', 2, 2],
  ])
})

it.each([
  ['[{"vname":"红色"},{"vname":""},{"vname":"M"}]', 'T恤 红色/M'],
  ['[{', 'T恤'],
])('names goods with the specs %s', (skuProperty, name) => {
  expect(toOfflineRecords([{ ...piece, skuProperty }], 1)[0]?.goods.name).toBe(name)
})
