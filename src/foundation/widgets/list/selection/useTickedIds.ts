import { computed, ref, type Ref } from 'vue'
import type { RowKey } from '../usePagedList'

interface TickedIdsOptions<Row, Id extends RowKey> {
  id: (row: Row) => Id
  /** Rows that it refuses cannot be ticked, and "all" leaves them out. */
  mayTick?: (row: Row) => boolean
}

/**
 * A pool of ids, in the order of ticking. A stored record can fill it before any row has arrived, so
 * it also holds ids of rows that are not loaded. "All" ticks and unticks only the rows that are there.
 */
export function useTickedIds<Row, Id extends RowKey>(
  { rows }: { rows: Readonly<Ref<readonly Row[]>> },
  { id, mayTick = () => true }: TickedIdsOptions<Row, Id>,
) {
  const pool = ref(new Set<Id>()) as Ref<Set<Id>>
  const selected = computed(() => [...pool.value])
  const tickable = computed(() => rows.value.filter(mayTick))
  const has = (row: Row) => pool.value.has(id(row))
  const isAll = computed(() => tickable.value.length > 0 && tickable.value.every(has))

  const set = (ids: Iterable<Id>) => void (pool.value = new Set(ids))

  function remove(ids: readonly Id[]) {
    for (const each of ids) pool.value.delete(each)
  }

  function toggle(row: Row) {
    if (!pool.value.delete(id(row)) && mayTick(row)) pool.value.add(id(row))
  }

  function add(rows: readonly Row[]) {
    for (const row of rows) pool.value.add(id(row))
  }

  function toggleAll() {
    if (isAll.value) remove(tickable.value.map(id))
    else add(tickable.value)
  }

  /** `selected` holds the ids: `SelectionBar` takes the whole answer as its `selection`. */
  return { selected, isAll, has, set, add, remove, toggle, toggleAll }
}
