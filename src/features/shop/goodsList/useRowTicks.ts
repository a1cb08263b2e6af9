import { computed, shallowRef, watch, type Ref } from 'vue'
import type { RowKey } from '@/foundation/widgets'

interface PagedRows<Row> {
  rows: Readonly<Ref<readonly Row[]>>
  starts: Readonly<Ref<number>>
  key: (row: Row) => RowKey
}

/**
 * Ticks in the order of ticking. While all rows are ticked, those that arrive are too; a list that
 * begins anew has none. The map is replaced as a whole: ticking a thousand rows is one change.
 */
export function useRowTicks<Row>({ rows, starts, key }: PagedRows<Row>) {
  const ticked = shallowRef<ReadonlyMap<RowKey, Row>>(new Map())
  const has = (row: Row) => ticked.value.has(key(row))
  const selected = computed(() => [...ticked.value.values()])
  const isAll = computed(() => rows.value.length > 0 && rows.value.every(has))

  function set(only: readonly Row[]) {
    ticked.value = new Map(only.map((row) => [key(row), row]))
  }

  function toggle(row: Row) {
    const next = new Map(ticked.value)
    if (!next.delete(key(row))) next.set(key(row), row)
    ticked.value = next
  }

  watch(rows, (arrived, before) => {
    if (before.length > 0 && before.every(has)) return set(arrived)
    const renewed = new Map(arrived.map((row) => [key(row), row]))
    set(selected.value.flatMap((row) => renewed.get(key(row)) ?? []))
  })
  watch(starts, () => set([]))

  return { selected, isAll, has, toggle, toggleAll: () => set(isAll.value ? [] : rows.value) }
}

export type RowTicks<Row> = ReturnType<typeof useRowTicks<Row>>
