/*
 * Drives the goods picker of an order: categories, paged search, camera, settings and the way to
 * the cart. The choices and the search range make up the list's query, and each reply renews the
 * goods in the order's store before its rows are passed on. Scanned codes change the keyword of
 * the current mode, which is part of that query. Whether there is a client is read once, when the
 * picker is set up.
 */
import { computed, ref } from 'vue'
import { scanCode } from '@/foundation/services'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { defineWindow, useLoad, useScreen, useWindow } from '@/foundation/platform'
import { showMenu, usePagedList } from '@/foundation/widgets'
import { askFor, type LineDocument } from '../lineDocument'
import { SALE_SHOW_STORE_TYPE } from '../preferences'
import { isTaken } from '../refusals'
import { useScanIntoOrder } from '../scan/useScanIntoOrder'
import { searchGoods } from '../searchApi'
import {
  editGoodSearchRange,
  getGoodSearchRangeList,
  getUserGoodSearchRangeList,
} from '../searchRange'
import type { PickerChoices } from './listChoices'

const openCart = defineWindow(() => import('./CartWindow.vue'))

export function useGoodsPicker(order: LineDocument, choices: PickerChoices) {
  const { store } = order
  const screen = useScreen()
  const hasClient = order.context().clientId > 0
  // Without a client nothing can be listed as bought earlier, and the choices may still stand on
  // that shelf.
  if (!hasClient) choices.leaveBoughtLists()

  const categories = useLoad(getCategoryList)
  const searchRange = ref(getUserGoodSearchRangeList())
  const list = usePagedList({
    query: () => ({
      model: choices.selectGoodModel.value,
      dimensions: searchRange.value.join(','),
      ...choices.current.value.query(categories.data.value ?? []),
    }),
    // The model travels in the query next to the other choices, but searchGoods takes it as an
    // argument of its own, so it is split off here.
    async load(page, { model, ...query }) {
      const reply = await askFor(order, (context) =>
        searchGoods(model, { ...query, page }, context),
      )
      // Must come before the return, so that the store has this page's goods by the time its rows
      // are used.
      store.renewGoods(reply.goodsExactList)
      return { rows: reply.optionList, total: reply.totalPage }
    },
    // The prefix keeps the key of a goods item apart from a SKU whose goodId is the same number.
    key: (row) => (row.spu ? `spu ${row.spuId}` : row.goodId),
  })
  screen.onStale(['goods', 'stock'], list.reload)
  screen.onStale('goodsCategories', categories.reload)
  useWindow().beforeDismiss(useScanIntoOrder(order).allHandled)

  const placeholder = computed(() =>
    getGoodSearchRangeList()
      .filter(({ key }) => searchRange.value.includes(key))
      .slice(0, 3)
      .map(({ label }) => label)
      .join('/'),
  )

  async function searchByCamera() {
    const code = await scanCode({ failure: '二维码扫描失败！' })
    // The store is asked about a full order only once there is a code; a refusal leaves the
    // keyword unchanged.
    if (code && isTaken(store.refusalWhenFull())) choices.current.value.updateGoodsSearch(code)
  }

  async function openSetGoodsSearchModal() {
    // No answer from the window keeps the present range.
    searchRange.value = (await editGoodSearchRange()) ?? searchRange.value
  }

  function showSettings(tap: Event) {
    const { showStore, selectSaleShowStoreType } = choices.current.value
    return showMenu(tap, [
      ...Object.values(SALE_SHOW_STORE_TYPE).map((type) => ({
        text: `显示${type}`,
        checked: type === showStore.value,
        run: () => selectSaleShowStoreType(type),
      })),
      { text: '搜索范围', run: openSetGoodsSearchModal },
    ])
  }

  // The cart gets the stock choice as it is at the tap, not the ref.
  const openSaleMultilineCarGoodsListModal = () =>
    openCart({ order, showStore: choices.current.value.showStore.value })

  return {
    hasClient,
    categories,
    list,
    placeholder,
    searchByCamera,
    showSettings,
    openSaleMultilineCarGoodsListModal,
  }
}
