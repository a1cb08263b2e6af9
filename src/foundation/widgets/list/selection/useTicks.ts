import { computed, shallowReactive, type Ref } from 'vue'
import type { RowKey } from '../usePagedList'

interface TickableRows<Row> {
  rows: Readonly<Ref<readonly Row[]>>
  key: (row: Row) => RowKey
}

export const createTicks = <Row>(): Map<RowKey, Row> => shallowReactive(new Map<RowKey, Row>())

/**
 * The rows gathered for a batch, in the order of ticking. They outlast a new search, so they need
 * not be among the rows that are shown. A host that outlives the list can hand in `ticked`.
 */
export function useTicks<Row>({ rows, key }: TickableRows<Row>, ticked = createTicks<Row>()) {
  const selected = computed(() => [...ticked.values()])
  const has = (row: Row) => ticked.has(key(row))
  const isAll = computed(() => rows.value.length > 0 && rows.value.every(has))

  function add(more: readonly Row[]) {
    for (const row of more) ticked.set(key(row), row)
  }

  function set(only: readonly Row[]) {
    ticked.clear()
    add(only)
  }

  function toggle(row: Row) {
    if (!ticked.delete(key(row))) add([row])
  }

  /** Ticks or unticks the rows that are shown, and leaves the others as they are. */
  function toggleAll() {
    if (isAll.value) rows.value.forEach(toggle)
    else add(rows.value)
  }

  return { selected, isAll, has, add, set, toggle, toggleAll }
}
