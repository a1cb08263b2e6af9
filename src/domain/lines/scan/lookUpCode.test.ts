/*
 * Checks how a code is narrowed down to units, with `postEncode` mocked. The serial number cases
 * ask from warehouse 1 and vary the holder; the barcode cases vary which reply ties the code to a
 * unit, and so walk through the fallbacks of `unitsOfCode`.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { lookUpBarcode, lookUpSerialNo } from './lookUpCode'

// A missing holder counts as the asking warehouse, so `{}` still gives one unit.
it.each([
  [{}, false, 1],
  [{ snStorehouseId: 1 }, false, 1],
  [{ snStorehouseId: 2 }, true, 0],
])('with the holder %j, a serial number is elsewhere: %s', async (holder, isElsewhere, count) => {
  const optionList = [{ goodId: 7, goodsSn: 'A', main: 1, storageLocation: [], ...holder }]
  vi.spyOn(diraServices, 'postEncode').mockResolvedValue({ optionList })
  const match = await lookUpSerialNo('S1', { source: {}, partyId: 0, storehouseId: 1 })
  expect([match.isElsewhere, match.units.length]).toEqual([isElsewhere, count])
})

// In the first case the search names unit 1 but the row of unit 2 carries `BOX`, and the row wins.
it.each([
  ['the unit whose row carries it', { unitId: 1, barCode: 'BOX' }, 'BOX', 2],
  ['the unit that the search names, where the rows all tell the barcode of the SKU', {}, 'SKU', 2],
  ['the main unit, where neither tells', { barCode: 'SKU' }, 'SKU', 1],
])('a barcode means %s', async (_, named, codeOfBox, unitId) => {
  const sku = { goodId: 7, goodsSn: 'A', storageLocation: [], barCode: 'SKU' }
  const found = { ...sku, unitId: 2, main: 0, barCode: 'BOX', ...named }
  const units = [
    { ...sku, unitId: 1, main: 1 },
    { ...sku, unitId: 2, main: 0, rate: 12, barCode: codeOfBox },
  ]
  vi.spyOn(diraServices, 'postEncode').mockImplementation(async (path) => {
    const isSearch = path.includes('optimizeSearchByBarcode')
    const reply = { statusCode: 1, object: { sku: { optionList: [found] } } }
    return (isSearch ? reply : { optionList: units }) as never
  })
  const match = await lookUpBarcode('BOX', { source: {}, partyId: 0, storehouseId: 1 })
  expect(match.units.map((unit) => unit.unitId)).toEqual([unitId])
})
