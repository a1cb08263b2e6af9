/*
 * Holds the state of the storage location window: one row of name slots for each storehouse, a
 * search over the rows, and suggestions for the slot in focus. The rows start as copies of what
 * was opened, and the caller's data stays as it was until it takes the answer of `edited`. `focus`
 * has to run before `suggestionsFor` can give anything.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { toastShow } from '@/foundation/platform'
import type { Storehouse } from '@/domain/company/types'
import { matchesKeyword, useUnsavedGuard } from '@/foundation/widgets'
import { getLocationNames } from '../../api/locations'
import { MAX_LOCATIONS, namedLocations, withUnseen } from '../../rules/stock/storageLocations'
import type { StorageLocations } from '../../types/stock'

const MAX_SUGGESTIONS = 30

interface Row extends StorageLocations {
  name: string
}

export const useLeaveQuestion = (edited: () => unknown) =>
  useUnsavedGuard(edited, '当前页面未保存，是否返回商品管理页面?', ['取消', '确定'])

export function useLocationRows(storehouses: Storehouse[], opened: StorageLocations[]) {
  const rows = reactive(
    storehouses.map(({ id, name }): Row => {
      // A storehouse without an entry starts with one empty slot, so there is a field to type in.
      const names = opened.find((entry) => entry.storehouseId === id)?.storageLocationNames
      return { storehouseId: id, name, storageLocationNames: [...(names ?? [''])] }
    }),
  )
  const searchKey = ref('')
  const shownRows = computed(() => rows.filter((row) => matchesKeyword(searchKey.value, row.name)))

  // Built from `rows`, not `shownRows`, so a search never drops the names of the rows it hides.
  const edited = () => namedLocations(withUnseen(rows, opened, storehouses))
  useLeaveQuestion(edited)

  function addSlot({ storageLocationNames: names }: Row): void {
    if (names.length < MAX_LOCATIONS) names.push('')
    else toastShow('商品在同一仓库中最多关联3个库位')
  }

  const focused = shallowRef<{ row: Row; slot: number }>()
  const knownNames = reactive(new Map<number, string[]>())

  async function focus(row: Row, slot: number): Promise<void> {
    const { storehouseId } = row
    focused.value = { row, slot }
    // Names that have arrived are not fetched again. After a failed request nothing is set, so the
    // next focus asks anew.
    if (knownNames.has(storehouseId)) return
    knownNames.set(storehouseId, await getLocationNames(storehouseId))
  }

  function suggestionsFor(row: Row, slot: number): string[] {
    // Rows are compared by identity, so the same reactive row must be passed here as to `focus`.
    if (focused.value?.row !== row || focused.value.slot !== slot) return []
    const typed = row.storageLocationNames[slot] ?? ''
    // An empty slot matches every name. With "A1" typed and "A1" and "A12" known, only "A12" is
    // offered, as the row already holds "A1".
    return (knownNames.get(row.storehouseId) ?? [])
      .filter((name) => name.includes(typed) && !row.storageLocationNames.includes(name))
      .slice(0, MAX_SUGGESTIONS)
  }

  function takeSuggestion(row: Row, slot: number, name: string): void {
    row.storageLocationNames[slot] = name
    focused.value = undefined
  }

  return { searchKey, shownRows, edited, addSlot, focus, suggestionsFor, takeSuggestion }
}
