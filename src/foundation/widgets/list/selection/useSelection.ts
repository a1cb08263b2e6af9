import { computed, ref, shallowReactive, watch, type Ref } from 'vue'
import { useScreen } from '@/foundation/platform'
import type { RowKey } from '../usePagedList'

interface SelectableRows<Row> {
  rows: Readonly<Ref<readonly Row[]>>
  key: (row: Row) => RowKey
  hasMore?: Readonly<Ref<boolean>>
  starts?: Readonly<Ref<number>>
}

/**
 * The rows ticked for a batch operation. The back button ends the ticking. With `followsMark`, later
 * rows arrive ticked exactly while all are, however that came about.
 */
export function useSelection<Row>(
  { rows, key, hasMore, starts }: SelectableRows<Row>,
  { followsMark = false } = {},
) {
  const screen = useScreen()
  const isActive = ref(false)
  /** After "all", rows that arrive later are ticked too, and `marked` holds the exceptions. */
  const takesAll = ref(false)
  const marked = shallowReactive(new Set<RowKey>())

  const has = (row: Row) => marked.has(key(row)) !== takesAll.value
  const selected = computed(() => rows.value.filter(has))
  const isEachTicked = computed(
    () => rows.value.length > 0 && selected.value.length === rows.value.length,
  )
  /** Rows that are ticked one by one are not all while others are still to come. */
  const isAll = computed(() => isEachTicked.value && (takesAll.value || !hasMore?.value))

  function toggle(row: Row) {
    if (followsMark && takesAll.value) {
      takesAll.value = false
      for (const ticked of rows.value) marked.add(key(ticked))
    }
    if (!marked.delete(key(row))) marked.add(key(row))
    if (followsMark && isEachTicked.value) setAll(true)
  }

  function setAll(ticked: boolean) {
    marked.clear()
    takesAll.value = ticked
  }

  function stop() {
    isActive.value = false
    setAll(false)
  }

  screen.endOnBack(() => isActive.value, stop)
  if (starts) watch(starts, () => setAll(false))

  return {
    isActive,
    selected,
    isAll,
    has,
    toggle,
    toggleAll: () => setAll(!isAll.value),
    clear: () => setAll(false),
    start: () => void (isActive.value = true),
    stop,
  }
}
