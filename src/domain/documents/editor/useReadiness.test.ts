import { expect, it, vi } from 'vitest'
import { computed } from 'vue'
import { PLAIN_POLICY } from '@/domain/lines/rules/policy'
import { sampleLine } from '@/domain/lines/rules/sampleGoods'
import { LineStore } from '@/domain/lines/store/lineStore'
import { showAlert } from '@/foundation/platform'
import { useReadiness } from './useReadiness'

vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  showAlert: vi.fn(),
}))

it.each([
  ['completed', 'that comes with the tap', undefined, false],
  ['completed', 'that was shown', { batchSn: 'B1' }, true],
  ['saved as a draft', 'that comes with the tap', undefined, true],
])('a document is %s with a batch %s: %j, %s', async (purpose, _which, batch, expected) => {
  const store = new LineStore(PLAIN_POLICY)
  store.load([sampleLine({ batchEnable: 1, batch })])
  const giveDefaultBatches = async () => void store.setBatch(store.lines[0]!, { batchSn: 'B1' })
  const lines = { isScanning: computed(() => false), giveDefaultBatches }
  const unsaved = { fingerprint: computed(() => '') }
  const { isReady, shown } = useReadiness({ store, lines }, unsaved, { checks: [] })
  expect(await isReady(purpose !== 'completed', shown())).toBe(expected)
  expect(vi.mocked(showAlert).mock.calls).toHaveLength(expected ? 0 : 1)
  vi.mocked(showAlert).mockClear()
})
