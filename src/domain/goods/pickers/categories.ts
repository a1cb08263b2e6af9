import { defineWindow } from '@/foundation/platform'
import type { EntryChoice } from '@/foundation/widgets'
import type { Category } from '../types'

const openCategories = defineWindow(() => import('../categories/CategoryWindow.vue'))

/**
 * The one category of a goods item, which a second choice takes back; with `isShowAllItem` that of a
 * filter, where null means all. A filter also wants the categories below: see `getCategoryChildIds`.
 */
export async function pickCategory({
  selectedId,
  isShowAllItem,
}: { selectedId?: number; isShowAllItem?: boolean } = {}): Promise<EntryChoice<Category>> {
  const chosen = await openCategories({
    selectedIds: selectedId === undefined ? [] : [selectedId],
    noneText: isShowAllItem ? '全部分类' : undefined,
  })
  if (!chosen) return undefined
  const [category] = chosen
  return !category || (!isShowAllItem && category.id === selectedId) ? null : category
}

/** The categories of a goods item, in the order in which they were ticked. */
export const pickCategories = ({ selected = [] }: { selected?: readonly Pick<Category, 'id'>[] }) =>
  openCategories({ selectedIds: selected.map(({ id }) => id), multiple: true })
