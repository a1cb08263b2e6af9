import { setting } from '@/domain/company/settings'
import { computed, reactive, ref, shallowReactive, shallowRef } from 'vue'
import {
  PurchaseSingleGoodsSortList,
  type SortChoice,
} from '@/foundation/core/constants/goodsPicker'
import { remembered } from '@/foundation/core/remembered'
import type { LeftList } from '@/foundation/widgets'
import {
  getSaleStoreShowType,
  MUL_SPEC_DATA,
  SALE_SHOW_STORE_TYPE,
  type SelectModel,
  setSaleStoreShowType,
  type StoreShowType,
} from '../preferences'
import { type BoughtPeriod, lastMonths } from '../rules/boughtPeriods'
import { CLIENT_PARTY } from '../rules/policy'
import type { FoundGoods, GatheredCoupon, GoodsQuery } from '../search/types'
import { filterQuery, type ListPolicy, useCommodityFilter } from './commodityFilter'

const { SINGLE_MODEL, GOOD_MODEL } = MUL_SPEC_DATA

export const NO_CATEGORY = -1

/** A category's id, or one of the two lists beside the categories. */
export type Shelf = number | 'all' | 'customerBought'

interface Sort {
  sidx: string
  sord: 'asc' | 'desc'
}

export const DIRECTIONS = { asc: '↑', desc: '↓' }

/** What the button says that shows the order. */
export function sortTextOf(choices: readonly SortChoice[], { sidx, sord }: Sort): string {
  const label = choices.find(({ value }) => value === sidx)?.label ?? ''
  return sidx ? label.replace(/^按|排序$/g, '') + DIRECTIONS[sord] : label
}

/** "number" stands for whichever stock figure is shown. */
const SINGLE_SORTS = PurchaseSingleGoodsSortList.filter(({ value }) => value !== 'availableNumber')

/** What the user has chosen to see in one of the picker's two lists. */
function createListChoices(model: SelectModel, policy: ListPolicy, couponId?: number) {
  const { isClassic, hasPlainLists } = policy.picker
  const { recordSorts, itemSorts, recordPeriods } = policy.source.party ?? CLIENT_PARTY
  const keyword = ref('')
  const shelf = ref<Shelf>('all')
  /** The classic picker has these periods and no others, and starts with the longest. */
  const fixedPeriods = isClassic ? recordPeriods : undefined
  const longest = fixedPeriods?.at(-1)
  const period = ref<BoughtPeriod | undefined>(longest && lastMonths(longest, Date.now()))
  const showStore = ref(getSaleStoreShowType(model))
  const filters = useCommodityFilter(model, policy)

  const isBought = computed(() => shelf.value === 'customerBought')
  const sorts = reactive<Record<'catalogue' | 'bought', Sort>>({
    catalogue: { sidx: '', sord: 'asc' },
    bought: { sidx: '', sord: 'asc' },
  })
  const sort = computed(() => (isBought.value ? sorts.bought : sorts.catalogue))
  const sortChoices = computed<readonly SortChoice[]>(() => {
    if (hasPlainLists) return []
    if (isBought.value) return recordSorts
    return model === GOOD_MODEL ? itemSorts : SINGLE_SORTS
  })

  /** Choosing the present order again turns it round. */
  function selectSortItem(sidx: string) {
    const isTurned = sidx === sort.value.sidx && sort.value.sord === 'desc'
    Object.assign(sort.value, { sidx, sord: isTurned || !sidx ? 'asc' : 'desc' })
  }

  /** The multiline picker searches all categories, but stays within what the client has bought. */
  function updateGoodsSearch(words: string) {
    keyword.value = words
    if (!isBought.value && !isClassic) shelf.value = 'all'
  }

  async function openFilters() {
    if (!(await filters.open())) return
    shelf.value = 'all'
    if (!isClassic) return
    selectSortItem('')
    if (filters.wasReset.value) selectSaleShowStoreType(SALE_SHOW_STORE_TYPE.currentNumber)
  }

  function selectSaleShowStoreType(type: StoreShowType) {
    showStore.value = type
    setSaleStoreShowType(model, type)
  }

  /** Of the categories it names the chosen one alone: with each page, those below it are looked up. */
  function query(): GoodsQuery & { categoryId?: number } {
    const isAvailable = showStore.value === SALE_SHOW_STORE_TYPE.availableNumber
    const stockField = isAvailable ? 'availableNumber' : 'number'
    const { sidx, sord } = sort.value
    const shared = { searchKey: keyword.value, sidx: sidx === 'number' ? stockField : sidx, sord }
    if (shelf.value === 'customerBought') {
      const { begin: createTimeBegin, end: createTimeEnd } = period.value ?? {}
      return { ...shared, customerBought: true, createTimeBegin, createTimeEnd }
    }
    return {
      ...shared,
      ...filterQuery(filters.values.value, stockField),
      ...(shelf.value === 'all' ? { categoryIdsStr: '' } : { categoryId: shelf.value }),
      ...(couponId && { couponId }),
    }
  }

  const state = { keyword, shelf, period, showStore, isBought, sort, sortChoices }
  return {
    ...state,
    fixedPeriods,
    showsWholeTree: isClassic,
    /** In the tree of categories. */
    folded: shallowReactive(new Set<number>()),
    filters: { ...filters, open: openFilters },
    selectSortItem,
    updateGoodsSearch,
    selectSaleShowStoreType,
    query,
    /** The rows as she left them. */
    left: shallowRef<LeftList<FoundGoods>>(),
  }
}

export type ListChoices = ReturnType<typeof createListChoices>

/** Kept for as long as the document is open, so that the picker opens as it was left. */
const lastModel = remembered('mulSpecSelectModel', { for: 'device' })

export function createPickerChoices(policy: ListPolicy, coupon?: GatheredCoupon) {
  // The cloud lists a coupon's goods only as SKUs.
  const skuEnable = setting('skuEnable') && !coupon
  const startsByGoods = skuEnable && (policy.picker.startsByItem || lastModel.value === GOOD_MODEL)
  const selectGoodModel = ref<SelectModel>(startsByGoods ? GOOD_MODEL : SINGLE_MODEL)
  const lists = {
    [SINGLE_MODEL]: createListChoices(SINGLE_MODEL, policy, coupon?.couponId),
    [GOOD_MODEL]: createListChoices(GOOD_MODEL, policy),
  }

  function toggleSelectGoodModel(chosen: SelectModel) {
    selectGoodModel.value = chosen
    lastModel.value = chosen
  }

  function leaveBoughtLists() {
    for (const list of Object.values(lists)) {
      if (list.isBought.value) list.shelf.value = 'all'
    }
  }

  const current = computed(() => lists[selectGoodModel.value])

  /** A code is looked for in every field, also in those that the user leaves out for her words. */
  const lastCode = ref<string>()
  const isCode = (words: string) => words === lastCode.value

  function searchCode(code: string) {
    lastCode.value = code
    current.value.updateGoodsSearch(code)
  }

  /** For goods that were just scanned or made, in whichever category they are. */
  function showOnly(code: string) {
    lastCode.value = code
    for (const { keyword, shelf } of Object.values(lists)) {
      keyword.value = code
      shelf.value = 'all'
    }
  }

  return {
    skuEnable,
    coupon,
    selectGoodModel,
    current,
    isCode,
    toggleSelectGoodModel,
    leaveBoughtLists,
    searchCode,
    showOnly,
  }
}

export type PickerChoices = ReturnType<typeof createPickerChoices>
