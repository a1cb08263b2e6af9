/*
 * Holds the filters and the sort order for the goods that are not counted, apart from the list
 * that reads them. The filters come from two pickers and a text field, and `clear` resets them
 * together with the order.
 */
import { reactive } from 'vue'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { pickBrand, pickCategory } from '@/domain/goods/pickers'
import type { Brand, Category } from '@/domain/goods/types'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { useFilters } from '@/foundation/widgets'

interface Filters {
  category?: (Category & { ids: string }) | null
  brand?: Brand | null
  specs?: string
}

async function pickWithChildren(current?: Filters['category']) {
  const category = await pickCategory({ selectedId: current?.id, isShowAllItem: true })
  // The ids of the whole branch are worked out at picking time, so a query needs no category list.
  // A picker that answers nothing is passed on as it is.
  return category && { ...category, ids: getCategoryChildIds(await getCategoryList(), category.id) }
}

const UNSORTED = { sidx: '', sord: '' }

/** Filters and order of the goods that are not counted. They stay with the count: she goes shelf by shelf. */
export function useNotCountedChoice() {
  // A copy, because `sort` is overwritten in place and `UNSORTED` has to stay empty for the
  // resets.
  const sort = reactive({ ...UNSORTED })
  const filters = useFilters<Filters>(
    () => ({}),
    () => [
      {
        kind: 'picker',
        key: 'category',
        label: '分类',
        pick: pickWithChildren,
        text: (c) => c.name,
      },
      {
        kind: 'picker',
        key: 'brand',
        label: '品牌',
        pick: (brand) => pickBrand({ selectedId: brand?.id, isShowAllItem: true }),
        text: (brand) => brand.name,
      },
      { kind: 'text', key: 'specs', label: '规格型号' },
    ],
  )

  /** The same column again goes down, and then no longer sorts. */
  function sortBy(sidx: string) {
    // Three calls with one column give "asc", then "desc", then false, which the next line turns
    // into `UNSORTED`. Another column starts at "asc" again.
    const sord = sidx !== sort.sidx ? 'asc' : sort.sord === 'asc' && 'desc'
    Object.assign(sort, sidx && sord ? { sidx, sord } : UNSORTED)
  }

  function clear() {
    filters.reset()
    Object.assign(sort, UNSORTED)
  }

  return { sort, filters, sortBy, clear }
}

export type NotCountedChoice = ReturnType<typeof useNotCountedChoice>
