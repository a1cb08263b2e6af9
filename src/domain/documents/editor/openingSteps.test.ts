import { expect, it, vi } from 'vitest'
import { PLAIN_POLICY } from '@/domain/lines/rules/policy'
import { sampleLine } from '@/domain/lines/rules/sampleGoods'
import { LineStore } from '@/domain/lines/store/lineStore'
import { diraServices } from '@/foundation/core/http'
import { loadLines } from './openingSteps'

it('opens a document although the reply lists none of its goods any more', async () => {
  vi.spyOn(diraServices, 'postEncode').mockResolvedValue({})
  vi.spyOn(diraServices, 'post').mockResolvedValue({ statusCode: 1 })
  const store = new LineStore(PLAIN_POLICY)
  const units = await loadLines({ store, context: { partyId: 0, storehouseId: 1 } }, [sampleLine()])
  expect(units).toEqual([])
  expect(store.lines).toMatchObject([{ goodsSn: 'A', quantity: 1 }])
})
