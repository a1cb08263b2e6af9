import { watch, type Ref } from 'vue'
import { type RowKey, useTicks } from '@/foundation/widgets'

interface PagedRows<Row> {
  rows: Readonly<Ref<readonly Row[]>>
  starts: Readonly<Ref<number>>
  key: (row: Row) => RowKey
}

/**
 * Ticks in the order of ticking. While all rows are ticked, those that arrive are too; a list that
 * begins anew has none.
 */
export function useRowTicks<Row>(list: PagedRows<Row>) {
  const ticks = useTicks(list)
  watch(list.rows, (rows, before) => {
    const wasAll = before.length > 0 && before.every(ticks.has)
    ticks.add(wasAll ? rows : rows.filter(ticks.has))
  })
  watch(list.starts, () => ticks.set([]))

  /** Ticking anew puts them in the order of the list. */
  const toggleAll = () => ticks.set(ticks.isAll.value ? [] : list.rows.value)
  return { ...ticks, toggleAll }
}
