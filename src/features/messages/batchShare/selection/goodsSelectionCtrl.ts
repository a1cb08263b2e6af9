import { computed, ref, watch } from 'vue'
import { useCategoryChoice } from '@/domain/goods/parts/categoryChoice/useCategoryChoice'
import { priceRangeText } from '@/domain/goods/rules/priceRange'
import { getShopGoods } from '@/features/shop/goodsApi'
import { shopGoodsFields } from '@/features/shop/pickers/filterFields'
import type { ShopGoodsRow } from '@/features/shop/types'
import { chunkArray } from '@/foundation/core/collections/collections'
import { remembered } from '@/foundation/core/remembered'
import { setLog } from '@/foundation/core/log'
import { go, showAlert, toastShow, useLoad, useScreen } from '@/foundation/platform'
import { showMenu, useFilters, usePagedList, useTickedIds } from '@/foundation/widgets'
import { getCommodityCategoryCount } from '../api'
import type { ShareableGoods } from '../types'
import {
  categoriesWithGoods,
  countByFirstCategory,
  isPreselected,
  noSelectionFilters,
  type SelectionFilters,
  selectionQuery,
} from '../../rules/goodsSelection'

const FIELDS = shopGoodsFields([
  { value: 'isBest', text: '精品' },
  { value: 'isHot', text: '热卖' },
  { value: 'isNew', text: '新品' },
])

const SHELF = [
  { value: 1, text: '已上架' },
  { value: 0, text: '未上架' },
] as const

const useSelectionFilters = () =>
  useFilters<SelectionFilters>(noSelectionFilters, () => [
    ...FIELDS,
    { kind: 'chips', key: 'isOnSale', label: '上架状态', options: SHELF },
  ])

const GOODS_MAX_NUMBER = 400
const isGrid = remembered('wechatSelfOrderSelectShowView', {
  for: 'company',
  as: ['goodsGrid', 'goodsList'],
})
/** Whoever switches it on has a preselected goods item taken on to its prices at once. */
const goesOn = remembered('_isAutoRouterToModifyPage', { for: 'device', as: ['1', '0'] })

function shownPrice({ commoditySkuList }: ShopGoodsRow): string {
  const prices = commoditySkuList.map(({ price }) => Number(price) || 0)
  return prices.length > 0 ? priceRangeText(Math.min(...prices), Math.max(...prices)) : ''
}

export type SelectableGoods = ShopGoodsRow & { spuId: number; priceText: string }

export function useGoodsSelection() {
  const screen = useScreen<'eventmenu.wechatSelectGoodsList'>()
  const { goodsSn, param, chosen = [], onChosen, ...handedOn } = screen.params

  // When the counts cannot be read, every category shows.
  const held = useLoad(async () => categoriesWithGoods(await getCommodityCategoryCount()))
  const choice = useCategoryChoice((id) => held.data.value?.has(id) ?? true)
  screen.onStale('goodsCategories', choice.reload)

  const name = ref(goodsSn ?? '')
  const filters = useSelectionFilters()
  /** All goods that were ever listed here, so that a tick outlives the search that found it. */
  const known = new Map<number, ShareableGoods>(chosen.map((goods) => [goods.spuId, goods]))

  const list = usePagedList({
    query: () => ({
      name: name.value,
      categoryIdsStr: choice.categoryIdsStr.value,
      filters: filters.values.value,
    }),
    async load(page, search) {
      const reply = await getShopGoods(selectionQuery(search, page))
      const rows = reply.rows.flatMap((row): SelectableGoods[] =>
        row.spuId ? [{ ...row, spuId: row.spuId, priceText: shownPrice(row) }] : [],
      )
      for (const row of rows) known.set(row.spuId, row)
      if (param) ticks.add(rows.filter((row) => isPreselected(param, row)))
      return { rows, total: reply.total }
    },
    key: ({ spuId }) => spuId,
  })
  screen.onStale(['shopGoods', 'goods'], () => Promise.all([held.reload(), list.reload()]))

  const ticks = useTickedIds(list, { id: ({ spuId }: ShareableGoods) => spuId })
  ticks.set(chosen.map(({ spuId }) => spuId))
  const selectedGoods = computed(() =>
    ticks.selected.value.flatMap((spuId) => known.get(spuId) ?? []),
  )

  async function settingGoods() {
    if (selectedGoods.value.length > GOODS_MAX_NUMBER) {
      return showAlert(`最多选择${GOODS_MAX_NUMBER}个商品`)
    }
    setLog(screen.name, 'batchPull-select-goods-list-next', '批量推款选择商品页-点击下一步')
    if (onChosen) {
      await onChosen(selectedGoods.value)
      return screen.back()
    }
    return go('eventmenu.modifyPriceSharing', {
      ...handedOn,
      goodsItemList: selectedGoods.value,
      sourcePage: 'wechatSelectGoodsList',
    })
  }

  function selectDefaultGoods() {
    const found = list.rows.value.find((row) => row.goodsSn === goodsSn)
    if (found) ticks.set([found.spuId])
    if (!goesOn.value) return
    goesOn.value = false
    return settingGoods()
  }
  if (goodsSn) watch(list.starts, selectDefaultGoods)

  function switchView() {
    isGrid.value = !isGrid.value
    toastShow('切换成功', { duration: 'short' })
  }

  const openLabelMenuPopover = (tap: Event) =>
    showMenu(tap, [
      { text: '介绍/设置', icon: 'info-o', run: () => go('eventmenu.wechatSelfOrderPageView') },
      { text: '建议反馈', icon: 'comment-o', run: () => go('eventmenu.feedback') },
    ])

  return {
    name,
    filters,
    list,
    choice,
    ticks,
    isGrid,
    switchView,
    settingGoods,
    /** The same list, two to a row. */
    pairs: {
      ...list,
      rows: computed(() => chunkArray(list.rows.value, 2)),
      key: ([first]: readonly SelectableGoods[]) => first?.spuId ?? 0,
    },
    counts: computed(() => countByFirstCategory(selectedGoods.value, choice.categories.value)),
    selection: {
      ...ticks,
      /** "取消" drops everything that was chosen, also under other categories and searches. */
      toggleAll: () => (ticks.isAll.value ? ticks.set([]) : ticks.toggleAll()),
    },
    openLabelMenuPopover,
  }
}
