/*
 * Checks steps of opening a document without a back end or a screen. Stubbed `diraServices`
 * replies run through `loadLines` into a real `LineStore`, which is then read for its lines and
 * units. `depotOf` and `restoredHeader` get plain objects and are judged by what they return, the
 * former also by the alert it raises.
 */
import { expect, it, vi } from 'vitest'
import { PLAIN_POLICY } from '@/domain/lines/rules/policy'
import { sampleLine, sampleRow } from '@/domain/lines/rules/sampleGoods'
import { LineStore } from '@/domain/lines/store/lineStore'
import { diraServices } from '@/foundation/core/http'
import { showAlert } from '@/foundation/platform'
import type { Storehouse } from '@/domain/company/types'
import { depotOf, loadLines, restoredHeader } from './openingSteps'

// Only the alert is replaced. This one mock serves the whole file, so its calls add up until they
// are cleared.
vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  showAlert: vi.fn(),
}))

it('opens a document although the reply lists none of its goods any more', async () => {
  vi.spyOn(diraServices, 'postEncode').mockResolvedValue({})
  vi.spyOn(diraServices, 'post').mockResolvedValue({ statusCode: 1 })
  const store = new LineStore(PLAIN_POLICY)
  // The reply has no row for goods A, so no unit is found under the line's key and the line goes
  // into the store as it was.
  await loadLines({ store, context: { partyId: 0, storehouseId: 1 } }, [sampleLine()])
  expect(store.lines).toMatchObject([{ goodsSn: 'A', quantity: 1 }])
})

it('knows goods without units again, however these are named', async () => {
  const optionList = [sampleRow({ unitId: -1, tradePrice: 9 })]
  vi.spyOn(diraServices, 'postEncode').mockResolvedValue({ optionList })
  vi.spyOn(diraServices, 'post').mockResolvedValue({ statusCode: 1 })
  const store = new LineStore(PLAIN_POLICY)
  const host = { store, context: { partyId: 0, storehouseId: 1 } }
  // The line says unit 0 and the row -1. A single entry is expected, at the row's price of 9, so
  // both must count as one unit.
  await loadLines(host, [sampleLine({ unitId: 0 })])
  expect(store.entryOf('A')?.unitList).toMatchObject([{ quantity: 1, tradePrice: 9 }])
})

it.each([
  ['of a copy', {}, 2, [expect.stringContaining('改为【城南仓】')]],
  ['of a draft', { saved: { depotId: 1 } }, undefined, []],
])(
  'a warehouse %s that is gone is replaced, and the user told, or left to her',
  (_, saved, id, told) => {
    vi.mocked(showAlert).mockClear()
    const south = { id: 2, name: '城南仓', storeId: 2 } as Storehouse
    const lastChoices = { getLastDepot: () => south }
    // Warehouse 1 is not offered. A copy has no `saved`, so the last choice, 2, steps in with an
    // alert. A draft with its own `depotId` never asks for that choice.
    const { depotId } = depotOf({ header: { depotId: 1 }, ...saved }, [south], lastChoices)
    expect([depotId, vi.mocked(showAlert).mock.calls.flat()]).toEqual([id, told])
  },
)

it.each([
  ['begun before midnight and added to after', { followsClock: true }, undefined, 'today'],
  ['for a day that was chosen', { followsClock: false }, undefined, 'yesterday'],
  ['a draft by now', { followsClock: true }, { id: 1, ordersSn: 'XS1' }, 'yesterday'],
])('dates a restored document that was %s', (_case, dated, saved, expected) => {
  const [yesterday, today] = [Date.parse('2024-03-30 23:50'), Date.parse('2024-03-31 00:10')]
  const header = { businessTime: yesterday, remark: '', otherCost: 0, ...dated }
  const keptAt = Date.parse('2024-03-31 00:05')
  const backup = { header, saved, keptAt, goodsGroup: [], payments: [], pictures: [] }
  // The backup was kept after midnight in each case, but that decides nothing: `followsClock`
  // without `saved` gives today.
  const restored = restoredHeader({ ...backup, own: {}, partyName: '' }, today)
  expect(restored.businessTime).toBe(expected === 'today' ? today : yesterday)
})
