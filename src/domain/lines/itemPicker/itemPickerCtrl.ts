/*
 * Lets the user choose a single goods item from the whole catalogue or from what a client or
 * supplier traded earlier. The shelf, category, keyword, order, period and filters feed one query,
 * from which the paged list loads. Changes to goodsFilter go through search, which also drops a
 * newly created item from the top of the list. The selection is kept apart from the rows, so it
 * outlives a new search, and confirm either closes with an answer or dismisses the window when
 * nothing was changed.
 */
import { computed, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import {
  BoughtInfo,
  PurchaseRecordInfo,
  SelectGoodsListType,
  type SortChoice,
} from '@/foundation/core/constants/goodsPicker'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { defineWindow, go, toastShow, useLoad, useScreen, useWindow } from '@/foundation/platform'
import { scanCode, useScanner } from '@/foundation/services'
import { showMenu, showOptions, usePagedList } from '@/foundation/widgets'
import type { GoodsAsker } from '../goodsDetails'
import { filterQuery, useCommodityFilter } from '../goodsPicker/commodityFilter'
import { NO_CATEGORY, type Shelf, sortTextOf } from '../goodsPicker/listChoices'
import { openGoods } from '../goodsScreens'
import {
  getSaleStoreShowType,
  MUL_SPEC_DATA,
  SALE_SHOW_STORE_TYPE,
  setSaleStoreShowType,
  type StoreShowType,
} from '../preferences'
import { runningMonths } from '../rules/boughtPeriods'
import { CLIENT_PARTY, SUPPLIER_PARTY } from '../rules/policy'
import { getItems, lacksSupplier, latestTraded, searchGoods } from '../search/api'
import type { FoundGoods, GoodsQuery } from '../search/types'

const { GOOD_MODEL } = MUL_SPEC_DATA

/**
 * What the caller asks for. It is read when the picker is set up, with sales as the type unless
 * given; only the tip is read at the tap.
 */
export interface ItemQuestion {
  /** Whose orders, records and prices it shows. */
  type?: keyof typeof SelectGoodsListType
  /** The goods item that is chosen at present. */
  spuId?: number
  /** The client or supplier whose records can be listed. */
  recordWidthId?: number
  /** The warehouse whose stock is shown; all of them unless given. */
  depotId?: number
  /** These can be seen, but not chosen, for the reason in `disabledTip`. */
  selectedSpuIds?: readonly number[]
  disabledTip?: string
}

/**
 * The answer handed to close. It is copied from the row at the tap, since that row may be gone
 * from the list by the time the user confirms.
 */
export interface SpuOption {
  spuId: number
  name: string
  imgUrl: string
}

/**
 * The type picks the party, whose sorts, records and prices apply, together with the matching
 * periods and texts.
 */
const KINDS = {
  [SelectGoodsListType.sale]: { party: CLIENT_PARTY, info: BoughtInfo, lastBought: '上次购买' },
  [SelectGoodsListType.purchase]: {
    party: SUPPLIER_PARTY,
    info: PurchaseRecordInfo,
    lastBought: '上次采购',
  },
}

const openCategories = defineWindow(() => import('../goodsPicker/SubCategoryWindow.vue'))

/** Each order remembers its direction. It starts downward, and turns whenever it is chosen again. */
function useSorts(choices: readonly SortChoice[]) {
  // True at first because getSortList flips the value before using it: the first choice gives
  // false, hence desc, the second gives true, hence asc. Choosing another order in between does
  // not reset this.
  const isShowAsc = new Map(choices.map(({ value }) => [value, true]))
  const sort = ref<{ sidx: string; sord: 'asc' | 'desc' }>({ sidx: '', sord: 'asc' })
  function getSortList(sidx: string) {
    const isAsc = !isShowAsc.get(sidx)
    isShowAsc.set(sidx, isAsc)
    sort.value = { sidx, sord: isAsc ? 'asc' : 'desc' }
  }
  return { choices, sort, getSortList }
}

export function useItemPicker(question: ItemQuestion, close: (spu: SpuOption | null) => void) {
  const { type = 'sale', spuId, recordWidthId = 0, depotId, selectedSpuIds = [] } = question
  const { party, info, lastBought } = KINDS[type]
  // Shared by the search, the lookup of a created item and the empty text, so that all of them
  // speak of the same party and warehouse.
  const asker: GoodsAsker = { source: { party }, partyId: recordWidthId, storehouseId: depotId }
  const screen = useScreen()
  const { dismiss } = useWindow()

  const categories = useLoad(getCategoryList)
  const goodsFilter = reactive({
    goodKey: '',
    parentCategoryId: 'all' as Shelf,
    /** Chosen in the tree, below or beside what is chosen at the left. */
    subCategoryId: undefined as number | undefined,
    /** A goods item that was just created stands first until the next search. */
    newSpuId: undefined as number | undefined,
  })
  const isBought = computed(() => goodsFilter.parentCategoryId === 'customerBought')
  // The reset comes before the change, so a change that brings its own newSpuId keeps it. Even an
  // empty change therefore has an effect: it removes the created item from the top.
  const search = (change: Partial<typeof goodsFilter>) =>
    Object.assign(goodsFilter, { newSpuId: undefined }, change)

  // A subcategory belongs to the shelf it was chosen under and would win over the new one in the
  // query, so it is cleared.
  const selectGoodType = (shelf: Shelf) =>
    search({ parentCategoryId: shelf, subCategoryId: undefined })

  // Two separate sorters: the order chosen for bought goods does not carry over to the catalogue,
  // nor the other way round.
  const sorts = { goods: useSorts(party.itemSorts), bought: useSorts(party.recordSorts) }
  const sorting = computed(() => (isBought.value ? sorts.bought : sorts.goods))

  const periods = info.timeList
  // Takes the third period, so each timeList needs at least three entries.
  const [, , longest] = periods
  const period = shallowRef<{ id: number; text: string; begin: number; end: number }>({
    ...longest,
    ...runningMonths(longest, Date.now()),
  })

  const showStore = ref(getSaleStoreShowType(GOOD_MODEL))
  const filters = useCommodityFilter(GOOD_MODEL, { picker: {}, source: asker.source })

  function query(): GoodsQuery {
    const { goodKey: searchKey, parentCategoryId, subCategoryId } = goodsFilter
    const shelfId = typeof parentCategoryId === 'number' ? parentCategoryId : undefined
    // The subcategory goes before the shelf. The shelves "all" and "customerBought" are no numbers
    // and give no id, so without a subcategory nothing narrows the category.
    const categoryIdsStr = getCategoryChildIds(categories.data.value, subCategoryId ?? shelfId)
    const shared = { searchKey, categoryIdsStr, ...sorting.value.sort.value }
    // Earlier goods are narrowed by the period; the filters and the stock figure apply to the
    // catalogue alone.
    if (isBought.value) {
      const { begin: createTimeBegin, end: createTimeEnd } = period.value
      return { ...shared, customerBought: true, createTimeBegin, createTimeEnd }
    }
    const isAvailable = showStore.value === SALE_SHOW_STORE_TYPE.availableNumber
    const stockField = isAvailable ? 'availableNumber' : 'number'
    return { ...shared, ...filterQuery(filters.values.value, stockField) }
  }

  const list = usePagedList({
    // Part of the query though the search never receives it: load takes it out and uses it to put
    // the created item on top.
    query: () => ({ ...query(), newSpuId: goodsFilter.newSpuId }),
    async load(page, { newSpuId, ...asked }) {
      const [found, created] = await Promise.all([
        searchGoods(GOOD_MODEL, { ...asked, page }, asker),
        newSpuId && page === 1 ? getItems([newSpuId], asker) : undefined,
      ])
      // Taken out of every page, since the search may find the created item as well and keys must
      // not occur twice.
      const others = found.rows.filter(({ spuId }) => spuId !== newSpuId)
      return { ...found, rows: [...(created?.rows ?? []), ...others] }
    },
    key: (row) => row.spuId,
    merge: latestTraded,
  })
  screen.onStale(['goods', 'stock'], list.reload)
  screen.onStale('goodsCategories', categories.reload)

  // Starts with the item from the question while chosen stays empty. That pair is how confirm
  // recognises an untouched selection.
  const selectedSpuId = ref(spuId)
  /** Stays chosen while other goods are listed. */
  const chosen = shallowRef<SpuOption>()

  // The present item stays selectable although it is listed as taken: with spuId 5 and
  // selectedSpuIds 5 and 8, only 8 is blocked.
  const isUsed = (goods: FoundGoods) =>
    goods.spuId !== spuId && selectedSpuIds.includes(goods.spuId)

  function selectGood(goods: FoundGoods) {
    if (isUsed(goods)) return toastShow(question.disabledTip ?? '')
    // A second tap on the chosen row takes the choice back.
    const isChosen = goods.spuId === selectedSpuId.value
    selectedSpuId.value = isChosen ? undefined : goods.spuId
    const { name = '', imagine: imgUrl = '' } = goods.spu ?? {}
    chosen.value = isChosen ? undefined : { spuId: goods.spuId, name, imgUrl }
  }

  const goToAddGoods = () =>
    go('eventmenu.goodEdit', {
      onSaved({ spuId: newSpuId, name }) {
        // Back to all goods, with the new item on top and already selected. The keyword is kept.
        search({ parentCategoryId: 'all', subCategoryId: undefined, newSpuId })
        selectedSpuId.value = newSpuId
        chosen.value = { spuId: newSpuId, name, imgUrl: '' }
      },
    })

  const goGoodsScan = (goods: FoundGoods) => openGoods(goods, !!goods.spu?.hasSpecs, 'AI_IMPORT')

  /** A code is looked for among all goods. */
  const takeCode = (goodKey: string) =>
    search({ goodKey, parentCategoryId: 'all', subCategoryId: undefined })
  // The scanner and the camera share takeCode, so both leave the present shelf and subcategory.
  useScanner(takeCode)
  async function scanWithCamera() {
    const code = await scanCode({ failure: '扫描失败！' })
    if (code) takeCode(code)
  }

  // Lives outside the window of categories, so that branches stay folded from one opening to the
  // next.
  const folded = shallowReactive(new Set<number>())
  async function openGoodsCategoryModal() {
    const { parentCategoryId: shelf, subCategoryId } = goodsFilter
    const all = categories.data.value ?? []
    // For "all" and "customerBought" this gives NaN, which equals no category's id.
    const selectedId = subCategoryId ?? Number(shelf)
    const id = await openCategories({ categories: all, shelf, selectedId, folded })
    if (id === undefined) return
    const isTop = all.some((category) => category.id === id && !category.pid)
    // A top category replaces the shelf, which also leaves the bought list. A lower one is set
    // beside the shelf, so bought goods can be narrowed by it.
    if (isTop) selectGoodType(id)
    else search({ subCategoryId: id })
  }

  const goodsCategoryName = computed(() => {
    const { parentCategoryId, subCategoryId } = goodsFilter
    const id = subCategoryId ?? parentCategoryId
    // A shelf that is not a category, such as "all", matches no id here and gets its name below,
    // as does any category until the list has loaded.
    const name = categories.data.value?.find((category) => category.id === id)?.name
    if (name) return name
    if (parentCategoryId === NO_CATEGORY) return '未分类'
    if (parentCategoryId === 'all') return '所有分类'
    return isBought.value ? '全部分类' : '商品分类'
  })

  const selectCustomerBoughtTime = (tap: Event) =>
    showMenu(
      tap,
      periods.map((choice) => ({
        text: choice.text,
        checked: choice.id === period.value.id,
        run() {
          // Counted from the moment of the tap, not from when the picker opened.
          period.value = { ...choice, ...runningMonths(choice, Date.now()) }
          search({})
        },
      })),
    )

  function chooseSort(tap: Event) {
    const { choices, sort, getSortList } = sorting.value
    return showOptions(
      tap,
      choices.map(({ label, value }) => ({ value, text: label })),
      sort.value.sidx,
      (column) => {
        getSortList(column)
        // The order is already set by getSortList; this only drops the created item, which would
        // otherwise stand above the sorted rows.
        search({})
      },
    )
  }

  const chooseStock = (tap: Event) =>
    showOptions<StoreShowType>(
      tap,
      Object.values(SALE_SHOW_STORE_TYPE).map((value) => ({ value, text: `显示${value}` })),
      showStore.value,
      (shown) => {
        showStore.value = shown
        // Stored for the goods mode, so the next picker starts with it. Unlike a new order or
        // period, it leaves a created item on top.
        setSaleStoreShowType(GOOD_MODEL, shown)
      },
    )

  async function confirm() {
    // A selection without chosen is the one the picker opened with, so the window is dismissed
    // without an answer. An item that was deselected leaves both empty and closes with null, as
    // does confirming when there was none at all.
    const isUnchanged = selectedSpuId.value !== undefined && !chosen.value
    if (isUnchanged) await dismiss()
    else close(chosen.value ?? null)
  }

  return {
    categories,
    list,
    filters,
    goodsFilter,
    search,
    isBought,
    showStore,
    selectGoodType,
    openGoodsCategoryModal,
    goodsCategoryName,
    chooseSort,
    chooseStock,
    selectCustomerBoughtTime,
    sortText: computed(() => sortTextOf(sorting.value.choices, sorting.value.sort.value)),
    isSorted: computed(() => !!sorting.value.sort.value.sidx),
    periodText: computed(() => period.value.text),
    selectedSpuId,
    selectGood,
    isUsed,
    confirm,
    scanWithCamera,
    goToAddGoods,
    goGoodsScan,
    itemPrice: party.itemPrice,
    lastBought,
    boughtText: info.text,
    emptyText: computed(() => {
      if (!isBought.value) return { text: '没有找到商品', hint: '换个关键词，或放宽筛选条件' }
      // Without a supplier no period can help, so the hint asks for one first.
      const hint = lacksSupplier(asker.source, asker)
        ? '先选择供应商'
        : '换个时间范围，或到“全部”里选'
      return { text: `没有${info.text}`, hint }
    }),
  }
}
