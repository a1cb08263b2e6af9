/*
 * Checks that "all" covers only loaded rows that may be ticked, while other ids stay in the pool.
 */
import { expect, it } from 'vitest'
import { shallowRef } from 'vue'
import { useTickedIds } from './useTickedIds'

it('ticks what is loaded, and keeps the ids of other pages', () => {
  const rows = shallowRef([{ id: 1 }, { id: 2 }, { id: 3, isStopped: true }])
  const ticks = useTickedIds(
    { rows },
    { id: (row) => row.id, mayTick: (row) => !('isStopped' in row) },
  )
  ticks.set([9, 2])
  expect(ticks.isAll.value).toBe(false)

  ticks.toggleAll()
  // 9 belongs to no loaded row and 3 is refused; 2 keeps its place, so only 1 is appended.
  expect(ticks.selected.value).toEqual([9, 2, 1])
  expect(ticks.isAll.value).toBe(true)

  rows.value = [...rows.value, { id: 4 }]
  expect(ticks.isAll.value).toBe(false)

  ticks.toggle({ id: 4 })
  ticks.toggleAll()
  expect(ticks.selected.value).toEqual([9])
})
