import { computed } from 'vue'
import { ORDER_OF_ENTRY, sortGoods } from '@/domain/lines/rules/lineSort'
import { useLineSort } from '@/domain/lines/useLineSort'
import { localStore } from '@/foundation/core/keyValueStore'
import { showChoice, useScreen } from '@/foundation/platform'
import { openHelpDocument } from '@/foundation/services/links/links'
import { clearLocalSortInfo } from '@/foundation/services/rememberedStates'
import { goodsGroupsOf, type SavedLine } from '../rules/savedDocuments'

const LEARN_MORE = 1

/** Answers whether the user has gone to read the help. */
async function introduceSortOnce(): Promise<boolean> {
  if (localStore.get('sortCode')) return false
  localStore.setJson('sortCode', { code: false })
  const buttons = ['了解更多', '确定']
  const choice = await showChoice('按照货号、名称排序商品，快速核对列表商品。', buttons, {
    title: '商品排序',
  })
  if (choice === LEARN_MORE) await openHelpDocument('HELP_SORT_IN_BILL')
  return choice === LEARN_MORE
}

/** A document's lines, grouped by goods and sorted as the user asks. Each entry starts unsorted. */
export function useSortedGoods<Line extends SavedLine>(
  savedLines: () => readonly Line[] | undefined,
  sortRules?: Parameters<typeof useLineSort>[0],
) {
  const { sort, sortText, chooseSort: showSorts } = useLineSort(sortRules)
  const groups = computed(() => sortGoods(goodsGroupsOf(savedLines() ?? []), sort.value))

  useScreen().onEnter(() => {
    sort.value = ORDER_OF_ENTRY
    clearLocalSortInfo()
  })

  async function chooseSort({ currentTarget }: Event) {
    if (await introduceSortOnce()) return
    if (currentTarget instanceof Element) await showSorts(currentTarget)
  }

  return {
    groups,
    lines: computed(() => groups.value.flatMap((group) => group.unitList)),
    isSorted: computed(() => sort.value.property !== ORDER_OF_ENTRY.property),
    sortText,
    chooseSort,
  }
}

export type SortedGoods<Line extends SavedLine> = ReturnType<typeof useSortedGoods<Line>>
