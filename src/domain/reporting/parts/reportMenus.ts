/*
 * Builds the texts and tap handlers for a report's menus of search fields, orders and looks. It
 * holds no state of its own: the texts are computed from the refs that the report hands in, and a
 * choice goes back through `searchField`, `setLook` or `sortBy`.
 */
import { computed } from 'vue'
import { showMenu, showOptions } from '@/foundation/widgets'
import type { Look } from '../report'
import type { useReport } from '../useReport'

export const LOOKS: Record<Look, string> = { cards: '卡片', table: '表格' }
const ARROWS = { asc: ' ↑', desc: ' ↓' }

type Shown = 'view' | 'searchField' | 'look' | 'setLook' | 'columns' | 'order' | 'sortBy'

/** The small menus over a report: what its keyword is looked for in, its order and its look. */
export function useReportMenus<Row extends object, Filters extends object>(
  report: Pick<ReturnType<typeof useReport<Row, Filters>>, Shown>,
) {
  const { view, searchField, look, setLook, columns, order, sortBy } = report

  // Undefined while `searchField` names none of the view's fields. The text then falls back to 全部,
  // and the hint to the view's placeholder.
  const chosenField = computed(() =>
    view.value.search?.fields?.find(({ value }) => value === searchField.value),
  )
  const searchFieldText = computed(() => chosenField.value?.text ?? '全部')
  const searchHint = computed(() => chosenField.value?.text ?? view.value.search?.placeholder)
  const chooseSearchField = (tap: Event) =>
    showOptions(
      tap,
      [{ value: 'all', text: '全部' }, ...(view.value.search?.fields ?? [])],
      searchField.value,
      (field) => (searchField.value = field),
    )

  /** A table is sorted by its heads. */
  const sortable = computed(() =>
    look.value === 'table'
      ? []
      : columns.shown.value
          .filter(({ sorts }) => sorts)
          .flatMap(({ key, text, orders }) => orders ?? [{ value: key, text }]),
  )
  // Empty for a column that is not sorted by, so it also decides the tick in the menu: with
  // `amount` descending, that entry ends in ' ↓' and is checked, while one not in the order has
  // neither.
  const arrowOf = (column: string) => {
    const key = order.value.find((one) => one.column === column)
    return key ? ARROWS[key.direction] : ''
  }
  const chooseOrder = (tap: Event) =>
    showMenu(
      tap,
      sortable.value.map(({ value, text }) => ({
        text: text + arrowOf(value),
        checked: !!arrowOf(value),
        // `value` may come from a column's `orders` and not be its key; the arrow shows only if
        // the order's `column` holds this same value.
        run: () => sortBy(value),
      })),
    )

  const chooseLook = (tap: Event) =>
    showOptions(
      tap,
      (['cards', 'table'] as const).map((value) => ({ value, text: LOOKS[value] })),
      look.value,
      setLook,
    )

  return { searchFieldText, searchHint, chooseSearchField, sortable, chooseOrder, chooseLook }
}
