/*
 * Holds the state of the screen that lists what a photo search found. The goods come with the
 * screen's params and are not fetched again: category and sort only narrow and order them in a
 * computed list. Tapping an action either hands the goods to the editor that asked or opens a new
 * sale or return with them. Both refs are shallow, so their values must be replaced whole and not
 * changed inside.
 */
import { computed, shallowRef } from 'vue'
import { setting } from '@/domain/company/settings'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { pickCategory } from '@/domain/goods/pickers'
import { nextSort } from '@/domain/goods/rules/goodsQuery'
import { getUserAccResource } from '@/foundation/core/appContext'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { identified } from '@/foundation/core/http/identified'
import { go, toastShow, useScreen } from '@/foundation/platform'
import { viewPictures } from '@/foundation/services'
import { industryRouter } from '@/foundation/session/industry/industryConfig'
import { refusesBatches, type ResultColumn, sortResults } from '../rules/pictureGoods'
import type { PictureGoods } from './pictureTypes'

const COLUMNS: { sidx: ResultColumn; text: string }[] = [
  { sidx: '', text: '默认排序' },
  { sidx: 'spuName', text: '名称' },
  { sidx: 'tradePrice', text: '价格' },
]

/** The kinds of order that a found goods item can begin. */
const SALE = 1
const SALE_RETURN = 2
type OrderState = typeof SALE | typeof SALE_RETURN

interface OrderAction {
  state: OrderState
  text: string
}

export function useSearchResult() {
  const { params, back } = useScreen<'eventmenu.searchResult'>()
  const { asker } = params
  const sort = shallowRef<{ sidx: ResultColumn; sord: string }>({ sidx: '', sord: '' })
  const category = shallowRef<{ name: string; ids: string[] }>()

  const goodsList = computed(() => {
    const ids = category.value?.ids
    // Category ids are numbers on the goods but strings in the split list, hence String(id). With
    // ids ['5', '51'], goods in category 51 stay and goods without categories drop out.
    const narrowed = params.goodsList.filter(
      ({ categoryIds }) => !ids || categoryIds.some((id) => ids.includes(String(id))),
    )
    return sortResults(narrowed, sort.value)
  })

  async function openGoodsCategoryModal() {
    // The first id of the list stands for the chosen category, so its own id has to come first
    // there. With no category Number gives NaN, which || turns into undefined.
    const picked = await pickCategory({
      selectedId: Number(category.value?.ids[0]) || undefined,
      isShowAllItem: true,
    })
    // Undefined leaves the filter as it was, while any other empty answer goes on and clears it.
    if (picked === undefined) return
    const ids = getCategoryChildIds(picked && (await getCategoryList()), picked?.id).split(',')
    category.value = picked ? { name: picked.name, ids } : undefined
  }

  /** An editor that looked for the goods gets them, whichever kind of order was tapped. */
  async function goOtherState(state: OrderState, goods: PictureGoods) {
    const { goodId: goodsId, batchEnable } = identified(goods, 'goodId')
    // Checked before the asker is looked at, so batch goods are also kept out of a sale editor
    // that asked for them. Returns are not checked.
    const isRefused =
      state === SALE && batchEnable && refusesBatches(setting('freestyleCustomizedOrdering'))
    if (isRefused) return toastShow('家纺模式下不支持批次商品生成销售单，请重新选择')
    if (asker) {
      // The way back is awaited first, so the goods are handed over only once this screen has been
      // left.
      await back()
      return asker.take(goodsId)
    }
    const editor = state === SALE ? industryRouter.saleEdit : 'eventmenu.saleReturnEdit'
    return go(editor, { goodsId, formPage: 'eventmenu.searchResult' })
  }

  const orders = [
    { state: SALE, text: '出售', right: 'wholesaleOrderEdit' },
    { state: SALE_RETURN, text: '退货', right: 'wholesaleRejectOrderEdit' },
  ] as const
  // An asker with any other path counts as a sale, and so gets the batch check too.
  const ownState = asker?.path === 'saleReturnEdit' ? SALE_RETURN : SALE
  const actions: readonly OrderAction[] = asker
    ? [{ state: ownState, text: '加入单据' }]
    : orders.filter(({ right }) => getUserAccResource(right))

  // The params are spread first, so that the computed goodsList below replaces the raw one.
  return {
    ...params,
    columns: COLUMNS,
    sort,
    sortBy: (sidx: ResultColumn) => (sort.value = { sidx, sord: nextSort(sort.value, sidx).sord }),
    category,
    openGoodsCategoryModal,
    goodsList,
    actions,
    goOtherState,
    openSearchBigImgModal: () => viewPictures({ urls: [params.url] }),
  }
}
