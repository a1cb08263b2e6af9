/*
 * Runs the goods list: it joins the filters, the sort order and the paged loading, and offers the
 * actions on a row and in the menu. Filters and sorting flow into the list's `query`, whose result
 * is handed to `load` for each page. Changes made on other screens arrive as stale marks, which
 * renew single rows where the goods are known and otherwise the whole list. What `left` holds lies
 * outside the function, so it outlasts a visit until new goods or the end of the session empty it.
 */
import { setting } from '@/domain/company/settings'
import { shallowRef, watch } from 'vue'
import { useScanner } from '@/foundation/services'
import { lruPersistCache } from '@/foundation/core/lruPersistCache'
import { getUserAccResource, onSessionEnd } from '@/foundation/core/appContext'
import { setAliLog, setLog } from '@/foundation/core/log'
import { checkRight, defineWindow, go, useScreen } from '@/foundation/platform'
import { onStaleMark } from '@/foundation/platform/events'
import { type LeftList, showMenu, useLongPress, usePagedList } from '@/foundation/widgets'
import { getCategoryList } from '../api/dictionaries'
import { getSpecEntries } from '../api/list'
import { startBatchShareFromList } from '../batchShare'
import { noGoodsFilters } from '../rules/goodsQuery'
import { goodsSharing, shareGoods } from '../shareGoods'
import type { GoodsChange } from '../staleMarks'
import { useDisplaySetup } from './displaySetup'
import { getShownGoods, keyOfGoods, type ShownGoods } from './shownGoods'
import { useGoodsFilters } from './useGoodsFilters'
import { useGoodsSort } from './useGoodsSort'

const PAGE_SIZE = 50
const HOLD_MS = 1000

/** Each visit to the tab makes the list anew. New goods are looked for at its top. */
const left = shallowRef<LeftList<ShownGoods, { records?: number }>>()
const startAtTop = () => (left.value = undefined)
// Without this, the next user could be shown rows loaded for the one before.
onSessionEnd(startAtTop)
onStaleMark('goods', (mark) => mark?.change === 'inserted' && startAtTop())

const openDisplaySetup = defineWindow(() => import('./DisplaySetupWindow.vue'))

const confirmShareGoods = (tap: Event, goods: ShownGoods) =>
  showMenu(tap, [
    {
      text: '分享链接',
      icon: 'link-o',
      // Where `goodsSharing` gives nothing, the tap has no further effect.
      run: async () => (await goodsSharing())?.shareGoodsLink(goods.id),
    },
    {
      text: '分享图片',
      icon: 'photo-o',
      run: async () => (await goodsSharing())?.shareGoodsPic(goods),
    },
    {
      text: '更多方式',
      icon: 'share-o',
      // Here the goods are named by `goodId`, while the link above takes `id`.
      run: () => shareGoods({ goodsId: goods.goodId, skuEnable: goods.skuEnable === 1 }),
    },
  ])

export function useGoodsList() {
  const screen = useScreen<'eventmenu.storeTab'>()
  const display = useDisplaySetup()
  const sorting = useGoodsSort()
  const filters = useGoodsFilters(lruPersistCache.get('goodsListInfo'))
  const { goodsInfo } = filters
  // The filters are kept here, so that the next visit starts with them.
  watch(goodsInfo, (kept) => lruPersistCache.put('goodsListInfo', kept))

  const list = usePagedList({
    query: () => ({ info: goodsInfo.value, sort: sorting.sort.value }),
    load: (page, { info, sort }) => getShownGoods(info, { ...sort, page, pageSize: PAGE_SIZE }),
    key: keyOfGoods,
    left,
  })
  // A scanned code goes the same way as a search and replaces the words in the search field.
  const { scanWithCamera } = useScanner(filters.searchCode)

  /** The row stays where the user left it, even when it no longer matches her filters. */
  async function renewRow(spuId: number) {
    // A row does not name its goods item, only the number of its first SKU.
    const skus = await getSpecEntries(spuId)
    const shown = list.rows.value.find((row) => skus.some((sku) => sku.goodsSn === row.goodsSn))
    // The goods are not among the loaded rows, so there is no single row to replace.
    if (!shown) return list.reload()
    const { goodsSn: name, goodId } = shown
    const { storehouses } = goodsInfo.value
    // All filters but the storehouses are dropped, or a row that no longer matches them would not
    // be found. The storehouses stay, so that the row is asked for under the same ones as its
    // neighbours.
    const info = { ...noGoodsFilters(), storehouses, name, inputKey: 'goodsSn' } as const
    const { rows } = await getShownGoods(info, { page: 1, pageSize: PAGE_SIZE })
    const renewed = rows.find((row) => row.goodsSn === name)
    // The same number alone is not enough: the row's `goodId` must also be the code of one of
    // these SKUs. Otherwise the row found could belong to other goods, and the list is loaded
    // again.
    if (!renewed || !skus.some((sku) => sku.code === goodId)) return list.reload()
    // `name` serves as the key because `keyOfGoods` takes the goods number first. The former
    // `goodId` is put back over the one in the reply, so the row goes on opening the same SKU.
    list.update(name, { ...renewed, goodId })
  }

  async function showChanges(marks: (GoodsChange | undefined)[]) {
    // An insertion outweighs all other marks, as no row exists yet that could be renewed.
    if (marks.some((mark) => mark?.change === 'inserted')) return list.refresh()
    // A set, so that goods changed several times are fetched once: updates of 7, 7 and 9 lead to
    // two renewals.
    const updated = new Set<number>()
    for (const mark of marks) {
      // A mark of any other kind, or an empty one, does not lead to a single row, so the whole
      // list is loaded and the numbers gathered so far are dropped.
      if (mark?.change !== 'updated') return list.reload()
      updated.add(mark.spuId)
    }
    await Promise.all([...updated].map(renewRow))
  }
  screen.onStale(['goods', 'stock', 'shopGoods'], showChanges)

  /** The chosen category may have been renamed or deleted, or others moved below it. */
  screen.onStale('goodsCategories', async () => {
    const chosen = goodsInfo.value.category
    if (!chosen) return
    // The category is looked up by its id to get its present name, and becomes null if it was
    // deleted. The filter has to be set before the reload, which queries with it.
    filters.set({ category: (await getCategoryList()).find(({ id }) => id === chosen.id) ?? null })
    await list.reload()
  })

  // From the menu no row is given, and only the filters are passed on.
  const openBatch = (selectGoods?: ShownGoods) =>
    go('eventmenu.batchOperation', {
      goodsInfo: goodsInfo.value,
      // The held row is looked for among its neighbours.
      ...(selectGoods && { selectGoods, sort: sorting.sort.value }),
    })

  // After one refusal, holding a row does nothing more until the list is made anew, so the user is
  // not told again and again.
  let wasRefused = false
  const longPress = useLongPress((goods: ShownGoods) => {
    setAliLog(screen.name, 'good_batchEditor')
    if (wasRefused) return
    wasRefused = !checkRight('goodsManEdit')
    if (!wasRefused) void openBatch(goods)
  }, HOLD_MS)

  // One handler can serve all rows: the pressed row is found through the nearest `data-index`,
  // which counts within the loaded rows. A press outside a row finds none and is ignored.
  function pressRow(event: Event) {
    const element = event.target instanceof Element && event.target.closest('[data-index]')
    const goods = element && list.rows.value[Number(element.getAttribute('data-index'))]
    if (goods) longPress.press(event, goods)
  }

  const openLabelMenuPopover = (tap: Event) =>
    showMenu(tap, [
      { text: '批量操作', icon: 'passed', run: () => openBatch() },
      {
        text: '商品云相册',
        icon: 'photo-o',
        run: () => go('eventmenu.brdShopPhotoAlbumNews'),
      },
      {
        text: '批量推款',
        icon: 'share-o',
        run() {
          setLog(screen.name, 'goods-list-click-more-batch-share', '商品列表-点击更多批量推款')
          return startBatchShareFromList()
        },
      },
      { text: '报价单', icon: 'balance-list-o', run: () => go('eventmenu.orderQuotation') },
      {
        text: '店铺商品',
        icon: 'shop-o',
        run() {
          setAliLog(screen.name, 'good_printGoodsBarCode')
          return go('eventmenu.brdGoodsList', { formPage: 'storeTab' })
        },
      },
      { text: '商品分类', icon: 'apps-o', run: () => go('eventmenu.goodsCategory') },
      setting('skuEnable') && {
        text: '规格管理',
        icon: 'label-o',
        run: () => go('eventmenu.specList'),
      },
      {
        text: '拍照找货商品',
        icon: 'photograph',
        run: () => go('eventmenu.uploadImage'),
      },
      { text: '条码打印', icon: 'printer', run: () => go('eventmenu.printBarCode') },
      { text: '条码规则', icon: 'qr', run: () => go('eventmenu.generateBarCode') },
      { text: '显示设置', icon: 'eye-o', run: () => openDisplaySetup({ display }) },
    ])

  // The two rights are read once, when the list is made, and do not follow later changes.
  return {
    list,
    filters,
    sorting,
    display,
    longPress,
    mayAdd: getUserAccResource('goodsManEdit'),
    maySeeShop: getUserAccResource('commodityManView'),
    pressRow,
    confirmShareGoods,
    scanWithCamera,
    openLabelMenuPopover,
    addGoods: () => go('eventmenu.goodEdit'),
    goShoppingGoods() {
      setAliLog('goodList', 'header-shopping-goods-click')
      return go('eventmenu.brdGoodsList')
    },
    // The goods screen takes as `code` the same value that `renewRow` compares with the SKU codes.
    openGoods: ({ goodId }: ShownGoods) => go('eventmenu.goodScanMain', { code: goodId }),
  }
}
