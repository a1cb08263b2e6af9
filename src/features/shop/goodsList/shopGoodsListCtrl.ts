/*
 * Drives the list of shop goods: search, ticks, and the actions on ticked or on all goods. Name,
 * listing state and filters form one search value that the paged list queries by and that is
 * stored for the next visit. The batch helpers get the ticks through a getter, and their work goes
 * through one shared lock. Screens that change goods mark them stale, which makes this list load
 * again.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { setting } from '@/domain/company/settings'
import { gotoWatermarkSetting } from '@/domain/company/watermarkSettings'
import { getUserAccResource } from '@/foundation/core/appContext'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { lruPersistCache } from '@/foundation/core/lruPersistCache'
import { go, showAlert, useSave, useScreen } from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { showActions, usePagedList } from '@/foundation/widgets'
import { getCondition } from '../rules/shopGoodsQuery'
import { getShopLabels, type ShopLabel } from '../shopLabels'
import { getShownShopGoods, type ShownShopGoods } from './shownShopGoods'
import { useBatchSettings } from './useBatchSettings'
import { useListing } from './useListing'
import { usePrintAndShare } from './usePrintAndShare'
import { useRowTicks } from './useRowTicks'
import { useShopGoodsFilters } from './useShopGoodsFilters'

const EDIT = 'commodityManEdit'

export function useShopGoodsList() {
  const screen = useScreen<'eventmenu.brdGoodsList'>()
  const labels = shallowRef<ShopLabel[]>([])
  // Fetched at each entry, so labels changed on another screen show up on return.
  screen.onEnter(async () => void (labels.value = await getShopLabels()))

  const kept = lruPersistCache.get('shopGoodsSearch')
  // Without a kept search, the fields start empty.
  const name = ref(kept?.name ?? '')
  const isOnSale = ref(kept?.isOnSale ?? '')
  const filters = useShopGoodsFilters(labels)
  filters.set(kept?.filters ?? {})
  const search = computed(() => ({
    name: name.value,
    isOnSale: isOnSale.value,
    filters: filters.values.value,
  }))
  // Runs on changes, not at the start, so the search just restored is not written straight back.
  watch(search, (search) => lruPersistCache.put('shopGoodsSearch', search))

  const list = usePagedList({
    query: () => search.value,
    async load(page, search) {
      const { category } = search.filters
      // A category also finds the goods of its subcategories, whose ids come from the category
      // list.
      const ids = category ? getCategoryChildIds(await getCategoryList(), category.id) : ''
      // Spreading a falsy value adds no field, so `searchMode` is sent just where specs are in
      // use.
      const searchMode = setting('skuEnable') && { searchMode: 1 }
      return getShownShopGoods({ ...getCondition(search, ids), ...searchMode, page })
    },
    key: (row) => row.spuId,
  })
  const ticks = useRowTicks(list)
  /** Goods that were dealt with lose their ticks. After an edit, the user keeps her place. */
  const reload = () => (ticks.selected.value.length > 0 ? list.refresh() : list.reload())
  // Saving in the editor marks `goods` and synchronising marks `shopGoods`; the list has to listen
  // to both.
  screen.onStale(['shopGoods', 'goods'], reload)
  // A scanned code replaces the name, which changes the search like typing does.
  const { scanWithCamera } = useScanner((code) => void (name.value = code))

  // A getter, so that an action works on the ticks at the time of the tap and not on those at
  // setup.
  const selected = () => ticks.selected.value
  const listing = useListing(selected)
  const batch = useBatchSettings(selected, () => labels.value)
  const { printQRCodeArray, openProductShareModal } = usePrintAndShare(selected)

  // One lock for all: a second batch must not start on goods that the first is changing.
  const { run } = useSave()
  // Wraps the work in the shared lock. Printing and the watermark settings stay outside it, as
  // they start no batch.
  const entry = (text: string, work: () => Promise<unknown>) => ({ text, run: () => run(work) })

  const showActionsheet = () =>
    showActions([
      { text: '图片加水印', run: gotoWatermarkSetting },
      { ...entry('全部上架', listing.uploadAllGoods), right: EDIT },
      { ...entry('全部下架', listing.removeAllGoods), right: EDIT },
      { ...entry('全部同步', () => listing.synGoods(true)), right: EDIT },
      { ...entry('启用全部单位', batch.enableAllUnits), right: EDIT },
      { ...entry('设置全部商品起订量', batch.dealAllMinimum), right: EDIT },
    ])

  // Listing or delisting is offered when the filter shows goods of one kind: 0 offers to list
  // them, 1 to take them down. With the filter empty, neither entry appears, since the ticks may
  // be mixed. Without the edit right, printing and enabling units remain.
  function showPrintQrcodeAction() {
    const print = { text: '打印商品二维码', run: printQRCodeArray }
    const enableUnits = entry('启用单位', batch.openPartCommodityUnits)
    if (!getUserAccResource(EDIT)) return showActions([print, enableUnits])
    return showActions([
      entry('设置商品可见权限', batch.openSetVisibleLevelBatchModal),
      print,
      entry('批量设置标签', () => batch.openSelectLabelModal(1)),
      entry('批量取消标签', () => batch.openSelectLabelModal(0)),
      isOnSale.value === 0 && entry('上架商品', () => listing.dealGoods(1)),
      isOnSale.value === 1 && entry('下架商品', () => listing.dealGoods(0)),
      entry('批量设置商品类型', batch.batchSetGoodsType),
      entry('批量设置运费', batch.handleDeliveryTemplate),
      entry('设置起订量', batch.openMinimumPopup),
      entry('同步商品', () => listing.synGoods(false)),
      enableUnits,
    ])
  }

  /** The shop's editor knows goods by the ids of their commodities. */
  function openGoods({ commodityId, spuId, skuEnable }: ShownShopGoods) {
    // A goods item that was not listed yet has no commodity id, and the editor could not be told
    // what to open.
    if (!commodityId) return showAlert('该商品还未上架过，上架后即可编辑店铺信息')
    return go('eventmenu.brdGoodsEdit', {
      brdGoodsId: commodityId,
      brdGoodsSpuId: spuId,
      skuEnable: skuEnable === 1,
    })
  }

  const { summary } = list
  return {
    list,
    filters,
    ticks,
    labels,
    name,
    isOnSale,
    count: computed(() => summary.value?.records),
    scanWithCamera,
    showActionsheet,
    showPrintQrcodeAction,
    openGoods,
    openProductShareModal,
  }
}
