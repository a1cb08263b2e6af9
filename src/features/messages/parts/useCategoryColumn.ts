import { computed, ref, shallowRef } from 'vue'
import { getCategoryChildIds, treeForCategory } from '@/foundation/core/collections/categories'
import { unlessFailed } from '@/foundation/core/http'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import type { Category } from '@/domain/goods/types'

const ALL = { id: 0, name: '全部' }

/**
 * The choice of a goods category beside a list. It narrows the list to that category and everything
 * below it: put `categoryIdsStr` into the list's query.
 */
export function useCategoryColumn({
  isListed = () => true,
}: {
  /** Leaves top-level categories out of the column. */
  isListed?: (category: Category) => boolean
} = {}) {
  const allCategoryList = shallowRef<readonly Category[]>([])
  /** The top-level category whose children are offered. */
  const categoryId = ref(0)
  const chosenId = ref(0)

  const nodes = computed(() => treeForCategory(allCategoryList.value))
  const categoryTree = computed(() => [ALL, ...nodes.value.filter(isListed)])
  const secondCategoryArr = computed(() => [
    ALL,
    ...(nodes.value.find(({ id }) => id === categoryId.value)?.children ?? []),
  ])

  function selectCategory(id: number) {
    categoryId.value = id
    chosenId.value = id
  }

  /** "全部" stands for the whole top-level category. */
  const selectSecondCategory = (id: number) => void (chosenId.value = id || categoryId.value)

  const loaded = unlessFailed(getCategoryList()).then((rows) => {
    allCategoryList.value = rows ?? []
  })

  return {
    ...{ allCategoryList, categoryTree, secondCategoryArr, selectCategory, selectSecondCategory },
    ...{ categoryId, loaded },
    secondCategoryId: computed(() => (chosenId.value === categoryId.value ? 0 : chosenId.value)),
    categoryIdsStr: computed(() => getCategoryChildIds(allCategoryList.value, chosenId.value)),
  }
}

export type CategoryColumnChoice = ReturnType<typeof useCategoryColumn>
