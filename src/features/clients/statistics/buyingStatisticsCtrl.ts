/*
 * Drives the screen of what one client has bought. View, search text, period, menu choices,
 * category and side filters are separate pieces of state, which `queryCondition` gathers into one
 * condition for the paged list. The day headings and the total are computed from the rows loaded
 * so far. The view also decides which side filters apply and whether a category can be chosen.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { scanCode } from '@/foundation/services'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { pickCategory } from '@/domain/goods/pickers'
import { checkRight, go, useScreen } from '@/foundation/platform'
import { openDocument } from '@/domain/documents/kinds'
import { ORDER_STATE } from '@/domain/documents/types'
import {
  periodQuery,
  presetPeriod,
  showMenu,
  usePagedList,
  type Option,
  type Period,
} from '@/foundation/widgets'
import { getClientSalesStatisticsList } from '../buyingApi'
import { BUYING_VIEW, REPORT_ORDER_TYPE, type BoughtRow, type BuyingView } from '../buyingTypes'
import { amountOf, dayHeadings, totalOf, widestCategory } from '../rules/buying'
import { useSideFilters } from './useSideFilters'

/** One of a few values, chosen from a menu. It starts as the first. */
function useMenuChoice(usual: Option<number>, ...others: Option<number>[]) {
  // Has to be shallow: options are compared by identity below, and a deep `ref` would return a
  // proxy that equals none of the originals.
  const chosen = shallowRef(usual)
  const entry = (option: Option<number>) => ({
    text: option.text,
    checked: option === chosen.value,
    run: () => (chosen.value = option),
  })
  return {
    chosen,
    isActive: computed(() => chosen.value !== usual),
    // Entries are made at the tap, so the check mark shows the choice of that moment.
    choose: (tap: Event) => showMenu(tap, [usual, ...others].map(entry)),
  }
}

function useCategoryFilter() {
  const chosen = shallowRef<{ id: number; name: string; categoryId: string }>()

  async function choose() {
    const picked = await pickCategory({ selectedId: chosen.value?.id, isShowAllItem: true })
    // The two empty answers differ: null clears the filter, while undefined leaves the present
    // choice alone.
    if (picked === null) chosen.value = undefined
    if (!picked) return
    const categories = await getCategoryList()
    const { id, name } = widestCategory(categories, picked)
    // What is kept is the category that `widestCategory` returns, which need not be the one
    // tapped. Its id marks the selection when the picker opens again, and `categoryId` is what the
    // query sends.
    chosen.value = { id, name, categoryId: getCategoryChildIds(categories, id) }
  }

  return { chosen, choose }
}

function openRow(row: BoughtRow) {
  // Only rows of orders carry `ordersSn`; any other row leads to its goods, and there the user
  // needs the right to view them. When the right is missing, `&&` stops before `go`.
  if ('ordersSn' in row) return openDocument(row.ordersSn)
  return (
    checkRight('goodsManView', { toast: '没有查看权限,请联系管理员处理' }) &&
    go('eventmenu.goodScanMain', { code: row.goodsId, goodsSn: row.goodsSn })
  )
}

export function useBuyingStatistics(clientId: number) {
  const view = ref<BuyingView>(BUYING_VIEW.goods)
  const searchKey = ref('')
  const period = shallowRef<Period | undefined>(presetPeriod('last30Days'))
  const state = useMenuChoice(
    { value: ORDER_STATE.sold, text: '已出售' },
    { value: ORDER_STATE.draft, text: '草稿' },
    { value: ORDER_STATE.revoked, text: '已撤销' },
  )
  const bill = useMenuChoice(
    { value: REPORT_ORDER_TYPE.all, text: '全部单据' },
    { value: REPORT_ORDER_TYPE.sale, text: '销售单' },
    { value: REPORT_ORDER_TYPE.retail, text: '零售单' },
    { value: REPORT_ORDER_TYPE.saleReturn, text: '销售退货单' },
  )
  const category = useCategoryFilter()
  // Passed as a function so that the filters follow later changes of the view.
  const side = useSideFilters(() => view.value)

  const hasCategories = computed(() => view.value !== BUYING_VIEW.order)
  // Fires only when the boolean changes. Going between goods and detail keeps the category, while
  // entering or leaving the order view clears it, so no hidden category narrows the orders.
  watch(hasCategories, () => (category.chosen.value = undefined))

  function queryCondition() {
    // The period's bounds are renamed here to the names this query uses.
    const { createTimeBegin: beginTime, createTimeEnd: endTime } = periodQuery(period.value)
    return {
      clientId,
      beginTime,
      endTime,
      orderStatus: state.chosen.value.value,
      orderType: bill.chosen.value.value,
      categoryId: category.chosen.value?.categoryId,
      searchKey: searchKey.value,
      ...side.query(),
    }
  }

  const list = usePagedList({
    // View and condition travel together, and `load` reads the view from the query, not from the
    // ref. A page is thus asked for with the view its condition was made for.
    query: () => ({ view: view.value, condition: queryCondition() }),
    load: (page, query) => getClientSalesStatisticsList(query.view, page, query.condition),
    key: (row: BoughtRow) => row.key,
  })
  useScreen().onStale('documents', list.reload)

  async function scan() {
    // A scan that gives no code leaves the search text as it was.
    searchKey.value = (await scanCode({ failure: '扫描失败！' })) ?? searchKey.value
  }

  return {
    view,
    searchKey,
    period,
    state,
    bill,
    category,
    hasCategories,
    filters: side.filters,
    list,
    days: computed(() => dayHeadings(list.rows.value)),
    /** Known once the last page is there, and every row has its amount. */
    total: computed(() => {
      const rows = list.rows.value
      // The test is against undefined, so an amount of 0 counts as known. Rows of 30 and undefined
      // give no total, and neither do complete rows while more pages remain, since a partial sum
      // would look final. A finished list without rows does reach `totalOf`.
      const isWhole = !list.hasMore.value && rows.every((row) => amountOf(row) !== undefined)
      return isWhole ? totalOf(rows) : undefined
    }),
    scan,
    openRow,
  }
}
