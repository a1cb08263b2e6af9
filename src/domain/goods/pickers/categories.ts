import { defineWindow } from '@/foundation/platform'
import type { EntryChoice } from '@/foundation/widgets'
import type { Category } from '../types'

const openCategories = defineWindow(() => import('../categories/CategoryWindow.vue'))

/**
 * One category; with `isShowAllItem`, null means all of them. A filter also wants the categories
 * below it: see `getCategoryChildIds`.
 */
export async function pickCategory(
  options: { selectedId?: number; isShowAllItem?: boolean } = {},
): Promise<EntryChoice<Category>> {
  const chosen = await openCategories({
    selectedIds: options.selectedId === undefined ? [] : [options.selectedId],
    noneText: options.isShowAllItem ? '全部分类' : undefined,
  })
  return chosen && (chosen[0] ?? null)
}

/** The categories of a goods item, in the order in which they were ticked. */
export const pickCategories = ({ selected = [] }: { selected?: readonly Pick<Category, 'id'>[] }) =>
  openCategories({ selectedIds: selected.map(({ id }) => id), multiple: true })
