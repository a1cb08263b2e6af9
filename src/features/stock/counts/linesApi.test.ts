/*
 * Checks `getCountedLines` against a cloud that answers single lines, two at a time, with the
 * lines of one SKU scattered over the pages.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { getCountedLines } from './linesApi'
import { batchesOf, totalsOf } from './rules/counted'

it('joins the single lines of a SKU, whichever page they stand on, and keeps its stock', async () => {
  const line = { goodsSn: 'A', batchSn: '', beforeNumber: 40 }
  const all = [
    { ...line, unitId: 2, unit: '箱', rate: 12, unitNumber: 2, number: 24 },
    { ...line, goodsSn: 'B', unitId: 1, unit: '瓶', rate: 1, unitNumber: 0, number: 0 },
    { ...line, unitId: 1, unit: '瓶', rate: 1, unitNumber: 5, number: 5 },
    { ...line, unitId: 2, unit: '箱', rate: 12, unitNumber: 1, number: 12 },
    { ...line, batch: { batchSn: 'B2' }, unitId: 1, unit: '瓶', rate: 1, unitNumber: 4, number: 4 },
  ]
  // Serves two lines from `nextRowIndex` on, so the five lines take three reads, at 0, 2 and 4.
  vi.spyOn(diraServices, 'postEncode').mockImplementation(async (_path, form) => {
    const { nextRowIndex = 0 } = form as { nextRowIndex?: number }
    return { rows: all.slice(nextRowIndex, nextRowIndex + 2), records: all.length } as never
  })
  const place = { header: { orderNo: 'PD1', orderType: 2, storehouseId: 1, remark: '' } }
  const { rows, records } = await getCountedLines(place, {
    nextRowIndex: 0,
    searchKey: '',
    stockOf: 1,
  })
  const seen = rows.map((goods) => [
    goods.goodsSn,
    goods.number,
    goods.mainUnitName,
    totalsOf(goods),
    batchesOf(goods).length,
  ])
  // Two goods remain of five lines, and `records` counts the goods. A adds up to 24 + 5 + 12 + 4 =
  // 45 in `number` and 2 + 5 + 1 + 4 = 12 in `unitNumber`, while its stock stays 40 and is not
  // added up per line or batch.
  expect([records, ...seen]).toEqual([
    2,
    ['A', 40, '瓶', { unitNumber: 12, number: 45 }, 2],
    ['B', 40, '瓶', { unitNumber: 0, number: 0 }, 1],
  ])
})
