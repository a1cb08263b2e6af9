/*
 * Holds what a picking task is searched by (words, the field they are matched against, and a
 * filter panel) and turns the three into one query. `text` is the lasting copy of the words: the
 * panel borrows it as `goodsText` on opening and gives it back when confirmed. New words and a
 * confirmed panel lead to `search`, and `query` reads the state as it stands at that moment.
 */
import { computed, ref, shallowRef } from 'vue'
import { setting } from '@/domain/company/settings'
import { type FilterField, showOptions, useFilters } from '@/foundation/widgets'
import { STORE_STATUS } from '../../storeDocuments/types'
import { orderFilterFields, PICKING_PERIOD, SALE_STATES, scanText } from '../filterFields'
import {
  SEARCH_ITEMS,
  type SearchItem,
  searchPlaceholder,
  type TaskFilters,
  taskQuery,
} from '../rules/queries'

const STORE_STATUSES = [
  { value: STORE_STATUS.pending, text: '待出库' },
  { value: STORE_STATUS.partly, text: '部分出库' },
  { value: STORE_STATUS.done, text: '已出库' },
]

/** What the task's lines are searched by. `search` is called whenever the user asks anew. */
export function useTaskSearch(search: () => unknown) {
  const text = ref('')
  // Keeps the very object from `SEARCH_ITEMS`; a deep `ref` would hand out a proxy that is not
  // `===` to it.
  const item = shallowRef<SearchItem>(SEARCH_ITEMS[0])
  const placeholder = computed(() => searchPlaceholder(item.value))

  const panel = useFilters<TaskFilters>(
    () => ({}),
    (): FilterField<TaskFilters>[] => [
      {
        kind: 'period',
        key: 'period',
        label: '单据时间',
        ...PICKING_PERIOD,
        optional: true,
        openEnded: true,
        keepsOrder: true,
      },
      {
        kind: 'text',
        key: 'goodsText',
        label: '商品',
        uncounted: true,
        placeholder: placeholder.value,
        scan: scanText,
      },
      ...orderFilterFields(setting('woutOrWinStore') ? STORE_STATUSES : SALE_STATES).map((field) =>
        field.key === 'client' ? { ...field, excludes: ['isAnonymous' as const] } : field,
      ),
      { kind: 'switch', key: 'isAnonymous', label: '只看匿名客户', excludes: ['client'] },
    ],
    { keepsEdits: true },
  )

  function setText(words: string) {
    text.value = words
    return search()
  }

  async function open(): Promise<boolean> {
    // `setText` may have changed the words since the panel was last open, so they are copied in
    // first.
    panel.set({ goodsText: text.value })
    const isConfirmed = await panel.open()
    if (isConfirmed) await setText(panel.values.value.goodsText ?? '')
    return isConfirmed
  }

  // Without words a new field changes nothing in the query, so it is stored but not searched for.
  const chooseItem = (tap: Event) =>
    showOptions(
      tap,
      SEARCH_ITEMS.map((value) => ({ value, text: value.text })),
      item.value,
      (chosen) => {
        item.value = chosen
        return text.value && search()
      },
    )

  return {
    text,
    item,
    placeholder,
    setText,
    chooseItem,
    filters: { ...panel, open },
    query: () => taskQuery(panel.values.value, item.value, text.value),
  }
}
