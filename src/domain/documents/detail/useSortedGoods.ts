/*
 * Groups a document's saved lines by goods, sorts the groups, and flattens them again for those
 * who need single lines. Both results derive from one sort state, so they stay in the same order.
 * Entering the screen puts that state back to the order of entry.
 */
import { computed } from 'vue'
import { ORDER_OF_ENTRY, sortGoods } from '@/domain/lines/rules/lineSort'
import { useLineSort } from '@/domain/lines/useLineSort'
import { useScreen } from '@/foundation/platform'
import { clearLocalSortInfo } from '@/foundation/services/rememberedStates'
import { goodsGroupsOf, type SavedLine } from '../rules/savedDocuments'

/** A document's lines, grouped by goods and sorted as the user asks. Each entry starts unsorted. */
export function useSortedGoods<Line extends SavedLine>(
  savedLines: () => readonly Line[] | undefined,
  sortRules?: Parameters<typeof useLineSort>[0],
) {
  const { sort, sortText, chooseSort } = useLineSort({ ...sortRules, isIntroduced: true })
  // Lines that have not arrived count as none, so the groups are empty until then.
  const groups = computed(() => sortGoods(goodsGroupsOf(savedLines() ?? []), sort.value))

  useScreen().onEnter(() => {
    sort.value = ORDER_OF_ENTRY
    clearLocalSortInfo()
  })

  return {
    groups,
    lines: computed(() => groups.value.flatMap((group) => group.unitList)),
    isSorted: computed(() => sort.value.property !== ORDER_OF_ENTRY.property),
    sortText,
    chooseSort,
  }
}

export type SortedGoods<Line extends SavedLine> = ReturnType<typeof useSortedGoods<Line>>
