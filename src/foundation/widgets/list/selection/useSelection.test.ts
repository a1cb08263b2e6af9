/*
 * Follows `isAll` through ticking singly, ticking all and clearing, while rows are still to come
 * and when none are.
 */
import { expect, it, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { useSelection } from './useSelection'

vi.mock('@/foundation/platform', () => ({ useScreen: () => ({ endOnBack: () => undefined }) }))

it('takes rows ticked one by one for all only when no others are to come', () => {
  const [rows, hasMore] = [ref([1, 2]), ref(true)]
  const list = { rows, hasMore, key: (row: number) => row }
  const selection = effectScope().run(() => useSelection(list))
  for (const row of rows.value) selection?.toggle(row)
  expect(selection?.isAll.value).toBe(false)

  selection?.toggleAll()
  // After "all", `marked` holds only exceptions, so the new row 3 counts as ticked without being
  // touched.
  rows.value = [1, 2, 3]
  expect([selection?.isAll.value, selection?.selected.value]).toEqual([true, [1, 2, 3]])

  selection?.clear()
  hasMore.value = false
  for (const row of rows.value) selection?.toggle(row)
  expect(selection?.isAll.value).toBe(true)
})
