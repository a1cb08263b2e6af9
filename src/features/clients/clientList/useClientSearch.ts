/*
 * Holds the search that the client list and the batch window have in common. Keyword, filters and
 * an optional sort are merged into one query, which the paged list sends through the `load` it was
 * given. Typing, scanning and the choosers only change that shared state. Signals that clients,
 * balances or categories are stale make the list load again.
 */
import { computed, ref } from 'vue'
import { scanCode, useScanner } from '@/foundation/services'
import { useScreen } from '@/foundation/platform'
import { showOptions, useFilters, usePagedList } from '@/foundation/widgets'
import { type clientListQuery, keywordQuery } from '../searchApi'
import { useClientNames } from '../names'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { showClientItemMenu } from '@/domain/goods/pickers/clientItems'
import { CLIENT_FIELDS, DEBT_TYPES, pickFilterTags } from '../pickers/clientFields'
import { ANY_CLIENT, filterQuery, type ClientFilters, type ClientSort } from '../rules/listQuery'

export interface SearchStart {
  searchKey?: string
  filters?: Partial<ClientFilters>
}

/** The clients that a keyword, a category and the filter panel let through, as `load` gives them. */
export function useClientSearch(
  load: typeof clientListQuery,
  start: SearchStart,
  sort?: () => ClientSort,
) {
  const screen = useScreen()
  const searchKey = ref(start.searchKey ?? '')
  const filters = useFilters<ClientFilters>(
    () => ({ tags: [], enabled: 1, ...ANY_CLIENT }),
    () => CLIENT_FIELDS,
  )
  // What the opener hands over is laid on the defaults, so a start with only a keyword still asks
  // with `enabled: 1`.
  filters.set(start.filters ?? {})

  const list = usePagedList({
    query: () => ({
      ...keywordQuery(searchKey.value),
      ...filterQuery(filters.values.value),
      ...sort?.(),
    }),
    // The page is added last, so nothing in the query can replace it.
    load: (page, query) => load({ ...query, page }),
    key: (client) => client.clientId,
  })
  screen.onStale(['clients', 'balances'], list.reload)

  // The chosen category may have been renamed or deleted.
  screen.onStale('clientItems', async () => {
    // The category is found again by its id, which brings in a new name. If it was deleted, `find`
    // gives undefined and the filter is lifted. This has to come before the reload, which would
    // otherwise still ask for the old category.
    const items = await getClientItems()
    filters.set({ clientItem: items.find(({ id }) => id === filters.values.value.clientItem?.id) })
    await list.reload()
  })

  const { take } = useScanner((code) => (searchKey.value = code))

  async function scan() {
    const code = await scanCode()
    if (code) take(code)
  }

  const chooseClientItem = (tap: Event) =>
    showClientItemMenu(tap, filters.values.value.clientItem?.id, (clientItem) =>
      filters.set({ clientItem }),
    )

  async function chooseTags() {
    const tags = await pickFilterTags(filters.values.value.tags)
    if (tags) filters.set({ tags })
  }

  const chooseDebtType = (tap: Event) =>
    showOptions(tap, DEBT_TYPES, filters.values.value.showDebtType, (showDebtType) =>
      filters.set({ showDebtType }),
    )

  // The category is tested by itself, beside the filter count, so that choosing only a category
  // also counts as narrowing.
  const isNarrowed = computed(
    () => !!(searchKey.value || filters.count.value || filters.values.value.clientItem),
  )

  function reset() {
    searchKey.value = ''
    filters.reset()
  }

  return {
    searchKey,
    filters,
    list,
    namesOf: useClientNames(),
    isNarrowed,
    reset,
    scan,
    chooseClientItem,
    chooseTags,
    chooseDebtType,
  }
}

export type ClientSearch = ReturnType<typeof useClientSearch>
