/*
 * Drives the stock search: the list of stock by goods and warehouse, its totals, and the ways on
 * to details, serial numbers, batches and warnings. The query gathers the filters, sort, switches
 * and search key, and the loader turns it into request fields once the warehouse has been checked.
 * Pages and summary are requested through one loader, so both are asked with the same fields. The
 * warehouse memory is shared with the warnings, while the switches have keys of their own.
 */
import { computed, ref, shallowRef } from 'vue'
import { getEnabledStockStorehouses } from '@/domain/company/api'
import { setting } from '@/domain/company/settings'
import { viewSerialNos } from '@/domain/goods/pickers/stock'
import { type GoodsSort, nextSort } from '@/domain/goods/rules/goodsQuery'
import { getUserAccResource } from '@/foundation/core/appContext'
import { go, useScreen } from '@/foundation/platform'
import {
  showActions,
  showMenu,
  useFilters,
  usePagedList,
  withSideFigures,
} from '@/foundation/widgets'
import { pickLocationName } from '../../locations/pickLocationName'
import { getStockPage, getStockSummary } from '../api'
import { quantityText } from '../shown'
import {
  goodsFields,
  SHARED_STOREHOUSE_KEY,
  type StockFilters,
  stockQuery,
  stockRangeField,
  useDeviceSwitch,
  useStockSwitches,
} from '../stockFilters'
import { inUserConfig, useStorehouseChoice } from '../storehouseChoice'
import type { StockRow } from '../types'

export const SORTS = [
  { sidx: '', text: '默认排序' },
  { sidx: 'number', text: '库存' },
  { sidx: 'goodsName', text: '名称' },
  { sidx: 'goodsSn', text: '货号' },
]

/**
 * Two kinds of field meet here: showStorageLocation only affects how rows look, and the others
 * narrow the request.
 */
interface SearchFilters extends StockFilters {
  specs?: string
  storageLocationName?: string | null
  showStorageLocation: boolean
  disabledStoredFilterFlag: boolean
}

const useSearchFilters = () =>
  useFilters<SearchFilters>(
    () => ({ showStorageLocation: true, disabledStoredFilterFlag: true }),
    () => [
      ...goodsFields,
      {
        kind: 'picker',
        key: 'storageLocationName',
        label: '库位',
        pick: pickLocationName,
        text: String,
      },
      { kind: 'text', key: 'specs', label: '规格' },
      stockRangeField(),
      { kind: 'switch', key: 'disabledStoredFilterFlag', label: '隐藏停用商品' },
      { kind: 'switch', key: 'showStorageLocation', label: '显示库位', uncounted: true },
    ],
  )

/**
 * Goes straight to the details when there is nothing else to offer. With serialnoEnable 1 but the
 * company setting off, and batchEnable 0, no menu appears. With batchEnable 1 the menu holds the
 * details and the batch query, and the false entry stands for the serial numbers.
 */
function openRow({ goodsId, goodsSn, storehouseId, serialnoEnable, batchEnable }: StockRow) {
  const openDetail = () => go('eventmenu.goodScanMain', { code: goodsId, goodsSn })
  const hasSerialNos = !!serialnoEnable && setting('snlistEnable')
  if (!hasSerialNos && batchEnable !== 1) return openDetail()
  return showActions([
    { text: '商品详情', run: openDetail },
    hasSerialNos && { text: '序列号', run: () => viewSerialNos(goodsSn, storehouseId) },
    batchEnable === 1 && { text: '批次查询', run: () => go('eventmenu.batchQuery', { goodsSn }) },
  ])
}

export function useStockSearch() {
  const screen = useScreen<'eventmenu.stockSearch'>()
  const searchKey = ref('')
  const sort = shallowRef<GoodsSort>({ sidx: '', sord: '' })
  const filters = useSearchFilters()
  const switches = useStockSwitches('goodsStored')
  const showPrice = useDeviceSwitch('goodsStoredShowPrice', '显示成本', true)
  // The right is read once, when the screen is set up. The device switch can hide costs from a
  // user who may see them, but cannot show them to one who may not.
  const seesCosts = getUserAccResource('goodsStoredPurchasePrice')
  const showsCosts = computed(() => seesCosts && showPrice.isOn.value)
  const storehouse = useStorehouseChoice({
    offered: getEnabledStockStorehouses,
    memory: inUserConfig(SHARED_STOREHOUSE_KEY),
    handedOver: screen.params.saleDepot,
  })

  // showStorageLocation is taken out so that showing or hiding locations does not alter what is
  // asked. The warehouse id is included to make the query differ when another warehouse is chosen.
  function query() {
    const { showStorageLocation, ...narrowing } = filters.values.value
    const order = { ...sort.value, ...switches.values.value }
    return { ...narrowing, order, searchKey: searchKey.value, id: storehouse.chosen.value?.id }
  }

  const loadPage = withSideFigures(getStockPage, getStockSummary)
  const list = usePagedList({
    query,
    // The id in the query is not used for the request. checkedId gives the current one, or
    // undefined if the warehouse is no longer offered, and stockQuery then asks for all warehouses
    // merged.
    load: async (page, asked) =>
      loadPage(page, {
        ...(await stockQuery(asked, await storehouse.checkedId())),
        ...asked.order,
        specs: asked.specs ?? '',
        storageLocationName: asked.storageLocationName ?? '',
        disabledStoredFilterFlag: asked.disabledStoredFilterFlag,
      }),
    // The same goods can have a row in each warehouse. Merged rows have no storehouseId, and there
    // the goodsSn alone tells them apart.
    key: (row) => `${row.goodsSn}-${row.storehouseId}`,
  })
  screen.onStale(['stock', 'goods', 'storehouses'], list.reload)

  // Before the summary arrives the quantity is an empty text, not a 0. The cost entry is false,
  // not an empty figure, when costs are not shown.
  const figures = computed(() => {
    const { totalQuantity, totalCost } = list.summary.value?.figures ?? {}
    // The overviews count stopped goods too, so their figures can be higher.
    const scope = filters.values.value.disabledStoredFilterFlag ? '（不含停用）' : ''
    return [
      {
        label: `库存总数${scope}`,
        text: totalQuantity === undefined ? '' : quantityText(totalQuantity),
      },
      showsCosts.value && { label: `库存成本${scope}`, amount: totalCost },
    ]
  })

  // The null matters: it tells the warnings to start with all warehouses. With undefined they
  // would fall back to the warehouse remembered last, and their figures would not match this list.
  function goToStockWarnList() {
    const { category, bland, number } = filters.values.value
    return go('eventmenu.stockWarnList', {
      saleDepot: storehouse.chosen.value ?? null,
      category,
      bland,
      ...switches.values.value,
      minNumber: number?.min,
      maxNumber: number?.max,
      searchKey: searchKey.value,
    })
  }

  return {
    searchKey,
    filters,
    storehouse,
    switches,
    sort,
    list,
    figures,
    showsCosts,
    locationsOf: ({ storageLocationNames: names }: StockRow) =>
      filters.values.value.showStorageLocation && names.length > 0 ? `库位 ${names.join('/')}` : '',
    sortBy: (sidx: string) => (sort.value = nextSort(sort.value, sidx)),
    // The cost switch is offered only with the right to see costs, since it would have no effect
    // otherwise.
    chooseShown: (tap: Event) =>
      showMenu(tap, [...switches.menuItems(), seesCosts && showPrice.menuItem()]),
    openRow,
    goToStockWarnList,
  }
}
