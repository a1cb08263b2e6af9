import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { lookUpSerialNo } from './lookUpCode'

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
