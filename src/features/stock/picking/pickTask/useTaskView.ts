/*
 * Keeps the layout of a picking task: by order or by goods, by location or as a list, and one sort
 * for each combination. The stored value is checked once at the start, and later changes to the
 * pick type or the order sorts are written back. `view` bundles the current choice with
 * `distanceTo` for the code that builds the rows.
 */
import { computed, reactive, ref, watch } from 'vue'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { toastShow } from '@/foundation/platform'
import type { PickType } from '../rules/picks'
import { nextSort, type Sort, UNSORTED } from '../rules/sorting'
import type { SortKey, TaskView, ViewType } from '../rules/taskViews'
import { useDistances } from '../useDistances'

const SORT_NAMES: Record<SortKey, string> = {
  clientName: '按客户排序',
  distance: '按距离排序',
  location: '按库位排序',
  spuName: '按商品名称排序',
}

/**
 * Sets which sort columns are offered, and in which order. The `order` part also decides which
 * stored sorts are still accepted.
 */
const SORT_KEYS: Record<PickType, Record<ViewType, SortKey[]>> = {
  order: { location: ['clientName', 'distance', 'location'], list: ['clientName', 'distance'] },
  goods: { location: ['location'], list: ['spuName'] },
}

const lastView = remembered('pickGoodsCache_', { for: 'user', as: isRecord })
/** Where earlier versions kept it. */
const formerView = remembered('pickGoodsCache', { for: 'device', as: isRecord })

/**
 * Stored data may have any shape, so whatever does not fit becomes `UNSORTED`. For example,
 * `location` stored under `list` is dropped, because that view does not offer it.
 */
function readSort(stored: unknown, viewType: ViewType): Sort<SortKey> {
  const sort = isRecord(stored) ? stored[viewType] : undefined
  if (!isRecord(sort)) return UNSORTED
  const sortBy = SORT_KEYS.order[viewType].find((key) => key === sort.sortBy)
  const sortType = sort.sortType === 'asc' || sort.sortType === 'desc' ? sort.sortType : 'default'
  return sortBy ? { sortBy, sortType } : UNSORTED
}

const storedSort = (sort: Sort<SortKey>) => ({
  ...sort,
  sortByType: sort.sortBy === 'distance' ? 'number' : 'string',
  sortName: sort.sortBy && sort.sortType !== 'default' ? SORT_NAMES[sort.sortBy] : '默认',
})

/** How the task is laid out. */
export function useTaskView() {
  // The device-wide value counts only until the user has one of their own; it is read here but not
  // written.
  const cached = lastView.value ?? formerView.value ?? {}
  const { isLocating, distanceTo } = useDistances()

  const pickType = ref<PickType>(cached.pickType === 'goods' ? 'goods' : 'order')
  const viewType = ref<ViewType>('location')
  // Several slots share the one `UNSORTED` object, so a sort must be replaced whole, not changed
  // in place.
  const sorts = reactive<Record<PickType, Record<ViewType, Sort<SortKey>>>>({
    order: {
      location: readSort(cached.pickGoodsOrderListSort, 'location'),
      list: readSort(cached.pickGoodsOrderListSort, 'list'),
    },
    goods: { location: UNSORTED, list: UNSORTED },
  })

  // Not immediate, so just opening a task stores nothing. The goods sorts and the view type are
  // not stored.
  watch([pickType, sorts.order], ([, { location, list }]) => {
    const pickGoodsOrderListSort = { location: storedSort(location), list: storedSort(list) }
    lastView.value = { pickType: pickType.value, pickGoodsOrderListSort }
  })

  const view = computed((): TaskView => ({
    pickType: pickType.value,
    viewType: viewType.value,
    sort: sorts[pickType.value][viewType.value],
    distanceTo,
  }))

  return {
    pickType,
    viewType,
    view,
    sortColumns: computed(() =>
      SORT_KEYS[pickType.value][viewType.value].map((sidx) => ({ sidx, text: SORT_NAMES[sidx] })),
    ),
    sortBy(sortKey: SortKey) {
      // Until the position is known the distance sort is refused, and the current sort stays.
      if (sortKey === 'distance' && isLocating.value) return toastShow('定位中， 请稍等...')
      sorts[pickType.value][viewType.value] = nextSort(view.value.sort, sortKey)
    },
  }
}
