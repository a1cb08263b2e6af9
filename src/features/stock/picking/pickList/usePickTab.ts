/*
 * Builds one tab of the pick list: filters and sort shape the query, the paged list loads orders,
 * and these are flattened into rows for orders, goods items and lines. The ticks live in
 * `useChoice`, which gets the sorted orders. A watcher on the paged list tells it how to bring the
 * ticks up to date after each kind of load. The goods read for ticking are the same ones that an
 * opened order shows.
 */
import { computed, nextTick, type Ref, ref, shallowReactive, shallowRef, watch } from 'vue'
import { toastShow, withSpinner } from '@/foundation/platform'
import {
  type FilterField,
  presetPeriod,
  showActions,
  useFilters,
  usePagedList,
} from '@/foundation/widgets'
import { orderFilterFields, PICKING_PERIOD } from '../filterFields'
import { type ListFilters, listQuery } from '../rules/queries'
import type { OrderWithGoods } from '../rules/selection'
import { directionFor, nextSort, type Sort, sortedBy, UNSORTED } from '../rules/sorting'
import { type Located, PICKING_STATUS, type PickOrder, type PickStage } from '../types'
import type { PickSource } from './sources'
import { type GoodsEntry, useChoice } from './useChoice'

/** A row of the list: an order, or below it one of its goods items, or one line of that. */
export type ListEntry = { key: string } & ({ order: PickOrder; item?: undefined } | GoodsEntry)

/**
 * Shared by both tabs of a screen, so nothing that belongs to one tab may be kept in it.
 */
export interface TabContext {
  source: PickSource
  maxLimit: Ref<number>
  shows: (stage: PickStage, key: string) => boolean
  distanceTo: (place: Located) => number | undefined
}

const BY_DISTANCE = 'clientDistance'
/**
 * Checked before each page is fetched: with 100 orders loaded one more page is still asked for,
 * with 101 none.
 */
const ENOUGH_ORDERS = 100

const PICKING_STATUSES = [
  { value: PICKING_STATUS.untouched, text: '未拣货' },
  { value: PICKING_STATUS.begun, text: '部分拣货' },
]

function entriesOf(whole: OrderWithGoods): ListEntry[] {
  return whole.goods.flatMap((item, place) => {
    const key = `${whole.order.key}/${place}`
    const lines = item.skuList.length > 1 ? item.skuList : []
    return [
      { ...whole, key, item },
      ...lines.map((line) => ({ ...whole, key: `${key}/${line.id}`, item, line })),
    ]
  })
}

/** One tab, with filters, order and ticks of its own. It asks for its first page at once. */
export function usePickTab(stage: PickStage, context: TabContext, start: Partial<ListFilters>) {
  const { source, distanceTo } = context
  const { statuses, anyStatus } = source[stage]
  const isPending = stage === 'pending'
  const shows = (key: string) => context.shows(stage, key)

  const fields: FilterField<ListFilters>[] = [
    { kind: 'period', key: 'period', label: '单据时间', uncounted: true, ...PICKING_PERIOD },
    { kind: 'chips', key: 'pickingStatus', label: '拣货状态', options: PICKING_STATUSES },
    ...orderFilterFields(statuses).map((field) => ({
      ...field,
      uncounted: field.key === 'status',
    })),
  ]
  const filters = useFilters<ListFilters>(
    () => ({ period: presetPeriod('last30Days') }),
    (): FilterField<ListFilters>[] => fields.filter(({ key }) => offers(key)),
  )
  filters.set(start)

  /** An entry that is switched off still shows while it narrows the list. */
  function offers(key: keyof ListFilters): boolean {
    if (key === 'pickingStatus' && !isPending) return false
    // Going through `String` lets 0 count as a chosen value, whereas null, an empty text and an
    // empty array do not.
    return key === 'status' || shows(key) || !!String(filters.values.value[key] ?? '')
  }

  const searchKey = ref('')
  const sort = shallowRef<Sort>(UNSORTED)
  const sortColumns = [
    { sidx: 'createTime', text: '按单据时间' },
    { sidx: 'clientName', text: '按客户' },
    ...(isPending ? [{ sidx: 'pendingQuantityTotal', text: '按待拣数量' }] : []),
    { sidx: BY_DISTANCE, text: '按距离' },
  ]

  // A sort by distance is not sent along, because distances are worked out here and not by the
  // source. A status that the user has chosen goes before the `anyStatus` of the tab.
  const list = usePagedList({
    query() {
      const { sortBy, sortType } = sort.value
      const query = listQuery(filters.values.value)
      return {
        ...query,
        status: query.status ?? anyStatus,
        searchKey: searchKey.value || undefined,
        isShowPrintCounts: 1,
        ...(sortType !== 'default' && sortBy !== BY_DISTANCE && { sidx: sortBy, sord: sortType }),
      }
    },
    load: (page, query) => source.load(stage, { ...query, page }),
    key: (order: PickOrder) => order.key,
  })

  // Distance orders only the pages loaded so far, so a later page may put its orders between those
  // already on screen.
  const orders = computed(() =>
    sortedBy(list.rows.value, directionFor(sort.value, BY_DISTANCE), distanceTo),
  )
  const choice = useChoice(stage, orders, context.maxLimit)

  const opened = shallowReactive(new Set<string>())
  // All three must hold. `useChoice` drops its goods whenever it renews, so an opened order folds
  // by itself, and unfolds again once its goods have been read, because its key stays in `opened`.
  const isOpen = ({ key }: PickOrder) =>
    shows('viewGoods') && opened.has(key) && choice.goodsByOrder.has(key)
  const entries = computed(() =>
    orders.value.flatMap((order): ListEntry[] => {
      const goods = (isOpen(order) && choice.goodsByOrder.get(order.key)) || []
      return [{ key: order.key, order }, ...entriesOf({ order, goods })]
    }),
  )

  let isPulled = false
  async function refresh() {
    isPulled = true
    await list.refresh()
    // The watcher below runs with the next flush and not when the rows arrive, so the flag has to
    // last for one more tick.
    await nextTick()
    isPulled = false
  }

  // Acts only when a load has just ended and brought a new array of rows. That needs `rows` and
  // `loading` to change within one flush, and `rows` to be replaced instead of altered in place.
  watch([list.rows, list.loading], ([, work], [before, ended]) => {
    if (work || !ended || list.rows.value === before) return
    // Ticks outlast another search, but not an order's leaving the same one.
    const listed = new Set(list.rows.value.map(({ key }) => key))
    // A reload repeats the same search, so what is no longer listed has left it: with A, B and C
    // before and A and C now, B loses its ticks.
    if (ended === 'reload') return choice.renew(before.filter(({ key }) => !listed.has(key)))
    // A new first page comes from a pull or from a changed search. The pull ticks listed orders
    // whole again; the search keeps the user's own lines and quantities.
    if (ended === 'first') return isPulled ? choice.startOver() : choice.renew()
    // While everything is ticked, so is what the next page brings.
    if (choice.stateOfAll(before) === true) return choice.tickListed({ isLimited: false })
  })

  async function toggleGoods(order: PickOrder) {
    if (isOpen(order)) return void opened.delete(order.key)
    // The goods must be there before the order is marked as opened; if they cannot be read, it
    // stays closed.
    await withSpinner(choice.withGoods(order))
    opened.add(order.key)
  }

  // Resolves at the next change of `loading`, whatever it is, so it may only be awaited while a
  // load is running.
  const loadEnded = () => new Promise((resolve) => watch(list.loading, resolve, { once: true }))

  async function tickAllPages() {
    while (list.hasMore.value && list.rows.value.length <= ENOUGH_ORDERS) {
      // The list may be fetching that page by itself.
      await (list.loading.value ? loadEnded() : list.loadMore())
      // A failed page ends the loop before anything is ticked, which also keeps it from asking for
      // the same page for ever.
      if (list.failure.value) return toastShow(list.failure.value)
    }
    await choice.tickListed()
  }

  async function toggleAll() {
    // With everything ticked a tap clears at once, including ticks on orders outside the list. In
    // any other state the user is asked how far to go.
    if (choice.stateOfAll() === true) return choice.clear()
    await showActions([
      { text: '全部单据', run: () => withSpinner(tickAllPages()) },
      { text: `当前单据(${orders.value.length})`, run: () => withSpinner(choice.tickListed()) },
      choice.selection.value.size > 0 && { text: '清空已选', run: choice.clear },
    ])
  }

  return {
    stage,
    statuses,
    filters,
    offers,
    shows,
    searchKey,
    sort,
    sortColumns,
    list,
    choice,
    distanceTo,
    isOpen,
    toggleGoods,
    toggleAll,
    rows: { ...list, refresh, rows: entries, key: (entry: ListEntry) => entry.key },
    sortBy: (key: string) => void (sort.value = nextSort(sort.value, key)),
  }
}

export type PickTab = ReturnType<typeof usePickTab>
