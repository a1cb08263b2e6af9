import { computed, ref } from 'vue'
import { getCategoryChildIds, treeForCategory } from '@/foundation/core/collections/categories'
import { useLoad } from '@/foundation/platform'
import { getCategoryList } from '../../api/dictionaries'

const ALL = { id: 0, name: '全部' }

/**
 * The categories that narrow a list of goods: one of the first level, and below it one of the second.
 * `isListed` leaves out first-level ones that hold nothing for this list.
 */
export function useCategoryChoice(isListed: (id: number) => boolean = () => true) {
  const { data, failure, reload } = useLoad(getCategoryList)
  const categories = computed(() => data.value ?? [])
  const tree = computed(() => treeForCategory(categories.value))

  /** 0 is all of them. */
  const firstId = ref(0)
  const secondId = ref(0)

  function selectCategory(id: number) {
    firstId.value = id
    secondId.value = 0
  }

  return {
    categories,
    failure,
    reload,
    firstId,
    secondId,
    selectCategory,
    selectSecondCategory: (id: number) => void (secondId.value = id),
    firstLevel: computed(() => [ALL, ...tree.value.filter(({ id }) => isListed(id))]),
    secondLevel: computed(() => [
      ALL,
      ...(tree.value.find(({ id }) => id === firstId.value)?.children ?? []),
    ]),
    /** The choice with all that lies below it, as lists of goods take it; empty for all. */
    categoryIdsStr: computed(() =>
      getCategoryChildIds(categories.value, secondId.value || firstId.value),
    ),
  }
}

export type CategoryChoice = ReturnType<typeof useCategoryChoice>
